/*
 * Translates casing sizes between JSON in metres and records in host units, which are centimetres.
 * Reading goes through LengthOr, which fills gaps with defaults, and the writing functions scale
 * back with the same member names. LensExitToJson also builds a temporary lens object to report
 * where the host places it. Angles are never scaled.
 */
#include "calculations/models/casing_json.h"

#include "calculations/calculation.h"
#include "calculations/models/mesh_probe.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/host_values.h"
#include "plugin/base/scene_objects.h"

namespace kavel {
namespace {

bool HasNumber(const Json& input, const char* key) {
  return input.contains(key) && input.at(key).is_number();
}

}  // namespace

double LengthOr(const Json& input, const char* key, double fallback) {
  // The fallback is already in centimetres and is not scaled: a "diameter" of 0.12 gives 12, a
  // missing one gives 10. Null or text counts as missing, but a zero is a number and is kept.
  return HasNumber(input, key) ? InputMetresAsCentimetres(input, key) : fallback;
}

LensPreset LensPresetFromJson(const Json& lens) {
  return {.Type = LensShape{JsonIntegerOr(lens, "type", 0)},
          .Diameter = LengthOr(lens, "diameter", 10),
          .L1 = LengthOr(lens, "l1", 5),
          .L2 = LengthOr(lens, "l2", 20),
          .L3 = LengthOr(lens, "l3", 15),
          .RotationDeg = HasNumber(lens, "rotation_deg") ? JsonNumberAt(lens, "rotation_deg") : 0};
}

CasingParametersCm CasingParametersFromJson(const Json& body, const Json& lens) {
  // The default depth is given in metres and scaled, the others directly in centimetres, so an
  // empty body becomes 80 by 40 by 110.
  return {.Body = {.Width = LengthOr(body, "width", 80),
                   .Height = LengthOr(body, "height", 40),
                   .Depth = LengthOr(body, "depth", 1.1 * kHostUnitsPerMetre),
                   .LensOffsetX = LengthOr(body, "lens_offset_x", 0),
                   .LensOffsetY = LengthOr(body, "lens_offset_y", 0)},
          .Lens = LensPresetFromJson(lens)};
}

Json CasingBodyToJson(const BodyPreset& body) {
  return {{"width", body.Width * kMetresPerHostUnit},
          {"height", body.Height * kMetresPerHostUnit},
          {"depth", body.Depth * kMetresPerHostUnit},
          {"lens_offset_x", body.LensOffsetX * kMetresPerHostUnit},
          {"lens_offset_y", body.LensOffsetY * kMetresPerHostUnit}};
}

Json CasingLensToJson(const LensPreset& lens) {
  return {{"type", static_cast<std::int32_t>(lens.Type)},
          {"diameter", lens.Diameter * kMetresPerHostUnit},
          {"l1", lens.L1 * kMetresPerHostUnit},
          {"l2", lens.L2 * kMetresPerHostUnit},
          {"l3", lens.L3 * kMetresPerHostUnit},
          {"rotation_deg", lens.RotationDeg}};
}

Json LensPlacementToJson(const host::Matrix& local) {
  // ModelDirectionToJson flips z, which on its own would change the handedness of the three axes.
  // Negating the third axis first restores it: an identity matrix gives (0, 0, 1) for
  // "lens_axis_z".
  return {{"lens_origin", ModelPointToJson(local.off)},
          {"lens_axis_x", ModelDirectionToJson(local.v1)},
          {"lens_axis_y", ModelDirectionToJson(local.v2)},
          {"lens_axis_z", ModelDirectionToJson(-local.v3)}};
}

Json LensExitToJson(const CasingParametersCm& casing, const LensExitFrame& exit) {
  Json form = {{"cx", exit.Cx * kMetresPerHostUnit},
               {"cy", exit.Cy * kMetresPerHostUnit},
               {"roll_rad", exit.RollRad},
               {"l1_eff", exit.L1Eff * kMetresPerHostUnit},
               {"lens_exit", ModelPointToJson(ToHostVector(exit.LensExit))},
               {"proj_dir", ModelDirectionToJson(ToHostVector(exit.ExitDir))}};
  // Without a lens object the form simply lacks the four placement members. The object is released
  // at the end of this block, so its matrix is turned into JSON inside it.
  if (const host::Owned<host::BaseObject> lens = MakeLensGeneratorObject(casing, exit, {})) {
    form.update(LensPlacementToJson(lens->GetMl()));
  }
  return form;
}

}  // namespace kavel
