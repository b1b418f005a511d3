/*
 * Holds the edits of the panel as numbers by key, in a working copy beside a baseline of what the
 * projector had. A key is pending while the two differ, so no list of edits is kept.
 * LoadFromProjector replaces both copies, CatchUp merges outside changes into them, and
 * WriteProjector puts the result into the data of a projector. Readers should go through Value,
 * Number or IsPending and not the working copy, because a frame or accessory choice that the
 * chosen model does not offer is masked there.
 */
#include "plugin/configuration/config_values.h"

#include <algorithm>
#include <cmath>

#include "engine/base/number_text.h"
#include "engine/catalogue/accessory_menu.h"
#include "engine/placement/choice_ids.h"
#include "engine/placement/lens_shift.h"
#include "plugin/base/catalogue_access.h"

namespace kavel {
namespace {

using enum ConfigFieldKind;

bool Differ(double a, double b) {
  // A comparison with NaN is false, so the second test is needed to see a change to or from NaN.
  // Two NaNs count as equal.
  return std::abs(a - b) > kParamTolerance || std::isnan(a) != std::isnan(b);
}

bool HasCustomFrame(const host::BaseContainer& data) {
  return EffectiveFrameChoice(data) == kCustomFrameChoice;
}

double StoredValue(const ConfigFieldSpec& field, const host::BaseContainer& data) {
  // Comes before the integer case, which this field would also match and which would read the raw
  // parameter instead of the effective choice.
  if (field.gadget == CONFIG_FRAME) return EffectiveFrameChoice(data);
  if (field.kind == kFrameSwitch) return HasCustomFrame(data);
  if (field.kind == kInteger) return Get(data, Param<std::int32_t>{field.parameter});
  const double stored = Get(data, Param<double>{field.parameter});
  return field.kind == kShiftLimit ? AsFraction(stored) : stored;
}

// What the form shows for it: the value of a new projector in place of a 0.
double ShownValue(const ConfigFieldSpec& field, double stored) {
  // With a fallback of 40, a stored 0 shows as 40, while a shift limit of 0 shows as 0. Database
  // fields have a fallback of 0 and pass unchanged.
  return stored != 0 || field.kind == kShiftLimit ? stored : field.fallback;
}

void Store(const ConfigFieldSpec& field, double value, host::BaseContainer& data) {
  // Either of the two frame fields writes this parameter, so both clear the legacy flag along with
  // it.
  if (field.parameter == PROJECTOR_FRAME_CHOICE.id) Set(data, PROJECTOR_LEGACY_CUSTOM_FRAME, false);
  if (field.kind == kInteger) {
    Set(data, Param<std::int32_t>{field.parameter}, static_cast<std::int32_t>(value));
  } else if (field.kind == kFrameSwitch) {
    Set(data, PROJECTOR_FRAME_CHOICE, value != 0 ? kCustomFrameChoice : kNoFrameChoice);
  } else {
    Set(data, Param<double>{field.parameter}, value);
  }
}

// False for a frame that was made for a smaller model.
bool FrameHoldsCustomBody(const host::BaseContainer& data) {
  const host::Vector body = CustomBodySize(data);
  return Get(data, CUSTOM_FRAME_WIDTH) >= body.x && Get(data, CUSTOM_FRAME_HEIGHT) >= body.y &&
         Get(data, CUSTOM_FRAME_DEPTH) >= body.z;
}

// As after the same edit in the attribute manager. The projector itself does it for a model.
void FitFrame(host::BaseContainer& data, bool had_frame) {
  // A frame that is kept is refitted; one that is new to a custom projector is fitted from scratch
  // to the body.
  if (had_frame) {
    RefitCustomFrame(data);
  } else if (IsCustom(data) && HasCustomFrame(data)) {
    FitCustomFrameToBody(data, /*record=*/nullptr);
  }
}

bool IsFrameSide(std::int32_t gadget) {
  return gadget == CONFIG_FRAME_WIDTH || gadget == CONFIG_FRAME_HEIGHT ||
         gadget == CONFIG_FRAME_DEPTH;
}

// Calls `visit` with the key and the projector's value for everything that the panel edits.
void VisitStoredValues(const host::BaseContainer& data, const auto& visit) {
  // Passes 1 for a custom projector, which relies on ProjectorKind::kCustom being 1, as
  // IsCustomForm casts the number back.
  visit(CONFIG_TYPE, Get(data, PROJECTOR_KIND) == ProjectorKind::kCustom);
  const std::int32_t mask = ShownFieldsMask(data);
  for (const VisibilityEye& eye : VisibilityEyeTable()) {
    visit(eye.eye, eye.flag != nullptr ? Get(data, *eye.flag) : (mask & eye.bit) != 0);
  }
  for (const auto table : {CustomFieldTable(), DatabaseFieldTable()}) {
    for (const ConfigFieldSpec& field : table) visit(field.gadget, StoredValue(field, data));
  }
}

}  // namespace

ConfigValues::ConfigValues() {
  // Gives every field a key first, since loading from null sets only the type and the eyes, and
  // later reads expect the key to be there.
  for (const auto table : {CustomFieldTable(), DatabaseFieldTable()}) {
    for (const ConfigFieldSpec& field : table) working_[field.gadget] = field.fallback;
  }
  LoadFromProjector(nullptr);
}

void ConfigValues::LoadFromProjector(const host::BaseContainer* data) {
  if (data != nullptr) {
    VisitStoredValues(*data, [this](std::int32_t key, double stored) { working_[key] = stored; });
  } else {
    // Without a projector the field values stay as they were and become the baseline, so none of
    // them is pending.
    working_[CONFIG_TYPE] = static_cast<std::int32_t>(ProjectorKind::kDatabase);
    for (const VisibilityEye& eye : VisibilityEyeTable()) working_[eye.eye] = true;
  }
  TakeBaseline();
}

bool ConfigValues::CatchUp(const host::BaseContainer& data) {
  // A model means nothing beside another brand, so the two are pending together.
  const bool model_pending = IsPending(CONFIG_BRAND) || IsPending(CONFIG_MODEL);
  // The pending state of the model was taken before the loop because the loop moves the baseline.
  // If the user has picked another brand and the projector gets a new model meanwhile, the picked
  // pair stays whole.
  bool changed = false;
  VisitStoredValues(data, [&](std::int32_t key, double stored) {
    if (!Differ(stored, baseline_.at(key))) return;
    const bool names_model = key == CONFIG_BRAND || key == CONFIG_MODEL;
    // Has to come before the baseline moves, or an untouched value would look edited. With 40 in
    // both copies and 50 stored, both become 50; with an edit of 45, the edit stays and only the
    // baseline becomes 50.
    if (!(names_model ? model_pending : IsPending(key))) working_[key] = stored;
    baseline_[key] = stored;
    changed = true;
  });
  return changed;
}

void ConfigValues::WriteProjector(host::BaseContainer& data) const {
  const std::vector<std::int32_t> changes = PendingChanges();
  const auto is_written = [&](std::int32_t key) {
    // With nothing pending, every key counts as written, so the whole shown form is copied to the
    // projector.
    return changes.empty() || std::ranges::count(changes, key) > 0;
  };
  // Another type alone leaves a projector its own model, unless it never had one.
  const bool needs_model = is_written(CONFIG_TYPE) && Get(data, PROJECTOR_MODEL) == 0;
  const bool gets_model =
      !IsCustomForm() && Integer(CONFIG_MODEL) != 0 && (is_written(CONFIG_MODEL) || needs_model);
  // A model from the database form also turns a custom projector, even when the type itself is not
  // among the changes.
  const bool turns = (is_written(CONFIG_TYPE) || gets_model) && IsCustom(data) != IsCustomForm();
  // Judged before anything is written, since the steps below change the type, the body and the
  // frame. On a turn, a frame 50 wide around a body of 60 is not kept but fitted anew.
  const bool keeps_frame = HasCustomFrame(data) && (!turns || FrameHoldsCustomBody(data));

  if (turns) WriteType(data);
  for (const ConfigFieldSpec& field : FormFields()) {
    const bool names_model = field.gadget == CONFIG_BRAND || field.gadget == CONFIG_MODEL;
    // The sides wait for the second loop, because FitFrame would overwrite them.
    if (IsFrameSide(field.gadget)) continue;
    if (names_model ? gets_model : is_written(field.gadget)) WriteField(field, data);
  }
  // The sides that are not written follow the body.
  FitFrame(data, keeps_frame);
  for (const ConfigFieldSpec& field : FormFields()) {
    if (IsFrameSide(field.gadget) && is_written(field.gadget)) WriteField(field, data);
  }
  for (const VisibilityEye& eye : VisibilityEyeTable()) {
    if (is_written(eye.eye)) WriteEye(eye, data);
  }
}

void ConfigValues::WriteType(host::BaseContainer& data) const {
  Set(data, PROJECTOR_KIND, ProjectorKind{Integer(CONFIG_TYPE)});
  if (!IsCustomForm()) return;
  Set(data, DISPLAY_THROW_RANGE, false);
  // The machine is what the form shows for it, also where nothing was ever stored.
  for (const ConfigFieldSpec& field : CustomFieldTable()) {
    // Stores the shown values for the whole machine first; the fields that are written afterwards
    // in WriteProjector replace their share.
    Store(field, ShownValue(field, StoredValue(field, data)), data);
  }
}

void ConfigValues::WriteField(const ConfigFieldSpec& field, host::BaseContainer& data) const {
  // A brand of 0 is skipped, so the projector keeps the brand it has.
  const double value = Value(field.gadget);
  // A model may come without a brand.
  if (field.gadget != CONFIG_BRAND || value != 0) Store(field, value, data);
}

void ConfigValues::WriteEye(const VisibilityEye& eye, host::BaseContainer& data) const {
  const bool open = Number(eye.eye) != 0;
  if (eye.flag != nullptr) return Set(data, *eye.flag, open);
  // Starts from the mask left by the previous eye, so the eyes can be written one after another.
  // For bit 0x8, a mask of 0xC leaves 0x4, and the reserved bits are added in any case.
  const std::int32_t others = (ShownFieldsMask(data) & ~eye.bit) | kReservedFieldBits;
  Set(data, SHOW_FIELDS_MASK, open ? others | eye.bit : others);
}

double ConfigValues::Number(std::int32_t gadget) const {
  const double value = Value(gadget);
  const ConfigFieldSpec* field = FindConfigField(gadget);
  // A pending value is returned as it is, so a 0 that the user has just typed does not jump back
  // to the fallback. Only an unedited 0 is replaced.
  return field == nullptr || IsPending(gadget) ? value : ShownValue(*field, value);
}

std::int32_t ConfigValues::Integer(std::int32_t gadget) const {
  return static_cast<std::int32_t>(Number(gadget));
}

void ConfigValues::SetValue(std::int32_t gadget, double value) {
  const ConfigFieldSpec* field = FindConfigField(gadget);
  working_.at(gadget) = field != nullptr && field->kind == kShiftLimit ? AsFraction(value) : value;
}

bool ConfigValues::IsCustomForm() const {
  return ProjectorKind{Integer(CONFIG_TYPE)} == ProjectorKind::kCustom;
}

bool ConfigValues::HasMachine() const {
  return IsCustomForm() || Integer(CONFIG_MODEL) != 0;
}

bool ConfigValues::HasRow(const ConfigFieldSpec& field) const {
  const LensShape lens{Integer(CONFIG_LENS_TYPE)};
  // A 90 degree lens has the rows for L2 and rotation but not the one for L3; a 180 degree lens
  // has all three.
  if (field.least_bend == kLensBent180) return lens == kLensBent180;
  return field.least_bend == kLensStraight || lens != kLensStraight;
}

std::span<const ConfigFieldSpec> ConfigValues::FormFields() const {
  return IsCustomForm() ? CustomFieldTable() : DatabaseFieldTable();
}

std::vector<std::int32_t> ConfigValues::EyesUnder(std::int32_t eye) const {
  if (eye == EYE_ALL && !IsCustomForm()) {
    return {EYE_RESERVED_1, EYE_RESERVED_2, EYE_DISPLAY, EYE_SPEC};
  }
  std::vector<std::int32_t> eyes;
  for (const VisibilityGroup& group : VisibilityGroups()) {
    if (eye != EYE_ALL && eye != group.eye) continue;
    for (const ConfigGadget field : group.fields) eyes.push_back(FindConfigField(field)->eye);
  }
  // An eye that heads no group stands for itself.
  if (eyes.empty()) eyes.push_back(eye);
  return eyes;
}

bool ConfigValues::IsEyeOpen(std::int32_t eye) const {
  return std::ranges::all_of(EyesUnder(eye), [this](std::int32_t row) { return Number(row) != 0; });
}

void ConfigValues::ToggleEye(std::int32_t eye) {
  // A partly open group counts as closed, so the first click opens all its rows and the next one
  // closes them.
  const bool open = !IsEyeOpen(eye);
  for (const std::int32_t row : EyesUnder(eye)) working_.at(row) = open;
}

bool ConfigValues::WaitsForOtherModel(std::int32_t key) const {
  // Also ends the recursion: the check reads CONFIG_MODEL through Value, which calls this method
  // again.
  if (key != CONFIG_FRAME && key != CONFIG_ACCESSORY) return false;
  const auto database = GetProjectorDatabase();
  const std::int32_t model = Integer(CONFIG_MODEL);
  // Without a catalogue, or with a model it does not know, there is no menu to judge by and the
  // choice stands.
  if (database == nullptr || database->FindProjector(model) == nullptr) return false;
  const std::vector<LookupRow> menu = key == CONFIG_FRAME
                                          ? FrameMenu(database.get(), model, /*lens=*/0)
                                          : AccessoryMenu(database.get(), model, /*lens=*/0);
  // Reads the working copy directly, as Value would come back here without end.
  return std::ranges::count(menu, working_.at(key), &LookupRow::Id) == 0;
}

double ConfigValues::Value(std::int32_t key) const {
  // The masked choice is not erased. It counts again as soon as a model is chosen whose menu
  // offers it.
  return WaitsForOtherModel(key) ? baseline_.at(key) : working_.at(key);
}

bool ConfigValues::IsPending(std::int32_t key) const {
  return Differ(Value(key), baseline_.at(key));
}

std::vector<std::int32_t> ConfigValues::PendingChanges() const {
  std::vector<std::int32_t> keys;
  // A database form without a model has no machine to switch to, so its type is not a change yet.
  if (HasMachine()) keys.push_back(CONFIG_TYPE);
  for (const VisibilityEye& eye : VisibilityEyeTable()) keys.push_back(eye.eye);
  for (const ConfigFieldSpec& field : FormFields()) {
    // An edit in a row that the current lens does not have is left out, but it stays in the
    // working copy and returns with the row.
    if (HasRow(field)) keys.push_back(field.gadget);
  }
  std::erase_if(keys, [this](std::int32_t key) { return !IsPending(key); });
  return keys;
}

std::string ConfigValues::DescribePendingChanges() const {
  std::string line = "[BC] pending:";
  for (const std::int32_t key : PendingChanges()) line += DescribeChange(key);
  return line;
}

std::string ConfigValues::DescribeChange(std::int32_t key) const {
  if (key == CONFIG_TYPE) return " TYPE";
  if (key == CONFIG_MODEL) return {};
  const std::string id = std::to_string(key);
  const ConfigFieldSpec* field = FindConfigField(key);
  // The type has been dealt with above, so a key that is no field can only be an eye.
  if (field == nullptr) return " eye:" + id;
  if (field->kind == kFrameSwitch) return " bool:" + id;
  const bool whole = field->kind == kInteger;
  const int decimals = whole ? 0 : 6;
  // Shows the baseline and then the new value: a horizontal resolution changed from 1920 to 3840
  // gives int:1121[1920|3840].
  return (whole ? " int:" : " flt:") + id + "[" + FixedNumberText(baseline_.at(key), decimals) +
         "|" + FixedNumberText(Number(key), decimals) + "]";
}

}  // namespace kavel
