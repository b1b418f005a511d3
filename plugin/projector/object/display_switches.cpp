/*
 * Handles two sets of switches as one: those of the view, kept in the projector's container, and
 * those of the test card, kept in its shader. Counting reads both sets. Toggling and resetting
 * record the object before the first write, change the container directly and the card through
 * ChangeCard, and announce the result last, so that the host sees both halves together.
 */
#include "plugin/projector/object/display_switches.h"

#include <algorithm>
#include <iterator>

#include "host/loop/events.h"
#include "plugin/base/undo_step.h"
#include "plugin/materials/materials.h"
#include "plugin/projector/object/card_parameters.h"
#include "plugin/projector/parameters/parameters.h"
#include "plugin/projector/upkeep/upkeep.h"
#include "plugin/shaders/shaders.h"

namespace kavel {
namespace {

// Counting, toggling, the initial display and IsOverlaySwitch all run over this list, so a switch
// added here takes part in all four.
constexpr Param<bool> kViewOverlays[] = {DISPLAY_BEAM,        DISPLAY_SCREEN,  DISPLAY_HUD,
                                         DISPLAY_THROW_RANGE, DISPLAY_HANDLES, DISPLAY_BANK_DIAL,
                                         DISPLAY_TOOLBAR,     DISPLAY_SLIDE};

// These ids are the shader's own, without the projector's offset.
constexpr Param<bool> kCardOverlays[] = {
    CARD_SHOW_FRAME,   CARD_SHOW_CENTRE_CROSS,  CARD_SHOW_GRID,        CARD_SHOW_DIAGONALS,
    CARD_SHOW_CIRCLES, CARD_SHOW_CENTRE_ARROWS, CARD_SHOW_EDGE_ARROWS, CARD_SHOW_CORNER_ARROWS};

// What a projector offers of its card, as on a new one. The rest, like the card's size and its
// title, follows the projector.
host::BaseContainer InitialCardSettings() {
  host::BaseContainer settings;
  // Copies the default of each parameter passed in, under the same id, by folding over the comma
  // operator.
  const auto add = [&](const auto&... params) {
    (settings.SetData(params.id, SlideCardDefaults().GetData(params.id)), ...);
  };
  for (const Param<bool>& overlay : kCardOverlays) add(overlay);
  add(CARD_SECONDARY.y, CARD_SECONDARY.size);  // older cards print the model across the title
  add(CARD_LINE_WIDTH, CARD_GRID_STEP, CARD_ARROW_HEIGHT, CARD_ARROW_BORDER, CARD_CIRCLE_SKIP,
      CARD_GREYSCALE, CARD_INVERT);
  add(CARD_FRAME_COLOUR, CARD_CENTRE_CROSS_COLOUR, CARD_GRID_COLOUR, CARD_ARROW_FILL_COLOUR,
      CARD_ARROW_BORDER_COLOUR, CARD_EDGE_ARROW_FILL_COLOUR, CARD_DIAGONAL_COLOUR);
  for (const Param<host::Vector>& colour : CARD_CIRCLE_COLOURS) add(colour);
  for (const CardTextParams& text : CARD_TEXTS) {
    add(text.enabled, text.text, text.x, text.y, text.size, text.opacity);
  }
  // Taken by reference because the first image is recognised by its address below; a copy would
  // never match it.
  for (const CardImageParams& image : CARD_IMAGES) {
    add(image.enabled, image.x, image.y, image.opacity);
    // The preferences give the first image its file and its size.
    if (&image != &CARD_IMAGES.front()) add(image.file, image.size);
  }
  return settings;
}

void AnnounceDisplayChange(host::BaseObject& object) {
  // The description is marked too, since it shows the count of drawn overlays and the label of the
  // toggle button.
  object.SetDirty(host::DIRTYFLAGS_DATA | host::DIRTYFLAGS_DESCRIPTION);
  host::EventAdd();
}

}  // namespace

OverlayCount CountShownOverlays(const host::BaseObject& object) {
  OverlayCount count = {.total = std::size(kViewOverlays) + std::size(kCardOverlays)};
  // Without a container the total is still 16, with none shown.
  if (object.GetDataInstance() == nullptr) return count;
  for (const Param<bool>& overlay : kViewOverlays) count.shown += Get(object.Data(), overlay);
  const host::BaseContainer& card = CardSettingsOf(object);
  // A switch that the card's settings do not hold counts as hidden.
  for (const Param<bool>& overlay : kCardOverlays) count.shown += GetOr(card, overlay, false);
  return count;
}

bool IsOverlaySwitch(std::int32_t id) {
  return std::ranges::count(kViewOverlays, id, &Param<bool>::id) > 0 ||
         std::ranges::count(kCardOverlays, id - CardParameterId(0), &Param<bool>::id) > 0;
}

void ToggleAllOverlays(host::BaseObject& object, RecordCache& cache) {
  // Decided before anything is written. With 3 of 16 shown all are hidden; only at 0 are they all
  // shown.
  const bool show = CountShownOverlays(object).shown == 0;
  UndoStep step(*object.GetDocument());
  step.Change(object);
  for (const Param<bool>& overlay : kViewOverlays) Set(*object.GetDataInstance(), overlay, show);
  host::BaseContainer card;
  for (const Param<bool>& overlay : kCardOverlays) Set(card, overlay, show);
  ChangeCard(object, cache, card);
  AnnounceDisplayChange(object);
}

void WriteInitialDisplay(host::BaseContainer& data) {
  for (const Param<bool>& overlay : kViewOverlays) Set(data, overlay, true);
  // Has to come after the loop, which has just switched it on with the others. A new projector
  // thus shows seven of its eight view overlays.
  Set(data, DISPLAY_SCREEN, false);
  Set(data, DISPLAY_UNSELECTED, false);
  Set(data, PROJECTOR_SLIDE_IMAGE, {});
  Set(data, PROJECTOR_BODY_COLOUR, PROJECTOR_BODY_COLOUR.fallback);
}

void ResetDisplay(host::BaseObject& object, RecordCache& cache, Upkeep& upkeep) {
  UndoStep step(*object.GetDocument());
  step.Change(object);
  WriteInitialDisplay(*object.GetDataInstance());
  object.SetParameter(host::ID_BASEOBJECT_USECOLOR_SWITCH, false);
  upkeep.slide_doc_synced = false;
  // Comes before the lookup below because it makes the slide if there is none, so that there is a
  // card to find.
  ChangeCard(object, cache, InitialCardSettings());
  // The rest is written again, also where the user has edited the card itself.
  if (host::BaseShader* card = SlideCardShader(object)) GivenCardSettings(*card).Clear();
  // Has to follow the clearing above, which is what lets the settings outside InitialCardSettings
  // be written again.
  UpdateSlideMaterial(object, cache);
  AnnounceDisplayChange(object);
}

}  // namespace kavel
