// The lens of a projector that has no 3D model.
#include "engine/geometry/lens_mesh.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/part_objects.h"
#include "plugin/base/scene_objects.h"
#include "plugin/objects/objects.h"
#include "plugin/objects/part_generator.h"

namespace kavel {
namespace {

// Clearance between the barrels of a U-shaped lens, in metres.
constexpr double kBarrelGap = 0.01;

// Lengthens the segments of a bent lens so that its bends fit. Lengths are metres.
void LensGeneratorFixup(ProceduralLensGeometry& lens) {
  // The two barrels of a U lie l2 apart, so l2 has to exceed the diameter. With a diameter of 0.10
  // and l2 of 0.08, l2 becomes 0.11. Equality is corrected too, because the barrels would touch.
  if (lens.type == kLensBent180 && lens.diameter >= lens.l2) lens.l2 = lens.diameter + kBarrelGap;
  // The first segment must be at least one radius long. With a diameter of 0.10, an l1 of 0.03
  // becomes 0.05. A straight lens passes through both checks unchanged.
  if (lens.type == kLensBent90 && lens.l1 < lens.diameter / 2) lens.l1 = lens.diameter / 2;
}

// Used by the build and by the correction, so both see the same lengths in metres.
ProceduralLensGeometry ReadLens(const host::BaseContainer& data) {
  return {.type = Get(data, LENS_TYPE),
          .diameter = MetresOf(data, LENS_DIAMETER),
          .l1 = MetresOf(data, LENS_L1),
          .l2 = MetresOf(data, LENS_L2),
          .l3 = MetresOf(data, LENS_L3),
          .segments = Get(data, LENS_SEGMENTS),
          .bend_segments = Get(data, LENS_BEND_SEGMENTS)};
}

class LensGenerator : public host::ObjectData {
 public:
  bool Init(host::BaseList2D& node) override {
    // The member defaults of the engine's struct serve as the defaults of the object.
    const ProceduralLensGeometry lens;
    Set(node, LENS_TYPE, lens.type);
    Set(node, LENS_DIAMETER, LengthParameter(lens.diameter));
    Set(node, LENS_L1, LengthParameter(lens.l1));
    Set(node, LENS_L2, LengthParameter(lens.l2));
    Set(node, LENS_L3, LengthParameter(lens.l3));
    Set(node, LENS_SEGMENTS, lens.segments);
    Set(node, LENS_BEND_SEGMENTS, lens.bend_segments);
    return true;
  }

  bool Message(host::BaseList2D& node, std::int32_t type, void* data) override {
    // Lengths are corrected when the object is edited, not while it is built, so a build never
    // writes to the object. The base class still receives the message afterwards.
    if (type == host::MSG_EDITED) CorrectLengths(node);
    return ObjectData::Message(node, type, data);
  }

  host::VirtualObjects GetVirtualObjects(host::BaseObject& object,
                                         const host::HierarchyHelp*) override {
    const LensBuildResult built = BuildLensGeometry(ReadLens(object.Data()));
    // The build takes the lengths as stored; if the engine rejects them, the object generates
    // nothing.
    if (!built.ok) return {};
    host::Owned<host::PolygonObject> lens =
        MakePolygonObjectFromMesh(built.mesh, kHostUnitsPerMetre);
    if (lens == nullptr) return {};
    AddPhongTag(*lens, built.phongAngleDeg);
    // A negative index means that the mesh has no glass. Otherwise the faces from this index on
    // are selected, under a name that other code can refer to.
    if (built.glassFirstFace >= 0) AddSelectionFrom(*lens, built.glassFirstFace, kGlassSelection);
    lens->Message(host::MSG_UPDATE);
    return lens;
  }

 private:
  // Fixes a copy and compares it with what was read, so only corrected lengths are written back.
  // The exact comparison works because LensGeneratorFixup leaves the other values untouched. It
  // changes only l1 and l2, so these two are enough.
  static void CorrectLengths(host::BaseList2D& node) {
    const ProceduralLensGeometry edited = ReadLens(node.Data());
    ProceduralLensGeometry lens = edited;
    LensGeneratorFixup(lens);
    if (lens.l1 != edited.l1) Set(node, LENS_L1, lens.l1 * kHostUnitsPerMetre);
    if (lens.l2 != edited.l2) Set(node, LENS_L2, lens.l2 * kHostUnitsPerMetre);
  }
};

}  // namespace

bool RegisterLensGenerator() {
  return RegisterPartGenerator<LensGenerator>(kLensObject, "Lens Generator", "lens_generator");
}

}  // namespace kavel
