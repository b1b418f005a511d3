// The data sheet of a projector with a lens, as shown by sheets and gadgets. Thread-safe.
#pragma once

#include <cstdint>
#include <string>

#include "engine/catalogue/projector_database.h"

namespace kavel {

// A copy that may outlive the catalogue. -1 marks an unknown value; lengths are in metres.
struct ProjectorSpec {
  bool Found = false;
  std::int32_t IdProjector = 0;
  std::string BrandLabel;
  std::string SerieLabel;
  std::string Label;
  std::string Ref;
  std::string Model3DName;
  std::string DisplayName;
  std::string ChipTechnologyLabel;
  std::string LampTypeLabel;
  std::int32_t MatrixH = 0;
  std::int32_t MatrixV = 0;
  bool HasQuadPixelDrive = false;
  bool QuadPixelActive = false;
  std::int32_t EffectiveMatrixH = 0;  // includes quad-pixel drive when active
  std::int32_t EffectiveMatrixV = 0;
  std::int32_t QuadMatrixH = 0;  // 0 when the projector has no quad-pixel drive
  std::int32_t QuadMatrixV = 0;
  double ImageRatioH = 0;
  double ImageRatioV = 0;
  double ChipSizeD = -1;
  double ChipSizeL = -1;
  double RefreshRate = -1;
  std::int32_t ContrastRatio = -1;
  double LumensNormalISO = -1;
  double LumensNormalANSI = -1;
  double LumensEcoISO = -1;
  double LumensEcoANSI = -1;
  double Lumens = 0;  // the first known of the two normal-power ratings
  double Width = 0;
  double Height = 0;
  double Depth = 0;
  double Weight = -1;
  std::string ChassisColorLabel;
  std::string LensMountingLabel;
  double PowerNormal220 = -1;
  double PowerEco220 = -1;
  double PowerStrike220 = -1;
  double VInclination = -1;
  double HInclination = -1;
  std::int32_t StackMaxWNF = 0;
  double StackHeightWNF = -1;

  bool LensFound = false;
  std::int32_t IdLens = 0;
  std::string LensDisplayName;
  std::string LensLabel;
  std::string LensRef;
  std::string LensModel3DName;
  std::string LensTypeLabel;
  double MinFValue = 0;
  double MaxFValue = 0;
  double LensWeight = -1;

  bool RelationFound = false;
  double CommercialRatioMin = 0;  // sorted, even if the catalogue has them reversed
  double CommercialRatioMax = 0;
  double RatioMin = 0.01;  // the same range, clamped to be positive
  double RatioMax = 0.01;
  double LuminosityLossW = -1;
  double LuminosityLossT = -1;
};

// `Found` is false if the catalogue lacks the projector. A lens id of 0 or less omits the lens; an
// unknown lens may still have a relation.
ProjectorSpec BuildProjectorSpec(const ProjectorDatabase& database, std::int32_t projector,
                                 std::int32_t lens, bool quad_pixel_wanted);

}  // namespace kavel
