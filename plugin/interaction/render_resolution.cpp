/*
 * Compares the viewed projector and the active render settings with what was last synced, and
 * returns if nothing differs. Otherwise it goes through all render settings of the document: the
 * active ones take the projector's size, after the user's values are saved, and the others get
 * theirs back. The saved container doubles as the mark that settings are driven.
 */
#include "plugin/interaction/render_resolution.h"

#include "host/loop/events.h"
#include "host/viewport/view.h"
#include "plugin/base/projector_link_hook.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

// Present exactly while a projector drives the settings.
constexpr Param<host::BaseContainer> RENDER_USER_VALUES{.id = kInteractionHook};

// Must list every value that ApplyRenderResolution writes, or the user's own would be lost.
constexpr std::int32_t kDrivenValues[] = {host::RDATA_SIZE_PRESET, host::RDATA_XRES,
                                          host::RDATA_YRES, host::RDATA_FILM_ASPECT,
                                          host::RDATA_PIXEL_ASPECT};

// These three return whether they changed the settings.

bool SaveUserValues(host::BaseContainer& settings) {
  // A second save would put the projector's values in place of the user's.
  if (Has(settings, RENDER_USER_VALUES)) return false;
  host::BaseContainer saved;
  CopyParameters(kDrivenValues, settings, saved);
  Set(settings, RENDER_USER_VALUES, saved);
  return true;
}

bool RestoreUserValues(host::BaseContainer& settings) {
  if (!Has(settings, RENDER_USER_VALUES)) return false;
  CopyParameters(kDrivenValues, Get(settings, RENDER_USER_VALUES), settings);
  Remove(settings, RENDER_USER_VALUES);
  return true;
}

// The height must not be zero, as it is a divisor. 1920 by 1080 gives a film aspect of about
// 1.778.
bool ApplyRenderResolution(host::BaseContainer& settings, std::int32_t width, std::int32_t height) {
  const host::BaseContainer::Entry wanted[] = {
      {host::RDATA_SIZE_PRESET, 0},
      {host::RDATA_XRES, width},
      {host::RDATA_YRES, height},
      {host::RDATA_FILM_ASPECT, static_cast<double>(width) / height},
      {host::RDATA_PIXEL_ASPECT, 1.0}};
  bool changed = false;
  for (const auto& [id, value] : wanted) {
    // Compared as floats, because the entries mix integers and doubles. Equal values are not
    // written, so they raise no event.
    if (settings.GetFloat(id) == value.GetFloat()) continue;
    settings.SetData(id, value);
    changed = true;
  }
  return changed;
}

const host::BaseObject* FindViewedProjector(const ProjectorLinkTable& projectors,
                                            const host::BaseDocument& document) {
  const host::BaseDraw* view = document.GetActiveBaseDraw();
  if (view == nullptr) return nullptr;
  return projectors.FindOwnerOfCamera(view->GetSceneCamera(&document), &document);
}

SyncedResolution Describe(const host::BaseObject* projector, const host::RenderData* settings) {
  return {.projector = host::BaseLink(projector),
          .width = projector == nullptr ? 0 : Get(projector->Data(), COMPUTED_MATRIX_WIDTH),
          .height = projector == nullptr ? 0 : Get(projector->Data(), COMPUTED_MATRIX_HEIGHT),
          .settings = host::BaseLink(settings),
          .holds_user_values = settings != nullptr && Has(settings->Data(), RENDER_USER_VALUES)};
}

}  // namespace

void SyncRenderResolution(SyncedResolution& last, const ProjectorLinkTable& projectors,
                          host::BaseDocument& document) {
  const host::BaseObject* projector = FindViewedProjector(projectors, document);
  const host::RenderData* active = document.GetActiveRenderData();
  const SyncedResolution now = Describe(projector, active);
  if (now == last) return;

  bool changed = false;
  for (host::RenderData* each = document.GetFirstRenderData(); each; each = each->GetNext()) {
    host::BaseContainer* settings = each->GetDataInstance();
    if (settings == nullptr) continue;
    // Settings that were active earlier may still be driven, so all but the active ones are
    // restored. Without a viewed projector, those are too.
    if (each != active || projector == nullptr) {
      changed |= RestoreUserValues(*settings);
    } else if (now.width > 0 && now.height > 0) {
      // The save must come first, while the settings still hold the user's values.
      changed |= SaveUserValues(*settings);
      changed |= ApplyRenderResolution(*settings, now.width, now.height);
    }
  }
  // Described anew, because the loop may have added or removed the saved values. Storing `now`
  // would make the next call see a difference and run again.
  last = Describe(projector, active);
  if (changed) host::EventAdd();
}

}  // namespace kavel
