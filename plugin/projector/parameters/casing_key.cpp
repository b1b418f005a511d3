/*
 * Turns a custom projector's parameters into a casing key, stores that key as a flag and three
 * vectors, and compares keys. The current and the stored key are both built by KeyOf, so
 * StoreCasingKey has to pack the vectors in the order that KeyOf unpacks.
 */
#include "plugin/projector/parameters/casing_key.h"

#include "engine/presets/procedural_preset.h"
#include "plugin/projector/parameters/values.h"

namespace kavel {
namespace {

// The third component of `lens` is the diameter, not a depth.
CasingKey KeyOf(const host::Vector& body, const host::Vector& lens, const host::Vector& colour) {
  return {.width = body.x,
          .height = body.y,
          .depth = body.z,
          .lens_x = lens.x,
          .lens_y = lens.y,
          .lens_diameter = lens.z,
          .colour = colour};
}

}  // namespace

// A lens size of zero or less falls back to kUsualLens, so a missing diameter becomes 10 cm. The
// offsets have no such fallback.
CasingParametersCm ReadCustomCasing(const host::BaseContainer& data) {
  const host::Vector size = CustomBodySize(data);
  return {.Body = {size.x, size.y, size.z, Get(data, CUSTOM_LENS_OFFSET_X),
                   Get(data, CUSTOM_LENS_OFFSET_Y)},
          .Lens = {.Type = LensShape{Get(data, CUSTOM_LENS_TYPE)},
                   .Diameter = PositiveOr(data, CUSTOM_LENS_DIAMETER, kUsualLens.Diameter),
                   .L1 = PositiveOr(data, CUSTOM_LENS_L1, kUsualLens.L1),
                   .L2 = PositiveOr(data, CUSTOM_LENS_L2, kUsualLens.L2),
                   .L3 = PositiveOr(data, CUSTOM_LENS_L3, kUsualLens.L3),
                   .RotationDeg = FullTurn(Get(data, CUSTOM_LENS_ROTATION))}};
}

CasingKey ReadCasingKey(const host::BaseContainer& data) {
  const CasingParametersCm casing = ReadCustomCasing(data);
  // The key takes the centre of the computed exit instead of the raw offsets, so offsets that lead
  // to the same exit share a key.
  const LensExitFrame exit = ScaledLensExitCm(casing);
  return KeyOf(CustomBodySize(data), {exit.Cx, exit.Cy, casing.Lens.Diameter},
               Get(data, PROJECTOR_BODY_COLOUR));
}

std::optional<CasingKey> ReadStoredCasingKey(const host::BaseContainer& data) {
  const host::Vector body = Get(data, CASING_KEY_BODY);
  // A body without volume counts as no key, even when the flag is set.
  const bool usable = Get(data, CASING_KEY_STORED) && body.x > 0 && body.y > 0 && body.z > 0;
  if (!usable) return std::nullopt;
  return KeyOf(body, Get(data, CASING_KEY_LENS), Get(data, CASING_KEY_COLOUR));
}

void StoreCasingKey(host::BaseContainer& data, const CasingKey& key) {
  Set(data, CASING_KEY_STORED, true);
  Set(data, CASING_KEY_BODY, {key.width, key.height, key.depth});
  Set(data, CASING_KEY_LENS, {key.lens_x, key.lens_y, key.lens_diameter});
  Set(data, CASING_KEY_COLOUR, key.colour);
}

// Differences that do not show in the material's name do not count.
bool SameCasingKey(const CasingKey& a, const CasingKey& b) {
  return CasingMaterialName(a) == CasingMaterialName(b);
}

}  // namespace kavel
