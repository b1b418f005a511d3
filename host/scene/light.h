// The parameters of lights, which shine along their +Z axis.
#pragma once

#include <cstdint>

#include "host/scene/object.h"

namespace host {

enum LightParameters : std::int32_t {
  LIGHT_COLOR = 90000,
  LIGHT_BRIGHTNESS = 90001,   // 1 is 100 %
  LIGHT_TYPE = 90002,         // a LightType; other values do not shine
  LIGHT_SHADOWTYPE = 90003,   // any value but 0 casts shadows
  LIGHT_INNER_ANGLE = 90010,  // full angles, radians
  LIGHT_OUTER_ANGLE = 90011,
  LIGHT_ASPECT = 90022,           // height / width
  LIGHT_EXCLUSION_LIST = 100000,  // an InExcludeData
  LIGHT_EXCLUSION_MODE = 100001,  // kListExcludes
};

enum LightType : std::int32_t { LIGHT_TYPE_RECTANGULAR_SPOT = 2, LIGHT_TYPE_DISTANT = 3 };
enum LightShadowType : std::int32_t { LIGHT_SHADOW_NONE = 0, LIGHT_SHADOW_HARD = 2 };

inline constexpr std::int32_t kListExcludes = 1;

// The light of the Redshift engine (Oredshiftlight); other engines ignore it.
enum RedshiftLightParameters : std::int32_t {
  REDSHIFT_LIGHT_TYPE = 10000,
  REDSHIFT_LIGHT_EXCLUSION_MODE = 10021,
  REDSHIFT_LIGHT_EXCLUSION_LIST = 10022,
  REDSHIFT_LIGHT_TEXTURE = 11001,  // its sub-parameter TEXTURE_PATH_FILE is the gobo
  REDSHIFT_LIGHT_INTENSITY = 11004,
  REDSHIFT_LIGHT_DECAY = 11007,
  REDSHIFT_LIGHT_CONE_ANGLE = 11019,  // full angle, radians
  REDSHIFT_LIGHT_FALLOFF_ANGLE = 11020,
};

inline constexpr std::int32_t TEXTURE_PATH_FILE = 1000;

// A list of objects as a parameter value. Its links follow copies and files like any other.
class InExcludeData {
 public:
  static constexpr std::int32_t kDataType = 1009290;

  InExcludeData() = default;
  // Empty when the value holds no such list.
  explicit InExcludeData(const GeData& value);
  GeData ToData() const { return entries_; }

  // Appends the object; null is ignored.
  void InsertObject(const BaseObject* object, std::int32_t flags);
  std::int32_t GetObjectCount() const { return static_cast<std::int32_t>(entries_.Size() / 2); }
  // Null once the object is freed, and for an index out of range.
  BaseObject* GetObject(std::int32_t index) const;

 private:
  BaseContainer entries_{kDataType};  // link, flags, link, flags, ...
};

}  // namespace host
