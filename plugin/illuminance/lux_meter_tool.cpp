// The tool that reads the illuminance under the pointer and drops a Sonde where the user clicks.
#include <memory>
#include <optional>
#include <utility>

#include "engine/base/change_hash.h"
#include "host/loop/events.h"
#include "host/plugins/tool_data.h"
#include "host/viewport/redraw.h"
#include "plugin/base/icons.h"
#include "plugin/base/undo_step.h"
#include "plugin/illuminance/illuminance.h"
#include "plugin/illuminance/lux_readout.h"

namespace kavel {
namespace {

// Changes whenever a reading may have.
std::uint64_t HashScene(const host::BaseDocument& document) {
  constexpr std::int32_t kAnyChange = host::HDIRTYFLAGS_OBJECT | host::HDIRTYFLAGS_OBJECT_MATRIX |
                                      host::HDIRTYFLAGS_OBJECT_HIERARCHY;
  // The address tells two documents apart even when their change counts agree. The beams are mixed
  // in as well, so a change in them alone also gives a new hash.
  return ChangeHash()
      .MixAddress(&document)
      .Mix(document.GetHDirty(kAnyChange))
      .Mix(HashBeams(CollectLitProjectorSources(&document)))
      .Value();
}

// Moving the pointer measures the surface under it and stores the point with a hash of the scene.
// Draw shows that reading for as long as the hash still matches, and a click places a Sonde at a
// freshly picked point.
class LuxMeterTool : public host::DescriptionToolData {
 public:
  std::int32_t GetToolPluginId() const override { return kLuxMeterTool; }
  host::String GetResourceSymbol() const override { return "toolluxmeter"; }

  void InitDefaultSettings(host::BaseContainer& settings) override {
    for (const auto& shown :
         {LUXMETER_SHOW_LUX, LUXMETER_SHOW_DISTANCE, LUXMETER_SHOW_PIXEL_SIZE}) {
      Set(settings, shown, shown.fallback);
    }
  }

  bool GetCursorInfo(host::BaseDocument* document, host::BaseContainer&, host::BaseDraw* view,
                     double x, double y, host::BaseContainer& result) override {
    result.SetData(host::RESULT_CURSOR, std::int32_t{host::CURSOR_CROSSHAIR});
    if (document == nullptr || view == nullptr) return true;
    const bool was_shown = probe_.has_value();
    // Cleared before the pick, so that a pointer over empty space removes the old readout.
    probe_.reset();
    if (const auto hit = measure_.PickSurfacePoint(*view, {x, y})) {
      measure_.MeasureAt(document, hit->point, true);
      probe_ = {hit->point, HashScene(*document)};
    }
    // A redraw is also needed to erase a readout that has just gone. Moving over empty space with
    // nothing shown costs none.
    if (was_shown || probe_) host::DrawViews(host::kDrawAllViews);
    return true;
  }

  bool MouseInput(host::BaseDocument& document, host::BaseContainer&, host::BaseDraw& view,
                  host::EditorWindow&, const host::BaseContainer& message) override {
    if (message.GetInt32(host::BFM_INPUT_CHANNEL) != host::BFM_INPUT_MOUSELEFT) return true;
    const std::optional<SurfaceHit> hit = measure_.PickSurfacePoint(
        view, {message.GetFloat(host::BFM_INPUT_X), message.GetFloat(host::BFM_INPUT_Y)});
    // A click beside all surfaces counts as handled. False is returned only if the Sonde cannot be
    // allocated.
    return !hit || AddSonde(document, hit->point);
  }

  void Draw(host::BaseDocument& document, host::BaseContainer& settings, host::BaseDraw& view,
            const host::BaseDrawHelp&, std::int32_t flags) override {
    if (flags != 0 || !probe_) return;
    // After a change in the scene the stored lux may be wrong, so the probe is dropped rather than
    // measured again. The next pointer move over a surface brings it back.
    if (probe_->scene_hash != HashScene(document)) return probe_.reset();
    readout_.Show(measure_.Reading(), {.show_lux = Get(settings, LUXMETER_SHOW_LUX),
                                       .show_distance = Get(settings, LUXMETER_SHOW_DISTANCE),
                                       .show_mm_per_px = Get(settings, LUXMETER_SHOW_PIXEL_SIZE)});
    // No object belongs to the point, so the panel has only the point itself to keep clear of.
    readout_.Draw(view, probe_->point, nullptr);
  }

 private:
  // What was last read under the pointer. It stays when the pointer leaves the view.
  struct Probe {
    host::Vector point;
    std::uint64_t scene_hash = 0;
  };

  static bool AddSonde(host::BaseDocument& document, const host::Vector& point) {
    // Allocated before the undo step begins, so that a failure leaves no step without content.
    host::Owned<host::BaseObject> made = host::BaseObject::Alloc(kSondeObject);
    if (made == nullptr) return false;
    UndoStep step(document);
    // The document takes over ownership, and the reference is used from here on because the moved
    // pointer is empty.
    host::BaseObject& sonde = *document.InsertObject(std::move(made));
    step.Inserted(sonde);
    // The position needs no undo record of its own, since undoing the insertion removes the whole
    // object.
    sonde.SetAbsPos(point);
    document.SetActiveObject(&sonde);
    host::EventAdd();
    return true;
  }

  LuxMeasure measure_;
  LuxReadout readout_;
  std::optional<Probe> probe_;
};

}  // namespace

bool RegisterLuxMeterTool() {
  // The bitmap is only lent to the registration and is freed on return, while the tool is handed
  // over for good.
  const std::unique_ptr<host::BaseBitmap> icon = LoadCommandIcon(CommandIcon::kLuxMeter);
  return host::RegisterToolPlugin(
      {.id = kLuxMeterTool,
       .name = "Lux Meter",
       .icon = icon.get(),
       .help = "Hover a surface to list the projectors lighting that point; left-click to add a "
               "Sonde there",
       .tool = std::make_unique<LuxMeterTool>()});
}

}  // namespace kavel
