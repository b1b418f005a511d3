/*
 * Turns the general description into that of one projector: it hides entries, names them by the
 * current state, fills the menus and finally adds the throw-ratio scale. The menus need the
 * catalogue, so they are skipped for a custom projector or without a database, while the other
 * steps run regardless. The first steps alter entries that the description already has; the scale
 * and its group are new entries.
 */
#include "plugin/projector/object/description.h"

#include <string>

#include "engine/catalogue/accessory_menu.h"
#include "engine/catalogue/labels.h"
#include "engine/catalogue/queries.h"
#include "engine/optics/lens_menu.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/projector/object/display_switches.h"
#include "plugin/projector/object/hidden_entries.h"
#include "plugin/projector/optics/optics_readers.h"
#include "plugin/projector/parameters/description_ids.h"
#include "plugin/projector/parameters/gadget_types.h"

namespace kavel {
namespace {

// The settings of a switch that the host shows as an icon, and its two padlocks.
constexpr Param<std::int32_t> DESC_ICON_ON{.id = 1000};
constexpr Param<std::int32_t> DESC_ICON_OFF{.id = 1001};
constexpr std::int32_t kIconLocked = 300000219;
constexpr std::int32_t kIconUnlocked = 300000218;

constexpr std::int32_t kNotAnimated = 0;

void Change(host::Description& description, std::int32_t id, std::int32_t key,
            const host::GeData& value) {
  // An id that the description does not have is skipped, so callers need not check for it.
  if (host::BaseContainer* settings = description.GetParameter(id)) settings->SetData(key, value);
}

// Sets both names, since the host would otherwise go on showing the old text wherever it uses the
// short one.
void Rename(host::Description& description, std::int32_t id, const host::String& name) {
  Change(description, id, host::DESC_NAME, name);
  Change(description, id, host::DESC_SHORT_NAME, name);
}

void NameEntries(host::Description& description, const host::BaseObject& object) {
  const OverlayCount overlays = CountShownOverlays(object);
  // There are eight view switches and eight card switches, so three hidden ones read "13 of 16
  // drawn".
  Rename(description, NOTE_DRAWN_COUNT,
         std::to_string(overlays.shown) + " of " + std::to_string(overlays.total) + " drawn");
  // Has to match ToggleAllOverlays, which hides everything as soon as one overlay is shown.
  Rename(description, BUTTON_TOGGLE_OVERLAYS, overlays.shown > 0 ? "Hide all" : "Show all");
  if (IsCustom(object.Data())) {
    // Every type other than the straight one gets the label L1. A catalogue projector keeps the
    // name from the resource.
    const bool bent = LensShape{Get(object.Data(), CUSTOM_LENS_TYPE)} != kLensStraight;
    Rename(description, CUSTOM_LENS_L1.id, bent ? "L1" : "Protrusion");
  }
  Change(description, PROJECTOR_LENS_LOCKED.id, DESC_ICON_ON.id, kIconLocked);
  Change(description, PROJECTOR_LENS_LOCKED.id, DESC_ICON_OFF.id, kIconUnlocked);
}

// The row's id is the key in the container, so ids must be unique within a menu: a second row with
// the same id would replace the first one's label.
host::BaseContainer MenuOf(const std::vector<LookupRow>& rows) {
  host::BaseContainer menu;
  for (const LookupRow& row : rows) menu.SetData(row.Id, host::String(row.Label));
  return menu;
}

// The lenses that reach the throw ratio, or all of them while the lens is locked.
std::vector<LookupRow> LensMenu(const ProjectorDatabase& database, const host::BaseContainer& data,
                                const ProjectorSettings* record) {
  std::vector<std::int32_t> ids;
  for (const LensRow* lens :
       ListProjectorLenses(database, Get(data, PROJECTOR_MODEL), LensOrder::kMenu)) {
    ids.push_back(lens->IdLens);
  }
  // The windows depend on the size of the matrix and on the floored width. When there are none, an
  // empty list goes to the filter in their place.
  const auto windows = SelectLensCandidates(data, MatrixSizeOf(data, record), FlooredWidth(data));
  // The automatic entry stands first and is there even if the filter offers no lens at all.
  std::vector<LookupRow> menu = {{kAutomaticLens, "(auto)"}};
  for (const std::int32_t id : LensesOfferedInMenu(
           ids, windows.value_or(std::vector<LensThrowWindow>()), Get(data, PROJECTOR_LENS),
           Get(data, PROJECTOR_LENS_LOCKED), Get(data, PROJECTOR_THROW_RATIO))) {
    // Dereferenced without a check, so each offered id must exist in this database. The ids given
    // to the filter were listed from it.
    const LensRow& lens = *database.FindLens(id);
    menu.push_back({id, LabelOr(lens.Label, lens.Ref, "Lens")});
  }
  return menu;
}

void FillMenus(host::Description& description, const ProjectorDatabase& database,
               const host::BaseContainer& data, const ProjectorSettings* record) {
  const std::int32_t model = Get(data, PROJECTOR_MODEL);
  // The chosen lens may be the automatic entry, which is no lens of the catalogue. Frames and
  // accessories therefore follow the mounted lens.
  const std::int32_t lens = MountedLens(data, record);
  const auto fill = [&](const Param<std::int32_t>& param, const std::vector<LookupRow>& menu) {
    Change(description, param.id, host::DESC_CYCLE, MenuOf(menu));
  };
  fill(PROJECTOR_BRAND, Brands(database));
  // Only the chosen brand's models are listed, so this menu changes with the brand.
  fill(PROJECTOR_MODEL, ProjectorCycle(database, Get(data, PROJECTOR_BRAND)));
  fill(PROJECTOR_LENS, LensMenu(database, data, record));
  fill(PROJECTOR_FRAME_CHOICE, FrameMenu(&database, model, lens));
  fill(PROJECTOR_ACCESSORY_CHOICE, AccessoryMenu(&database, model, lens));
}

void AddThrowRatioScale(host::Description& description) {
  // Settings that the group and the scale have in common. Each entry takes its own copy, so what
  // is added to one below does not reach the other.
  host::BaseContainer wide;
  wide.SetData(host::DESC_NAME, "");
  wide.SetData(host::DESC_HORIZONTAL_SCALING, true);
  wide.SetData(host::DESC_ANIMATION_MODE, kNotAnimated);

  host::DescriptionEntry group = {GROUP_TR_SCALE, host::ParameterType::kGroup, GROUP_THROW_RATIO,
                                  wide};
  group.settings.SetData(host::DESC_COLUMNS, 1);
  description.AddEntry(std::move(group));

  // Names the group added above as its parent, so the group has to go into the description first.
  host::DescriptionEntry scale = {PROJECTOR_TR_SCALE.id, host::ParameterType::kCustom,
                                  GROUP_TR_SCALE, wide};
  // The entry's kind is only "custom"; the data type and the GUI id set here tell the host which
  // value it holds and which widget draws it.
  scale.settings.SetData(host::DESC_DATA_TYPE, PROJECTOR_TR_SCALE.type.id);
  scale.settings.SetData(host::DESC_CUSTOM_GUI, kTrScaleGui);
  scale.settings.SetData(host::DESC_HIDE, false);
  description.AddEntry(std::move(scale));
}

}  // namespace

void AdaptProjectorDescription(host::Description& description, const host::BaseObject& object,
                               const ProjectorSettings* record) {
  const host::BaseContainer& data = object.Data();
  // Only hides. Nothing here shows an entry again, so the description has to arrive in the state
  // of the resource and not as adapted for another object.
  for (const std::int32_t id : HiddenProjectorEntries(data, record)) {
    Change(description, id, host::DESC_HIDE, true);
  }
  NameEntries(description, object);
  if (const auto database = IsCustom(data) ? nullptr : GetProjectorDatabase()) {
    FillMenus(description, *database, data, record);
  }
  AddThrowRatioScale(description);
}

}  // namespace kavel
