// The closed slabs that the models of machines are put together from. Metres; the machine looks
// towards +z, y is up.
#pragma once

#include "engine/geometry/model_mesh.h"
#include "engine/math/vector3d.h"

namespace kavel {

// The colours of a machine, in the order in which the texture of its casing holds them.
enum class Swatch { kShell, kTrim, kFace, kHole, kRubber, kMetal, kSocket, kSign };

enum class Side { kFront, kBack, kRight, kLeft, kTop, kBottom };

// One slab on a side of a machine, as seen by who looks at that side.
struct Slab {
  double x = 0;  // its middle, from that of the side to the right and up
  double y = 0;
  double width = 0;
  double height = 0;
  double back = 0;  // where it begins and ends, outwards from the side's plane
  double front = 0;
  Swatch swatch = Swatch::kShell;
  double corner = 0;  // radius of its four corners; half the width makes a disc
  double edge = 0;    // cut off around its front
  double rim = 0;     // with a depth: how much of its front stands around a hollow
  double hollow = 0;  // the depth
};

// A machine in the making: the box that it fills and what stands in it.
class SlabModel {
 public:
  SlabModel(const Vector3D& middle, const Vector3D& size) : middle_(middle), size_(size) {}

  void Add(Side side, const Slab& slab);

  const ModelMesh& Mesh() const { return mesh_; }

 private:
  Vector3D middle_;
  Vector3D size_;
  ModelMesh mesh_;
};

}  // namespace kavel
