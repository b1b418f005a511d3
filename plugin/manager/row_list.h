// The manager's list. It shows the rows that its dialog gives it and turns clicks, drags and keys
// into actions. The dialog replaces the rows before SendAction returns, so no reference to a row
// may be kept across that call. Main thread.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "plugin/interface/list_area.h"
#include "plugin/manager/list_painter.h"

namespace kavel {

class ManagerListArea final : public ListUserArea {
 public:
  bool Init() override;
  host::Size GetMinSize() override { return {420, 160}; }
  bool InputEvent(const host::BaseContainer& message) override;
  void Timer() override;

  const std::vector<ManagerRow>& Rows() const { return content_.rows; }
  // A running rename or drag follows its row, and ends if that is gone.
  void SetRows(std::vector<ManagerRow> rows);

  // Whether Shift or Ctrl was held in the last input.
  bool ExtendsSelection() const { return extends_selection_; }

  // Ignores an index outside the rows.
  void BeginRename(int index);
  // Returns what was typed; empty if no rename was running.
  std::string EndRename();

 private:
  void Draw() override;
  void OnClick(host::PixelPoint at, bool right_button) override;

  bool RenameKey(const host::InputMessage& key);
  void RenamePress(const host::InputMessage& press);
  void RequestCommit();

  // Each gesture returns when the button is released.
  bool RunGesture(const host::InputMessage& press);
  void ValueDrag(ManagerAction column, int index);
  void MoveDrag(int index);
  void DragRow(host::PixelPoint press, int index);
  void FollowRowDrag(host::PixelPoint press, host::PixelPoint at);
  void PaintToggle(ManagerAction column, int index);
  // Paints the rows after `from` up to `to`. Returns whether any of them needed it.
  bool PaintRows(ManagerAction column, bool state, int from, int to);

  // Nullopt once the button is up.
  std::optional<host::PixelPoint> HeldPointer();
  // Scrolls one step while the pointer is near the upper or lower edge. Returns whether it did.
  bool AutoScroll(host::PixelPoint at);
  std::optional<int> RowUnder(int y) const;
  std::optional<bool> SwitchOfRow(int index, ManagerAction column) const;

  ListContent content_;
  RowHeights heights_;  // of the last draw
  ListIcons icons_;
  bool extends_selection_ = false;
};

}  // namespace kavel
