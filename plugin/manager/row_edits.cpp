/*
 * Applies a click on a row to the scene and reports an Outcome, which leaves redrawing and
 * refreshing to the caller. The edits that respect the lock share EditUnlessLocked, which looks
 * the projector up in the document first and hands it to the edit. Where an undo step is opened
 * here, the projector is recorded before it changes.
 */
#include "plugin/manager/row_edits.h"

#include "host/system/prompts.h"
#include "host/viewport/view.h"
#include "plugin/base/undo_step.h"

namespace kavel {
namespace {

// The lock is read from the projector itself and not from the row, which may be older than the
// scene. The edit runs at most once, and its outcome is passed on.
template <class Edit>
Outcome EditUnlessLocked(const Listing& listing, const ManagerRow& row, const Edit& edit) {
  host::BaseObject* projector = row.Projector(listing.document);
  if (projector == nullptr) return Outcome::kNothing;
  return IsLocked(projector) ? Outcome::kLocked : edit(*projector);
}

// The projector reacts as it does to an edit in the attribute manager.
void EditBodyColour(host::BaseObject& projector, const host::Vector& colour) {
  Set(projector, PROJECTOR_BODY_COLOUR, colour);
  // A local copy, because the message takes the ID through a pointer to a non-const value.
  host::DescId edited = PROJECTOR_BODY_COLOUR.id;
  projector.Message(host::MSG_EDITED, &edited);
}

}  // namespace

Outcome SelectRow(const Listing& listing, const ManagerRow* row, bool extend) {
  // A null row clears the selection even if `extend` is set. This has to come before the loop,
  // which only adds.
  if (row == nullptr || !extend) listing.document.SetActiveObject(nullptr);
  if (row != nullptr) {
    for (host::BaseObject* projector : listing.RowProjectors(*row)) {
      listing.document.SetActiveObject(projector, host::SelectionMode::kAdd);
    }
  }
  return Outcome::kSceneChanged;
}

Outcome ToggleRowCamera(const Listing& listing, const ManagerRow& row) {
  const host::BaseObject* projector = row.Projector(listing.document);
  host::BaseDraw* view = listing.document.GetActiveBaseDraw();
  if (projector == nullptr || view == nullptr) return Outcome::kNothing;
  // Goes by the state in the row, so the click reverses what the list shows.
  view->SetSceneCamera(row.is_camera ? nullptr : projector);
  return Outcome::kSceneChanged;
}

Outcome FocusRowProjector(const Listing& listing, const ManagerRow& row) {
  return EditUnlessLocked(listing, row, [&](host::BaseObject& projector) {
    listing.document.SetActiveObject(&projector);
    HoldAxis(&projector, HoldMode::kTarget);
    return Outcome::kSceneChanged;
  });
}

Outcome PickRowColour(const Listing& listing, const ManagerRow& row) {
  // The lock of the clicked row decides whether the chooser opens at all; other locked projectors
  // are merely left out of the edit.
  return EditUnlessLocked(listing, row, [&](host::BaseObject&) {
    host::Vector colour = row.display_colour;
    // A cancelled chooser returns before any projector is touched.
    if (!host::GeChooseColor(colour)) return Outcome::kNothing;
    // The affected projectors are gathered after the chooser has closed, not before.
    EditEach(listing.document, Unlocked(listing.AffectedProjectors(row)),
             [&](host::BaseObject* projector) { EditBodyColour(*projector, colour); });
    return Outcome::kSceneChanged;
  });
}

Outcome ResetRowBanking(const Listing& listing, const ManagerRow& row) {
  return EditUnlessLocked(listing, row, [&](host::BaseObject& projector) {
    UndoStep step(listing.document);
    // Has to precede the edit, because undo returns to the state recorded here.
    step.Change(projector);
    SetProjectorFloatParameter(&projector, PROJECTOR_BANK, 0);
    return Outcome::kSceneChanged;
  });
}

Outcome RenameRowProjector(const Listing& listing, const ManagerRow& row, const std::string& name) {
  host::BaseObject* projector = row.Projector(listing.document);
  // Unlike kNothing, this outcome makes the dialog refresh, so the row of a missing projector goes
  // away.
  if (projector == nullptr) return Outcome::kListChanged;
  UndoStep step(listing.document);
  step.Change(*projector);
  projector->SetName(name);
  return Outcome::kSceneChanged;
}

}  // namespace kavel
