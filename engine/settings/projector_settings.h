// What is known of a projector of the catalogue with its lens, frame and accessories: one record,
// filled once for each change and then read by everyone. Copies share the meshes. Plain values;
// safe on any thread.
//
// Lengths are centimetres and z is the host's, the other way round than in the 3D models, unless a
// field says otherwise. -1 stands for a figure that is not published.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/catalogue/accessories.h"
#include "engine/catalogue/materials.h"
#include "engine/catalogue/stack_frames.h"
#include "engine/geometry/mesh_arrays.h"
#include "engine/math/vector3d.h"
#include "engine/pictures/colour_ramp.h"
#include "engine/settings/casing_parameters.h"

namespace kavel {

// Image height / width; that of 1920 x 1080 when a size is not above 0.
constexpr double MatrixAspect(std::int32_t width, std::int32_t height) {
  return width > 0 && height > 0 ? static_cast<double>(height) / width : 0.5625;
}

// Meshes and face groups are shared and never null: where there is none, this empty one stands.
template <class T>
std::shared_ptr<const T> SharedNone() {
  static const T none;
  return {std::shared_ptr<const T>(), &none};
}

using SharedMesh = std::shared_ptr<const MeshArrays>;
using SharedFaceGroups = std::shared_ptr<const std::vector<FaceGroup>>;

// An accessory on the projector.
struct ModelPart {
  std::int32_t IdAccessory = 0;
  std::string Label;
  ConflictKind ConflictType = kNoConflict;
  std::int32_t IdPbrMaterial = 0;
  bool HasMesh = false;  // the catalogue has one, loaded or not
  SharedMesh Mesh = SharedNone<MeshArrays>();
};

struct ProjectorSettings {
  bool FromDatabase = false;  // false: the catalogue does not know the projector
  bool HasRelation = false;   // the lens fits; only then do the fields of the lens hold
  std::int32_t IdProjector = 0;
  std::int32_t IdLens = 0;

  // Materials by their catalogue ids; 0 for none. Groups are there for meshes alone.
  std::int32_t BodyMaterialId = 0;
  std::int32_t LensMaterialId = 0;
  SharedFaceGroups BodyFaceGroups = SharedNone<std::vector<FaceGroup>>();
  SharedFaceGroups LensFaceGroups = SharedNone<std::vector<FaceGroup>>();
  Rgb MaterialColour = {1, 1, 1};  // tints the materials

  std::int32_t MatrixH = 1920;
  std::int32_t MatrixV = 1080;
  std::int32_t ImageRatioH = 0;  // 0 when it is not published
  std::int32_t ImageRatioV = 0;
  bool HasQuadPixelDrive = false;

  Vector3D BodySize = {80, 40, 110};
  bool HasBodyCenter = false;
  Vector3D BodyCenter;
  bool HasBodyBase = false;
  Vector3D BodyBase;  // the middle of the underside
  bool HasBodyMesh = false;
  SharedMesh BodyMesh = SharedNone<MeshArrays>();

  double Lumens = 5000;
  double LuminosityLossW = -1;  // per cent, at the wide and the tele end of the lens
  double LuminosityLossT = -1;

  std::int32_t StackMaxWNF = 0;  // without a frame, as is the height
  double StackHeightWNF = -1;    // metres
  bool HasFrame = false;         // a stacking frame of the catalogue; only then do its fields hold
  std::int32_t FrameIdAccessory = 0;
  std::string FrameLabel;
  std::int32_t FrameIdFrameType = 0;
  std::int32_t FrameStackMaxTableMount = -1;
  std::int32_t FrameStackMaxCeilingMount = -1;
  double FrameStackHeight = -1;  // metres
  double FrameWeight = -1;
  ConflictKind FrameConflictType = kNoConflict;
  std::int32_t FrameMaterialId = 0;
  bool FrameHasMesh = false;
  SharedMesh FrameMesh = SharedNone<MeshArrays>();
  Vector3D FrameSize;

  std::vector<ModelPart> Caps;  // lens caps, which mount themselves
  bool HasHandAccessory = false;
  ModelPart HandAccessory;
  std::vector<ClashingAccessory> Clashing;  // with the lens

  double Weight = -1;          // kilograms
  double PowerNormal220 = -1;  // watts

  double ThrowRatioMin = 0.8;
  double ThrowRatioMax = 1.5;
  double ShiftHMin = -1;  // lens shifts that the projector object may hold
  double ShiftHMax = 1;
  double ShiftVMin = -1;
  double ShiftVMax = 1;
  std::string FormulaRatioLWSW;
  std::string FormulaRatioLTSW;
  std::string FormulaRatioLWL;
  std::string FormulaRatioLTL;
  double CenterLensX = 0;
  double CenterLensY = 0;

  bool HasMeshShift = false;
  Vector3D MeshShift;  // brings the lens's exit to the origin
  bool HasProjDir = false;
  Vector3D ProjDir = {0, 0, 1};
  bool HasLensGeometry = false;
  double LensDiameter = 10;
  double LensProtrusion = 5;

  // A casing built from a procedural preset in place of a mesh.
  bool HasProceduralBody = false;
  bool HasProceduralLens = false;
  bool BuildLens = false;
  BodyPreset CasingBody = {80, 40, 110};
  LensPreset CasingLens = {.Diameter = 10, .L1 = 5, .L2 = 20, .L3 = 15};
  LensExitFrame CasingExit;
  Vector3D Mount;          // where the built parts sit on the model
  Vector3D BodyBoxOrigin;  // the middle of the lens face
  Vector3D BasePivot = {0, -20, 55};

  bool FallbackLens = true;  // nothing is known of the lens; this plain one stands in
  BodyPreset FallbackBody = {80, 40, 110};
  LensPreset FallbackLensParams = {.Diameter = 10, .L1 = 5, .L2 = 20, .L3 = 15};
  bool HasLensMesh = false;
  SharedMesh LensMesh = SharedNone<MeshArrays>();

  std::vector<Point2> ImageCirclePoints;  // the outline that pictures stay in, in image widths
  double Aspect = MatrixAspect(1920, 1080);
};

}  // namespace kavel
