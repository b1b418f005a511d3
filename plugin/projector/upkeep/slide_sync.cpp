// Keeps a projector's slide material in step with its parameters.
#include <utility>

#include "host/loop/events.h"
#include "plugin/base/scene_walk.h"
#include "plugin/materials/materials.h"
#include "plugin/projector/optics/optics_readers.h"
#include "plugin/projector/optics/record_cache.h"
#include "plugin/projector/optics/spec_parameters.h"
#include "plugin/projector/parameters/manager_state.h"
#include "plugin/projector/parameters/projection_box.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/rules/naming.h"
#include "plugin/projector/upkeep/upkeep.h"
#include "plugin/shaders/shaders.h"

namespace kavel {
namespace {

SlideLook LookOf(const host::BaseObject& object) {
  const host::BaseContainer& data = object.Data();
  // Without its slide, a projector throws plain light.
  const bool shown = Get(data, DISPLAY_SLIDE);
  // Either switch makes the slide flat, but only DISPLAY_SLIDE also drops the colour. With
  // MANAGER_SLIDE alone turned off, the look keeps the manager's colour.
  return {.lit = ProjectionBoxSuppressed(&object),
          .strength = SlideStrength(data),
          .flat = !shown || !Get(data, MANAGER_SLIDE),
          .colour = shown ? Get(data, MANAGER_COLOUR) : kNoTint,
          .image = Get(data, PROJECTOR_SLIDE_IMAGE)};
}

SlideCard CardOf(const host::BaseObject& object, RecordCache& cache) {
  const host::BaseContainer& data = object.Data();
  const ProjectorSettings* record = LoadedRecord(ProjectorRecordForObject(cache, data));
  // The matrix size is asked for even when `record` is null. The pixel factor and the picture
  // ratio further down need a record; without one they keep the initial values of SlideCard.
  const MatrixSize matrix = MatrixSizeOf(data, record);

  SlideCard card;
  card.name = object.GetName();
  card.matrix_width = matrix.width;
  card.matrix_height = matrix.height;
  card.colour = Get(data, PROJECTOR_BODY_COLOUR);
  // A custom projector has its labels set to default ones. For any other projector without a known
  // model name, the labels stay as SlideCard initialises them.
  if (IsCustom(data)) {
    card.labels = CardLabels();
  } else if (const AutoName name = AutoNameOfContainer(data); !name.model.empty()) {
    card.labels = {name.model, name.lens};
  }
  if (record != nullptr) {
    card.pixel_factor = ProjectorPixelScale(data, record);
    card.ratio_width = record->ImageRatioH;
    card.ratio_height = record->ImageRatioV;
  }
  return card;
}

// Whether the model or the lens had this name in the last build, or in the last automatic name: a
// build without a catalogue knows no names.
bool WasLabel(const host::BaseContainer& data, const std::string& text) {
  if (IsCustom(data)) return false;
  const std::string brand = Get(data, SPEC_BRAND).Utf8();
  // With the brand "Brand" and the last head "Brand M 15", the text "M 15" matches in both forms.
  // "15" matches only where the end of the head is compared, and "5" in neither, because the added
  // space demands a whole word.
  const AutoName last = SplitAutoName(Get(data, PROJECTOR_AUTO_NAME).Utf8());
  // The head is the brand and the model. The end of a model's name may be a text that was typed.
  const bool was_model = brand == SpecSheetTexts().brand ? last.head.ends_with(" " + text)
                                                         : last.head == brand + " " + text;
  // These comparisons are exact, so an empty text counts as a label as soon as one of the stored
  // names is empty.
  return was_model || text == last.lens || text == Get(data, SPEC_MODEL).Utf8() ||
         text == Get(data, SPEC_LENS).Utf8();
}

void PutCardOnNewSlide(const CardCopy& copied, host::BaseObject& object,
                       host::BaseDocument* document) {
  host::BaseShader* card =
      FirstTestPatternShader(EnsureSlideMaterial(object, PROJECTOR_SLIDE_MATERIAL, document));
  if (card == nullptr) return;
  WriteCardSettings(*card, copied.settings);
  // Replaced as a whole, and after the settings were written, so that it ends up exactly as it was
  // copied.
  GivenCardSettings(*card) = copied.given;
}

host::BaseMaterial* SlideOf(const host::BaseObject& object) {
  return LinkedMaterial(object, PROJECTOR_SLIDE_MATERIAL, object.GetDocument());
}

}  // namespace

void UpdateSlideMaterial(host::BaseObject& object, RecordCache& cache,
                         host::BaseDocument* document) {
  if (!host::GeIsMainThread()) return;
  // Callers such as RefreshAllSlideMaterials leave the document out and so get the object's own.
  if (document == nullptr) document = object.GetDocument();
  host::BaseMaterial* slide = EnsureSlideMaterial(object, PROJECTOR_SLIDE_MATERIAL, document);
  if (slide == nullptr) return;

  const host::String name = SlideMaterialName(object);
  // Compared first, so that a slide whose name is already right is not renamed on every update.
  if (slide->GetName() != name) slide->SetName(name);
  SyncSlideShader(*slide, LookOf(object));
  UpdateSlideCard(*slide, CardOf(object, cache));
}

void AdoptArrivedCard(host::BaseObject& object, ProjectorRecords& records,
                      host::BaseDocument* document) {
  if (!host::GeIsMainThread()) return;
  // A slide that can be reached in `document` wins over the copied card. With neither, nothing is
  // made here.
  if (host::BaseMaterial* slide = LinkedMaterial(object, PROJECTOR_SLIDE_MATERIAL, document)) {
    // The callback tells names of the model and the lens from other texts. It reads the object's
    // stored names, so this has to run before they are overwritten by those of a new build.
    KeepTypedTexts(*slide, CardOf(object, records.cache),
                   [&object](const std::string& text) { return WasLabel(object.Data(), text); });
  } else if (records.copied_card) {
    PutCardOnNewSlide(*records.copied_card, object, document);
  }
}

void RefreshAllSlideMaterials(host::BaseDocument* document) {
  if (document == nullptr) return;
  for (host::BaseObject& object : SceneWalk(*document)) {
    // Objects without projector records are skipped, and each projector is updated with its own
    // cache.
    if (ProjectorRecords* records = RecordsOf(&object)) UpdateSlideMaterial(object, records->cache);
  }
}

void SyncSlideTestPattern(host::BaseObject* object) {
  ProjectorRecords* records = RecordsOf(object);
  // The records are tested first because SlideOf needs a valid object. The slide is tested because
  // UpdateSlideMaterial would otherwise make one, and a mere change of name should not.
  if (records != nullptr && SlideOf(*object) != nullptr) {
    UpdateSlideMaterial(*object, records->cache);
  }
}

// Brings only the look up to date. The name and the card stay as they are, which is why no record
// cache is needed.
void SyncSlideMaterialState(host::BaseObject* object) {
  if (RecordsOf(object) == nullptr || SlideOf(*object) == nullptr) return;
  // A fresh copy of a projector still links the original's slide, which it must not change.
  host::BaseMaterial* slide =
      EnsureSlideMaterial(*object, PROJECTOR_SLIDE_MATERIAL, object->GetDocument());
  if (slide != nullptr) SyncSlideShader(*slide, LookOf(*object));
}

host::BaseShader* SlideCardShader(const host::BaseObject& object) {
  return FirstTestPatternShader(SlideOf(object));
}

// The card must already belong to a material, which is told of the change after the card itself.
// Ids that are missing from `settings` are not written.
void WriteCardSettings(host::BaseShader& card, const host::BaseContainer& settings) {
  for (const auto& [id, value] : settings.Entries()) card.SetParameter(id, value);
  card.Message(host::MSG_UPDATE);
  card.GetMaterial()->Message(host::MSG_UPDATE);
}

}  // namespace kavel
