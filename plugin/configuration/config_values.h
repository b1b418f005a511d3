// The model of the configuration panel: the values that the user is editing, and those that they
// started from. It needs no window. Main thread.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "plugin/configuration/config_fields.h"

namespace kavel {

// By gadget id or eye id. Integers and switches are held exactly.
using ConfigValueSet = std::map<std::int32_t, double>;

class ConfigValues {
 public:
  // Every field at its default, as a projector from the database.
  ConfigValues();

  // Drops the pending changes. Null opens every eye and returns to the database form.
  void LoadFromProjector(const host::BaseContainer* data);
  // Takes over what has changed in the projector since the baseline, as after an undo, and keeps
  // the pending changes. Returns whether anything had changed.
  bool CatchUp(const host::BaseContainer& data);
  void TakeBaseline() { baseline_ = working_; }
  // Writes the pending changes. Without any, it writes the type, the fields of the current form and
  // all eyes. A projector whose type changes keeps its own machine of that type.
  void WriteProjector(host::BaseContainer& data) const;

  // What the form shows: for a 0 that nobody typed, the value of a new projector.
  double Number(std::int32_t gadget) const;
  std::int32_t Integer(std::int32_t gadget) const;
  void SetValue(std::int32_t gadget, double value);

  bool IsCustomForm() const;
  // False in the database form while it has no model. No projector can take that type then.
  bool HasMachine() const;
  // False for a field that the current lens type lacks.
  bool HasRow(const ConfigFieldSpec& field) const;

  // The eye of a group is open when all of its rows' eyes are; toggling it sets them all.
  bool IsEyeOpen(std::int32_t eye) const;
  void ToggleEye(std::int32_t eye);

  // The type, all eyes and the fields that the current form shows.
  int CountPendingChanges() const { return static_cast<int>(PendingChanges().size()); }
  // A line for the console.
  std::string DescribePendingChanges() const;

 private:
  std::span<const ConfigFieldSpec> FormFields() const;
  std::vector<std::int32_t> EyesUnder(std::int32_t eye) const;
  // A frame or accessory that was chosen for another model, and which the working one lacks. It
  // counts again when that model is shown again.
  bool WaitsForOtherModel(std::int32_t key) const;
  // The working value that counts.
  double Value(std::int32_t key) const;
  bool IsPending(std::int32_t key) const;
  std::vector<std::int32_t> PendingChanges() const;
  std::string DescribeChange(std::int32_t key) const;
  void WriteType(host::BaseContainer& data) const;
  void WriteField(const ConfigFieldSpec& field, host::BaseContainer& data) const;
  void WriteEye(const VisibilityEye& eye, host::BaseContainer& data) const;

  ConfigValueSet working_;
  ConfigValueSet baseline_;
};

}  // namespace kavel
