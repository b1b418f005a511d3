// The gadgets that stand for the entries of a description: how they are laid out, shown and read.
#pragma once

#include <vector>

#include "host/dialogs/custom_gui.h"
#include "host/dialogs/popup_menu.h"
#include "host/plugins/description.h"

namespace host {

// A parameter's main gadget has the parameter's own id; its other gadgets have these.
enum class ParameterPart { kMain, kRow, kLabel, kSlider, kY, kZ, kBrowse, kCount };
std::int32_t GadgetIdOf(std::int32_t parameter, ParameterPart part);
std::int32_t ParameterOf(std::int32_t gadget_id);

// The gadget that holds the tabs: one for each top-level group.
inline constexpr std::int32_t kAttributeTabs = -1;

struct FormEntry {
  std::int32_t id = 0;
  ParameterType type = ParameterType::kStaticText;
  std::int32_t group = 0;
  BaseContainer settings = BaseContainer();
  bool is_note = false;  // a static text without a value: its name is all that it says

  friend bool operator==(const FormEntry&, const FormEntry&) = default;
};

// What a parameter becomes when the user enters a value into one of its gadgets. A vector keeps its
// other axes from `before`.
GeData EditedValue(const FormEntry& entry, std::int32_t gadget_id, const GeData& entered,
                   const GeData& before);

class Form {
 public:
  explicit Form(GeDialog& dialog) : dialog_(dialog) {}

  // Makes the gadgets in kAttributeTabs stand for these entries. An entry that stays keeps its
  // gadgets, and with them the focus, a half-typed text and a drag.
  void Build(std::vector<FormEntry> entries);
  // Drops all of that.
  void Clear();
  const std::vector<FormEntry>& Entries() const { return entries_; }
  const FormEntry* Find(std::int32_t id) const;

  void Show(const FormEntry& entry, const TriState& state, bool enabled);

 private:
  std::vector<const FormEntry*> MembersOf(std::int32_t group) const;
  Menu Tabs() const;
  int WidestLabel(std::int32_t group) const;
  // The gadget with all that stands for the entry; null when there is none yet.
  Gadget* RowOf(const FormEntry& entry) const;
  void RemoveRow(const FormEntry& entry);
  void PlaceMembers(std::int32_t group, int label_width);
  void AddRow(const FormEntry& entry);
  void ShowTexts(const FormEntry& entry, int label_width);
  void AddEditor(const FormEntry& entry);
  void AddNumber(const FormEntry& entry);
  void AddCustom(const FormEntry& entry);
  void ShowValue(const FormEntry& entry, const GeData& value);

  GeDialog& dialog_;
  std::vector<FormEntry> entries_;
};

}  // namespace host
