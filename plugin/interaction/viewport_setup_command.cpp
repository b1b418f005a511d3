// The Set Up Viewport And Render command: the settings under which beams and enclosures show
// correctly.
#include <algorithm>
#include <memory>
#include <string>

#include "host/loop/events.h"
#include "host/plugins/command_data.h"
#include "host/system/system.h"
#include "plugin/base/icons.h"
#include "plugin/base/param.h"
#include "plugin/base/preferences.h"
#include "plugin/base/projector_link_hook.h"
#include "plugin/base/undo_step.h"
#include "plugin/interaction/interaction.h"
#include "plugin/interaction/view_settings.h"

namespace kavel {
namespace {

// Execute takes one snapshot of the settings, and each later step works from it: the view, the
// light ceilings in the world container and the render data are brought up to the wanted state,
// then a report line compares found with wanted. The snapshot has to be taken before the first
// write, or the report would say "already" for what the command has just changed. Numbers are
// raised and not lowered, so better settings survive. GetState takes a new snapshot each time and
// ticks the command when it is complete.
constexpr std::int32_t kColoredLayered = 3;
constexpr std::int32_t kShadowMapSize = 2048;
constexpr std::int32_t kSupersampling = 2;
constexpr std::int32_t kLowestCeiling = 30;

constexpr Param<std::int32_t> RENDER_ANTIALIASING{.id = host::RDATA_ANTIALIASING, .fallback = -1};

// The settings as they were found.
struct Setup {
  // Stays 0 when the document has no link table, which leaves the ceiling at its lowest.
  std::int32_t projectors = 0;
  std::int32_t shadow_map = 0;
  std::int32_t supersampling = 0;
  std::int32_t shadow_lights = 0;
  std::int32_t view_lights = 0;
  bool layered_shadows = false;
  bool high_quality = false;
  bool best_antialiasing = false;

