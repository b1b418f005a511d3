// Procedural 3D presets: a projector casing or a lens described by a few sizes in metres, from
// which meshes are built. Plain values; thread-safe.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace kavel {

// The "format" value of a procedural preset.
inline constexpr char kProceduralFormat[] = "kavel.procedural3d";

enum LensShape : std::int32_t { kLensStraight = 0, kLensBent90 = 1, kLensBent180 = 2 };

// l1 is the barrel's length from the body. A bent lens then runs sideways for l2, and one bent by
// 180 degrees runs back for l3. rotationDeg turns the bend about the first barrel.
//
// The defaults are those of a new Lens Generator object; presets have different defaults.
struct ProceduralLensGeometry {
  LensShape type = kLensStraight;
  double diameter = 0.1;
  double l1 = 0.2;
  double l2 = 0.2;
  double l3 = 0.15;
  double rotationDeg = 0;
  std::int32_t segments = 24;
  std::int32_t bend_segments = 1;

  friend bool operator==(const ProceduralLensGeometry&, const ProceduralLensGeometry&) = default;
};

struct ProceduralPreset {
  enum Kind : std::int32_t { kProjector = 0, kLens = 1 };

  Kind kind = kProjector;
  std::string name;
  double width = 0.8;
  double height = 0.4;
  double depth = 1.1;
  double offsetX = 0;
  double offsetY = 0;
  ProceduralLensGeometry lens = {.l1 = 0.05};

  friend bool operator==(const ProceduralPreset&, const ProceduralPreset&) = default;
};

// Returns "straight", "bent90" or "bent180"; "straight" for an unknown type.
const char* LensTypeName(LensShape type);

// Normalises an angle to [0, 360). Returns 0 if it is not finite.
double FullTurn(double degrees);

// Parses a preset's JSON text. If it is invalid, returns false with a message in `error` and leaves
// `preset` unchanged.
[[nodiscard]] bool ReadProceduralPreset(std::string_view text, ProceduralPreset& preset,
                                        std::string* error = nullptr);

// Serialises `preset` to JSON without validating it.
std::string WriteProceduralPreset(const ProceduralPreset& preset);

}  // namespace kavel
