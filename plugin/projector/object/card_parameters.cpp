/*
 * Passes the projector's card parameters through to the shader of its test card. Reads fall back
 * to the defaults of a new card, while writes all go through ChangeCard, which makes the slide
 * first if necessary.
 */
#include "plugin/projector/object/card_parameters.h"

#include "plugin/base/undo_step.h"
#include "plugin/materials/materials.h"
#include "plugin/projector/parameters/parameters.h"
#include "plugin/projector/upkeep/upkeep.h"

namespace kavel {

const host::BaseContainer& CardSettingsOf(const host::BaseObject& object) {
  const host::BaseShader* shader = SlideCardShader(object);
  return shader != nullptr ? shader->Data() : SlideCardDefaults();
}

host::GeData GetCardParameter(const host::BaseObject& object, std::int32_t id) {
  // The shader's own id is what remains after the offset: 41900 becomes 900.
  return CardSettingsOf(object).GetData(id - CardParameterId(0));
}

void ChangeCard(host::BaseObject& object, RecordCache& cache, const host::BaseContainer& settings) {
  // A fresh copy of a projector still links the original's slide, which it must not change.
  const auto own_card = [&object] {
    return FirstTestPatternShader(
        OwnMaterial(object, PROJECTOR_SLIDE_MATERIAL, object.GetDocument()));
  };
  if (own_card() == nullptr) UpdateSlideMaterial(object, cache);
  host::BaseShader* card = own_card();
  // The card is looked up again after the update and may still be missing; then nothing is
  // written.
  if (card == nullptr) return;
  // Recorded before the write, so that undo holds the old settings.
  UndoStep(*object.GetDocument()).Change(*card);
  WriteCardSettings(*card, settings);
}

void SetCardParameter(host::BaseObject& object, RecordCache& cache, std::int32_t id,
                      const host::GeData& value) {
  host::BaseContainer settings;
  settings.SetData(id - CardParameterId(0), value);
  ChangeCard(object, cache, settings);
}

}  // namespace kavel
