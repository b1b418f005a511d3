// The gadget in which the user fixes one quantity of the picture and reads the others: a row of
// mode tabs, the wanted value, and a table of what the scene gives and what it would need. Main
// thread.
#pragma once

#include "engine/display/calc_block.h"
#include "plugin/configuration/gadget_area.h"
#include "plugin/configuration/number_area.h"

namespace kavel {

class CalcBlockArea final : public GadgetArea<CalcBlockData, NumberArea> {
 public:
  CalcBlockArea();

  host::Size GetMinSize() override;
  void Timer() override;

 private:
  const CalcInput& Input() const { return CalcInputOf(Shown()); }
  double Wanted() const { return Shown().*Input().wanted; }
  // The right half of the input band, which takes clicks for the value.
  host::Rect ValueZone() const;

  void RecordChanged() override;
  void SetCalcMode(CalcMode mode);
  void SetCalcValue(double stored, bool in_drag = false);

  bool Press(host::PixelPoint at, const host::InputMessage& press) override;
  void TypeKey(const host::InputMessage& key) override;
  void Commit() override { CommitCalcEdit(); }
  bool OffersDrag(host::PixelPoint) const override { return hover_ && !IsMixed(); }

  void PressValue(int x, bool double_click);
  void DragValue(int start_x);
  void BeginCalcEdit();
  void CommitCalcEdit();
  void CancelCalcEdit() { Editor().Close(); }

  void Draw() override;
  void MeasureLabels();
  void DrawTabs();
  void DrawInputBand();
  void DrawValue(const host::Rect& box);
  void DrawEditor(const host::Rect& box);
  void DrawTable();
  void DrawCalcCell(const host::Rect& cell, std::string_view text);

  CalcMode edited_mode_ = CalcMode::kWidth;
  int label_width_ = 64;  // of the left column, as last drawn
  bool hover_ = false;    // over the value
};

}  // namespace kavel
