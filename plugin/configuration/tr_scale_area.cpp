/*
 * Shows a throw ratio as a marker on an axis, above the ranges of the lenses, and lets the user
 * change it by dragging or typing. Both ways end in SendTrValue, which puts the ratio into a copy
 * of the shown record and sends that on. Axis() converts between ratios and pixel columns for
 * drawing and dragging alike, so the marker follows the pointer. With a mixed selection the scale
 * stays empty and dragging is off, but a typed ratio is still sent.
 */
#include "plugin/configuration/tr_scale_area.h"

#include <algorithm>
#include <cmath>

#include "engine/display/number_entry.h"
#include "engine/display/numbers.h"
#include "engine/optics/input_floors.h"
#include "host/system/prompts.h"
#include "plugin/base/host_colours.h"
#include "plugin/interface/area_shapes.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

using host::Rect;

constexpr host::Size kMinSize = {150, 72};
constexpr int kMargin = TrAxis::kMargin;
constexpr int kCaptionHeight = 24;
constexpr int kBoxWidth = 76;
constexpr int kBoxPadding = 6;
constexpr int kBandTop = 32;
constexpr int kBandHeight = 18;
constexpr int kTicksTop = 51;
constexpr int kTickLength = 4;
constexpr int kLabelGap = 4;
constexpr Colour kSingleLensColour = {0.64, 0.79, 0.94};

struct Columns {
  int left;
  int right;
};

// A lens with only one known ratio is a fixed one. Nullopt when it has none.
std::optional<Columns> ColumnsOf(const TrScaleWindow& lens, const TrAxis& axis) {
  const double a = lens.tr_min > 0 ? lens.tr_min : lens.tr_max;
  const double b = lens.tr_max > 0 ? lens.tr_max : a;
  if (!(a > 0)) return std::nullopt;
  // The bounds may come in either order: 2.0 and 1.2 span the same columns as 1.2 and 2.0.
  return Columns{axis.ColumnOf(std::min(a, b)), axis.ColumnOf(std::max(a, b))};
}

// At least two pixels wide.
Rect LensBar(const Columns& columns) {
  const int width = columns.right - columns.left;
  return {width < 2 ? columns.left - 1 : columns.left, kBandTop + 3, std::max(width, 2), 11};
}

Rect LensOutline(Columns columns) {
  // A narrow lens gets an outline of fixed size: columns 100 to 104 become 99 to 105, and the
  // negative inset then adds a pixel on every side.
  if (columns.right - columns.left <= 5) {
    const int centre = (columns.left + columns.right) / 2;
    columns = {centre - 3, centre + 3};
  }
  return Rect{columns.left, kBandTop, columns.right - columns.left, kBandHeight}.Inset(-1, -1);
}

Colour Muted(const Colour& colour) {
  // Goes 85 percent of the way to the colour's own weighted grey, which for kSingleLensColour is
  // about 0.76.
  return Mix(colour, Colour(0.3 * colour.x + 0.59 * colour.y + 0.11 * colour.z), 0.85);
}

bool IsPowerOfTen(double value) {
  if (!(value > 0)) return false;
  const double exponent = std::log10(value);
  // The tolerance on the logarithm admits values near the power: 1.04 gives 0.017 and passes, 1.05
  // gives 0.021 and fails.
  return std::abs(exponent - std::round(exponent)) < 0.02;
}

}  // namespace

TrScaleArea::TrScaleArea() : GadgetArea(PROJECTOR_TR_SCALE.type) {}

host::Size TrScaleArea::GetMinSize() {
  return kMinSize;
}

Rect TrScaleArea::ValueBox() const {
  return {GetWidth() - kMargin - kBoxWidth, 2, kBoxWidth, 20};
}

Rect TrScaleArea::DragZone() const {
  // From y = 28 to 55, where the tick marks end, and across the whole width, margins included. The
  // value box ends at 22, so the two do not overlap.
  return {0, kBandTop - 4, GetWidth(), kBandHeight + 9};
}

void TrScaleArea::SendTrValue(double ratio, bool in_drag) {
  if (in_drag && IsMixed()) return;
  // The other fields of the record go along unchanged. Send also clears the mixed state, so after
  // a typed ratio the gadget shows a single value again.
  TrScaleData scale = Shown();
  scale.tr = PositiveOrMilli(ratio).value;
  Send(scale, in_drag);
}

