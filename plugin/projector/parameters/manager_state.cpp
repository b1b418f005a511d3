/*
 * Keeps the manager's switches in each projector's container and derives from them whether a
 * projector shines. Reads go through DataOrDefaults, so a missing container reads like one in
 * which nothing is set. Change reports whether a value really changed, and callers use that to
 * mark an object dirty only when needed. Solo works in two steps: SetProjectorFlag just stores the
 * switch, and the muted flags, which decide the light, follow when ApplySoloMuting next runs over
 * the projectors.
 */
#include "plugin/projector/parameters/manager_state.h"

#include <algorithm>

#include "plugin/base/scene_walk.h"
#include "plugin/projector/parameters/values.h"

namespace kavel {
namespace {

// The object's container, or an empty one, in which every switch has its default.
const host::BaseContainer& DataOrDefaults(const host::BaseObject* object) {
  // Static because callers keep a reference to it after the return; const, so concurrent readers
  // can share it.
  static const host::BaseContainer kEmpty;
  const host::BaseContainer* data = object == nullptr ? nullptr : object->GetDataInstance();
  return data == nullptr ? kEmpty : *data;
}

template <class T>
bool Change(host::BaseObject* object, const Param<T>& param, const T& value) {
  host::BaseContainer* data = object == nullptr ? nullptr : object->GetDataInstance();
  return data != nullptr && SetIfChanged(*data, param, value);
}

// The nearest setting from the object upwards counts.
bool IsShown(const host::BaseObject& object, host::ObjectMode (host::BaseObject::*mode)() const) {
  // An object that is explicitly on is shown even below a parent that is off, as the walk stops at
  // the first mode that is set.
  for (const host::BaseObject* at = &object; at != nullptr; at = at->GetUp()) {
    if ((at->*mode)() != host::MODE_UNDEF) return (at->*mode)() == host::MODE_ON;
  }
  return true;
}

}  // namespace

ProjectorManagerState ProjectorManagerState::Read(const host::BaseObject* object) {
  const host::BaseContainer& data = DataOrDefaults(object);
  return {.active = Get(data, MANAGER_ACTIVE),
          .lamp = Get(data, MANAGER_LAMP),
          .slide = Get(data, MANAGER_SLIDE),
          .locked = Get(data, MANAGER_LOCKED),
          .solo = Get(data, MANAGER_SOLO),
          .muted = Get(data, MANAGER_MUTED),
          .colour = Get(data, MANAGER_COLOUR),
          .group = Get(data, MANAGER_GROUP).Utf8(),
          .screen_width = Get(data, PROJECTOR_WIDTH),
          .banking = Get(data, PROJECTOR_BANK),
          .param_lock = Get(data, PROJECTOR_FREE_FROM_TARGET)};
}

bool IsProjectorLit(const host::BaseObject* object) {
  const host::BaseContainer& data = DataOrDefaults(object);
  // The null test is needed although the data has defaults: active and lamp fall back to true, so
  // null would otherwise count as lit.
  return object != nullptr &&
         LitFromFlags(Get(data, MANAGER_ACTIVE), Get(data, MANAGER_LAMP), Get(data, MANAGER_MUTED));
}

bool IsProjectorActive(const host::BaseObject* object) {
  return object != nullptr && Get(DataOrDefaults(object), MANAGER_ACTIVE);
}

bool ThrowsLight(const host::BaseObject* object) {
  // IsProjectorLit is false for null, which protects the call after it.
  return IsProjectorLit(object) && object->GetDeformMode();
}

bool IsShownInRenders(const host::BaseObject& object) {
  return IsShown(object, &host::BaseObject::GetRenderMode);
}

bool IsShownAnywhere(const host::BaseObject& object) {
  // The two modes are resolved in separate walks, so an object that is off in the editor but
  // undefined for renders still counts as shown.
  return IsShown(object, &host::BaseObject::GetEditorMode) || IsShownInRenders(object);
}

bool Shines(const host::BaseObject& projector) {
  return ThrowsLight(&projector) && IsShownAnywhere(projector);
}

void SetProjectorFlag(host::BaseObject* object, const Param<bool>& flag, bool value) {
  // Change also returns false for null, so the object can be used below.
  if (!Change(object, flag, value)) return;
  // A new solo switch affects the light only through MANAGER_MUTED, and ApplySoloMuting marks the
  // projectors whose muting changes.
  if (flag.id != MANAGER_LOCKED.id && flag.id != MANAGER_SOLO.id) {
    object->SetDirty(host::DIRTYFLAGS_DATA);
  }
}

void SetProjectorColour(host::BaseObject* object, const host::Vector& colour) {
  if (Change(object, MANAGER_COLOUR, colour)) object->SetDirty(host::DIRTYFLAGS_DATA);
}

void SetProjectorGroup(host::BaseObject* object, const std::string& name) {
  if (object == nullptr || object->GetDataInstance() == nullptr) return;
  Set(*object->GetDataInstance(), MANAGER_GROUP, name);
}

void SetProjectorFloatParameter(host::BaseObject* object, const Param<double>& param,
                                double value) {
  if (object != nullptr) Set(*object, param, value);
}

std::vector<host::BaseObject*> CollectProjectorGenerators(host::BaseObject* first) {
  std::vector<host::BaseObject*> projectors;
  for (host::BaseObject& object : SceneWalk(first)) {
    if (IsProjector(&object)) projectors.push_back(&object);
  }
  return projectors;
}

std::vector<host::BaseObject*> CollectSceneProjectors(const host::BaseDocument* document) {
  return CollectProjectorGenerators(document == nullptr ? nullptr : document->GetFirstObject());
}

std::vector<bool> MutedFromSolo(const std::vector<bool>& solo) {
  // Without a solo the copy stays all false and nobody is muted. With one, flipping mutes exactly
  // the others: {false, true, false} becomes {true, false, true}.
  std::vector<bool> muted = solo;
  if (std::find(solo.begin(), solo.end(), true) != solo.end()) muted.flip();
  return muted;
}

bool ApplySoloMuting(std::span<host::BaseObject* const> projectors) {
  std::vector<bool> solo;
  solo.reserve(projectors.size());
  // Whether one projector is muted depends on all the switches, so they are gathered before
  // anything is written. A solo projector outside the span has no effect, so pass the whole set
  // that should share solo.
  for (const host::BaseObject* projector : projectors) {
    solo.push_back(Get(DataOrDefaults(projector), MANAGER_SOLO));
  }
  const std::vector<bool> muted = MutedFromSolo(solo);
  bool changed = false;
  for (std::size_t i = 0; i < projectors.size(); ++i) {
    // Skips null entries too, which were read above as not solo. A second run with the same
    // switches changes nothing and returns false.
    if (!Change<bool>(projectors[i], MANAGER_MUTED, muted[i])) continue;
    projectors[i]->SetDirty(host::DIRTYFLAGS_DATA);
    changed = true;
  }
  return changed;
}

bool ApplySoloMutingInDocument(const host::BaseDocument* document) {
  return ApplySoloMuting(CollectSceneProjectors(document));
}

}  // namespace kavel
