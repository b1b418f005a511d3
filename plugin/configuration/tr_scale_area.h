// The gadget that shows a projector's throw ratio among the ranges of its lenses. When the record
// is editable, the user drags the ratio along the band or types it. Main thread.
#pragma once

#include "engine/display/gadget_data.h"
#include "engine/display/tr_axis.h"
#include "plugin/configuration/gadget_area.h"
#include "plugin/configuration/number_area.h"

namespace kavel {

class TrScaleArea final : public GadgetArea<TrScaleData, NumberArea> {
 public:
  TrScaleArea();

  host::Size GetMinSize() override;

 private:
  TrAxis Axis() const { return {Shown().axis_min, Shown().axis_max, GetWidth()}; }
  host::Rect ValueBox() const;
  // The band with some room above and below, which takes the drags.
  host::Rect DragZone() const;

  bool Press(host::PixelPoint at, const host::InputMessage& press) override;
  void TypeKey(const host::InputMessage& key) override;
  void Commit() override { CommitTrEdit(); }
  bool OffersDrag(host::PixelPoint at) const override;

  void SendTrValue(double ratio, bool in_drag);
  void DragRatio(int start_x);
  // Returns whether it was the key for copying, cutting or pasting.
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
};

}  // namespace kavel