bool TrScaleArea::Press(host::PixelPoint at, const host::InputMessage& press) {
  if (!Shown().editable) return false;
  if (ValueBox().Contains(at)) {
    // An open editor is kept, since opening it again would replace what has been typed.
    if (!Editor().IsOpen()) BeginTrEdit();
    if (press.double_click) {
      Editor().Change().SelectAll();
    } else {
      Editor().Press(at.x, press.Shift());
    }
    return true;
  }
  // Comes before the drag test: a press outside the box first sends what was typed, and that may
  // end the mixed state on which OffersDrag depends.
  CommitTrEdit();
  if (!OffersDrag(at)) return false;
  if (press.double_click) {
    BeginTrEdit();
  } else {
    DragRatio(at.x);
  }
  return true;
}

// The axis may change with the lens; the drag keeps the one that it started on.
void TrScaleArea::DragRatio(int start_x) {
  const TrAxis axis = Axis();
  const auto drag_to = [&](int x) { SendTrValue(axis.RatioAt(x), true); };
  drag_to(start_x);
  const ColumnDrag drag = FollowPointerColumn(start_x, drag_to);
  if (drag.escaped) return TakeBackDrag();
  // The value sent outside the drag closes the undo step. It is sent even if the pointer never
  // left its first column.
  SendTrValue(axis.RatioAt(drag.last.value_or(start_x)), false);
}

void TrScaleArea::TypeKey(const host::InputMessage& key) {
  if (key.Ctrl() && HandleClipboardKey(key.channel)) return;
  Editor().HandleKey(key, FilterUnsignedEntry(Editor().Edit(), key.text.Utf8().substr(0, 1)));
}

bool TrScaleArea::HandleClipboardKey(std::int32_t key) {
  InlineTextEdit& edit = Editor().Change();
  const bool cuts = key == 'X' || key == 'x';
  if (cuts || key == 'C' || key == 'c') {
    // Copied first, because a cut then replaces the selection with nothing.
    if (edit.HasSelection()) host::CopyStringToClipboard(edit.Selection());
    if (cuts) edit.InsertText({});
    return true;
  }
  if (key != 'V' && key != 'v') return false;
  const host::String offered = host::GetStringFromClipboard().value_or(host::String());
  const std::string pasted = FilterUnsignedEntry(edit, offered.Utf8());
  // A paste that the filter leaves empty does not touch the selection.
  if (!pasted.empty()) edit.InsertText(pasted);
  return true;
}

void TrScaleArea::BeginTrEdit() {
  // Empty for a mixed selection, as the shown record has the ratio of the first projector only.
  OpenEditor(IsMixed() ? "" : FormatNumber(kThreeDecimals, Shown().tr));
}

void TrScaleArea::CommitTrEdit() {
  const double typed = CloseEditor().value_or(0);
  // Zero stands for no entry and sends nothing. The axis limits a typed ratio unless the selection
  // is mixed, when the shown record speaks for one projector only.
  if (typed > 0) SendTrValue(IsMixed() ? typed : Axis().Clamped(typed), false);
}

bool TrScaleArea::OffersDrag(host::PixelPoint at) const {
  return Shown().editable && !IsMixed() && DragZone().Contains(at);
}

void TrScaleArea::Draw() {
  DrawCaption();
  DrawValue();
  DrawBand();
  if (IsMixed()) return;
  DrawLenses();
  DrawMarker();
  DrawGraduation();
}

void TrScaleArea::DrawCaption() {
  const Colour& colour = Shown().editable ? Colours().text_strong : Colours().text_faint;
  const int title_width = DrawLabel({kMargin, 0, ValueBox().x - kMargin, kCaptionHeight},
                                    "Throw Ratio", {colour, host::FONT_BOLD});
  if (IsMixed()) return;
  const int left = kMargin + title_width + 16;
  DrawLabel({left, 0, ValueBox().x - kBoxPadding - left, kCaptionHeight}, Shown().lens_name,
            {Colours().text_dim});
}

void TrScaleArea::DrawValue() {
  const Rect box = ValueBox();
  const bool boxed = Shown().editable || Editor().IsOpen();
  if (boxed) FillRect(*this, box, Colours().field);
  if (Editor().IsOpen()) {
    DrawTrEditField(box);
  } else if (IsMixed()) {
    DrawLabel(box.Inset(kBoxPadding, 0), "Mixed",
              {Colours().text_faint, host::FONT_STANDARD, Align::kRight});
  } else {
    const Colour& colour = boxed ? Colours().text_strong : Colours().text_faint;
    DrawLabel(box.Inset(boxed ? kBoxPadding : 0, 0), FormatNumber(kThreeDecimals, Shown().tr),
              {colour, host::FONT_BOLD, Align::kRight});
  }
  // The frame comes last, so that neither the field nor the text covers it.
  if (boxed) DrawFrameRect(*this, box, kGadgetAccent);
}

