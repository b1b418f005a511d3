// The settings of the slide's test card, which a projector offers as parameters of its own. They
// are stored in the card's shader, not in the projector. Main thread.
#pragma once

#include <cstdint>

#include "host/scene/object.h"
#include "plugin/projector/parameters/records.h"

namespace kavel {

// The projector's id of a Test Pattern parameter.
constexpr std::int32_t CardParameterId(std::int32_t shader_id) {
  return 41000 + shader_id;
}
constexpr bool IsCardParameter(std::int32_t id) {
  return id >= CardParameterId(900) && id <= CardParameterId(1300);
}

// The card's settings, or those of a new card while the projector has no slide.
const host::BaseContainer& CardSettingsOf(const host::BaseObject& object);

// Writes settings under the card's own ids, and records the card for undo. Makes the slide material
// if the projector has none of its own.
void ChangeCard(host::BaseObject& object, RecordCache& cache, const host::BaseContainer& settings);

// `id` is the projector's.
host::GeData GetCardParameter(const host::BaseObject& object, std::int32_t id);
void SetCardParameter(host::BaseObject& object, RecordCache& cache, std::int32_t id,
                      const host::GeData& value);

}  // namespace kavel
