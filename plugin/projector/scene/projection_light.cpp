/*
 * Makes and aims the lights that stand for a projector's beam: a standard rectangular spot, and a
 * Redshift spot that carries an image. The standard light gets its fixed settings when it is
 * allocated, may then be given an exclusion list, and is fitted to the beam and the picture last.
 * The Redshift light copies its exclusions from the standard one, so that list has to be set
 * first. Both get their matrix from the same helper, which gives them the same fixed offset.
 */
#include "plugin/projector/scene/projection_light.h"

#include <cmath>
#include <numbers>

#include "engine/beam/projection_light.h"
#include "host/scene/light.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/node_bits.h"
#include "plugin/base/scene_walk.h"

namespace kavel {
namespace {

// Just off the apex of the gate box, so that the light does not lie on its faces.
constexpr host::Vector kLampPosition = {0, 0, -0.00001};

// Diffuse light, specular light, shadows, and the object's children.
constexpr std::int32_t kExcludeEverything = 15;

constexpr std::int32_t kRedshiftSpot = 2;
constexpr std::int32_t kRedshiftNoDecay = 1;

// Takes the tangent of half the opening: a tangent of 1 gives 2 * atan(1), a right angle.
double FullAngle(double half_angle_tangent) {
  return 2 * std::atan(half_angle_tangent);
}

host::Matrix LampMatrix(const BeamFrame& beam) {
  host::Matrix matrix = BeamFrameToAimMatrix(beam);
  matrix.off = kLampPosition;
  return matrix;
}

}  // namespace

host::Owned<host::BaseObject> MakeProjectionLight() {
  host::Owned<host::BaseObject> light = host::BaseObject::Alloc(host::Olight);
  if (light == nullptr) return nullptr;
  light->SetName(kProjectionLightName);
  light->SetParameter(host::LIGHT_TYPE, host::LIGHT_TYPE_RECTANGULAR_SPOT);
  light->SetParameter(host::LIGHT_SHADOWTYPE, host::LIGHT_SHADOW_HARD);
  light->SetEditorMode(host::MODE_ON);
  light->SetRenderMode(host::MODE_ON);
  light->SetRelPos(kLampPosition);
  return light;
}

// With nothing to exclude the result is nil instead of an empty list, which ExcludeFromLight takes
// as a sign to leave the light as it is.
host::GeData ExclusionList(std::span<const host::BaseObject* const> objects) {
  host::InExcludeData list;
  for (const host::BaseObject* object : objects) list.InsertObject(object, kExcludeEverything);
  return list.GetObjectCount() > 0 ? list.ToData() : host::GeData();
}

void ExcludeFromLight(host::BaseObject& light, const host::GeData& list) {
  if (list.IsNil()) return;
  light.SetParameter(host::LIGHT_EXCLUSION_LIST, list);
  light.SetParameter(host::LIGHT_EXCLUSION_MODE, host::kListExcludes);
}

void FitProjectionLight(host::BaseObject& light, const BeamFrame& beam,
                        const ProjectionParams& picture, double brightness) {
  const TiltedConeFrame cone = FitTiltedConeFrame(picture);
  // The cone's axes are given relative to the beam, with x to its right, y up and z forward. This
  // turns them into the space in which the beam itself is given.
  const auto along_beam = [&beam](const Vector3D& axis) {
    return axis.x * beam.right + axis.y * beam.up + axis.z * beam.forward;
  };
  light.SetMl(LampMatrix(
      {.forward = along_beam(cone.z), .right = along_beam(cone.x), .up = along_beam(cone.y)}));
  light.SetParameter(host::LIGHT_OUTER_ANGLE, FullAngle(cone.max_u));
  // Equal to the outer angle, so that the light keeps its full strength up to the edge of the
  // picture.
  light.SetParameter(host::LIGHT_INNER_ANGLE, FullAngle(cone.max_u));
  // A ratio of tangents, not of angles: extents of 0.5 and 0.25 give 0.5.
  light.SetParameter(host::LIGHT_ASPECT, cone.max_v / cone.max_u);
  light.SetParameter(host::LIGHT_BRIGHTNESS, brightness);
}

host::Owned<host::BaseObject> MakeGoboLight(const host::BaseObject& light, const BeamFrame& beam,
                                            double cone_tangent, double brightness,
                                            const host::String& image) {
  host::Owned<host::BaseObject> gobo = host::BaseObject::Alloc(host::Oredshiftlight);
  if (gobo == nullptr) return nullptr;
  gobo->SetName("ProjectionLight Redshift");
  gobo->SetParameter(host::REDSHIFT_LIGHT_TYPE, kRedshiftSpot);
  gobo->SetParameter(host::REDSHIFT_LIGHT_CONE_ANGLE, FullAngle(cone_tangent));
  gobo->SetParameter(host::REDSHIFT_LIGHT_FALLOFF_ANGLE, 0.0);
  gobo->SetParameter(host::REDSHIFT_LIGHT_DECAY, kRedshiftNoDecay);
  gobo->SetParameter(host::REDSHIFT_LIGHT_INTENSITY, std::numbers::pi * brightness);
  gobo->SetParameter({host::REDSHIFT_LIGHT_TEXTURE, host::TEXTURE_PATH_FILE},
                     host::Filename(image.Utf8()));
  if (host::GeData list; light.GetParameter(host::LIGHT_EXCLUSION_LIST, list)) {
    gobo->SetParameter(host::REDSHIFT_LIGHT_EXCLUSION_LIST, list);
    gobo->SetParameter(host::REDSHIFT_LIGHT_EXCLUSION_MODE, host::kListExcludes);
  }
  // Uses the beam's own axes without the tilt that FitProjectionLight adds, so `cone_tangent` has
  // to be measured around the untilted beam.
  gobo->SetMl(LampMatrix(beam));
  gobo->SetEditorMode(host::MODE_OFF);
  return gobo;
}

// Finds the lights by their exact name. The Redshift light has a longer one and is passed over;
// its editor mode is off already.
void HideProjectionLights(host::BaseObject* first) {
  static const host::String name = kProjectionLightName;
  for (host::BaseObject& object : SceneWalk(first)) {
    if (object.GetName() == name) object.ChangeNBit(NBIT_EDITOR_HIDE, true);
  }
}

}  // namespace kavel