void TrScaleArea::DrawTrEditField(const Rect& box) {
  const Colour& text = Colours().field_text;
  DrawSetFont(host::FONT_BOLD);
  // The text ends at the right padding, so a long one runs out at the left, where the clipping
  // region cuts it.
  const int x = box.Right() - kBoxPadding - UserAreaTextWidth(*this, Editor().Edit().text);
  const int y = CentredTextY(*this, box.y, box.height);
  SetClippingRegion(box);
  Editor().Draw({x, y}, {text, {}}, {text, Mix(Colours().field, kGadgetAccent, 0.55)});
  if (const std::optional<int> caret = Editor().CaretX()) {
    FillRect(*this, LineAt(*caret, y, 1), text);
  }
  // Without this, the band and the scale that are drawn next would be clipped to the value box.
  ClearClippingRegion();
}

void TrScaleArea::DrawBand() {
  const Rect band = {kMargin, kBandTop, std::max(1, GetWidth() - 2 * kMargin), kBandHeight};
  FillRect(*this, band, Colours().Shade(0.07));
  FillRect(*this, {band.x, band.Centre().y, band.width, 1}, Colours().Shade(0.32));
}

void TrScaleArea::DrawLenses() {
  const TrAxis axis = Axis();
  const std::span<const TrScaleWindow> lenses = Shown().UsedBands();
  const bool several = lenses.size() > 1;
  for (const TrScaleWindow& lens : lenses) {
    if (const std::optional<Columns> columns = ColumnsOf(lens, axis)) {
      const Colour colour = several ? ToHostColour(lens.rgb) : kSingleLensColour;
      FillRect(*this, LensBar(*columns), Shown().editable ? colour : Muted(colour));
    }
  }
  // The outline comes after all bars, so no bar covers it. A single lens gets none.
  const auto in_use = std::ranges::find_if(lenses, &TrScaleWindow::active);
  if (!several || in_use == lenses.end()) return;
  if (const std::optional<Columns> columns = ColumnsOf(*in_use, axis)) {
    DrawFrameRect(*this, LensOutline(*columns), MarkerColour());
  }
}

void TrScaleArea::DrawMarker() {
  const int x = Axis().ColumnOf(Shown().tr);
  // The stem runs from y = 26 to 52 and so sticks out of the band, which spans 32 to 50.
  FillRect(*this, {x - 1, 26, 2, 26}, MarkerColour());
  FillRect(*this, {x - 4, 25, 8, 2}, MarkerColour());
}

Colour TrScaleArea::MarkerColour() const {
  if (!Shown().editable) return Colours().Shade(0.55);
  return Colour(IsDark(Colours().background) ? 1.0 : 0.0);
}

// The labels of the ends always show; an inner one only where it touches no other.
void TrScaleArea::DrawGraduation() {
  const TrAxis axis = Axis();
  const Graduation graduation = TrScaleGraduation(Shown().axis_min, Shown().axis_max);
  const std::vector<double>& ticks = graduation.axis.ticks;
  DrawSetFont(host::FONT_STANDARD);
  // Keeps room for the last label as if it stood against the right edge, since the loop draws it
  // after the inner ones. The graduation must have at least one label.
  const int inner_limit = GetWidth() - UserAreaTextWidth(*this, graduation.labels.back());
  int drawn_until = 0;
  for (std::size_t i = 0; i < ticks.size(); ++i) {
    // Drops a tick that is less than about 0.01 percent above the one before it, such as 2.0001
    // after 2.
    if (i > 0 && ticks[i] <= 1.0001 * ticks[i - 1]) continue;
    const int x = axis.ColumnOf(ticks[i]);
    FillRect(*this, {x, kTicksTop, 1, kTickLength}, Colours().text_dim);

    const int width = UserAreaTextWidth(*this, graduation.labels[i]);
    const int left = std::max(0, std::min(x - width / 2, GetWidth() - width));
    const bool is_end = i == 0 || i + 1 == ticks.size();
    // With a label that ends at 60, the next inner one may start at 65 at the earliest. A tick
    // whose label has no room keeps its mark, which is already drawn.
    const bool has_room = left > drawn_until + kLabelGap && left + width + kLabelGap < inner_limit;
    if (!is_end && !has_room) continue;
    const Colour& colour = IsPowerOfTen(ticks[i]) ? Colours().text_strong : Colours().text_faint;
    drawn_until = UserAreaDrawText(*this, {left, kTicksTop + kTickLength}, graduation.labels[i],
                                   {colour, {}});
  }
}

}  // namespace kavel
