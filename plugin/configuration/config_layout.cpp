// The gadgets of the configuration panel.
#include <algorithm>

#include "host/plugins/description.h"
#include "plugin/configuration/config_dialog.h"
#include "plugin/interface/area_text.h"

namespace kavel {
namespace {

using host::BFH_LEFT;
using host::BFH_SCALEFIT;

constexpr std::int32_t kFillBoth = BFH_SCALEFIT | host::BFV_SCALEFIT;
constexpr host::BorderSpace kSectionBorder = {.left = 20, .bottom = 10};
constexpr int kCustomFormHeight = 300;
constexpr int kListRows = 6;
constexpr int kNumberWidth = 70;
constexpr int kLabelGap = 12;

// As the attribute manager calls it.
host::String ProjectorParameterName(std::int32_t id, const char* fallback) {
  host::Description description;
  // A description that fails to load and a parameter that it lacks end the same way, with the
  // fallback text.
  const host::BaseContainer* entry =
      description.LoadDescription(kProjectorObject) ? description.GetParameter(id) : nullptr;
  return entry == nullptr ? fallback : entry->GetString(host::DESC_NAME, fallback);
}

// Those of the attribute manager. A shift limit may be typed as a percentage.
host::NumberRange LimitsOf(const ConfigFieldSpec& field, host::Description& attributes) {
  const host::BaseContainer* entry = attributes.GetParameter(field.parameter);
  // A parameter without an entry keeps the default range of NumberRange, and so does either bound
  // that the entry leaves out.
  if (entry == nullptr) return {};
  host::NumberRange limits;
  limits.minimum = entry->GetFloat(host::DESC_MINIMUM, limits.minimum);
  limits.maximum = entry->GetFloat(host::DESC_MAXIMUM, limits.maximum);
  // A maximum of 1 becomes 100 here, so that the editor accepts a typed percentage.
  // ConfigValues::SetValue then passes the number through AsFraction.
  if (field.kind == ConfigFieldKind::kShiftLimit) limits.maximum *= 100;
  return limits;
}

// With it, the editors of all rows line up.
int FieldLabelWidth() {
  // An area that is never attached to a dialog, used just to measure text.
  const host::GeUserArea ruler;
  int widest = 0;
  for (const ConfigFieldSpec& field : CustomFieldTable()) {
    widest = std::max(widest, UserAreaTextWidth(ruler, field.label));
  }
  // The widest label decides for all rows: if it takes 150 pixels, each label column gets 162.
  return widest + kLabelGap;
}

}  // namespace

bool ProjectorConfigDialog::CreateLayout() {
  // Each run of the layout appends its eyes again, so those of an earlier run have to go first or
  // they would pile up.
  eyes_.clear();
  SetTitle("Projector Configuration");
  AddUserArea(CONFIG_HEADER, BFH_SCALEFIT, header_);
  AddTypeGroup();
  AddSeparatorH();

  GroupBegin(CONFIG_FORMS, kFillBoth);
  AddDatabaseGroup();
  AddCustomGroup();
  GroupEnd();
  AddSeparatorH();

  GroupBegin(0, host::BFH_RIGHT, {.columns = 2});
  AddButton(CONFIG_APPLY, BFH_LEFT, "Apply");
  AddButton(CONFIG_CLOSE, BFH_LEFT, "Close");
  // Only the result of this last call is returned; those of the earlier gadgets are not looked at.
  return GroupEnd();
}

void ProjectorConfigDialog::AddTypeGroup() {
  GroupBegin(CONFIG_TYPE_GROUP, BFH_SCALEFIT, {.columns = 2});
  AddStaticText(0, BFH_LEFT, "Type:");
  AddComboBox(CONFIG_TYPE, BFH_SCALEFIT);
  // The child ids are the ProjectorKind values themselves, because ConfigValues casts the number
  // of CONFIG_TYPE back to that type.
  AddChild(CONFIG_TYPE, static_cast<std::int32_t>(ProjectorKind::kDatabase), "From database");
  AddChild(CONFIG_TYPE, static_cast<std::int32_t>(ProjectorKind::kCustom), "Custom");
  AddStaticText(CONFIG_BRAND_LABEL, BFH_LEFT, "Brand:");
  AddComboBox(CONFIG_BRAND, BFH_SCALEFIT);
  GroupEnd();
}

void ProjectorConfigDialog::AddDatabaseGroup() {
  GroupBegin(CONFIG_DATABASE_FORM, kFillBoth);

  // Room for the header and six rows. Both lists get the same height and the group has no spacing,
  // so they stand side by side as one table.
  const host::Size list = {0, model_list_.HeaderHeight() + kListRows * model_list_.RowHeight()};
  GroupBegin(CONFIG_LISTS, kFillBoth, {.columns = 2, .spacing = {0, 0}});
  AddUserArea(CONFIG_SERIES_LIST, BFH_LEFT | host::BFV_SCALEFIT, series_list_, list);
  AddUserArea(CONFIG_MODEL_LIST, kFillBoth, model_list_, list);
  GroupEnd();

  GroupBegin(CONFIG_FRAME_GROUP, BFH_SCALEFIT, {.columns = 2});
  AddStaticText(0, BFH_LEFT, "Frame:");
  AddComboBox(CONFIG_FRAME, BFH_SCALEFIT);
  AddStaticText(CONFIG_ACCESSORY_LABEL, BFH_LEFT, "Accessory:");
  AddComboBox(CONFIG_ACCESSORY, BFH_SCALEFIT);
  GroupEnd();

  AddSeparatorH();
  AddUserArea(CONFIG_SPEC_SHEET, BFH_SCALEFIT, spec_sheet_);
  AddSeparatorH();

  GroupBegin(0, BFH_SCALEFIT, {.title = "Tabs visible in AM", .border = kSectionBorder});
  // Both forms exist at once, so this eye needs a gadget id of its own. EyeGadget(EYE_ALL), which
  // is 8020, is taken by the custom form.
  AddEyeRow(CONFIG_DATABASE_SHOW_ALL, EYE_ALL, "Show all");
  AddEyeRow(EyeGadget(EYE_DISPLAY), EYE_DISPLAY, ProjectorParameterName(GROUP_DISPLAY, "Display"));
  AddEyeRow(EyeGadget(EYE_SPEC), EYE_SPEC, ProjectorParameterName(GROUP_SPEC, "Spec"));
  GroupEnd();

  GroupEnd();
}

void ProjectorConfigDialog::AddCustomGroup() {
  ScrollGroupBegin(CONFIG_CUSTOM_SCROLL, kFillBoth, {0, kCustomFormHeight});
  GroupBegin(CONFIG_CUSTOM_FORM, BFH_SCALEFIT | host::BFV_TOP);
  AddEyeRow(EyeGadget(EYE_ALL), EYE_ALL, "Show all");
  AddSeparatorH();
  // Measured once and handed to every row, as the groups are laid out separately and would not
  // align by themselves.
  const int label_width = FieldLabelWidth();
  for (const VisibilityGroup& group : VisibilityGroups()) {
    GroupBegin(0, BFH_SCALEFIT, {.title = group.title, .border = kSectionBorder});
    AddEyeRow(EyeGadget(group.eye), group.eye, "Show all");
    // The lookup is not checked for null, so each gadget in a group must have a row in the field
    // table.
    for (const ConfigGadget field : group.fields) AddFieldRow(*FindConfigField(field), label_width);
    GroupEnd();
  }
  GroupEnd();
  GroupEnd();

  host::Description attributes;
  attributes.LoadDescription(kProjectorObject);
  // Runs after the rows are made, because it gives each existing gadget its first value together
  // with its range.
  for (const ConfigFieldSpec& field : CustomFieldTable()) {
    SetFloat(field.gadget, field.fallback, LimitsOf(field, attributes));
  }
}

// Builds one row of eye, label and editor. The group and the label have ids derived from the
// field, so a row can be reached as a whole: for CONFIG_LENS_TYPE, 1131, the row is 11131, the
// label 21131 and the eye 7307.
void ProjectorConfigDialog::AddFieldRow(const ConfigFieldSpec& field, int label_width) {
  GroupBegin(FieldRowGadget(field.gadget), BFH_SCALEFIT, {.columns = 3});
  AddEye(EyeGadget(field.eye), field.eye);
  AddStaticText(FieldLabelGadget(field.gadget), BFH_LEFT, field.label, label_width);
  // Tested by gadget, since the kind of this field is a plain integer and would lead to a number
  // editor. The child ids are LensShape values, which ConfigValues::HasRow casts back.
  if (field.gadget == CONFIG_LENS_TYPE) {
    AddComboBox(field.gadget, BFH_SCALEFIT);
    AddChild(field.gadget, kLensStraight, "Straight");
    AddChild(field.gadget, kLensBent90, "90 degrees");
    AddChild(field.gadget, kLensBent180, "180 degrees");
  } else if (field.kind == ConfigFieldKind::kFrameSwitch) {
    AddCheckbox(field.gadget, BFH_LEFT, "");
  } else {
    AddEditNumberArrows(field.gadget, BFH_SCALEFIT, kNumberWidth);
  }
  GroupEnd();
}

// The gadget says where the eye sits and the other number says which state in values_ it stands
// for. The two are separate so that EYE_ALL can appear in both forms.
void ProjectorConfigDialog::AddEye(std::int32_t gadget, std::int32_t eye) {
  AddUserArea(gadget, BFH_LEFT, eyes_.emplace_back(values_, eye));
}

void ProjectorConfigDialog::AddEyeRow(std::int32_t gadget, std::int32_t eye,
                                      const host::String& label) {
  GroupBegin(0, BFH_SCALEFIT, {.columns = 2});
  AddEye(gadget, eye);
  AddStaticText(0, BFH_LEFT, label);
  GroupEnd();
}

}  // namespace kavel
