// Closed slabs, the building blocks of the projector models. Lengths are in metres; the projector
// faces +z, y is up.
#pragma once

#include "engine/geometry/model_mesh.h"
#include "engine/math/vector3d.h"

namespace kavel {

// A projector's colours, in the order in which they appear in the casing texture.
enum class Swatch { kShell, kTrim, kFace, kHole, kRubber, kMetal, kSocket, kSign };

enum class Side { kFront, kBack, kRight, kLeft, kTop, kBottom };

// A slab on one side of a projector, in the coordinates of someone facing that side.
struct Slab {
  double x = 0;  // centre, relative to the side's centre; x is right, y is up
  double y = 0;
  double width = 0;
  double height = 0;
  double back = 0;  // extent along the side's outward normal
  double front = 0;
  Swatch swatch = Swatch::kShell;
  double corner = 0;  // corner radius; half the width makes a disc
  double edge = 0;    // chamfer around the front face
  double rim = 0;     // width of the rim around the recess
  double hollow = 0;  // depth of the recess
};

// A projector model under construction: its bounding box and the slabs added so far.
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
