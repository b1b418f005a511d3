// The gadget that shows a projector's throw ratio among the ranges of its lenses. When the record
// is editable, the user drags the ratio along the band or types it. Main thread.
#pragma once

#include <string>

#include "engine/display/gadget_data.h"
#include "engine/display/tr_axis.h"
#include "host/dialogs/messages.h"
#include "plugin/configuration/gadget_area.h"
#include "plugin/interface/area_text_field.h"

namespace kavel {

class TrScaleArea final : public GadgetArea<TrScaleData> {
 public:
  TrScaleArea();

  bool Init() override;
  host::Size GetMinSize() override;
  bool InputEvent(const host::BaseContainer& message) override;
  void Timer() override;
  bool Message(const host::BaseContainer& message, host::BaseContainer& result) override;

 private:
  TrAxis Axis() const { return {Shown().axis_min, Shown().axis_max, GetWidth()}; }
  host::Rect ValueBox() const;
  // The band with some room above and below, which takes the drags.
  host::Rect DragZone() const;

  void SendTrValue(double ratio, bool in_drag);
  bool Press(const host::InputMessage& input);
  void DragRatio(int start_x);
  void HandleKey(const host::InputMessage& key);
  // Returns whether it was a key of the clipboard.
  bool HandleClipboardKey(std::int32_t key);
  void BeginTrEdit();
  void CommitTrEdit();

  void Draw() override;
  void DrawCaption();
  void DrawValue();
  void DrawTrEditField(const host::Rect& box);
  void DrawBand();
  void DrawLenses();
  void DrawMarker();
  void DrawGraduation();
  Colour MarkerColour() const;

  AreaTextField editor_{*this, kGadgetBlinkMilliseconds};
  std::string start_text_;  // committing it unchanged sends nothing
};

}  // namespace kavel
