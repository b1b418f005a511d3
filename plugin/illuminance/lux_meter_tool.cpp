// The tool that reads the illuminance under the pointer and drops a Sonde where the user clicks.
#include <memory>
#include <optional>
#include <utility>

#include "host/loop/events.h"
#include "host/plugins/tool_data.h"
#include "host/viewport/redraw.h"
#include "plugin/base/icons.h"
#include "plugin/base/undo_step.h"
#include "plugin/illuminance/illuminance.h"
#include "plugin/illuminance/lux_readout.h"

namespace kavel {
namespace {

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
    probe_ = measure_.PickSurfacePoint(document, view, x, y);
    if (probe_) measure_.MeasureAt(document, probe_->point, true);
    if (was_shown || probe_) host::DrawViews(host::kDrawActiveViewStill);
    return true;
  }

  bool MouseInput(host::BaseDocument& document, host::BaseContainer&, host::BaseDraw& view,
                  host::EditorWindow&, const host::BaseContainer& message) override {
    if (message.GetInt32(host::BFM_INPUT_CHANNEL) != host::BFM_INPUT_MOUSELEFT) return true;
    const std::optional<SurfaceHit> hit = measure_.PickSurfacePoint(
        &document, &view, message.GetFloat(host::BFM_INPUT_X), message.GetFloat(host::BFM_INPUT_Y));
    return !hit || AddSonde(document, hit->point);
  }

  void Draw(host::BaseDocument&, host::BaseContainer& settings, host::BaseDraw& view,
            const host::BaseDrawHelp&, std::int32_t flags) override {
    if (flags != 0 || !probe_) return;
    readout_.Show(measure_.Reading(), {.show_lux = Get(settings, LUXMETER_SHOW_LUX),
                                       .show_distance = Get(settings, LUXMETER_SHOW_DISTANCE),
                                       .show_mm_per_px = Get(settings, LUXMETER_SHOW_PIXEL_SIZE)});
    readout_.Draw(view, probe_->point, nullptr);
  }

 private:
  static bool AddSonde(host::BaseDocument& document, const host::Vector& point) {
    host::Owned<host::BaseObject> made = host::BaseObject::Alloc(kSondeObject);
    if (made == nullptr) return false;
    UndoStep step(document);
    host::BaseObject& sonde = *document.InsertObject(std::move(made));
    step.Inserted(sonde);
    sonde.SetAbsPos(point);
    document.SetActiveObject(&sonde);
    host::EventAdd();
    return true;
  }

  LuxMeasure measure_;
  LuxReadout readout_;
  std::optional<SurfaceHit> probe_;  // under the pointer
};

}  // namespace

bool RegisterLuxMeterTool() {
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
