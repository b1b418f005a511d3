// What the three gadgets of the attribute manager share: the record that they show, and the way an
// edit returns to the selected projectors. Main thread.
#pragma once

#include "host/dialogs/custom_gui.h"
#include "host/scene/document.h"
#include "host/values/custom_data.h"
#include "plugin/base/main_jobs.h"
#include "plugin/configuration/painted_area.h"

namespace kavel {

// `Base` is PaintedArea or a class derived from it.
template <class Record, class Base = PaintedArea>
class GadgetArea : public Base {
 public:
  explicit GadgetArea(host::CustomType<Record> type) : type_(type) {}

  // A value of another type leaves the record as it is.
  void SetData(const host::TriState& state) {
    const Record* given = host::GetCustomData(state.value, type_);
    const bool is_new = given != nullptr && *given != record_;
    if (!is_new && state.mixed == mixed_) return;
    if (is_new) record_ = *given;
    mixed_ = state.mixed;
    RecordChanged();
  }
  host::TriState GetData() const { return {host::MakeCustomData(type_, record_), mixed_}; }

 protected:
  // Called after SetData, unless that brought nothing new.
  virtual void RecordChanged() { this->Redraw(); }

  // The record of the first selected projector.
  const Record& Shown() const { return record_; }
  // The selected projectors hold different records.
  bool IsMixed() const { return mixed_; }

  // Null while the area is not attached.
  host::iCustomGui* Gui() const { return static_cast<host::iCustomGui*>(this->GetDialog()); }

  // Shows the record and sends it to all selected projectors.
  void Send(const Record& edited, bool in_drag) {
    record_ = edited;
    mixed_ = false;
    this->Redraw();
    if (host::iCustomGui* gui = Gui()) gui->SendValue(GetData().value, in_drag);
  }

  // Undoes the drag that has sent values. The last value closes its undo step.
  void TakeBackDrag() {
    Send(record_, false);
    if (host::BaseDocument* document = host::GetActiveDocument()) document->DoUndo();
    DropWaitingMessage();
  }

 private:
  host::CustomType<Record> type_;
  Record record_;
  bool mixed_ = false;
};

}  // namespace kavel