  // As many lights as projectors, but at least 30: 12 projectors ask for 30, 45 ask for 45.
  std::int32_t Ceiling() const { return std::max(kLowestCeiling, projectors); }
  // Tests the same limits that the steps below write, so a successful run ends ticked. Both light
  // ceilings must reach the goal: with 10 projectors, 64 shadow lights and 16 view lights give min
  // 16, below 30, and the setup is incomplete.
  bool IsComplete() const {
    return layered_shadows && high_quality && best_antialiasing && shadow_map >= kShadowMapSize &&
           supersampling >= kSupersampling && std::min(shadow_lights, view_lights) >= Ceiling();
  }
};

// Whatever cannot be read keeps the zero or false of Setup and so counts as not yet set up.
Setup ReadSetup(const host::BaseDocument& document, const host::BaseDraw& view) {
  Setup setup = {.shadow_map = ReadViewSetting(view, host::VIEW_SHADOW_MAP_SIZE),
                 .supersampling = ReadViewSetting(view, host::VIEW_SUPERSAMPLING),
                 .layered_shadows = ReadViewSetting(view, host::VIEW_SHADOWS) == kColoredLayered,
                 .high_quality = ReadViewSetting(view, host::VIEW_HIGH_QUALITY) != 0};
  // The ceiling follows this count, so a scene that grows past the ceilings in force loses its
  // tick until the command runs again.
  if (const ProjectorLinkTable* table = GetProjectorLinkTable(&document)) {
    setup.projectors = static_cast<std::int32_t>(table->LiveProjectors(&document).size());
  }
  if (const host::BaseContainer* world = host::GetWorldContainerInstance()) {
    setup.shadow_lights = world->GetInt32(host::WORLD_VIEW_SHADOW_LIGHTS);
    setup.view_lights = world->GetInt32(host::WORLD_VIEW_LIGHTS);
  }
  if (const host::RenderData* settings = document.GetActiveRenderData()) {
    setup.best_antialiasing = Get(*settings, RENDER_ANTIALIASING) == host::ANTIALIASING_BEST;
  }
  return setup;
}

// The maximum keeps a finer setting: a shadow map of 512 becomes 2048, one of 4096 stays.
void SetUpView(host::BaseDraw& view, const Setup& found) {
  view.SetParameter(host::VIEW_SHADOWS, kColoredLayered);
  view.SetParameter(host::VIEW_HIGH_QUALITY, 1);
  view.SetParameter(host::VIEW_SHADOW_MAP_SIZE, std::max(found.shadow_map, kShadowMapSize));
  view.SetParameter(host::VIEW_SUPERSAMPLING, std::max(found.supersampling, kSupersampling));
}

// Raises each ceiling separately. With 45 projectors and 64 and 16 found, the first stays 64 and
// the second becomes 45. When both suffice, it returns before writing or signalling a change of
// preferences.
void RaiseLightCeilings(const Setup& found) {
  host::BaseContainer* world = host::GetWorldContainerInstance();
  const std::int32_t ceiling = found.Ceiling();
  if (world == nullptr || std::min(found.shadow_lights, found.view_lights) >= ceiling) return;
  world->SetData(host::WORLD_VIEW_SHADOW_LIGHTS, std::max(found.shadow_lights, ceiling));
  world->SetData(host::WORLD_VIEW_LIGHTS, std::max(found.view_lights, ceiling));
  SignalPrefsChanged();
}

void SetUpRender(host::BaseDocument& document, const Setup& found) {
  host::RenderData* settings = document.GetActiveRenderData();
  // Returning before the UndoStep exists keeps a run that changes nothing here from opening one.
  if (settings == nullptr || found.best_antialiasing) return;
  UndoStep step(document);
  // Has to come before Set, because undo must record the old value.
  step.ChangeSmall(*settings);
  Set(*settings, RENDER_ANTIALIASING, host::ANTIALIASING_BEST);
}

// The flag is the state before the command ran: "already on" or "-> on".
std::string SwitchText(bool was_set, const std::string& state) {
  return (was_set ? "already " : "-> ") + state;
}

// "already 4096" or "512 -> 2048", each with its own ending.
std::string RaiseText(std::int32_t found, std::int32_t wanted, const char* if_kept,
                      const char* if_raised) {
  // The same comparison as the maximum used when writing, so the text agrees with the value that
  // was set.
  if (found >= wanted) return "already " + std::to_string(found) + if_kept;
  return std::to_string(found) + " -> " + std::to_string(wanted) + if_raised;
}

// Built from the snapshot alone, without reading anything back. The endings differ because
// supersampling reads as a grid: 1 gives "1 -> 2x2", 4 gives "already 4x".
std::string ReportLine(const Setup& found) {
  return "[Projector] viewport set up for " + std::to_string(found.projectors) +
         " projector(s): shadows " + SwitchText(found.layered_shadows, "Colored Layered") +
         ", high quality " + SwitchText(found.high_quality, "on") +  //
         ", shadow map " + RaiseText(found.shadow_map, kShadowMapSize, "", "") +
         ", supersampling " + RaiseText(found.supersampling, kSupersampling, "x", "x2") +
         ", shadow-casting lights " +
         RaiseText(found.shadow_lights, found.Ceiling(), "", " (saved)") +  //
         ", viewport lights " + RaiseText(found.view_lights, found.Ceiling(), "", " (saved)") +
         ", render anti-aliasing " + SwitchText(found.best_antialiasing, "Best") +
         ". Merged shadows cannot keep one projector's mask apart from another's, and a light past "
         "the ceiling gets no mask at all, so beams bleed through each other's enclosures. "
         "Geometry anti-aliasing gives a projected slide one sample per pixel, so the test card's "
         "thin strokes fray in the render.";
}

// A view implies a document, so callers that have checked the view may dereference the document
// too.
host::BaseDraw* ActiveViewOf(const host::BaseDocument* document) {
  return document == nullptr ? nullptr : document->GetActiveBaseDraw();
}

class ViewportSetupCommand final : public host::CommandData {
 public:
  bool Execute(host::BaseDocument* document, host::GeDialog*) override {
    host::BaseDraw* view = ActiveViewOf(document);
    if (view == nullptr) return true;
    const Setup found = ReadSetup(*document, *view);
    SetUpView(*view, found);
    RaiseLightCeilings(found);
    SetUpRender(*document, found);
    host::ConsolePrint(ReportLine(found));
    // Lets Cinema 4D refresh itself after the changes.
    host::EventAdd();
    return true;
  }

  // Stays enabled even without a view; the tick alone depends on the settings, and goes away when
  // one of them is lowered by hand.
  std::int32_t GetState(host::BaseDocument* document, host::GeDialog*) override {
    const host::BaseDraw* view = ActiveViewOf(document);
    const bool ticked = view != nullptr && ReadSetup(*document, *view).IsComplete();
    return host::CMD_ENABLED | (ticked ? host::CMD_VALUE : 0);
  }
};

}  // namespace

bool RegisterViewportSetupCommand() {
  // The icon is lent to the registration through a raw pointer, so this owner has to outlive the
  // call. The command object is handed over instead.
  const std::unique_ptr<host::BaseBitmap> icon = LoadCommandIcon(CommandIcon::kViewportSetup);
  return host::RegisterCommandPlugin(
      {.id = kViewportSetupCommand,
       .name = "Set Up Viewport And Render",
       .icon = icon.get(),
       .help = "Set this viewport's shadows to Colored Layered at high quality with a 2048 map, "
               "and raise Cinema 4D's ceilings on viewport lights and on shadow-casting lights to "
               "cover every projector. Merged shadows cannot keep one projector's mask apart from "
               "another's, and a light past the ceiling gets no mask at all, so beams bleed "
               "through each other's enclosures. Also sets the render's anti-aliasing to Best: "
               "Geometry gives a projected slide one sample per pixel, and the test card's thin "
               "strokes fray.",
       .command = std::make_unique<ViewportSetupCommand>()});
}

}  // namespace kavel
