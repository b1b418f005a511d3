#include "engine/geometry/frame_mesh.h"

#include <algorithm>
#include <array>
#include <bit>
#include <utility>

#include "engine/geometry/poly_mesh.h"
#include "engine/math/finite.h"

namespace kavel {
namespace {

constexpr int kCorners = 8;
constexpr int kCornerPoints = 42;

// A frame's corner block, in bar thicknesses measured inwards from the box's corner. It has three
// stubs, one along each axis. A bar's cross-section is a chamfered square.
constexpr double kCut = 0.108;
constexpr double kRest = 1 - kCut;
constexpr double kStub = 3.5;
constexpr double kCornerBlock[kCornerPoints][3] = {
    {kStub, kRest, 0}, {kStub, 1, kCut},  {kStub, 0, kCut},  {kStub, kCut, 0},  {kStub, kCut, 1},
    {kStub, 0, kRest}, {kStub, 1, kRest}, {kStub, kRest, 1}, {kCut, 1, kStub},  {0, kRest, kStub},
    {0, kCut, kStub},  {kCut, 0, kStub},  {1, kRest, kStub}, {kRest, 1, kStub}, {kRest, 0, kStub},
    {1, kCut, kStub},  {0, kCut, kCut},   {kCut, kCut, 0},   {kCut, 0, kCut},   {0, kRest, kCut},
    {kRest, 1, 1},     {1, 1, kRest},     {1, kRest, 1},     {0, kStub, kCut},  {kCut, kStub, 0},
    {0, kCut, kRest},  {kCut, 0, kRest},  {kRest, kStub, 0}, {1, kStub, kCut},  {kCut, 1, 1},
    {kRest, kCut, 0},  {0, kRest, kRest}, {kCut, kRest, 0},  {1, kStub, kRest}, {kRest, kStub, 1},
    {kRest, 0, kCut},  {kRest, 0, kRest}, {kRest, kRest, 0}, {1, kCut, 1},      {kCut, kStub, 1},
    {0, kStub, kRest}, {1, 1, kCut}};

// The winding is outward for corners with an even number of mirrored axes.
constexpr PolyMesh::Face kCornerFaces[] = {
    {32, 37, 27, 24}, {41, 21, 33, 28}, {20, 29, 39, 34}, {31, 19, 23, 40}, {37, 32, 17, 30},
    {26, 36, 35, 18}, {35, 36, 5, 2},   {22, 12, 13, 20}, {21, 41, 1, 6},   {22, 38, 15, 12},
    {19, 31, 25, 16}, {25, 31, 9, 10},  {29, 20, 13, 8},  {11, 14, 36, 26}, {37, 30, 3, 0},
    {15, 38, 36, 14}, {38, 22, 7, 4},   {21, 6, 7, 22},   {20, 21, 22, 22}, {9, 31, 29, 8},
    {16, 25, 26, 18}, {25, 10, 11, 26}, {18, 17, 16, 16}, {27, 37, 41, 28}, {32, 24, 23, 19},
    {33, 21, 20, 34}, {39, 29, 31, 40}, {30, 17, 18, 35}, {5, 36, 38, 4},   {35, 2, 3, 30},
    {17, 32, 19, 16}, {1, 41, 37, 0}};

// The ends of the stubs along x, y and z, as rings of the block's points.
constexpr int kStubEnds[3][8] = {
    {5, 2, 3, 0, 1, 6, 7, 4}, {27, 24, 23, 40, 39, 34, 33, 28}, {12, 13, 8, 9, 10, 11, 14, 15}};

// Bits 0, 1 and 2 of a corner index are set if x, y and z are negative.
bool IsMirrored(int corner) {
  return std::popcount(static_cast<unsigned>(corner)) % 2 != 0;
}

class FrameBuilder {
 public:
  FrameBuilder(const std::array<double, 3>& size, double thickness) : thickness_(thickness) {
    for (int axis = 0; axis < 3; ++axis) {
      half_[axis] = size[axis] / 2;
      stub_end_[axis] = std::max(0.0, half_[axis] - kStub * thickness);
    }
  }

  PolyMesh Build() {
    for (int corner = 0; corner < kCorners; ++corner) AppendCorner(corner);
    for (int corner = 0; corner < kCorners; ++corner) AppendCornerFaces(corner);
    for (int axis = 0; axis < 3; ++axis) {
      if (!IsClosed(axis)) AppendBars(axis);
    }
    return std::move(polys_);
  }

 private:
  // If a side is too short for a bar, the stubs of its two corners meet in the middle.
  bool IsClosed(int axis) const { return stub_end_[axis] == 0; }

  Vector3D PointOf(int corner, int point) const {
    std::array<double, 3> p;
    for (int axis = 0; axis < 3; ++axis) {
      const double inwards = kCornerBlock[point][axis];
      p[axis] = inwards == kStub ? stub_end_[axis] : half_[axis] - thickness_ * inwards;
      if (corner >> axis & 1) p[axis] = -p[axis];
    }
    return {p[0], p[1], p[2]};
  }

  // Returns the corner that owns a point shared by two meeting stubs.
  int OwnerOf(int corner, int point) const {
    for (int axis = 0; axis < 3; ++axis) {
      if (IsClosed(axis) && kCornerBlock[point][axis] == kStub) return corner & ~(1 << axis);
    }
    return corner;
  }

  void AppendCorner(int corner) {
    for (int point = 0; point < kCornerPoints; ++point) {
      const int owner = OwnerOf(corner, point);
      index_[corner][point] = owner == corner ? polys_.NextIndex() : index_[owner][point];
      if (owner == corner) polys_.points.push_back(PointOf(corner, point));
    }
  }

  void AppendCornerFaces(int corner) {
    const auto& index = index_[corner];
    for (const auto& [a, b, c, d] : kCornerFaces) {
      if (!IsMirrored(corner)) {
        polys_.faces.push_back({index[a], index[b], index[c], index[d]});
      } else if (c == d) {
        polys_.faces.push_back({index[c], index[b], index[a], index[a]});
      } else {
        polys_.faces.push_back({index[d], index[c], index[b], index[a]});
      }
    }
  }

  void AppendBars(int axis) {
    for (int corner = 0; corner < kCorners; ++corner) {
      if (corner >> axis & 1) continue;
      const auto& near = index_[corner];
      const auto& far = index_[corner | 1 << axis];
      for (int i = 0; i < 8; ++i) {
        const int a = kStubEnds[axis][i];
        const int b = kStubEnds[axis][(i + 1) % 8];
        polys_.faces.push_back(IsMirrored(corner)
                                   ? PolyMesh::Face{far[b], far[a], near[a], near[b]}
                                   : PolyMesh::Face{near[b], near[a], far[a], far[b]});
      }
    }
  }

  const double thickness_;
  std::array<double, 3> half_;
  std::array<double, 3> stub_end_;
  std::int32_t index_[kCorners][kCornerPoints];
  PolyMesh polys_;
};

}  // namespace

FrameBuildResult BuildFrameGeometry(const FrameGeometry& frame) {
  FrameBuildResult result;
  if (!IsLength(frame.width) || !IsLength(frame.height) || !IsLength(frame.depth)) return result;
  const double smallest = std::min({frame.width, frame.height, frame.depth});
  const bool fits = frame.tube > 0 && frame.tube < smallest / 2;
  FrameBuilder builder({frame.width, frame.height, frame.depth}, fits ? frame.tube : smallest / 4);
  result.mesh = FinishProceduralMesh(builder.Build(), 1);
  result.ok = true;
  return result;
}

}  // namespace kavel
