// Projectors whose beam is compared from one edit to the next.
#pragma once

#include "plugin/projector/placement/hold_modes.h"
#include "tests/support/projector_scene.h"

namespace kavel {

// Supplies a fixture that changes a projector's placement and compares the resulting beams. Its
// setup helpers turn, skew, hold or move a projector, and its checks compare cones, targets and
// stored figures within this tolerance, which is absolute.
inline constexpr double kClose = 1e-6;

inline void ExpectNear(const host::Vector& a, const host::Vector& b, double tolerance = kClose) {
  EXPECT_LE(Length(a - b), tolerance)
      << a.x << " " << a.y << " " << a.z << " is not " << b.x << " " << b.y << " " << b.z;
}

class BeamScene : public ProjectorScene {
 protected:
  host::BaseObject* TurnedParent() {
    host::BaseObject* parent = document_->InsertObject(host::BaseObject::Alloc(host::Onull));
    parent->SetRelPos({120, 300, -80});
    parent->SetRelRot({0.7, -0.3, 0.2});
    return parent;
  }

  // Shifted and banked, so that no symmetry hides a fault.
  host::BaseObject& Skewed(host::BaseObject& projector) {
    Edit(projector, PROJECTOR_SHIFT_H, 0.1);
    Edit(projector, PROJECTOR_SHIFT_V, 0.3);
    Edit(projector, PROJECTOR_BANK, 0.4);
    return projector;
  }

  void Hold(host::BaseObject& projector, HoldMode mode) {
    // The mode goes straight into the placement records, so the object is marked dirty by hand
    // before settling.
    SetAxisHoldMode(PlacementOf(projector, *RecordsOf(&projector)), mode);
    projector.SetDirty(host::DIRTYFLAGS_DATA);
    Settle();
  }

  void MoveBy(host::BaseObject& projector, const host::Vector& move) {
    // The step is added to the world position, so a turned parent does not bend its direction.
    projector.SetAbsPos(projector.GetMg().off + move);
    Settle();
  }

  static host::Vector Target(const host::BaseObject& projector) {
    // Throws if the projector has no screen centre.
    return ScreenCentreOfGenerator(&projector).value();
  }

  static void ExpectSameBeam(const ProjectorCone& a, const ProjectorCone& b) {
    ExpectNear(a.world.off, b.world.off);
    for (int i = 0; i < 4; ++i) ExpectNear(Corners(a)[i], Corners(b)[i]);
  }

  static void ExpectAxisMeetsTarget(const host::BaseObject& projector) {
    const ProjectorCone cone = Cone(projector);
    // The beam runs against the third axis, so the screen lies at minus v3 times the distance.
    ExpectNear(cone.world.off - cone.world.v3 * cone.d_scr, Target(projector));
  }

  // The figures that the user reads agree with each other and with the scene.
  static void ExpectConsistentFigures(const host::BaseObject& projector) {
    const host::BaseContainer& data = projector.Data();
    const double distance = Cone(projector).d_scr;
    // For example, a width of 400 at a throw ratio of 1.5 needs a distance of 600.
    EXPECT_NEAR(Get(data, PROJECTOR_WIDTH) * Get(data, PROJECTOR_THROW_RATIO), distance, kClose);
    EXPECT_NEAR(Get(data, PROJECTOR_DISTANCE), distance, kClose);
    EXPECT_NEAR(Get(data, PROJECTOR_CALC_BLOCK)->l_cm, distance, kClose);
    EXPECT_NEAR(Get(data, PROJECTOR_CALC_BLOCK)->sw_cm, Get(data, PROJECTOR_WIDTH), kClose);
  }
};

}  // namespace kavel
