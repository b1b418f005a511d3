// The base of the gadgets whose number the user drags sideways or types in place. Enter and the
// loss of the focus commit what was typed; Escape and another selection drop it. Main thread.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "host/dialogs/messages.h"
#include "host/values/link.h"
#include "plugin/configuration/painted_area.h"
#include "plugin/interface/area_text_field.h"

namespace kavel {

class NumberArea : public PaintedArea {
 public:
  NumberArea();

  bool Init() final;
  bool InputEvent(const host::BaseContainer& message) final;
  void Timer() override;
  bool Message(const host::BaseContainer& message, host::BaseContainer& result) final;

 protected:
  // A press of the left button. Returns whether it was handled.
  virtual bool Press(host::PixelPoint at, const host::InputMessage& press) = 0;
  // A key other than Enter and Escape, while the editor is open.
  virtual void TypeKey(const host::InputMessage& key) = 0;
  // Closes the editor and sends its number.
  virtual void Commit() = 0;
  // Whether the cursor should announce a drag there. Only while the editor is closed.
  virtual bool OffersDrag(host::PixelPoint at) const = 0;

  AreaTextField& Editor() { return editor_; }
  void OpenEditor(std::string text);
  // Returns the number that was typed; nullopt if the text is unchanged or has no number.
  std::optional<double> CloseEditor();

  struct ColumnDrag {
    std::optional<int> last;  // nullopt if the pointer never left the first column
    bool escaped = false;     // Escape ended the drag, which is to be taken back
  };
  // Calls `moved` for each new column of the pointer until the drag ends.
  ColumnDrag FollowPointerColumn(int start, const std::function<void(int)>& moved);

 private:
  void DropEditOfOtherSelection();

  AreaTextField editor_;
  std::vector<host::BaseLink> edited_;  // the projectors that the editor was opened for
};

}  // namespace kavel
