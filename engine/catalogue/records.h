// The projector catalogue's rows: one plain struct per table, with fields named after the columns.
// An id of 0 means no row; -1 means an unknown value.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/vector3d.h"

namespace kavel {

// Brands, ChassisColor, LensMounting, ChipTechnology, LampType, LensType, AccessoryType, FrameType.
struct LookupRow {
  std::int32_t Id = 0;
  std::string Label;
};

struct SerieRow {
  std::int32_t IdSerie = 0;
  std::int32_t IdBrand = 0;
  std::string Label;
};

struct ProjectorRow {
  std::int32_t IdProjector = 0;
  std::int32_t IdBrand = 0;
  std::string Label;
  std::string Ref;
  std::int32_t MatrixH = 0;
  std::int32_t MatrixV = 0;
  double Width = 0;  // metres, as are height and depth
  double Height = 0;
  double Depth = 0;
  std::string Model3DName;
  std::int32_t StackMaxWNF = 0;  // the most units in a pile without a frame
  double StackHeightWNF = -1;    // their pitch, in metres
  std::string IdChipTechnology;  // a string; convert with SpecParseId
  double ChipSizeD = -1;
  double ChipSizeL = -1;
  std::string IdLampType;  // a string; convert with SpecParseId
  double LumensNormalISO = -1;
  double LumensNormalANSI = -1;
  double LumensEcoISO = -1;
  double LumensEcoANSI = -1;
  double ImageRatioH = 0;
  double ImageRatioV = 0;
  double Weight = -1;          // kilograms
  double PowerNormal220 = -1;  // watts at 220 V, as are the other powers
  double PowerEco220 = -1;
  bool HasQuadPixelDrive = false;
  std::int32_t IdPbrMaterial = 0;
  double RefreshRate = -1;  // hertz
  std::int32_t ContrastRatio = -1;
  double VInclination = -1;  // permitted inclination, in degrees
  double HInclination = -1;
  double PowerStrike220 = -1;
  std::int32_t IdChassisColor = 0;
  std::int32_t IdLensMounting = 0;
  std::int32_t IdSerie = 0;
};

struct LensRow {
  std::int32_t IdLens = 0;
  std::string Ref;
  std::string Label;
  std::string Model3DName;
  std::int32_t IdBrand = 0;
  double Weight = -1;
  std::int32_t IdPbrMaterial = 0;
  std::int32_t IdLensType = 0;
  double MinFValue = 0;
  double MaxFValue = 0;
  double LuminosityLoss = 0;  // percent; the single loss value of older catalogues
};

// A lens that fits a projector. Losses are percentages at the wide and the tele end.
struct RelationRow {
  std::int32_t IdProjector = 0;
  std::int32_t IdLens = 0;
  double CommercialRatioMin = 0;
  double CommercialRatioMax = 0;
  // Throw-ratio formulas for the wide (LW) and the tele (LT) end, in terms of the image width (SW)
  // or the throw distance (L); see engine/optics/formula.h.
  std::string FormulaRatioLWSW;
  std::string FormulaRatioLTSW;
  std::string FormulaRatioLWL;
  std::string FormulaRatioLTL;
  std::string ImageCirclePolygon;         // JSON: [{"x": 0, "y": 0}, ...]
  std::vector<Point2> ImageCirclePoints;  // the parsed polygon, in image widths
  bool IsDefault = false;
  double CenterLensX = 0;
  double CenterLensY = 0;
  std::int32_t PriorityLensesRange = 0;  // the lens's rank; smaller is preferred
  double LuminosityLossW = -1;
  double LuminosityLossT = -1;
};

struct AccessoryRow {
  std::int32_t IdAccessory = 0;
  std::string Label;
  std::string Ref;
  std::int32_t IdAccessoryType = 0;
  std::int32_t IdBrand = 0;
  std::string Model3DName;
  std::int32_t IdPbrMaterial = 0;
  double Weight = -1;
};

struct RelationAccessoryRow {
  std::int32_t IdProjector = 0;
  std::int32_t IdLens = 0;
  std::int32_t IdAccessory = 0;
};

struct ProjectorAccessoryRow {
  std::int32_t IdProjector = 0;
  std::int32_t IdAccessory = 0;
};

struct AccessoryFrameRow {
  std::int32_t IdAccessory = 0;
  std::int32_t IdFrameType = 0;
  std::int32_t StackMaxTableMount = -1;
  std::int32_t StackMaxCeilingMount = -1;
  double StackHeight = -1;  // metres
};

// Whether an accessory is shadowed by a lens or collides with it.
enum ConflictKind : std::int32_t { kNoConflict = 0, kShadowed = 1, kCollides = 2 };

struct RelationAccessoryConflictRow {
  std::int32_t IdProjector = 0;
  std::int32_t IdLens = 0;
  std::int32_t IdAccessory = 0;
  std::int32_t ConflictType = kNoConflict;
};

// Texture ids refer to rows that are loaded on demand.
struct PbrMaterialRow {
  std::int32_t IdPbrMaterial = 0;
  std::string Label;
  std::int32_t AlbedoTextureId = 0;
  std::string AlbedoColor;
  std::int32_t NormalTextureId = 0;
  std::int32_t RoughnessTextureId = 0;
  double RoughnessValue = -1;
  std::int32_t MetalnessTextureId = 0;
  double MetalnessValue = -1;
  std::int32_t OcclusionTextureId = 0;
  std::int32_t EmissiveTextureId = 0;
  std::string EmissiveColor;
  double EmissiveIntensity = 1.0;
};

struct Model3DMaterialRow {
  std::string Model3DName;
  std::int32_t SlotIndex = 0;
  std::string SlotName;
  std::int32_t IdPbrMaterial = 0;
  std::int32_t IdPbrMaterialOn = 0;  // used instead while the lamp is on
};

// The supported major version. All of its minor versions are readable.
inline constexpr std::int32_t kReadableSchema = 1;

struct SchemaVersion {
  std::int32_t major = 1;
  std::int32_t minor = 0;

  friend bool operator==(const SchemaVersion&, const SchemaVersion&) = default;
};

// Parses a leading version such as "1.12". Returns 1.0 if there is no valid one.
SchemaVersion ParseSchemaVersion(std::string_view text);
std::string FormatSchemaVersion(SchemaVersion version);

// Parses an id made of digits only that fits an int32. Returns 0 for anything else.
std::int32_t SpecParseId(std::string_view text);

}  // namespace kavel
