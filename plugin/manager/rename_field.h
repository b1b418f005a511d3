// The text field that replaces a row's name while it is renamed. Main thread.
#pragma once

#include <string>

#include "plugin/interface/area_text_field.h"
#include "plugin/manager/rows.h"

namespace kavel {

class RenameField {
 public:
  // Opens with the whole name selected.
  RenameField(host::GeUserArea& area, const ManagerRow& row);

  // As it was when the field opened.
  const ManagerRow& Row() const { return row_; }
  AreaTextField& Text() { return text_; }
  // Judged by where it was last drawn.
  bool Contains(host::PixelPoint at) const { return box_.Contains(at); }

  void DrawEditField(const host::Rect& box, const Palette& colours);

 private:
  void KeepCaretInView(int room);

  host::GeUserArea& area_;
  ManagerRow row_;
  AreaTextField text_;
  host::Rect box_;
  int scroll_ = 0;  // pixels of text hidden on the left
};

}  // namespace kavel
