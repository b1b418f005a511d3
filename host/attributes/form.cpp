#include "host/attributes/form.h"

#include <charconv>

#include "host/attributes/gradient_gui.h"
#include "host/dialogs/fields.h"
#include "host/dialogs/panel.h"
#include "host/dialogs/tab_group.h"
#include "host/pictures/gradient.h"
#include "host/plugins/guard.h"

namespace host {
namespace {

using enum ParameterPart;

constexpr int kParts = static_cast<int>(kCount);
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

bool IsColour(const FormEntry& entry) {
  return entry.type == ParameterType::kVector && UnitOf(entry) == ParameterUnit::kColour;
}

NumberRange RangeOf(const FormEntry& entry) {
  NumberRange range;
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

// A static text may also show a length, which reads better in metres than in a field's centimetres.
String TextOf(const FormEntry& entry, const GeData& value) {
  if (UnitOf(entry) != ParameterUnit::kLength) return value.GetString();
  char buffer[400];  // holds every double
  const double metres = value.GetFloat() / 100;
  char* end = std::to_chars(buffer, std::end(buffer), metres, std::chars_format::fixed, 2).ptr;
  return std::string(buffer, end) + " m";
}

String LinkText(const GeData& value) {
  const BaseList2D* target = value.GetLink().Target();
  return target == nullptr ? "None" : target->GetName();
}

}  // namespace

std::int32_t GadgetIdOf(std::int32_t parameter, ParameterPart part) {
  return part == kMain ? parameter : -(parameter * kParts + static_cast<int>(part));
}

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

void Form::Clear() {
  entries_.clear();
  custom_editors_.clear();
}

void Form::Build(std::vector<FormEntry> entries) {
  if (entries == entries_) return;
  Clear();
  entries_ = std::move(entries);
  static_cast<TabGroup*>(Panel::Of(dialog_)->Find(kAttributeTabs))->SetTabs(Tabs());
  // All pages are emptied first, since an entry may have moved from one to another.
  for (const MenuItem& tab : Tabs()) dialog_.LayoutFlushGroup(tab.id);
  for (const MenuItem& tab : Tabs()) {
    dialog_.LayoutFlushGroup(tab.id);
    AddMembers(tab.id, WidestLabel(tab.id));
    dialog_.LayoutChanged(tab.id);
  }
}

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

void Form::AddMembers(std::int32_t group, int label_width) {
  for (const FormEntry* entry : MembersOf(group)) {
    if (entry->type == ParameterType::kGroup) {
      const int columns = entry->settings.GetInt32(DESC_COLUMNS, 1);
      dialog_.GroupBegin(entry->id, BFH_SCALEFIT, {.columns = columns, .title = NameOf(*entry)});
      AddMembers(entry->id, columns > 1 ? 0 : label_width);
      dialog_.GroupEnd();
    } else if (entry->is_note) {
      Panel::Of(dialog_)->Add({entry->id, BFH_SCALEFIT, {}},
                              std::make_shared<Note>(NameOf(*entry)));
    } else if (StandsAlone(*entry)) {
      AddEditor(*entry);
    } else {
      AddRow(*entry, label_width);
    }
  }
}

void Form::AddRow(const FormEntry& entry, int label_width) {
  const bool is_button = entry.type == ParameterType::kButton;
  const bool is_tall = entry.type == ParameterType::kCustom;
  dialog_.GroupBegin(0, BFH_SCALEFIT, {.columns = 4});
  if (!is_button || label_width > 0) {
    dialog_.AddStaticText(GadgetIdOf(entry.id, kLabel), BFH_LEFT | (is_tall ? BFV_TOP : 0),
                          is_button ? "" : NameOf(entry), label_width);
  }
  AddEditor(entry);
  dialog_.GroupEnd();
}

void Form::AddEditor(const FormEntry& entry) {
  Panel& panel = *Panel::Of(dialog_);
  const std::int32_t id = entry.id;
  switch (entry.type) {
    case ParameterType::kButton:
      dialog_.AddButton(id, BFH_LEFT, NameOf(entry));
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
    default:
      dialog_.AddStaticText(id, BFH_SCALEFIT, "");
  }
}

void Form::AddNumber(const FormEntry& entry) {
  if (entry.settings.Has(DESC_CYCLE)) {
    dialog_.AddComboBox(entry.id, BFH_SCALEFIT);
    const BaseContainer cycle = entry.settings.GetContainer(DESC_CYCLE);
    for (const auto& [choice, label] : cycle.Entries()) {
      dialog_.AddChild(entry.id, choice, label.GetString());
    }
    return;
  }
  dialog_.AddEditNumberArrows(entry.id, BFH_LEFT, kNumberWidth);
  const NumberRange range = RangeOf(entry);
  if (range.maximum - range.minimum <= kMostSliderSteps * range.step) {
    dialog_.AddSlider(GadgetIdOf(entry.id, kSlider), BFH_SCALEFIT, 0);
  }
}

void Form::AddCustom(const FormEntry& entry) {
  std::unique_ptr<iCustomGui> gui;
  if (const CustomGuiData* maker = FindCustomGui(entry.settings)) {
    gui = CallModule("CustomGuiData::Alloc", [&] { return maker->Alloc(entry.settings); });
  } else if (entry.settings.GetInt32(DESC_DATA_TYPE) == kGradientDataType) {
    gui = MakeGradientGui();
  }
  if (iCustomGui* added = dialog_.AddCustomGui(entry.id, BFH_SCALEFIT, std::move(gui))) {
    custom_editors_[entry.id] = added;
  }
}

void Form::Show(const FormEntry& entry, const TriState& state, bool enabled) {
  if (const auto custom = custom_editors_.find(entry.id); custom != custom_editors_.end()) {
    CallModule("iCustomGui::SetData", [&] { custom->second->SetData(state); });
  } else {
    ShowValue(entry, state.value);
  }
  for (int part = 0; part < kParts; ++part) {
    const std::int32_t gadget = GadgetIdOf(entry.id, static_cast<ParameterPart>(part));
    dialog_.Enable(gadget, enabled);
    if (state.mixed && part != static_cast<int>(kLabel)) dialog_.SetMixed(gadget);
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
  Vector vector = before.GetVector();
  for (int axis = 0; axis < 3; ++axis) {
    if (gadget_id == GadgetIdOf(entry.id, kAxes[axis])) vector[axis] = entered.GetFloat();
  }
  return vector;
}

}  // namespace host
