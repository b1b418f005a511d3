/*
 * Forwards a dialog's calls to the gadgets of its panel, which it finds by id. Open gives the
 * dialog a window; while it is closed, lookups yield null, and adding, setting and getting report
 * that through false, null or an empty optional. Setters wrap their argument in a GeData and
 * getters convert the gadget's Value back, so the gadget decides what a type means to it.
 */
#include "host/dialogs/dialog.h"

#include "host/dialogs/area_gadget.h"
#include "host/dialogs/controls.h"
#include "host/dialogs/custom_gui_gadget.h"
#include "host/dialogs/desktop.h"
#include "host/dialogs/fields.h"
#include "host/dialogs/tree_gadget.h"
#include "host/dialogs/window.h"

namespace host {

using std::make_shared;

// A gadget of another kind counts as not found, so AddChild with the id of a slider returns false.
template <class Kind>
Kind* GeDialog::Find(std::int32_t id) const {
  return IsOpen() ? dynamic_cast<Kind*>(panel_->Find(id)) : nullptr;
}

// The result tells whether the gadget exists, not whether the change had an effect.
template <class Kind, class Change>
bool GeDialog::With(std::int32_t id, const Change& change) {
  Kind* gadget = Find<Kind>(id);
  if (gadget != nullptr) change(*gadget);
  return gadget != nullptr;
}

GeDialog::~GeDialog() {
  // Only this class is left of the object, so DestroyWindow is the empty default.
  Close();
}

// Command gets the whole message, so it can also read BFM_ACTION_VALUE or BFM_ACTION_INDRAG. For a
// layout change reported by an embedded GUI, the id is that of its holder.
bool GeDialog::Message(const BaseContainer& message, BaseContainer&) {
  if (message.GetId() == BFM_ACTION) return Command(message.GetInt32(BFM_ACTION_ID), message);
  return message.GetId() == BFM_LAYOUT_CHANGED && LayoutChanged(message.GetInt32(BFM_ACTION_ID));
}

bool GeDialog::Open(const DialogOpening& opening) {
  // A dialog that is already open stays as it is, and the new options are ignored.
  if (IsOpen()) return true;
  const std::shared_ptr<Window> window = Window::Open(*this, opening);
  if (window == nullptr) return false;
  // RunModal leaves the window closed, so true does not mean that the dialog is still open. The
  // local pointer keeps the window alive meanwhile.
  if (opening.type == DialogType::kModalResizeable) RunModal(*window);
  return true;
}

bool GeDialog::RestoreLayout(std::int32_t plugin_id, std::int32_t sub_id, void*) {
  return Open({.plugin_id = plugin_id, .size = last_size_, .sub_id = sub_id});
}

void GeDialog::Close() {
  if (!IsOpen()) return;
  // An embedded dialog shares the window of the dialog around it, so just its own panel may close.
  if (panel_->IsEmbedded()) {
    panel_->Close();
  } else {
    panel_->GetWindow().Close();
  }
}

bool GeDialog::SetTitle(const String& title) {
  // The title belongs to the window, which an embedded dialog merely shares.
  if (!IsOpen() || panel_->IsEmbedded()) return false;
  panel_->GetWindow().SetTitle(title);
  return true;
}

bool GeDialog::SetTimer(int milliseconds) {
  return IsOpen() && panel_->SetTimer(milliseconds);
}

bool GeDialog::Add(std::int32_t id, std::int32_t flags, Size size,
                   const std::shared_ptr<Gadget>& gadget) {
  if (IsOpen()) panel_->Add({id, flags, size}, gadget);
  return IsOpen();
}

bool GeDialog::GroupBegin(std::int32_t id, std::int32_t flags, const GroupOptions& options) {
  if (IsOpen()) panel_->BeginGroup({id, flags, {}}, make_shared<Group>(options));
  return IsOpen();
}

bool GeDialog::ScrollGroupBegin(std::int32_t id, std::int32_t flags, Size size) {
  if (IsOpen()) panel_->BeginGroup({id, flags, size}, make_shared<ScrollGroup>());
  return IsOpen();
}

bool GeDialog::GroupEnd() {
  return IsOpen() && panel_->EndGroup();
}

bool GeDialog::AddStaticText(std::int32_t id, std::int32_t flags, const String& text, int width) {
  return Add(id, flags, {width, 0}, make_shared<StaticText>(text));
}

bool GeDialog::AddEditText(std::int32_t id, std::int32_t flags, const String& placeholder) {
  return Add(id, flags, {}, make_shared<TextField>(placeholder));
}

bool GeDialog::AddEditNumber(std::int32_t id, std::int32_t flags, int width) {
  return Add(id, flags, {width, 0}, make_shared<NumberField>(false));
}

bool GeDialog::AddEditNumberArrows(std::int32_t id, std::int32_t flags, int width) {
  return Add(id, flags, {width, 0}, make_shared<NumberField>(true));
}

bool GeDialog::AddSlider(std::int32_t id, std::int32_t flags, int width) {
  return Add(id, flags, {width, 0}, make_shared<Slider>());
}

bool GeDialog::AddCheckbox(std::int32_t id, std::int32_t flags, const String& text) {
  return Add(id, flags, {}, make_shared<Checkbox>(text));
}

bool GeDialog::AddButton(std::int32_t id, std::int32_t flags, const String& text) {
  return Add(id, flags, {}, make_shared<Button>(text));
}

bool GeDialog::AddComboBox(std::int32_t id, std::int32_t flags, int width, bool type_ahead) {
  return Add(id, flags, {width, 0}, make_shared<ComboBox>(type_ahead));
}

bool GeDialog::AddChild(std::int32_t combo_id, std::int32_t child_id, const String& text) {
  return With<ComboBox>(combo_id, [&](ComboBox& combo) { combo.AddChoice(child_id, text); });
}

// The combo keeps its chosen id, so refilling it with the same ids shows the same choice again.
bool GeDialog::FreeChildren(std::int32_t combo_id) {
  return With<ComboBox>(combo_id, [](ComboBox& combo) { combo.ClearChoices(); });
}

bool GeDialog::AddSeparatorH() {
  // Separators share id 0, so a lookup by id cannot tell them apart.
  return Add(0, BFH_FIT, {}, make_shared<Separator>());
}

bool GeDialog::AddUserArea(std::int32_t id, std::int32_t flags, GeUserArea& area, Size size) {
  const auto gadget = make_shared<AreaGadget>();
  // The gadget is in the panel before Attach runs the area's Init and InitValues. False can
  // therefore mean that one of these failed, not just that the dialog is closed.
  return Add(id, flags, size, gadget) && gadget->Attach(area);
}

bool GeDialog::AddTreeView(std::int32_t id, std::int32_t flags, int height,
                           TreeViewFunctions& rows) {
  return Add(id, flags, {0, height}, make_shared<TreeGadget>(rows));
}

iCustomGui* GeDialog::AddCustomGui(std::int32_t id, std::int32_t flags,
                                   std::unique_ptr<iCustomGui> gui) {
  if (gui == nullptr) return nullptr;
  const auto gadget = make_shared<CustomGuiGadget>(std::move(gui));
  // Build takes the window from the gadget's panel, so Add must come first. The gadget owns the
  // GUI; the returned pointer is borrowed and must not outlive it.
  return Add(id, flags, {}, gadget) ? gadget->Build() : nullptr;
}

bool GeDialog::LayoutFlushGroup(std::int32_t id) {
  return With<Group>(id, [this](Group& group) { panel_->Flush(group); });
}

bool GeDialog::LayoutChanged(std::int32_t id) {
  return With(id, [this](Gadget& gadget) { panel_->FinishLayout(gadget); });
}

bool GeDialog::HideElement(std::int32_t id, bool hide) {
  return With(id, [hide](Gadget& gadget) { gadget.SetHidden(hide); });
}

bool GeDialog::Enable(std::int32_t id, bool enabled) {
  return With(id, [enabled](Gadget& gadget) { gadget.SetEnabled(enabled); });
}

bool GeDialog::Activate(std::int32_t id) {
  // Focus is kept by the window, not by the panel, so an embedded dialog sets it for the outer one
  // as well.
  return With(id, [this](Gadget& gadget) { panel_->GetWindow().SetFocus(&gadget); });
}

bool GeDialog::SetCaret(std::int32_t id, int position) {
  return With<Field>(id, [position](Field& field) { field.SetCaret(position); });
}

bool GeDialog::ScrollToSelection(std::int32_t id) {
  return With<TreeGadget>(id, [](TreeGadget& tree) { tree.ScrollToSelection(); });
}

bool GeDialog::SetValue(std::int32_t id, const GeData& value,
                        const std::optional<NumberRange>& range) {
  Gadget* gadget = Find(id);
  if (gadget == nullptr) return false;
  // The range goes first, since a slider clamps to the range it has: going from 0 to 10 over to 0
  // to 100 with the value 50 would otherwise stop at 10.
  if (range) gadget->SetRange(*range);
  return gadget->Assign(value);
}

// On a checkbox this replaces the label, while GetString still converts the check mark.
bool GeDialog::SetString(std::int32_t id, const String& text) {
  return SetValue(id, text);
}

bool GeDialog::SetBool(std::int32_t id, bool value) {
  return SetValue(id, value);
}

// The type counts too: a slider set through here keeps to whole numbers until SetFloat makes it a
// float.
bool GeDialog::SetInt32(std::int32_t id, std::int32_t value,
                        const std::optional<NumberRange>& range) {
  return SetValue(id, value, range);
}

bool GeDialog::SetFloat(std::int32_t id, double value, const std::optional<NumberRange>& range) {
  return SetValue(id, value, range);
}

bool GeDialog::SetMixed(std::int32_t id) {
  return With(id, [](Gadget& gadget) { gadget.SetMixed(true); });
}

// Empty when the dialog is closed or no gadget has the id. A value of another type goes through
// GeData's conversion instead.
std::optional<String> GeDialog::GetString(std::int32_t id) const {
  const Gadget* gadget = Find(id);
  return gadget == nullptr ? std::nullopt : std::optional(gadget->Value().GetString());
}

std::optional<bool> GeDialog::GetBool(std::int32_t id) const {
  const Gadget* gadget = Find(id);
  return gadget == nullptr ? std::nullopt : std::optional(gadget->Value().GetBool());
}

std::optional<std::int32_t> GeDialog::GetInt32(std::int32_t id) const {
  const Gadget* gadget = Find(id);
  return gadget == nullptr ? std::nullopt : std::optional(gadget->Value().GetInt32());
}

std::optional<double> GeDialog::GetFloat(std::int32_t id) const {
  const Gadget* gadget = Find(id);
  return gadget == nullptr ? std::nullopt : std::optional(gadget->Value().GetFloat());
}

}  // namespace host
