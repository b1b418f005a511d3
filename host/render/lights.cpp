/*
 * Turns the light objects of a shown scene into plain Light records, in scene order. ReadLights
 * picks a reader by object type, and each reader starts from a white light at the object's frame,
 * then adds cone, colour or picture, and shadow settings. The exclusion flags are indexed like
 * scene.meshes, so a light is valid only with the scene it was read from.
 */
#include "host/render/lights.h"

#include <cmath>
#include <numbers>
#include <unordered_set>

#include "host/scene/light.h"

namespace host {
namespace {

constexpr double kDefaultAngle = std::numbers::pi / 6;

// Flags the meshes to leave out, one for each entry of scene.meshes. All stay false unless the
// mode says that the list names exclusions.
std::vector<bool> FindExcluded(const BaseContainer& data, std::int32_t list_id,
                               std::int32_t mode_id, const ShownScene& scene) {
  std::vector<bool> excluded(scene.meshes.size());
  if (data.GetInt32(mode_id) != kListExcludes) return excluded;
  const InExcludeData list(data.GetData(list_id));
  std::unordered_set<const BaseObject*> listed;
  for (std::int32_t i = 0; i < list.GetObjectCount(); ++i) listed.insert(list.GetObject(i));
  for (std::size_t i = 0; i < excluded.size(); ++i) {
    // Climbs from the mesh until an ancestor or generator is listed, so listing a group excludes
    // everything below it. A null entry in the list does no harm, since null ends the climb before
    // the lookup.
    const BaseObject* object = scene.meshes[i].object;
    while (object != nullptr && !listed.contains(object)) object = object->GetUpOrGenerator();
    excluded[i] = object != nullptr;
  }
  return excluded;
}

Light WhiteLightAt(const Matrix& frame) {
  return {.position = frame.off, .direction = Normalized(frame.v3), .colour = Vector(1)};
}

// `angle` is the full opening in radians, hence the half. With pi / 2 and aspect 0.5 the tangents
// are 1 and 0.5.
PictureCone SpotCone(const Matrix& frame, double angle, double aspect) {
  const double tangent = std::tan(angle / 2);
  return {frame, tangent, aspect * tangent};
}

std::optional<Light> ReadStandardLight(const BaseObject& object, const ShownScene& scene,
                                       const TextureSource& textures) {
  const BaseContainer& data = object.Data();
  const std::int32_t type = data.GetInt32(LIGHT_TYPE);
  if (type != LIGHT_TYPE_RECTANGULAR_SPOT && type != LIGHT_TYPE_DISTANT) return std::nullopt;
  Light light = WhiteLightAt(object.GetMg());
  light.colour = textures.OfColour(data.GetVector(LIGHT_COLOR, light.colour)) *
                 data.GetFloat(LIGHT_BRIGHTNESS, 1);
  if (type == LIGHT_TYPE_RECTANGULAR_SPOT) {
    light.cone = SpotCone(object.GetMg(), data.GetFloat(LIGHT_OUTER_ANGLE, kDefaultAngle),
                          data.GetFloat(LIGHT_ASPECT, 1));
  }
  light.casts_shadows = data.GetInt32(LIGHT_SHADOWTYPE) != LIGHT_SHADOW_NONE;
  light.excluded = FindExcluded(data, LIGHT_EXCLUSION_LIST, LIGHT_EXCLUSION_MODE, scene);
  return light;
}

Light ReadRedshiftLight(const BaseObject& object, const ShownScene& scene,
                        TextureSource& textures) {
  const BaseContainer& data = object.Data();
  Light light = WhiteLightAt(object.GetMg());
  light.cone = SpotCone(object.GetMg(), data.GetFloat(REDSHIFT_LIGHT_CONE_ANGLE, kDefaultAngle), 1);
  light.gobo =
      textures.OfFile(data.GetContainer(REDSHIFT_LIGHT_TEXTURE).GetFilename(TEXTURE_PATH_FILE));
  light.casts_shadows = true;
  light.excluded =
      FindExcluded(data, REDSHIFT_LIGHT_EXCLUSION_LIST, REDSHIFT_LIGHT_EXCLUSION_MODE, scene);
  return light;
}

}  // namespace

std::vector<Light> ReadLights(const ShownScene& scene, std::int32_t engine,
                              TextureSource& textures) {
  std::vector<Light> lights;
  for (const BaseObject* object : scene.lights) {
    if (object->GetType() == Oredshiftlight) {
      // A Redshift light counts only under its own engine; standard lights are read whatever the
      // engine.
      if (engine != RENDERENGINE_REDSHIFT) continue;
      lights.push_back(ReadRedshiftLight(*object, scene, textures));
    } else if (std::optional<Light> light = ReadStandardLight(*object, scene, textures)) {
      lights.push_back(std::move(*light));
    }
  }
  return lights;
}

}  // namespace host
