/*
 * Turns a list of description entries into rows of gadgets, fills them with values, and reads
 * entered values back. Build swaps in the new list, removes the rows that no longer fit and sets
 * the tabs; PlaceMembers then walks down through the groups, making or moving rows and refreshing
 * their texts. Show writes into gadgets that Build has made, so it comes after it. Gadgets are
 * looked up by ids computed from the parameter's id, and EditedValue uses the same ids to tell the
 * axes of a vector apart.
 */
#include "host/attributes/form.h"

#include <charconv>

#include "host/attributes/gradient_gui.h"
#include "host/dialogs/custom_gui_gadget.h"
#include "host/dialogs/fields.h"
#include "host/dialogs/panel.h"
#include "host/dialogs/tab_group.h"
#include "host/pictures/gradient.h"
#include "host/plugins/guard.h"

namespace host {
namespace {

using enum ParameterPart;

constexpr int kParts = static_cast<int>(kCount);
// The index here is also the index of the component in the Vector. The first axis is the main
// gadget, so it has the parameter's own id.
constexpr ParameterPart kAxes[] = {kMain, kY, kZ};

// Holds the entries that are in no group.
constexpr std::int32_t kLooseEntriesTab = -2;

constexpr int kNumberWidth = 100;
// A range of more steps is too coarse on a slider.
constexpr double kMostSliderSteps = 1000;

String NameOf(const FormEntry& entry) {
  return entry.settings.GetString(DESC_NAME);
}

ParameterUnit UnitOf(const FormEntry& entry) {
  return static_cast<ParameterUnit>(entry.settings.GetInt32(DESC_UNIT));
}

// AddEditor, ShowValue and EditedValue all ask this to choose between one colour field and three
// axis fields, which keeps them in agreement.
bool IsColour(const FormEntry& entry) {
  return entry.type == ParameterType::kVector && UnitOf(entry) == ParameterUnit::kColour;
}

NumberRange RangeOf(const FormEntry& entry) {
  NumberRange range;
  // The format has to be settled before the step, whose default is derived from it. Limits that
  // the description does not give keep the defaults of NumberRange.
  const ParameterUnit unit = UnitOf(entry);
  if (unit == ParameterUnit::kLength) range.format = NumberFormat::kLength;
  if (unit == ParameterUnit::kAngle) range.format = NumberFormat::kDegrees;
  if (unit == ParameterUnit::kPercent) range.format = NumberFormat::kPercent;
  range.minimum = entry.settings.GetFloat(DESC_MINIMUM, range.minimum);
  range.maximum = entry.settings.GetFloat(DESC_MAXIMUM, range.maximum);
  range.step = entry.settings.GetFloat(DESC_STEP, 1 / UnitsPerValue(range.format));
  return range;
}

// Whether it takes the whole width, without a label beside it.
bool StandsAlone(const FormEntry& entry) {
  const bool needs_no_label =
      entry.type == ParameterType::kCustom || entry.type == ParameterType::kStaticText;
  return entry.type == ParameterType::kGroup || entry.is_note ||
         (needs_no_label && NameOf(entry).IsEmpty());
}

// Whether the gadgets of `a` can stand for `b`, with another name and other choices.
bool HaveSameGadgets(FormEntry a, FormEntry b) {
  if (StandsAlone(a) != StandsAlone(b) ||
      a.settings.Has(DESC_CYCLE) != b.settings.Has(DESC_CYCLE)) {
    return false;
  }
  // ShowTexts sets names and choices again, so a difference there needs no new gadgets. A group
  // gets its title just once, in AddRow, so a renamed group must count as different.
  if (a.type != ParameterType::kGroup) {
    for (const std::int32_t text : {DESC_NAME, DESC_SHORT_NAME, DESC_CYCLE}) {
      a.settings.Remove(text);
      b.settings.Remove(text);
    }
  }
  return a == b;
}

// A page of the tabs.
bool IsPage(const FormEntry& entry) {
  return entry.type == ParameterType::kGroup && entry.group == 0;
}

// A static text may also show a length, which reads better in metres than in a field's centimetres.
String TextOf(const FormEntry& entry, const GeData& value) {
  if (UnitOf(entry) != ParameterUnit::kLength) return value.GetString();
  char buffer[400];  // holds every double
  // A stored 250 becomes "2.50 m". to_chars writes a point whatever the locale is.
  const double metres = value.GetFloat() / 100;
  char* end = std::to_chars(buffer, std::end(buffer), metres, std::chars_format::fixed, 2).ptr;
  return std::string(buffer, end) + " m";
}

String LinkText(const GeData& value) {
  const BaseList2D* target = value.GetLink().Target();
  return target == nullptr ? "None" : target->GetName();
}

}  // namespace

// With seven parts, the slider (3) of parameter 1000 is -7003. Parameter ids must be positive, and
// small enough for seven times their value to fit in 32 bits. Even parameter 1 starts at -8, for
// its row, so the fixed ids such as that of the tabs stay clear.
std::int32_t GadgetIdOf(std::int32_t parameter, ParameterPart part) {
  return part == kMain ? parameter : -(parameter * kParts + static_cast<int>(part));
}

// The division drops the part: -7003 gives 1000 again. The fixed ids -1 to -3 give 0.
std::int32_t ParameterOf(std::int32_t gadget_id) {
  return gadget_id > 0 ? gadget_id : -gadget_id / kParts;
}

const FormEntry* Form::Find(std::int32_t id) const {
  const auto found = std::ranges::find(entries_, id, &FormEntry::id);
  return found == entries_.end() ? nullptr : &*found;
}

std::vector<const FormEntry*> Form::MembersOf(std::int32_t group) const {
  std::vector<const FormEntry*> members;
  for (const FormEntry& entry : entries_) {
    // Group 0 is the top level, where groups become tabs. A parameter found there is filed under
    // the General tab instead, so asking for group 0 yields pages alone.
    const bool is_loose = entry.group == 0 && entry.type != ParameterType::kGroup;
    if ((is_loose ? kLooseEntriesTab : entry.group) == group) members.push_back(&entry);
  }
  return members;
}

Menu Form::Tabs() const {
  Menu tabs;
  if (!MembersOf(kLooseEntriesTab).empty()) tabs.push_back({kLooseEntriesTab, "General"});
  for (const FormEntry* group : MembersOf(0)) tabs.push_back({group->id, NameOf(*group)});
  return tabs;
}

Gadget* Form::RowOf(const FormEntry& entry) const {
  const Panel* panel = Panel::Of(dialog_);
  if (panel == nullptr) return nullptr;
  return panel->Find(StandsAlone(entry) ? entry.id : GadgetIdOf(entry.id, kRow));
}

void Form::RemoveRow(const FormEntry& entry) {
  // Pages come from SetTabs and not from AddRow, so they are not removed here.
  Gadget* row = IsPage(entry) ? nullptr : RowOf(entry);
  if (row != nullptr) row->Remove();
}

void Form::Clear() {
  for (const FormEntry& entry : std::exchange(entries_, {})) RemoveRow(entry);
}

void Form::Build(std::vector<FormEntry> entries) {
  // An empty list goes on even if the old one was empty too, so that tabs left standing by a Clear
  // are taken away.
  if (entries == entries_ && !entries.empty()) return;  // Clear leaves the tabs
  for (const FormEntry& before : std::exchange(entries_, std::move(entries))) {
    const FormEntry* now = Find(before.id);
    if (now == nullptr || !HaveSameGadgets(before, *now)) RemoveRow(before);
  }
  // Needs an open dialog that already holds kAttributeTabs. The tabs come first because
  // PlaceMembers finds its group by the tab's id.
  static_cast<TabGroup*>(Panel::Of(dialog_)->Find(kAttributeTabs))->SetTabs(Tabs());
  for (const MenuItem& tab : Tabs()) {
    PlaceMembers(tab.id, WidestLabel(tab.id));
    dialog_.LayoutChanged(tab.id);
  }
}

// A group with one column shares the label width of what surrounds it, so its labels are measured
// too and the fields line up. A group with several columns is skipped, as PlaceMembers gives it
// width 0. Buttons carry their name themselves and do not count.
int Form::WidestLabel(std::int32_t group) const {
  int widest = 0;
  for (const FormEntry* entry : MembersOf(group)) {
    if (entry->type == ParameterType::kGroup) {
      if (entry->settings.GetInt32(DESC_COLUMNS) < 2) {
        widest = std::max(widest, WidestLabel(entry->id));
      }
    } else if (!StandsAlone(*entry) && entry->type != ParameterType::kButton) {
      widest = std::max(widest, LabelWidth(NameOf(*entry)) + 3 * kTextInset);
    }
  }
  return widest;
}

// Rows that are already there move behind those before them, and the new ones fall into place.
void Form::PlaceMembers(std::int32_t group, int label_width) {
  Panel& panel = *Panel::Of(dialog_);
  // Reopens a group that exists already: a tab, or one that AddRow has made and closed. GroupEnd
  // below closes it again.
  panel.ContinueGroup(static_cast<Group&>(*panel.Find(group)));
  for (const FormEntry* entry : MembersOf(group)) {
    // With rows A and C kept and B new between them, A moves behind C, B is added, and C moves
    // last, which gives A, B, C.
    if (Gadget* row = RowOf(*entry)) {
      row->MoveLast();
    } else {
      AddRow(*entry);
    }
    if (entry->type == ParameterType::kGroup) {
      PlaceMembers(entry->id, entry->settings.GetInt32(DESC_COLUMNS) > 1 ? 0 : label_width);
    } else {
      ShowTexts(*entry, label_width);
    }
  }
  dialog_.GroupEnd();
}

// Leaves the labels, buttons and choices empty. PlaceMembers calls ShowTexts right afterwards, for
// new and kept rows alike.
void Form::AddRow(const FormEntry& entry) {
  if (entry.type == ParameterType::kGroup) {
    const int columns = entry.settings.GetInt32(DESC_COLUMNS, 1);
    dialog_.GroupBegin(entry.id, BFH_SCALEFIT, {.columns = columns, .title = NameOf(entry)});
  } else if (StandsAlone(entry)) {
    return AddEditor(entry);
  } else {
    const bool is_tall = entry.type == ParameterType::kCustom;
    // Four columns hold the label and the most that AddEditor puts beside it, the three axes of a
    // vector.
    dialog_.GroupBegin(GadgetIdOf(entry.id, kRow), BFH_SCALEFIT, {.columns = 4});
    dialog_.AddStaticText(GadgetIdOf(entry.id, kLabel), BFH_LEFT | (is_tall ? BFV_TOP : 0), "");
    AddEditor(entry);
  }
  dialog_.GroupEnd();
}

void Form::ShowTexts(const FormEntry& entry, int label_width) {
  const bool is_button = entry.type == ParameterType::kButton;
  if (Gadget* label = Panel::Of(dialog_)->Find(GadgetIdOf(entry.id, kLabel))) {
    label->SetLeastWidth(label_width);
    // A button's label is empty but keeps its width, so that the button starts where the fields
    // do. With width 0 there is nothing to line up with, and the label goes.
    label->SetHidden(is_button && label_width == 0);
  }
  const bool holds_its_name = is_button || entry.is_note;
  dialog_.SetString(holds_its_name ? entry.id : GadgetIdOf(entry.id, kLabel), NameOf(entry));
  const BaseContainer choices = entry.settings.GetContainer(DESC_CYCLE);
  // A combo box that was kept still has its former choices, which would otherwise stay beside the
  // new ones.
  dialog_.FreeChildren(entry.id);
  for (const auto& [choice, text] : choices.Entries()) {
    dialog_.AddChild(entry.id, choice, text.GetString());
  }
}

void Form::AddEditor(const FormEntry& entry) {
  Panel& panel = *Panel::Of(dialog_);
  const std::int32_t id = entry.id;
  switch (entry.type) {
    case ParameterType::kButton:
      dialog_.AddButton(id, BFH_LEFT, "");
      break;
    case ParameterType::kBool:
      dialog_.AddCheckbox(id, BFH_LEFT, "");
      break;
    case ParameterType::kInt32:
    case ParameterType::kFloat:
      AddNumber(entry);
      break;
    case ParameterType::kVector:
      if (IsColour(entry)) {
        return panel.Add({id, BFH_LEFT, {kNumberWidth, 0}}, std::make_shared<ColourField>());
      }
      for (const ParameterPart axis : kAxes) {
        dialog_.AddEditNumberArrows(GadgetIdOf(id, axis), BFH_SCALEFIT, 0);
      }
      break;
    case ParameterType::kString:
    case ParameterType::kFilename:
      panel.Add({id, BFH_SCALEFIT, {}}, std::make_shared<ParameterTextField>());
      if (entry.type == ParameterType::kFilename) {
        dialog_.AddButton(GadgetIdOf(id, kBrowse), BFH_RIGHT, "...");
      }
      break;
    case ParameterType::kCustom:
      AddCustom(entry);
      break;
    // Links end up here too: they get a static text, which ShowValue fills with the target's name.
    default:
      if (entry.is_note) return panel.Add({id, BFH_SCALEFIT, {}}, std::make_shared<Note>(""));
      dialog_.AddStaticText(id, BFH_SCALEFIT, "");
  }
}

void Form::AddNumber(const FormEntry& entry) {
  if (entry.settings.Has(DESC_CYCLE)) {
    dialog_.AddComboBox(entry.id, BFH_SCALEFIT);
    return;
  }
  dialog_.AddEditNumberArrows(entry.id, BFH_LEFT, kNumberWidth);
  const NumberRange range = RangeOf(entry);
  // With a step of 1, a range of 0 to 1000 gets a slider and 0 to 1001 does not. ShowValue
  // addresses the slider's id in both cases.
  if (range.maximum - range.minimum <= kMostSliderSteps * range.step) {
    dialog_.AddSlider(GadgetIdOf(entry.id, kSlider), BFH_SCALEFIT, 0);
  }
}

void Form::AddCustom(const FormEntry& entry) {
  std::unique_ptr<iCustomGui> gui;
  // A registered maker takes precedence over the host's own gradient editor. With neither, gui is
  // passed on as null.
  if (const CustomGuiData* maker = FindCustomGui(entry.settings)) {
    gui = CallModule("CustomGuiData::Alloc", [&] { return maker->Alloc(entry.settings); });
  } else if (entry.settings.GetInt32(DESC_DATA_TYPE) == kGradientDataType) {
    gui = MakeGradientGui();
  }
  dialog_.AddCustomGui(entry.id, BFH_SCALEFIT, std::move(gui));
}

void Form::Show(const FormEntry& entry, const TriState& state, bool enabled) {
  if (entry.type == ParameterType::kCustom) {
    Gadget* gui = Panel::Of(dialog_)->Find(entry.id);
    if (gui != nullptr) static_cast<CustomGuiGadget*>(gui)->Show(state);
  } else {
    ShowValue(entry, state.value);
  }
  if (Gadget* row = RowOf(entry)) row->SetEnabled(enabled);
  if (!state.mixed) return;
  for (const ParameterPart part : {kMain, kSlider, kY, kZ}) {
    dialog_.SetMixed(GadgetIdOf(entry.id, part));
  }
}

void Form::ShowValue(const FormEntry& entry, const GeData& value) {
  const std::int32_t id = entry.id;
  switch (entry.type) {
    case ParameterType::kBool:
      dialog_.SetBool(id, value.GetBool());
      break;
    case ParameterType::kInt32:
      for (const ParameterPart part : {kMain, kSlider}) {
        dialog_.SetInt32(GadgetIdOf(id, part), value.GetInt32(), RangeOf(entry));
      }
      break;
    case ParameterType::kFloat:
      for (const ParameterPart part : {kMain, kSlider}) {
        dialog_.SetFloat(GadgetIdOf(id, part), value.GetFloat(), RangeOf(entry));
      }
      break;
    case ParameterType::kVector:
      if (IsColour(entry)) {
        Panel::Of(dialog_)->Find(id)->Assign(value);
        break;
      }
      for (int axis = 0; axis < 3; ++axis) {
        dialog_.SetFloat(GadgetIdOf(id, kAxes[axis]), value.GetVector()[axis], RangeOf(entry));
      }
      break;
    case ParameterType::kFilename:
      dialog_.SetString(id, value.GetFilename().string());
      break;
    case ParameterType::kLink:
      dialog_.SetString(id, LinkText(value));
      break;
    case ParameterType::kString:
    case ParameterType::kStaticText:
      // A note's gadget shows its name, which a value would overwrite.
      if (!entry.is_note) dialog_.SetString(id, TextOf(entry, value));
      break;
    default:
      break;
  }
}

GeData EditedValue(const FormEntry& entry, std::int32_t gadget_id, const GeData& entered,
                   const GeData& before) {
  if (entry.type == ParameterType::kFilename) return Filename(entered.GetString().Utf8());
  if (entry.type != ParameterType::kVector || IsColour(entry)) return entered;
  // If `before` is (1, 2, 3) and 5 is entered in the kY gadget, the result is (1, 5, 3).
  Vector vector = before.GetVector();
  for (int axis = 0; axis < 3; ++axis) {
    if (gadget_id == GadgetIdOf(entry.id, kAxes[axis])) vector[axis] = entered.GetFloat();
  }
  return vector;
}

}  // namespace host
