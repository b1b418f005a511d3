/*
 * Turns a seed into a scene of projectors and into random user input on them, sent as clicks, keys
 * and drags or as edits of the document. Furnish has to run first: it seeds the dice, adds the
 * projectors and opens the windows. Make then runs one entry of the gesture table through its
 * member pointer, and the gesture draws its own details from the same dice. An extra, missing or
 * moved draw therefore changes whatever follows it for a given seed. What was drawn goes through
 * Note into the history, while the returned list and last_ tell the caller which projectors may
 * have changed and how.
 */
#include "tests/plugin/projector/view/gesture_scene.h"

#include <algorithm>

#include "engine/display/calc_block.h"
#include "host/plugins/commands.h"
#include "plugin/base/preference_store.h"
#include "plugin/base/undo_step.h"
#include "plugin/configuration/config_fields.h"
#include "plugin/configuration/configuration.h"

namespace kavel {
namespace {

// OpenValue and DragValue draw one of these two gadgets, and comparing the result with kBlock then
// decides where to click and what the typed number means.
constexpr std::int32_t kBlock = PROJECTOR_CALC_BLOCK.id;
constexpr std::int32_t kScale = PROJECTOR_TR_SCALE.id;

// A field together with the range from which its typed number is drawn. The number always has
// decimals, so a count of rows may be typed as 2.500000.
struct Figure {
  std::int32_t field;
  double low;
  double high;
};
// As typed: percentages, degrees, centimetres.
constexpr Figure kFigures[] = {
    {PROJECTOR_THROW_RATIO.id, 0.3, 5},
    {PROJECTOR_SHIFT_H.id, -60, 60},
    {PROJECTOR_SHIFT_V.id, -120, 120},
    {PROJECTOR_BANK.id, -170, 170},
    {STACK_ROWS.id, 1, 3.99},
    {STACK_COLUMNS.id, 1, 3.99},
    {STACK_GAP.id, 0, 100},
};
// Typing into one of these sets last_.changed_rig. The switch that turns the stack on is not a
// figure, so ClickSwitch handles it by itself.
constexpr std::int32_t kRigFigures[] = {STACK_ROWS.id, STACK_COLUMNS.id, STACK_GAP.id};
// These fields belong to the configuration panel, which may lack or hide some of them, so
// TypeCustomFigure checks the field before it types.
constexpr Figure kCustomFigures[] = {
    {CONFIG_BODY_WIDTH, 20, 90},      {CONFIG_BODY_HEIGHT, 20, 60},
    {CONFIG_MATRIX_WIDTH, 800, 4000}, {CONFIG_LUMENS, 2000, 30000},
    {CONFIG_LENS_L1, 5, 30},          {CONFIG_SHIFT_DOWN, 0, 1},
    {CONFIG_THROW_RATIO_MAX, 1.5, 3}, {CONFIG_CENTER_LENS_Y, -0.5, 0.5},
    {CONFIG_FRAME_WIDTH, 60, 120},
};

}  // namespace

std::span<const GestureScene::Gesture> GestureScene::AllGestures() {
  // Static, because the returned span points into the array and has to stay valid after the
  // return. An entry without a third value leaves places_parent false.
  static constexpr Gesture kGestures[] = {
      {"type a value", &GestureScene::TypeValue},
      {"click a mode tab", &GestureScene::ClickModeTab},
      {"enter the value that is shown", &GestureScene::EnterSameValue},
      {"drag the value", &GestureScene::DragValue},
      {"select another while typing", &GestureScene::LeaveValueOpen},
      {"press Enter in a field", &GestureScene::EnterSameFigure},
      {"type into a field", &GestureScene::TypeFigure},
      {"click a switch", &GestureScene::ClickSwitch},
      {"choose a lens", &GestureScene::ChooseLens},
      {"click a handle", &GestureScene::ClickHandle},
      {"escape from a drag", &GestureScene::EscapeDrag},
      {"drag a handle", &GestureScene::DragHandle},
      {"drag the lens shift", &GestureScene::DragShift},
      {"drag the gauge", &GestureScene::DragGauge},
      {"move", &GestureScene::Move},
      {"turn", &GestureScene::Turn},
      {"move a parent", &GestureScene::MoveParent, true},
      {"turn a parent", &GestureScene::TurnParent, true},
      {"scale a parent", &GestureScene::ScaleParent, true},
      {"copy", &GestureScene::Copy},
      {"hide or show", &GestureScene::Hide},
      {"select", &GestureScene::ClickRow},
      {"click in the manager", &GestureScene::ClickCell},
      {"drag in the manager", &GestureScene::DragCell},
      {"apply nothing", &GestureScene::ApplyNothing},
      {"choose a model", &GestureScene::ChooseModel},
      {"choose an accessory", &GestureScene::ChooseAccessory},
      {"type a custom figure", &GestureScene::TypeCustomFigure},
  };
  return kGestures;
}

void GestureScene::Furnish(std::uint32_t seed) {
  dice_ = Dice(seed);
  history_ = "seed " + std::to_string(seed);
  // Neighbouring seeds cover both settings: 6 stores 0 and 7 stores 1.
  StoreTypedPreference(PREFS_LENS_LOSS, seed % 2);
  StoreTypedPreference(PREFS_CAMERA_MAPPING, false);  // which takes the lights away
  host::BaseObject* parent = AddTurnedParent();
  // The parent may end up with any number of the four, even none, so the gestures on a parent have
  // to cope with a projector that has no parent.
  for (int i = 0; i < 4; ++i) AddAnyProjector(dice_.OneIn(2) ? parent : nullptr);
  // Manager() addresses its window by the id of this command, so the window is opened before it is
  // resized.
  host::CallCommand(kProjectorManagerCommand);
  Manager().Resize({1400, 500});
  attributes_.ShowSelection();
  Settle();
}

void GestureScene::AddAnyProjector(host::BaseObject* parent) {
  const auto database = GetProjectorDatabase();
  // Drawing a row of the relations gives a model together with a lens that is listed for it. A
  // custom projector leaves the pair unused, but the draw is made all the same.
  const RelationRow pair = dice_.Pick(database->Relations());
  const bool custom = dice_.OneIn(5);
  host::BaseObject& p = custom ? AddCustom(parent)
                               : AddModel(database->FindProjector(pair.IdProjector)->Label,
                                          database->FindLens(pair.IdLens)->Ref, parent);
  p.SetAbsPos(dice_.Point(500));
  // The upper limit is drawn first, 600 or 3000, so short throws come up more often than they
  // would with one range up to 3000.
  Type(p, CalcMode::kDistance, dice_.Between(300, dice_.Pick({600, 3000})));
  Note("\n  has", p.GetName().Utf8(), parent != nullptr ? "(below the parent)" : "");
  // Notes the edit only if it is made, so the history lists just the options that this projector
  // has.
  const auto perhaps = [&](const char* what, const auto& param, const auto& value) {
    if (!dice_.OneIn(4)) return;
    Edit(p, param, value);
    Note(what);
  };
  if (custom) perhaps("(bent)", CUSTOM_LENS_TYPE, 1 + dice_.Below(2));
  if (!custom) perhaps("(auto)", PROJECTOR_LENS, 0);
  perhaps("(locked)", PROJECTOR_LENS_LOCKED, true);
  perhaps("(free)", PROJECTOR_FREE_FROM_TARGET, true);
  perhaps("(stacked)", STACK_ENABLED, true);
}

GestureScene::Addressed GestureScene::Make(const Gesture& gesture) {
  // Most gestures need a selection. The click may find no row, so the gestures still check for
  // themselves what they can act on.
  if (Selected().empty()) ClickRow();
  Note(gesture.name);
  // Cleared before the gesture runs, so that a figure, a copy or a parent's way from the previous
  // one cannot be taken for a result of this one.
  last_ = {};
  const Addressed addressed = (this->*gesture.make)();
  // Lets the host work off the input before the caller looks at the scene. This is also why the
  // gestures themselves rarely wait at their end.
  Rest();
  if (!addressed) history_.erase(history_.rfind('\n'));
  return addressed;
}

Projectors GestureScene::Selected() const {
  // The filter keeps the order of All, so front() is the first selected projector in that order
  // and not the one that was clicked last.
  Projectors selected = All();
  std::erase_if(selected, [](const auto* p) { return !p->GetBit(host::BIT_ACTIVE); });
  return selected;
}

// The attribute manager

bool GestureScene::IsOffered(std::int32_t gadget) {
  // Comes first, so that a gadget which the form lacks is neither revealed nor asked for its
  // state.
  if (!Form().Has(gadget)) return false;
  // The callers go on to click by pixel, so besides answering the question this brings the gadget
  // into view for them.
  Form().Reveal(gadget);
  return Form().State(gadget).enabled;
}

GestureScene::Addressed GestureScene::ClickModeTab() {
  const std::string tab = dice_.Pick({"SW", "L", "Pixel", "Lux"});
  // The tabs are found by their drawn text, so a tab that the block does not show counts as
  // nothing to click.
  if (!IsOffered(kBlock) || !Form().FindText(kBlock, tab)) return std::nullopt;
  Note(tab);
  Form().ClickText(kBlock, tab);
  // An empty list, as another mode by itself asks for no other picture.
  return Projectors();
}

// Opens the editor of the calculation block or of the throw-ratio scale. Returns 0 if neither is
// there.
std::int32_t GestureScene::OpenValue() {
  const std::int32_t gadget = dice_.Pick({kBlock, kScale});
  // Only the drawn gadget is tried, so 0 can come back even while the other one is offered.
  if (!IsOffered(gadget)) return 0;
  const int width = Form().State(gadget).place.width;
  // The value is aimed at from the right edge, so the point follows the width of the form: at a
  // width of 300 the block is hit at x 240 and the scale at x 260.
  Form().DoubleClick(gadget, gadget == kBlock ? host::PixelPoint{width - 60, 40}
                                              : host::PixelPoint{width - 40, 10});
  Note(gadget == kBlock ? "in the block" : "in the scale");
  return gadget;
}

void GestureScene::CloseValue() {
  // Enter and the loss of focus are two ways to finish an entry, and the dice make sure that both
  // are used.
  if (dice_.OneIn(2)) {
    Form().Key(host::KEY_ENTER);
  } else {
    Form().ClearFocus();
  }
}

GestureScene::Addressed GestureScene::EnterSameValue() {
  if (OpenValue() == 0) return std::nullopt;
  // Nothing was typed since the editor opened, so closing it must leave the projectors alone.
  CloseValue();
  return Projectors();
}

GestureScene::Addressed GestureScene::TypeValue() {
  // The result counts as true once a tab was clicked, although its list is empty. The rest lets
  // the new mode arrive before the block is read below.
  if (dice_.OneIn(2) && ClickModeTab()) Rest();
  const std::int32_t gadget = OpenValue();
  // Not nullopt, because a mode tab may have been clicked already, and then there was a gesture
  // after all.
  if (gadget == 0) return Projectors();
  const CalcBlockData block = *Get(Selected().front()->Data(), PROJECTOR_CALC_BLOCK);
  // Starts out as a throw ratio without a mode, which is what the scale takes. The calculation
  // block replaces it below with a figure for its current mode.
  TypedFigure typed = {.value = dice_.Between(0.3, 5)};
  double unit = 1;
  if (gadget == kBlock) {
    const CalcInput& input = CalcInputOf(block);
    // The block shows its figure in a unit of its own, while typed.value stays in the stored one.
    // With 100 stored per shown, 250 would be typed as 2.500000.
    unit = input.unit.stored_per_shown;
    // From nearer than 2.5 m, the solver misses the end of a locked lens's range.
    const double least = block.mode == CalcMode::kDistance ? 250 : 0.1;
    // The new figure is 0.3 to 3 times the one that the block holds. In the distance mode, 400
    // times 0.5 would be 200 and is raised to 250.
    typed = {block.mode, std::max(dice_.Between(0.3, 3) * block.*input.wanted, least)};
  }
  // Only the distance mode takes a throw ratio.
  const bool takes_it = typed.mode || block.mode == CalcMode::kDistance;
  // While the gadget says that the selection differs, no figure is recorded, as the block read
  // above is that of the first selected projector alone.
  if (takes_it && !Form().FindText(gadget, "Selection differs")) last_.typed = typed;

  // The text has six decimals, so what is typed can differ slightly from typed.value. Both are
  // kept in last_.
  const std::string text = std::to_string(typed.value / unit);
  last_.typed_text = text;
  Note(text);
  Form().Key(host::KEY_BACKSPACE);
  Form().Type(text);
  CloseValue();
  return Selected();
}

// Uses no dice, unlike TypeValue: the entry always ends with Enter and nothing is noted. The block
// has to be on offer already, as this is not checked.
void GestureScene::TypeIntoBlock(const std::string& text) {
  Form().Reveal(kBlock);
  Form().DoubleClick(kBlock, host::PixelPoint{Form().State(kBlock).place.width - 60, 40});
  Form().Key(host::KEY_BACKSPACE);
  Form().Type(text);
  Form().Key(host::KEY_ENTER);
  Rest();
}

GestureScene::Addressed GestureScene::LeaveValueOpen() {
  const host::BaseObject& other = *dice_.Pick(All());
  const auto row = Cell(other, "PROJECTOR");
  // OpenValue stands last because it acts on the form. It must not open an editor when the other
  // projector is selected already or has no row to click.
  if (other.GetBit(host::BIT_ACTIVE) || !row || OpenValue() == 0) return std::nullopt;
  if (dice_.OneIn(2)) Form().Type("7");
  Form().ClearFocus();  // the other window takes it
  Manager().Click(kManagerList, row);
  return Projectors();
}

GestureScene::Addressed GestureScene::DragValue() {
  const std::int32_t gadget = dice_.Pick({kBlock, kScale});
  if (!IsOffered(gadget)) return std::nullopt;
  const int width = Form().State(gadget).place.width;
  const auto anywhere = [&] {
    // Stays in the right half with a margin of 15 pixels: at a width of 300, x runs from 165 to
    // 284. A width of 60 or less would leave nothing to draw from.
    return host::PixelPoint{width / 2 + 15 + dice_.Below(width / 2 - 30), 40};
  };
  const std::vector<host::PixelPoint> path = {anywhere(), anywhere(), anywhere()};
  Note(gadget == kBlock ? "in the block" : "in the scale", "from", path[0].x, "to", path[2].x);
  Form().Drag(gadget, path);
  return Selected();
}

GestureScene::Addressed GestureScene::EnterSameFigure() {
  const Figure figure = dice_.Pick(kFigures);
  if (!IsOffered(figure.field)) return std::nullopt;
  Note(figure.field);
  // Puts the focus into the field without typing, so that CloseValue enters the figure that is
  // already there.
  Form().Click(figure.field, {{5, 8}});
  CloseValue();
  return Projectors();
}

GestureScene::Addressed GestureScene::TypeFigure() {
  const Figure figure = dice_.Pick(kFigures);
  if (!IsOffered(figure.field)) return std::nullopt;
  const std::string text = std::to_string(dice_.Between(figure.low, figure.high));
  Note(figure.field, text);
  Form().Enter(figure.field, text);
  // True only for the rows, the columns and the gap, which alter the rig as well as the picture.
  last_.changed_rig = std::ranges::count(kRigFigures, figure.field) > 0;
  return Selected();
}

GestureScene::Addressed GestureScene::ClickSwitch() {
  const Param<bool>& choice =
      dice_.Pick({PROJECTOR_LENS_LOCKED, PROJECTOR_FORMULA_RANGE, PROJECTOR_QUAD_PIXEL,
                  PROJECTOR_FREE_FROM_TARGET, STACK_ENABLED});
  if (!IsOffered(choice.id)) return std::nullopt;
  Note(choice.id);
  Form().Click(choice.id);
  last_.changed_rig = choice.id == STACK_ENABLED.id;
  return Selected();
}

void GestureScene::ChooseAny(host::WindowDriver& window, std::int32_t menu) {
  // A copy, so that the filter below leaves the window's own state alone.
  host::Menu choices = window.State(menu).choices;
  // An accessory that collides with the lens is taken off again, which is an edit of its own.
  std::erase_if(choices, [](const host::MenuItem& item) {
    return item.text.Utf8().find("collides") != std::string::npos;
  });
  const std::string choice = dice_.Pick(choices).text.Utf8();
  Note(choice);
  window.Choose(menu, choice);
}

GestureScene::Addressed GestureScene::ChooseLens() {
  if (!IsOffered(PROJECTOR_LENS.id)) return std::nullopt;
  // ChooseAny takes its window by a non-const reference, to which the temporary from Form() could
  // not bind.
  host::WindowDriver form = Form();
  ChooseAny(form, PROJECTOR_LENS.id);
  return Selected();
}

// The view

// From anywhere around it, from above in a parallel view, or through it.
bool GestureScene::LookAtSelected() {
  const Projectors selected = Selected();
  if (selected.empty()) return false;
  host::BaseObject& projector = *dice_.Pick(selected);
  // A projector for which no light source can be read has no beam to look at.
  if (!ReadGeneratorLightSource(&projector)) return false;
  const bool from_above = dice_.OneIn(4);
  const host::Vector middle = Lerp(Lens(projector), Target(projector), 0.5);
  const double reach = Length(Target(projector) - Lens(projector));
  // Looking from above, the camera stands twice the throw over the middle. The 1 in z keeps the
  // line of sight from being exactly vertical.
  LookFrom(middle + (from_above ? host::Vector(0, 2 * reach, 1) : dice_.Point(1.5 * reach)),
           middle);
  // The bool becomes the number of the projection: 1 is the parallel view, 0 the default one.
  View().SetProjectionType(from_above);
  // Set on every call, because otherwise the camera of an earlier gesture would stay in use. One
  // time in five the view goes through the projector itself.
  View().SetSceneCamera(dice_.OneIn(5) ? &projector : nullptr);
  host::EventAdd();
  // The icons are looked up in what was drawn, so the host has to redraw from the new viewpoint
  // first.
  host::RunFor(100);
  return true;
}

std::optional<Point2> GestureScene::AnyHandle() {
  if (!LookAtSelected()) return std::nullopt;
  const InsetTool tool = dice_.Pick(kInsetTools);
  const std::vector<Point2> places = IconPlaces(tool.icon);
  if (places.empty()) return std::nullopt;
  const Point2 place = dice_.Pick(places);
  // Another one may cover it, or the gauge.
  const Projectors selected = Selected();
  // With several projectors selected, the first one that is hit at this place counts as the owner,
  // and it need not be the one that the view was turned to.
  const auto owner = std::ranges::find_if(
      selected, [&](auto* projector) { return HandleAt(*projector, place).has_value(); });
  if (owner == selected.end() || HandleAt(**owner, place) != tool.handle) return std::nullopt;
  Note("handle", static_cast<int>(tool.handle));
  return place;
}

GestureScene::Addressed GestureScene::DragAnywhere(Point2 from, host::DragEnd end) {
  // Zero stands there three times, so three drags in five go without a key.
  const std::int32_t keys = dice_.Pick({0, 0, 0, host::QSHIFT, host::QCTRL});
  const host::PointerStep half = {dice_.Between(-70, 70), dice_.Between(-70, 70), keys};
  Note("at", std::floor(from.x), std::floor(from.y), "keys", keys, "by 2 x", half.dx, half.dy);
  // Starts on a whole pixel and sends the same half step twice, so the drag passes through a state
  // in between: half steps of 30 and -10 end 60 to the right and 20 up.
  host::PressInView(View(), {std::floor(from.x), std::floor(from.y), keys, {half, half}, end});
  return Selected();
}

GestureScene::Addressed GestureScene::ClickHandle() {
  const std::optional<Point2> at = AnyHandle();
  if (!at) return std::nullopt;
  host::PressInView(View(), {std::floor(at->x), std::floor(at->y)});
  // A press without movement asks for no change, hence the empty list.
  return Projectors();
}

GestureScene::Addressed GestureScene::EscapeDrag() {
  const std::optional<Point2> at = AnyHandle();
  if (!at) return std::nullopt;
  // The list that this returns is dropped, as an escaped drag has to give back what it changed.
  DragAnywhere(*at, host::DragEnd::kEscape);
  return Projectors();
}

GestureScene::Addressed GestureScene::DragHandle() {
  const std::optional<Point2> at = AnyHandle();
  return at ? DragAnywhere(*at) : std::nullopt;
}

GestureScene::Addressed GestureScene::DragShift() {
  if (!LookAtSelected()) return std::nullopt;
  host::BaseObject& projector = *Selected().front();
  // Qualified, because the Cell of this class, which finds a row in the manager, hides the one of
  // ViewScene.
  const std::optional<ShiftInset> inset = ViewScene::Cell(projector).inset;
  if (!inset) return std::nullopt;
  // Grabs the picture where the present shift has put it inside the inset, not at the middle of
  // the inset.
  return DragAnywhere(inset->PictureAt(*ReadLensShift(&projector)).Centre());
}

GestureScene::Addressed GestureScene::DragGauge() {
  if (!LookAtSelected()) return std::nullopt;
  host::BaseObject& projector = *Selected().front();
  const ScreenBox panel = State(projector).gauge.panel;
  const Point2 at = {dice_.Between(panel.x0, panel.x1), dice_.Between(panel.y0, panel.y1)};
  // The point is drawn from the whole panel, and other handles may answer there. Only one that
  // drags the ratio is used.
  return HandleAt(projector, at) == Handle::kRatioDrag ? DragAnywhere(at) : std::nullopt;
}

// The host's coordinates

GestureScene::Addressed GestureScene::Place(host::BaseObject* object, bool turn) {
  // Takes the result of AnyParent as it is, so a projector without a parent ends here.
  if (object == nullptr) return std::nullopt;
  const host::Vector change = dice_.Point(turn ? 1 : 400);
  Note(change.x, change.y, change.z);
  UndoStep step(*document_);
  // The object is registered before it is changed, so that the step can hold its former state.
  step.Change(*object);
  // A turn replaces the rotation with the drawn angles, while a move adds the drawn way to the
  // present place.
  if (turn) {
    object->SetRelRot(change);
  } else {
    object->SetRelPos(object->GetMl().off + change);
  }
  host::EventAdd();
  return PlacedWith(object);
}

Projectors GestureScene::PlacedWith(const host::BaseObject* object) const {
  Projectors placed = All();
  // Keeps the object itself, if it is a projector, and its direct children. Anything deeper is not
  // counted.
  std::erase_if(placed, [object](const auto* p) { return p != object && p->GetUp() != object; });
  return placed;
}

host::BaseObject* GestureScene::AnyParent() {
  return dice_.Pick(All())->GetUp();
}

GestureScene::Addressed GestureScene::Move() {
  return Place(dice_.Pick(All()), false);
}

GestureScene::Addressed GestureScene::Turn() {
  return Place(dice_.Pick(All()), true);
}

GestureScene::Addressed GestureScene::ParentPlaced(const host::BaseObject* parent,
                                                   const host::Matrix& before) {
  // Leads from the old world to the new one for whatever is fixed to the parent. If an unturned
  // parent goes from x 100 to x 150, this is a shift by 50, and a child at x 130 is due at x 180.
  last_.parent_way = parent->GetMg() * Inverse(before);
  return PlacedWith(parent);
}

GestureScene::Addressed GestureScene::MoveParent() {
  host::BaseObject* parent = AnyParent();
  // Read before Place changes it. Without a parent the default matrix is never used, as Place then
  // returns nullopt.
  const host::Matrix before = parent != nullptr ? parent->GetMg() : host::Matrix();
  return Place(parent, false) ? ParentPlaced(parent, before) : std::nullopt;
}

GestureScene::Addressed GestureScene::TurnParent() {
  host::BaseObject* parent = AnyParent();
  const host::Matrix before = parent != nullptr ? parent->GetMg() : host::Matrix();
  return Place(parent, true) ? ParentPlaced(parent, before) : std::nullopt;
}

// Evenly, by a stretch along one axis, or into its mirror image.
GestureScene::Addressed GestureScene::ScaleParent() {
  host::BaseObject* parent = AnyParent();
  if (parent == nullptr) return std::nullopt;
  const double factor = dice_.Between(0.4, 2.5);
  const bool even = dice_.OneIn(2);
  const double mirrored = dice_.OneIn(2) ? -1 : 1;
  Note(factor, even ? "evenly" : "along z", mirrored < 0 ? "mirrored" : "");
  UndoStep(*document_).Change(*parent);
  // The way of the parent is measured in world coordinates, while the new axes are built from the
  // local matrix and written back as such.
  const host::Matrix before = parent->GetMg();
  const host::Matrix place = parent->GetMl();
  const double across = even ? factor : 1;
  // Only the first axis takes the sign, which is enough for a mirror image. A mirrored stretch by
  // 2 gives v1 times -1, v2 unchanged and v3 times 2.
  parent->SetMl({place.off, place.v1 * (mirrored * across), place.v2 * across, place.v3 * factor});
  host::EventAdd();
  return ParentPlaced(parent, before);
}

// The host's object manager

// Beside the original, or at the top of the scene with the place that it had below its parent.
GestureScene::Addressed GestureScene::Copy() {
  // The limit keeps the scene small: a copy is made of at most five projectors, so there are never
  // more than six through this gesture.
  if (All().size() > 5 || Selected().size() != 1) return std::nullopt;
  host::BaseObject& original = *Selected().front();
  last_.copied = {.original = original.GetGUID()};
  const bool cut = dice_.OneIn(4);
  if (cut || dice_.OneIn(2)) {
    Note(cut ? "cut and pasted" : "pasted");
    host::Matrix& way = last_.copied->way;
    const host::Matrix parent = original.GetUpMg();
    const host::Matrix turn = PureRotation(parent);
    way = Inverse(turn);
    last_.copied->from_distorted_parent =
        Length(turn.v1 - parent.v1) + Length(turn.v3 - parent.v3) > 1e-6;
    // Chooses the offset so that the way leads the original's world place to its local one. With
    // an unturned parent at x 100 and the original at x 130, local x is 30, the offset becomes 30
    // - 130 = -100, and 130 goes to 30.
    way.off = way.off + original.GetMl().off - way * original.GetMg().off;
    const host::CopiedObjects copied = host::CopySelection(*document_);
    // From here on the original is gone if it was cut, so its matrices and its GUID had to be read
    // above, and nothing below may touch it in that case.
    if (cut) host::DeleteSelection(*document_);
    host::Paste(*document_, copied);
  } else {
    host::DuplicateSelection(*document_);
  }
  // Pasting and duplicating both leave the new object as the active one.
  host::BaseObject& copy = *document_->GetActiveObject();
  // The manager's rows are found by name, and Cell refuses a name that is shown twice, so the copy
  // gets a name of its own.
  const host::String name = "Copy " + host::String::FromInt(++copies_);
  host::EditParameter(*document_, copy, host::ID_BASELIST_NAME, name);
  if (!cut && dice_.OneIn(2)) document_->SetActiveObject(&original, host::SelectionMode::kAdd);
  return Projectors{&copy};
}

GestureScene::Addressed GestureScene::Hide() {
  host::BaseObject* object = dice_.Pick(All());
  if (object->GetUp() != nullptr && dice_.OneIn(4)) object = object->GetUp();
  const host::ObjectMode mode = dice_.Pick({host::MODE_OFF, host::MODE_OFF, host::MODE_UNDEF});
  const int where = dice_.Below(3);
  Note(object->GetName().Utf8(), mode, where);
  UndoStep(*document_).Change(*object);
  // 0 changes only the render mode, 1 only the editor mode, and 2 both.
  if (where != 0) object->SetEditorMode(mode);
  if (where != 1) object->SetRenderMode(mode);
  host::EventAdd();
  return Projectors();
}

// The Projector Manager

// Nullopt when the list shows that name more than once.
std::optional<host::PixelPoint> GestureScene::Cell(const host::BaseObject& projector,
                                                   const char* column) {
  const std::string name = projector.GetName().Utf8();
  // This also covers a name that is not drawn at all, so the lookup of the row below finds its
  // text.
  if (std::ranges::count(Manager().DrawnTexts(kManagerList), name) != 1) return std::nullopt;
  Note(name, column);
  return host::PixelPoint{Manager().FindText(kManagerList, column)->Centre().x,
                          Manager().FindText(kManagerList, name)->Centre().y};
}

GestureScene::Addressed GestureScene::ClickRow() {
  const auto at = Cell(*dice_.Pick(All()), "PROJECTOR");
  if (!at) return std::nullopt;
  Manager().Click(kManagerList, at, {.qualifier = dice_.OneIn(3) ? host::QSHIFT : 0});
  return Projectors();
}

GestureScene::Addressed GestureScene::ClickCell() {
  const auto at = Cell(*dice_.Pick(All()), dice_.Pick({"TG", "SZ", "BK", "A", "L", "LK", "SO"}));
  if (!at) return std::nullopt;
  Manager().Click(kManagerList, at);
  return Projectors();
}

GestureScene::Addressed GestureScene::DragCell() {
  host::BaseObject* projector = dice_.Pick(All());
  const auto at = Cell(*projector, dice_.Pick({"TG", "SZ", "BK"}));
  if (!at) return std::nullopt;
  const int right = dice_.Below(160) - 80;
  const int down = dice_.Below(160) - 80;
  Note("by", right, down);
  const bool escape = dice_.OneIn(4);
  if (escape) Note("escaped");
  // Goes sideways by half the way first and then on to the end point, each way lying between -80
  // and 79 pixels.
  Manager().Drag(kManagerList, {*at, {at->x + right / 2, at->y}, {at->x + right, at->y + down}}, {},
                 escape ? host::DragEnd::kEscape : host::DragEnd::kRelease);
  // Only the projector in the grabbed row is addressed, whatever else is selected.
  return escape ? Projectors() : Projectors{projector};
}

// The configuration panel

std::optional<host::WindowDriver> GestureScene::OpenPanel() {
  if (Selected().empty()) return std::nullopt;
  host::CallCommand(kProjectorConfigCommand);
  host::RunFor(100);
  return host::WindowDriver(kProjectorConfigCommand);
}

GestureScene::Addressed GestureScene::Apply(host::WindowDriver& panel) {
  const host::GadgetState button = panel.State(CONFIG_APPLY);
  Note(button.text);
  // With nothing to apply, the panel is left through its other button. The state was read before
  // the click, so the answer below does not depend on what the click does to the panel.
  panel.Click(button.enabled ? CONFIG_APPLY : CONFIG_CLOSE);
  return button.enabled ? Selected() : Projectors();
}

// With several selected projectors, the others become like the one that the panel shows.
GestureScene::Addressed GestureScene::ApplyNothing() {
  std::optional<host::WindowDriver> panel = OpenPanel();
  if (!panel) return std::nullopt;
  const Addressed changed = Apply(*panel);
  // The panel is applied in either case, but a single projector must come out of it unchanged.
  return Selected().size() > 1 ? changed : Projectors();
}

GestureScene::Addressed GestureScene::ChooseModel() {
  std::optional<host::WindowDriver> panel = OpenPanel();
  if (!panel) return std::nullopt;
  panel->Choose(CONFIG_TYPE, dice_.OneIn(5) ? "Custom" : "From database");
  // The brand is chosen before the list of models is read, as the model has to come from the list
  // shown for that brand.
  if (panel->State(CONFIG_BRAND).visible) {
    ChooseAny(*panel, CONFIG_BRAND);
    const std::string model = dice_.Pick(panel->DrawnTexts(CONFIG_MODEL_LIST));
    Note(model);
    panel->ClickText(CONFIG_MODEL_LIST, model);
  }
  return Apply(*panel);
}

GestureScene::Addressed GestureScene::ChooseAccessory() {
  std::optional<host::WindowDriver> panel = OpenPanel();
  if (!panel) return std::nullopt;
  const std::int32_t menu = dice_.Pick({CONFIG_FRAME, CONFIG_ACCESSORY});
  // If the menu is missing or hidden, the panel is applied without a choice.
  if (panel->Has(menu) && panel->State(menu).visible) ChooseAny(*panel, menu);
  return Apply(*panel);
}

GestureScene::Addressed GestureScene::TypeCustomFigure() {
  std::optional<host::WindowDriver> panel = OpenPanel();
  if (!panel) return std::nullopt;
  const Figure figure = dice_.Pick(kCustomFigures);
  // Done before the field is looked up, so that a figure whose field appears through this click
  // can still be typed in the same gesture.
  if (panel->Has(CONFIG_FRAME_ENABLED) && panel->State(CONFIG_FRAME_ENABLED).visible &&
      dice_.OneIn(4)) {
    Note("Enable frame");
    panel->Click(CONFIG_FRAME_ENABLED);
  }
  if (panel->Has(figure.field) && panel->State(figure.field).visible) {
    const std::string text = std::to_string(dice_.Between(figure.low, figure.high));
    Note(figure.field, text);
    panel->Enter(figure.field, text);
  }
  return Apply(*panel);
}

}  // namespace kavel
