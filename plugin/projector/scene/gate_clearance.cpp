/*
 * Sets how far the gate stands from the lamp by how deep the scene reaches along the projector's
 * lights. UpdateShadowGateClearance projects the scene's bounds onto the axis of each light in the
 * projector's cache and turns the farthest reach into a stored clearance, which GateClearance
 * reads back within fixed limits. The bounds come from a single static measurement behind a mutex,
 * which the projectors share.
 */
#include "plugin/projector/scene/gate_clearance.h"

#include <algorithm>
#include <cmath>
#include <mutex>
#include <optional>

#include "engine/beam/projection_light.h"
#include "host/loop/events.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/main_jobs.h"
#include "plugin/base/scene_walk.h"
#include "plugin/projector/parameters/parameters.h"

namespace kavel {
namespace {

constexpr double kLeastClearance = 2;
constexpr double kMostClearance = 25;
// A little more than two of the steps in which the clearance grows.
constexpr double kToleratedExcess = 1.15 * 1.15 * 1.01;
constexpr double kBoundsLifetimeMs = 200;

// Infinite objects and backdrops, which have no useful bounding box.
constexpr std::int32_t kUnboundedTypes[] = {host::Ofloor, host::Osky, host::Oenvironment,
                                            host::Oforeground, host::Obackground};

// Axis-aligned, in the world.
struct Bounds {
  host::Vector min;
  host::Vector max;
};

host::Vector Abs(const host::Vector& v) {
  return {std::abs(v.x), std::abs(v.y), std::abs(v.z)};
}

std::optional<Bounds> SceneBounds(const host::BaseDocument& document) {
  std::optional<Bounds> bounds;
  for (const host::BaseObject& object : SceneWalk(document)) {
    if (object.GetEditorMode() == host::MODE_OFF) continue;
    if (std::ranges::count(kUnboundedTypes, object.GetType()) > 0) continue;
    const host::Vector radius = object.GetRad();
    // Skips objects without a size, and a radius that is not a number; a flat object still counts.
    if (!(radius.x + radius.y + radius.z > 0)) continue;
    const host::Matrix world = object.GetMg();
    const host::Vector centre = world * object.GetMp();
    // Each turned half side adds its absolute part to each world axis. Radii of 10 and 2 in x and
    // y, turned by 90 degrees about z, reach 2 in x and 10 in y.
    const host::Vector extent =
        Abs(world.v1) * radius.x + Abs(world.v2) * radius.y + Abs(world.v3) * radius.z;
    const Bounds own = {centre - extent, centre + extent};
    bounds = bounds ? Bounds{Min(bounds->min, own.min), Max(bounds->max, own.max)} : own;
  }
  return bounds;
}

// Keeps a hundred projectors from walking the document a hundred times.
std::optional<Bounds> CachedSceneBounds(const host::BaseDocument& document) {
  struct Measured {
    const host::BaseDocument* document = nullptr;
    std::uint64_t first_object = 0;  // a new document may get the address of a closed one
    double time = 0;
    std::optional<Bounds> bounds;
  };
  static std::mutex mutex;
  static Measured last;

  // The key below needs a first object, and an empty document has no bounds to measure.
  if (document.GetFirstObject() == nullptr) return std::nullopt;
  Measured now = {&document, document.GetFirstObject()->GetGUID(), host::GeGetMilliSeconds(), {}};
  {
    const std::lock_guard lock(mutex);
    // A negative age, from a clock that was set back, counts as too old.
    const double age = now.time - last.time;
    if (last.document == now.document && last.first_object == now.first_object && age >= 0 &&
        age <= kBoundsLifetimeMs) {
      return last.bounds;
    }
  }
  // Walks the scene without the lock, so that other threads do not wait for it. Two of them may
  // measure at once; the later one to finish is then kept.
  now.bounds = SceneBounds(document);
  const std::lock_guard lock(mutex);
  last = now;
  return now.bounds;
}

// The farthest that the bounds extend along the axis of any light; 0 when they lie behind all.
double LightReachIntoScene(host::BaseObject* first, const Bounds& bounds) {
  const host::Vector centre = (bounds.min + bounds.max) * 0.5;
  const host::Vector extent = (bounds.max - bounds.min) * 0.5;
  double reach = 0;
  for (const host::BaseObject& object : SceneWalk(first)) {
    if (object.GetType() != host::Olight) continue;
    const host::Matrix world = object.GetMg();
    const host::Vector axis = Normalized(world.v3);
    // Distance of the centre along the axis plus the half size in that direction. For a light at
    // the origin that shines along z, bounds from 100 to 300 give 200 + 100 = 300.
    reach = std::fmax(reach, Dot(axis, centre - world.off) + Dot(Abs(axis), extent));
  }
  return reach;
}

}  // namespace

double GateClearance(const host::BaseContainer& data) {
  // A stored value that is not a number is dropped by fmax and reads as 2.
  return std::fmin(std::fmax(Get(data, COMPUTED_GATE_CLEARANCE), kLeastClearance), kMostClearance);
}

void UpdateShadowGateClearance(host::BaseObject& projector, const host::BaseDocument& document) {
  host::BaseContainer* data = projector.GetDataInstance();
  if (data == nullptr) return;
  const std::optional<Bounds> bounds = CachedSceneBounds(document);
  const double reach = bounds ? LightReachIntoScene(projector.GetCache(), *bounds) : 0;
  // With nothing in front of the lights the gate stays where it is.
  if (reach <= 0) return;

  const double needed = ShadowGateClearanceFor(reach * kMetresPerHostUnit) * kHostUnitsPerMetre;
  const double current = GateClearance(*data);
  const bool same = std::abs(needed - current) < kParamTolerance;
  // The tolerated excess is about 1.336. A clearance of 8 is kept for a need of 6, which allows up
  // to 8.01, but shrinks for a need of 5, which allows 6.68. A need of 9 moves the gate at once.
  const bool serves = same || (current >= needed && current <= needed * kToleratedExcess);
  if (serves && Has(*data, COMPUTED_GATE_CLEARANCE)) return;

  Set(*data, COMPUTED_GATE_CLEARANCE, needed);
  // Reached when the value was only missing: it is stored now, but the gate does not move and
  // needs no rebuild.
  if (same) return;
  projector.SetDirty(host::DIRTYFLAGS_DATA);
  RequestActiveViewRedraw();
}

}  // namespace kavel
