/*
 * Edits a working copy of one projector's settings and writes it to the selected projectors on
 * Apply. Scene changes come in through CoreMessage, which picks the projector and lets Bind decide
 * how much to refresh. User input goes through Command, which first moves a field's gadget into
 * values_ and then runs the handler for that gadget or area action. Most refreshes read values_
 * and not the gadgets, so values_ must be updated first. The projectors themselves change in
 * ApplyChanges alone.
 */
#include "plugin/configuration/config_dialog.h"

#include <algorithm>

#include "engine/catalogue/accessory_menu.h"
#include "engine/catalogue/queries.h"
#include "host/system/prompts.h"
#include "host/system/system.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/base/undo_step.h"
#include "plugin/configuration/selected_projectors.h"

namespace kavel {
namespace {

void ApplyToProjectors(const ConfigValues& values, const std::vector<host::BaseObject*>& targets) {
  // The first target supplies the document for the undo step, so there must be one. A single step
  // covers every target, and one undo takes back the whole Apply.
  if (targets.empty()) return;
  UndoStep step(*targets.front()->GetDocument());
  for (host::BaseObject* projector : targets) {
    step.Change(*projector);
    // A copy, since the write below goes to the live container. It serves for the comparison and
    // then tells the projector what it had before.
    host::BaseContainer before = projector->Data();
    if (host::BaseContainer* data = projector->GetDataInstance()) values.WriteProjector(*data);
    if (projector->Data() == before) continue;  // following up could change its plan
    // Must follow the comparison, as it alters the copy and could make an unchanged projector look
    // changed. The receiver thus gets the frame choice that was in effect, not the one merely
    // stored.
    Set(before, PROJECTOR_FRAME_CHOICE, EffectiveFrameChoice(before));
    projector->Message(MSG_PROJECTOR_RECONFIGURED, &before);
  }
}

}  // namespace

host::BaseObject* ProjectorConfigDialog::BoundProjector() const {
  // Resolved anew at each call and null when the link finds no projector in the active document,
  // so callers check it and don't keep the pointer.
  return static_cast<host::BaseObject*>(
      projector_.GetLink(host::GetActiveDocument(), kProjectorObject));
}

void ProjectorConfigDialog::Bind(host::BaseObject* projector) {
  Bind(projector, CollectSelectedProjectors().size());
}

void ProjectorConfigDialog::FollowActiveProjector() {
  const std::vector<host::BaseObject*> selected = CollectSelectedProjectors();
  host::BaseObject* candidate = BoundProjector();
  // The bound projector stays while it is selected. Bound to B, a selection of A and B keeps B,
  // one of A and C moves to A, and an empty one unbinds.
  if (std::ranges::count(selected, candidate) == 0) {
    candidate = selected.empty() ? nullptr : selected.front();
  }
  Bind(candidate, selected.size());
}

// Runs at every scene change, so it touches no gadget that has nothing new to show.
void ProjectorConfigDialog::Bind(host::BaseObject* projector, std::size_t selected) {
  const host::BaseLink link(projector);
  if (std::exchange(projector_, link) != link) {
    Activate(CONFIG_HEADER);  // a field that is being typed into would keep its text
    values_.LoadFromProjector(projector == nullptr ? nullptr : projector->GetDataInstance());
    // CatchUp stands first so that it also runs when the catalogue is stale; in the other order it
    // would be skipped then.
    RefreshAll();
  } else if ((projector != nullptr && values_.CatchUp(projector->Data())) || IsCatalogueStale()) {
    RefreshAll();
  } else {
    // The header's content includes the number of selected projectors, on which the Apply button
    // depends too.
    if (RefreshHeader(selected)) UpdateApplyButton();
    // The lens can change outside the panel, and the frame and accessory menus are built for it.
    if (shown_lens_ != MountedLens()) RefreshFrameAccessory();
  }
}

bool ProjectorConfigDialog::IsCatalogueStale() const {
  // The custom form shows nothing from the catalogue. A change missed meanwhile is picked up by
  // RefreshAll on the way back to the database form.
  return !values_.IsCustomForm() && shown_catalogue_ != GetProjectorDatabase();
}

int ProjectorConfigDialog::CountPendingChanges() const {
  // Without a projector nothing counts as pending, so Close asks no question.
  return BoundProjector() == nullptr ? 0 : values_.CountPendingChanges();
}

bool ProjectorConfigDialog::InitValues() {
  RefreshAll();
  return true;
}

bool ProjectorConfigDialog::CoreMessage(std::int32_t id, const host::BaseContainer& message) {
  if (id == host::EVMSG_CHANGE) FollowActiveProjector();
  return GeDialog::CoreMessage(id, message);
}

void ProjectorConfigDialog::RefreshAll() {
  // Bind may run before the panel is open. The loaded values then wait for InitValues.
  if (!IsOpen()) return;
  SetInt32(CONFIG_TYPE, values_.Integer(CONFIG_TYPE));
  if (values_.IsCustomForm()) {
    for (const ConfigFieldSpec& field : CustomFieldTable()) WriteGadget(field);
    ShowLensRows();
  } else {
    shown_catalogue_ = GetProjectorDatabase();
    FillBrandCombo();
    ListBrand();
  }
  ShowModeGroups();
  RedrawEyes();
  RefreshHeader(CollectSelectedProjectors().size());
  UpdateApplyButton();
}

// Returns whether the header has changed.
bool ProjectorConfigDialog::RefreshHeader(std::size_t selected) {
  const host::BaseObject* projector = BoundProjector();
  if (projector == nullptr) return header_.Show(std::nullopt);
  return header_.Show({{projector->GetName().Utf8(), values_.IsCustomForm(), selected}});
}

void ProjectorConfigDialog::ShowModeGroups() {
  const bool custom = values_.IsCustomForm();
  for (const ConfigGadget gadget : {CONFIG_DATABASE_FORM, CONFIG_BRAND_LABEL, CONFIG_BRAND}) {
    HideElement(gadget, custom);
  }
  HideElement(CONFIG_CUSTOM_SCROLL, !custom);
  LayoutChanged(CONFIG_FORMS);
}

void ProjectorConfigDialog::ShowLensRows() {
  for (const ConfigFieldSpec& field : CustomFieldTable()) {
    HideElement(FieldRowGadget(field.gadget), !values_.HasRow(field));
  }
  // With a lens that isn't straight the row stays but its label changes; a straight one gets back
  // the label from the field table.
  const bool bent = values_.Integer(CONFIG_LENS_TYPE) != kLensStraight;
  SetString(FieldLabelGadget(CONFIG_LENS_L1),
            bent ? "L1 (cm)" : FindConfigField(CONFIG_LENS_L1)->label);
  LayoutChanged(CONFIG_CUSTOM_SCROLL);
}

void ProjectorConfigDialog::WriteGadget(const ConfigFieldSpec& field) {
  if (field.kind == ConfigFieldKind::kInteger) {
    SetInt32(field.gadget, values_.Integer(field.gadget));
  } else if (field.kind == ConfigFieldKind::kFrameSwitch) {
    SetBool(field.gadget, values_.Integer(field.gadget) != 0);
  } else {
    SetFloat(field.gadget, values_.Number(field.gadget));
  }
}

void ProjectorConfigDialog::FillBrandCombo() {
  // Old entries go first, or each refresh would add the brands again. The choice is set last, when
  // its entry exists.
  FreeChildren(CONFIG_BRAND);
  if (const auto database = GetProjectorDatabase()) {
    for (const LookupRow& brand : Brands(*database)) AddChild(CONFIG_BRAND, brand.Id, brand.Label);
  }
  SetInt32(CONFIG_BRAND, values_.Integer(CONFIG_BRAND));
}

void ProjectorConfigDialog::ListBrand() {
  brand_ = ListBrandProjectors(GetProjectorDatabase().get(), values_.Integer(CONFIG_BRAND),
                               values_.Integer(CONFIG_MODEL));
  series_list_.SetPendingRow(brand_.selected_group);
  const auto is_chosen = [this](std::int32_t item) {
    return brand_.catalogue.items[item].ref == brand_.selected_model;
  };
  const auto chosen = std::ranges::find_if(brand_.members, is_chosen);
  // The chosen model's row within the listed group, or the first row if the group doesn't hold it.
  model_list_.SetPendingRow(
      chosen == brand_.members.end() ? 0 : static_cast<int>(chosen - brand_.members.begin()));
  RefreshModel();
}

void ProjectorConfigDialog::RefreshModel() {
  RedrawLists();
  RefreshFrameAccessory();
  RefreshSpecSheet();
}

std::int32_t ProjectorConfigDialog::MountedLens() const {
  const host::BaseObject* projector = BoundProjector();
  if (projector == nullptr) return 0;
  // The projector's lens counts only while the working model is the one it has. With model 12
  // stored, choosing model 14 gives 0 until Apply, and going back to 12 brings the lens back.
  const bool has_model = Get(projector->Data(), PROJECTOR_MODEL) == values_.Integer(CONFIG_MODEL);
  return has_model ? Get(projector->Data(), PROJECTOR_LENS) : 0;
}

void ProjectorConfigDialog::RefreshFrameAccessory() {
  // Remembered before the menus are built, so that Bind rebuilds them only when the lens differs
  // from this one.
  shown_lens_ = MountedLens();
  const std::int32_t model = values_.Integer(CONFIG_MODEL);
  const auto database = GetProjectorDatabase();
  const auto accessories = AccessoryMenu(database.get(), model, shown_lens_);
  FillChoices(CONFIG_FRAME, FrameMenu(database.get(), model, shown_lens_));
  FillChoices(CONFIG_ACCESSORY, accessories);
  const bool has_accessories = accessories.size() > 1;  // besides "No accessory"
  HideElement(CONFIG_ACCESSORY_LABEL, !has_accessories);
  HideElement(CONFIG_ACCESSORY, !has_accessories);
  LayoutChanged(CONFIG_FRAME_GROUP);
}

// For a choice that the working model lacks, it shows the first entry. A model without a record
// keeps its own, which the combo box then cannot name.
void ProjectorConfigDialog::FillChoices(ConfigGadget combo, const std::vector<LookupRow>& menu) {
  FreeChildren(combo);
  for (const LookupRow& entry : menu) AddChild(combo, entry.Id, entry.Label);
  const auto database = GetProjectorDatabase();
  const bool has_record =
      database != nullptr && database->FindProjector(values_.Integer(CONFIG_MODEL)) != nullptr;
  const std::int32_t choice = values_.Integer(combo);
  // An empty menu lacks every choice, so a model with a record needs at least one entry for
  // front() to be valid. Only the combo box shows the fallback; values_ keeps its choice.
  const bool is_lacking = has_record && std::ranges::count(menu, choice, &LookupRow::Id) == 0;
  SetInt32(combo, is_lacking ? menu.front().Id : choice);
}

void ProjectorConfigDialog::RefreshSpecSheet() {
  spec_sheet_.Show(SpecSheetRows(GetProjectorDatabase().get(), values_.Integer(CONFIG_MODEL),
                                 values_.Integer(CONFIG_FRAME)));
}

void ProjectorConfigDialog::RedrawLists() {
  series_list_.Redraw();
  model_list_.Redraw();
}

void ProjectorConfigDialog::RedrawEyes() {
  for (VisibilityEyeArea& eye : eyes_) eye.Redraw();
}

// Without a pending change, Apply copies the bound projector to the other selected ones.
void ProjectorConfigDialog::UpdateApplyButton() {
  const int pending = CountPendingChanges();
  // Three pending changes read "Apply (3)".
  SetString(CONFIG_APPLY, pending == 0 ? "Apply" : "Apply (" + std::to_string(pending) + ")");
  const bool copies = BoundProjector() != nullptr && values_.HasMachine();
  Enable(CONFIG_APPLY, pending > 0 || (copies && CollectSelectedProjectors().size() > 1));
}

bool ProjectorConfigDialog::Command(std::int32_t id, const host::BaseContainer& message) {
  const ConfigFieldSpec* field = FindConfigField(id);
  if (field != nullptr) ReadGadget(*field);
  // Dispatch stands on the left of the || so that it runs for fields too. ReadGadget comes before
  // it because handlers such as ChangeBrand take the new value from values_.
  const bool handled = Dispatch(id, ReadAreaAction(message)) || field != nullptr;
  UpdateApplyButton();
  return handled;
}

bool ProjectorConfigDialog::Dispatch(std::int32_t id, const AreaAction& action) {
  static constexpr std::pair<std::int32_t, void (ProjectorConfigDialog::*)()> kCommands[] = {
      {CONFIG_TYPE, &ProjectorConfigDialog::ChangeType},
      {CONFIG_BRAND, &ProjectorConfigDialog::ChangeBrand},
      {CONFIG_FRAME, &ProjectorConfigDialog::RefreshSpecSheet},
      {CONFIG_LENS_TYPE, &ProjectorConfigDialog::ShowLensRows},
      {CONFIG_APPLY, &ProjectorConfigDialog::ApplyChanges},
      {CONFIG_CLOSE, &ProjectorConfigDialog::ConfirmAndClose},
  };
  // Gadgets with a command of their own are matched first; the action matters only for the
  // remaining ids.
  for (const auto& [gadget, command] : kCommands) {
    if (gadget != id) continue;
    (this->*command)();
    return true;
  }
  switch (action.action) {
    case kActionSeries:
      ChooseSeries(action.value);
      return true;
    case kActionModel:
      ChooseModel(action.value);
      // The first step puts the model into values_, so the Apply that follows includes it and
      // closes the panel.
      if (action.double_click) ApplyChanges();
      return true;
    case kActionEye:
      values_.ToggleEye(action.value);
      RedrawEyes();
      return true;
    default:
      return false;
  }
}

void ProjectorConfigDialog::ReadGadget(const ConfigFieldSpec& field) {
  std::optional<double> entered;
  if (field.kind == ConfigFieldKind::kInteger) {
    entered = GetInt32(field.gadget);
  } else if (field.kind == ConfigFieldKind::kFrameSwitch) {
    entered = GetBool(field.gadget);
  } else {
    entered = GetFloat(field.gadget);
  }
  // No lens shifts further, so a larger limit is a percentage. It then shows as a fraction.
  constexpr double kMostShift = 3;
  // An empty optional compares below any number, so the division is reached only with a value. An
  // entry of 60 becomes 0.6, while 3 stays 3.
  if (field.kind == ConfigFieldKind::kShiftLimit && entered > kMostShift) *entered /= 100;
  if (entered) values_.SetValue(field.gadget, *entered);
  // Shows what is now stored. If the gadget gave no value, this restores the former one.
  WriteGadget(field);
}

void ProjectorConfigDialog::ChangeType() {
  values_.SetValue(CONFIG_TYPE, GetInt32(CONFIG_TYPE).value_or(0));
  RefreshAll();
}

void ProjectorConfigDialog::ChangeBrand() {
  // Listed with model 0 just to find the brand's first model. ListBrand then lists again with that
  // model, which selects its group.
  const BrandProjectors listed =
      ListBrandProjectors(GetProjectorDatabase().get(), values_.Integer(CONFIG_BRAND), 0);
  values_.SetValue(CONFIG_MODEL, FirstModelOfCatalogue(listed.catalogue));
  ListBrand();
}

void ProjectorConfigDialog::ChooseSeries(std::int32_t group) {
  // Only the listing changes: the chosen model stays in values_, so no change becomes pending, and
  // its row is unmarked if the group lacks it.
  brand_.SelectGroup(group);
  // The old scroll position belonged to another group's rows.
  model_list_.ScrollTo({0, 0});
  RedrawLists();
}

void ProjectorConfigDialog::ChooseModel(std::int32_t model) {
  values_.SetValue(CONFIG_MODEL, model);
  // The brand isn't listed again here, so its copy of the selection has to be set too, or the list
  // would keep marking the former model.
  brand_.selected_model = model;
  RefreshModel();
}

void ProjectorConfigDialog::ApplyChanges() {
  std::vector<host::BaseObject*> targets = CollectSelectedProjectors();
  if (targets.empty() && BoundProjector() != nullptr) targets = {BoundProjector()};
  // With A bound and A and B selected, two pending changes go to both, but with none pending A is
  // only the source and B alone is written. If that leaves no target, the panel just closes.
  if (values_.CountPendingChanges() == 0) std::erase(targets, BoundProjector());  // the original
  ApplyToProjectors(values_, targets);
  // Follows the writes: what was applied becomes the state from which later changes are counted.
  values_.TakeBaseline();
  Close();
}

void ProjectorConfigDialog::ConfirmAndClose() {
  if (const int pending = CountPendingChanges(); pending > 0) {
    // Printed before the question, so that the details can be read while it waits. A refusal
    // leaves the panel open with its values untouched.
    host::ConsolePrint(values_.DescribePendingChanges());
    if (!host::QuestionDialog("Close without applying " + std::to_string(pending) +
                              (pending == 1 ? " change?" : " changes?"))) {
      return;
    }
  }
  Close();
}

}  // namespace kavel
