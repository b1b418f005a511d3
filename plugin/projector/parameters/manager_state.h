// The switches that the Projector Manager keeps in each projector, and the one rule for whether a
// projector shines. Readers run on any thread that may read the scene. Writers leave an unchanged
// value alone, to avoid needless rebuilds.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "host/scene/document.h"
#include "plugin/base/param.h"

namespace kavel {

inline constexpr Param<bool> MANAGER_ACTIVE{.id = 9100, .fallback = true};
inline constexpr Param<bool> MANAGER_LAMP{.id = 9101, .fallback = true};
// Off: the projector shows the flat colour instead of its slide.
inline constexpr Param<bool> MANAGER_SLIDE{.id = 9102, .fallback = true};
inline constexpr Param<host::Vector> MANAGER_COLOUR{.id = 9103, .fallback = {0.769, 0.275, 0.184}};
inline constexpr Param<bool> MANAGER_LOCKED{.id = 9104};
inline constexpr Param<bool> MANAGER_SOLO{.id = 9105};
inline constexpr Param<host::String> MANAGER_GROUP{.id = 9106};
// Derived from the solo switches; only ApplySoloMuting writes it.
inline constexpr Param<bool> MANAGER_MUTED{.id = 9107};

struct ProjectorManagerState {
  bool active = MANAGER_ACTIVE.fallback;
  bool lamp = MANAGER_LAMP.fallback;
  bool slide = MANAGER_SLIDE.fallback;
  bool locked = false;
  bool solo = false;
  bool muted = false;
  host::Vector colour = MANAGER_COLOUR.fallback;
  std::string group;
  double screen_width = 0;  // cm
  double banking = 0;       // radians
  bool param_lock = false;  // the projector is free from its target, so it has no bank to edit

  // The defaults for null and for an object without a container.
  static ProjectorManagerState Read(const host::BaseObject* object);

  friend bool operator==(const ProjectorManagerState&, const ProjectorManagerState&) = default;
};

constexpr bool LitFromFlags(bool active, bool lamp, bool muted) {
  return active && lamp && !muted;
}
// Whether a projector counts as a light source.
constexpr bool ConeEvaluatedRule(bool enabled, bool source_ready, bool lit) {
  return enabled && source_ready && lit;
}

// Both are false for null, and true for an object without a container.
bool IsProjectorLit(const host::BaseObject* object);
bool IsProjectorActive(const host::BaseObject* object);
// Whether the projector is lit and its object is enabled.
bool ThrowsLight(const host::BaseObject* object);
bool IsShownInRenders(const host::BaseObject& object);
// Whether views or renders show the object. One that is hidden in both counts as switched off, but
// is built with its light, which hides with it.
bool IsShownAnywhere(const host::BaseObject& object);
// Whether the projector throws light that a view or a render shows.
bool Shines(const host::BaseObject& projector);

// The writers ignore null. The lock, solo and the group change no geometry and mark nothing dirty.
void SetProjectorFlag(host::BaseObject* object, const Param<bool>& flag, bool value);
void SetProjectorColour(host::BaseObject* object, const host::Vector& colour);
// An empty name takes the projector out of its group.
void SetProjectorGroup(host::BaseObject* object, const std::string& name);
// Goes through the object's own parameter handling.
void SetProjectorFloatParameter(host::BaseObject* object, const Param<double>& param, double value);

// Every projector from `first` on, with its siblings and all below them, in hierarchy order.
std::vector<host::BaseObject*> CollectProjectorGenerators(host::BaseObject* first);
std::vector<host::BaseObject*> CollectSceneProjectors(const host::BaseDocument* document);

// While any projector is solo, all the others are muted.
std::vector<bool> MutedFromSolo(const std::vector<bool>& solo);
// Both return whether a projector changed.
bool ApplySoloMuting(std::span<host::BaseObject* const> projectors);
bool ApplySoloMutingInDocument(const host::BaseDocument* document);

}  // namespace kavel
