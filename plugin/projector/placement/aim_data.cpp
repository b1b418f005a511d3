/*
 * Carries a projector's aim between its placement and its container. The hold goes into a nested
 * container, which is read, edited and written back as a whole, while the up state lies in three
 * parameters of the projector's own container. Hold points stay in host axes; the edge of the up
 * state is turned into the engine's axes on reading and back on storing.
 */
#include "plugin/projector/placement/aim_data.h"

#include "plugin/base/frame_conversions.h"

namespace kavel {
namespace {

constexpr Param<host::Vector> AIM_DATA_POSITION{.id = 1000};
constexpr Param<host::Vector> AIM_DATA_TARGET{.id = 1001};
constexpr Param<HoldMode> AIM_DATA_MODE{.id = 1002};
constexpr Param<host::Vector> AIM_DATA_LENS_ANCHOR{.id = 1003};

constexpr Param<host::Vector> PROJECTOR_AIM_EDGE{.id = 60022};
constexpr Param<bool> PROJECTOR_AIM_INVERTED{.id = 60023};
constexpr Param<double> PROJECTOR_AIM_SWEEP{.id = 60024};

std::optional<host::Vector> ReadPoint(const host::BaseContainer& aim,
                                      const Param<host::Vector>& param) {
  const host::Vector point = Get(aim, param);
  if (point == host::Vector()) return std::nullopt;
  return point;
}

}  // namespace

void StoreAimData(const Placement& placement) {
  const AimHold& hold = placement.hold;
  host::BaseContainer aim = Get(placement.data, PROJECTOR_AIM_DATA);
  Set(aim, AIM_DATA_POSITION, hold.lens_anchor.value_or(placement.object.GetMg().off));
  if (hold.target) Set(aim, AIM_DATA_TARGET, *hold.target);
  Set(aim, AIM_DATA_MODE, hold.mode);
  if (hold.lens_anchor) {
    Set(aim, AIM_DATA_LENS_ANCHOR, *hold.lens_anchor);
  } else {
    // Removed rather than left, because ReadHoldAnchor would take an old entry for a live anchor.
    Remove(aim, AIM_DATA_LENS_ANCHOR);
  }
  Set(placement.data, PROJECTOR_AIM_DATA, aim);
}

std::optional<HoldAnchor> ReadHoldAnchor(const host::BaseContainer& data) {
  const host::BaseContainer aim = Get(data, PROJECTOR_AIM_DATA);
  const std::optional<host::Vector> position = ReadPoint(aim, AIM_DATA_POSITION);
  if (!position) return std::nullopt;
  return HoldAnchor{.position = *position,
                    .mode = Get(aim, AIM_DATA_MODE),
                    .target = ReadPoint(aim, AIM_DATA_TARGET),
                    .lens_anchor = ReadPoint(aim, AIM_DATA_LENS_ANCHOR)};
}

// The edge counts only when it is longer than 0.5, whose square is 0.25. A zero vector thus reads
// as an invalid state.
AimState ReadAimUpState(const host::BaseContainer& data) {
  const host::Vector edge = Get(data, PROJECTOR_AIM_EDGE);
  return {.edge = ToDreulDir(edge),
          .inverted = Get(data, PROJECTOR_AIM_INVERTED),
          .sweep = Get(data, PROJECTOR_AIM_SWEEP),
          .valid = SquaredLength(edge) > 0.25};
}

// An invalid state leaves the three parameters as they were, so the last valid one survives.
void StoreAimUpState(host::BaseContainer& data, const AimState& state) {
  if (!state.valid) return;
  Set(data, PROJECTOR_AIM_EDGE, FromDreulDir(state.edge));
  Set(data, PROJECTOR_AIM_INVERTED, state.inverted);
  Set(data, PROJECTOR_AIM_SWEEP, state.sweep);
}

}  // namespace kavel
