// The gadget of the report dialog: shows the editor and forwards the user's input. Main thread.
#pragma once

#include "host/dialogs/user_area.h"
#include "plugin/report/editor/editor.h"

namespace kavel {

class ReportPreviewArea final : public host::GeUserArea {
 public:
  ReportPreviewArea(ReportEditor& editor, const ReportFonts& fonts)
      : editor_(editor), canvas_(fonts) {}

  // Redraws after pages or frame pictures were changed or freed.
  void PicturesChanged();
  // The host does not say when the pointer leaves; call this now and then.
  void NoticePointerLeaving();

  host::Size GetMinSize() override;
  void DrawMsg() override;
  bool InputEvent(const host::BaseContainer& message) override;
  bool Message(const host::BaseContainer& message, host::BaseContainer& result) override;

 private:
  double Scale();
  void Hover(host::PixelPoint at);
  void Press(const host::InputMessage& input);
  bool RedrawIf(bool needed);

  ReportEditor& editor_;
  ReportCanvas canvas_;
};

}  // namespace kavel
