// Everything known about a catalogue projector with its lens, frame and accessories. Filled once
// per change, then read-only. Copies share the meshes. Plain values; thread-safe.
//
// Unless a field says otherwise, lengths are in centimetres and z follows the host's convention,
// opposite to the 3D models. -1 marks an unpublished value.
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

// Returns height / width, or that of 1920 x 1080 if either size is not positive.
constexpr double MatrixAspect(std::int32_t width, std::int32_t height) {
  return width > 0 && height > 0 ? static_cast<double>(height) / width : 0.5625;
}

// Shared meshes and face groups are never null; missing ones point to this empty instance.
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
  bool HasMesh = false;  // the catalogue has a mesh, whether or not it is loaded
  SharedMesh Mesh = SharedNone<MeshArrays>();
};

struct ProjectorSettings {
  bool FromDatabase = false;  // false if the projector is not in the catalogue
  bool HasRelation = false;   // the lens fits; the lens fields are valid only if set
  std::int32_t IdProjector = 0;
  std::int32_t IdLens = 0;

  // Catalogue material ids; 0 for none. Face groups exist only for meshes.
  std::int32_t BodyMaterialId = 0;
  std::int32_t LensMaterialId = 0;
  SharedFaceGroups BodyFaceGroups = SharedNone<std::vector<FaceGroup>>();
  SharedFaceGroups LensFaceGroups = SharedNone<std::vector<FaceGroup>>();
  Rgb MaterialColour = {1, 1, 1};  // tints the materials

  std::int32_t MatrixH = 1920;
  std::int32_t MatrixV = 1080;
  std::int32_t ImageRatioH = 0;  // 0 if not published
  std::int32_t ImageRatioV = 0;
  bool HasQuadPixelDrive = false;

  Vector3D BodySize = {80, 40, 110};
  bool HasBodyCenter = false;
  Vector3D BodyCenter;
  bool HasBodyBase = false;
  Vector3D BodyBase;  // centre of the bottom face
  bool HasBodyMesh = false;
  SharedMesh BodyMesh = SharedNone<MeshArrays>();

  double Lumens = 5000;
  double LuminosityLossW = -1;  // percent, at the wide and the tele end of the lens
  double LuminosityLossT = -1;

  std::int32_t StackMaxWNF = 0;  // this and the height apply without a frame
  double StackHeightWNF = -1;    // metres
  bool HasFrame = false;         // has a catalogue frame; the frame fields are valid only if set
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

  std::vector<ModelPart> Caps;  // lens caps, mounted automatically
  bool HasHandAccessory = false;
  ModelPart HandAccessory;
  std::vector<ClashingAccessory> Clashing;  // accessories that clash with the lens

  double Weight = -1;          // kilograms
  double PowerNormal220 = -1;  // watts

  double ThrowRatioMin = 0.8;
  double ThrowRatioMax = 1.5;
  double ShiftHMin = -1;  // allowed range of the object's lens shift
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
  Vector3D MeshShift;  // moves the lens exit to the origin
  bool HasProjDir = false;
  Vector3D ProjDir = {0, 0, 1};
  bool HasLensGeometry = false;
  double LensDiameter = 10;
  double LensProtrusion = 5;

  // A casing built from a procedural preset instead of a mesh.
  bool HasProceduralBody = false;
  bool HasProceduralLens = false;
  bool BuildLens = false;
  BodyPreset CasingBody = {80, 40, 110};
  LensPreset CasingLens = {.Diameter = 10, .L1 = 5, .L2 = 20, .L3 = 15};
  LensExitFrame CasingExit;
  Vector3D Mount;          // where the procedural parts attach to the model
  Vector3D BodyBoxOrigin;  // centre of the lens face
  Vector3D BasePivot = {0, -20, 55};

  bool FallbackLens = true;  // the lens is unknown; a plain one is substituted
  BodyPreset FallbackBody = {80, 40, 110};
  LensPreset FallbackLensParams = {.Diameter = 10, .L1 = 5, .L2 = 20, .L3 = 15};
  bool HasLensMesh = false;
  SharedMesh LensMesh = SharedNone<MeshArrays>();

  // Outline that the picture must stay inside, in image widths.
  std::vector<Point2> ImageCirclePoints;
  double Aspect = MatrixAspect(1920, 1080);
};

}  // namespace kavel
