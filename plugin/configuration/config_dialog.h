// The floating Projector Configuration panel. It shows one projector, the bound one, keeps the
// user's edits pending, and writes them to all selected projectors on Apply. The binding and the
// edits outlive its window. Main thread.
#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "host/dialogs/dialog.h"
#include "host/values/link.h"
#include "plugin/configuration/config_areas.h"
#include "plugin/configuration/config_values.h"

namespace kavel {

class ProjectorConfigDialog final : public host::GeDialog {
 public:
  // Binding another projector, or none, drops the pending edits. The bound one keeps them.
  void Bind(host::BaseObject* projector);
  // Keeps the bound projector while it is selected, else binds the first selected one.
  void FollowActiveProjector();

  bool CreateLayout() override;
  bool InitValues() override;
  bool CoreMessage(std::int32_t id, const host::BaseContainer& message) override;
  bool Command(std::int32_t id, const host::BaseContainer& message) override;

 private:
  // Null once it has left the active document.
  host::BaseObject* BoundProjector() const;
  void Bind(host::BaseObject* projector, std::size_t selected);
  int CountPendingChanges() const;
  // Of the bound projector; 0 while the panel shows another model.
  std::int32_t MountedLens() const;
  bool IsCatalogueStale() const;

  // The layout, in config_layout.cpp. Both forms are always there; one of them is hidden.
  void AddTypeGroup();
  void AddDatabaseGroup();
  void AddCustomGroup();
  void AddFieldRow(const ConfigFieldSpec& field, int label_width);
  void AddEye(std::int32_t gadget, std::int32_t eye);
  void AddEyeRow(std::int32_t gadget, std::int32_t eye, const host::String& label);

  // From the values to the gadgets.
  void RefreshAll();
  bool RefreshHeader(std::size_t selected);
  void ShowModeGroups();
  void ShowLensRows();
  void WriteGadget(const ConfigFieldSpec& field);
  void FillBrandCombo();
  void ListBrand();
  void RefreshModel();
  void RefreshFrameAccessory();
  void FillChoices(ConfigGadget combo, const std::vector<LookupRow>& menu);
  void RefreshSpecSheet();
  void RedrawLists();
  void RedrawEyes();
  void UpdateApplyButton();

  // The actions.
  bool Dispatch(std::int32_t id, const AreaAction& action);
  void ReadGadget(const ConfigFieldSpec& field);
  void ChangeType();
  void ChangeBrand();
  void ChooseSeries(std::int32_t group);
  void ChooseModel(std::int32_t model);
  void ApplyChanges();
  void ConfirmAndClose();

  host::BaseLink projector_;
  ConfigValues values_;
  BrandProjectors brand_;
  // What the database form was last made from.
  std::shared_ptr<const ProjectorDatabase> shown_catalogue_;
  std::int32_t shown_lens_ = 0;

  ConfigHeaderArea header_;
  SeriesListArea series_list_{brand_};
  ModelListArea model_list_{brand_};
  SpecSheetArea spec_sheet_;
  std::deque<VisibilityEyeArea> eyes_;  // appending leaves the attached ones in place
};

}  // namespace kavel
