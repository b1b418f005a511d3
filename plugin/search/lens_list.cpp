/*
 * Draws the lenses of the current model as rows below a two-line header. The scroll layout is set
 * first, because the columns are fitted to the usable width that it leaves. The columns are then
 * worked out once per draw and handed to both the rows and the header, which keeps them aligned.
 * The header is painted after the rows to cover those scrolled beneath it.
 */
#include "plugin/search/lens_list.h"

#include <algorithm>
#include <string>

#include "engine/base/number_text.h"
#include "engine/display/numbers.h"
#include "plugin/base/preferences.h"

namespace kavel {
namespace {

using host::Rect;

constexpr std::string_view kLossTitle = "LUMINOSITY LOSS";

// These follow the font.
constexpr int kMargin = 14;
constexpr int kGap = 10;

// A negative loss means that there is no figure and gives a dash. Zero is a real loss and is
// printed as a number.
std::string LossText(double percent) {
  return percent >= 0 ? FixedNumberText(percent, 1) + " %" : "-";
}

}  // namespace

host::Size LensListArea::GetMinSize() {
  // A preferred width replaces the whole sum, including the room for the loss column.
  return {preferred_width_.value_or(Scaled(340) + (PrefsLensLoss() ? Scaled(130) : 0)), 200};
}

// Works from right to left: the loss column if wanted, the range texts, then the bars, with the
// names taking the rest. The sample text and the 96 are lower limits, which keep the columns from
// shrinking for a model with short texts or no lenses.
LensListArea::LensColumns LensListArea::LayoutLensColumns() {
  int names = Scaled(96);
  int ranges = TextWidth("00.00 - 00.00");
  for (const LensListEntry& lens : State().current.lenses) {
    names = std::max(names, TextWidth(lens.name, host::FONT_BOLD) + Scaled(8));
    ranges = std::max(ranges, TextWidth(lens.throw_text));
  }
  const int right = UsableWidth() - Scaled(kMargin);
  LensColumns columns{.range_right = right};
  if (PrefsLensLoss()) {
    // Wide enough for the title and for two figures side by side, since DrawLossCell may split the
    // cell.
    columns.loss_width =
        std::max(TextWidth(kLossTitle) + Scaled(6), 2 * (TextWidth("100.0 %") + Scaled(kGap)));
    columns.loss_x = right - columns.loss_width;
    columns.range_right = columns.loss_x - Scaled(kGap);
  }
  // In a narrow list the bars give way first, then the names.
  const int bar_right = columns.range_right - ranges - Scaled(kGap);
  // Names get at most two fifths of the width, and the bars never start beyond their right end, so
  // their width can't be negative. At a scale of 1 with 500 usable, names of 250 are cut to 200
  // and the bars start at 14 + 10 + 200 = 224. If the bars had to end at 200, they would start
  // there too and be 0 wide.
  columns.bar_x =
      std::min(Scaled(kMargin) + Scaled(kGap) + std::min(names, 2 * UsableWidth() / 5), bar_right);
  columns.bar_width = bar_right - columns.bar_x;
  return columns;
}

void LensListArea::Draw() {
  const std::vector<LensListEntry>& lenses = State().current.lenses;
  const int header = 2 * Pitch();
  // One more row holds the hint.
  SetScrollLayout({{0, header + Pitch() * static_cast<int>(lenses.size() + 1)}, header});
  const LensColumns columns = LayoutLensColumns();

  Rect place = {0, header - ScrollOffset().y, UsableWidth(), Pitch()};
  // The place moves on for skipped rows too, and the stripes follow the index, so they stay with
  // their lenses while scrolling.
  for (std::size_t i = 0; i < lenses.size(); ++i, place.y += Pitch()) {
    if (!BelowHeader(place).IsEmpty()) DrawLensRow(lenses[i], i % 2 != 0, place, columns);
  }
  // The loop has left `place` just after the last lens, or at the first row if there are none.
  const Rect hint = place.Inset(Scaled(kMargin), 0);
  if (lenses.empty()) {
    TextInBox(hint, "No compatible lens recorded.", Colours().text_normal);
  } else {
    TextInBox(hint, "Double click a lens to add the projector with it.", Colours().text_dim);
  }
  DrawLensHeader(columns);
  DrawScrollThumbs();
  DrawPageFrame(kFrameRight | kFrameBottom | kRoundBottomRight);
}

void LensListArea::DrawLensRow(const LensListEntry& lens, bool odd, const Rect& place,
                               const LensColumns& columns) {
  const Palette& colours = Colours();
  const bool selected = lens.id == State().current.lens;
  if (selected) {
    Fill(place, colours.selection);
    Fill({0, place.y, 2, place.height}, kAccentBlue);
  } else if (odd) {
    Fill(place, colours.stripe);
  }
  // Clipped, so that a row half hidden by the header doesn't take clicks meant for the header.
  AddAction(BelowHeader(place), SearchAction::kSelectLens, lens.id);

  // At a scale of 1 this box ends at 14 + bar_x - 30, which is 16 pixels before the bar. The dot
  // of the default lens, centred 8 pixels before the bar, fits into that space.
  TextInBox({Scaled(kMargin), place.y, columns.bar_x - Scaled(30), place.height}, lens.name,
            selected ? colours.text_strong : colours.text_normal,
            selected ? host::FONT_BOLD : host::FONT_STANDARD);
  TextRight({columns.range_right, TextY(place)}, lens.throw_text, colours.text_dim);
  if (columns.loss_width > 0) {
    DrawLossCell(lens, {columns.loss_x, place.y, columns.loss_width, place.height});
  }

  const int middle = place.Centre().y;
  const RatioSpan& axis = State().current.axis;
  // All lenses share the model's axis, so equal ratios line up from row to row.
  DrawThrowBar(*this, {columns.bar_x, middle - 3, columns.bar_width, 6}, {axis.low, axis.high},
               {lens.ratios.low, lens.ratios.high},
               selected ? Accents().selected_bar : Accents().bar);
  if (lens.is_default) {
    DrawSetPen(kFrameBlue);
    DrawCircleFill({columns.bar_x - 8, middle}, 2.5);
  }
}

void LensListArea::DrawLossCell(const LensListEntry& lens, const Rect& cell) {
  const auto draw = [this](const Rect& box, double loss) {
    TextCentred(box, LossText(loss), loss >= 0 ? Colours().text_normal : Colours().text_dim);
  };
  // Compares the printed texts, not the numbers. Losses that round to the same text are shown once
  // across the whole cell, and so are two missing ones, even if their negative values differ.
  if (LossText(lens.loss_wide) == LossText(lens.loss_tele)) return draw(cell, lens.loss_wide);
  // The wide figure goes on the left and the tele figure on the right, each centred in its half.
  const Rect half = {cell.x, cell.y, cell.width / 2, cell.height};
  draw(half, lens.loss_wide);
  draw(half.Moved(half.width, 0), lens.loss_tele);
}

void LensListArea::DrawLensHeader(const LensColumns& columns) {
  const ModelDetails& current = State().current;
  const Colour& ink = Colours().text_normal;

  const Rect title = {0, 0, GetWidth(), Pitch()};
  DrawStrip(title, Colours().panel);
  const int end = Text({Scaled(kMargin), TextY(title)}, "LENSES", ink);
  Text({end + 8, TextY(title)}, std::to_string(current.lenses.size()), Colours().text_strong);
  TextRight({UsableWidth() - Scaled(kMargin), TextY(title)}, current.axis_text, ink);

  const Rect strip = title.Moved(0, Pitch());
  const int y = TextY(strip);
  DrawStrip(strip, Colours().panel_deep);
  Text({Scaled(kMargin), y}, "MODEL", ink);
  TextRight({columns.range_right, y}, "RANGE", ink);
  if (columns.loss_width > 0) {
    TextCentred({columns.loss_x, strip.y, columns.loss_width, strip.height}, kLossTitle, ink);
  }

  // The scale above the bars, as far as there is room for it.
  constexpr std::string_view kScaleTitle = "THROW RATIO";
  const Rect scale = {columns.bar_x, strip.y, columns.bar_width, strip.height};
  const std::string low = FormatNumber(kThreeDecimals, current.axis.low);
  const std::string high = FormatNumber(kThreeDecimals, current.axis.high);
  // What is left between the two end figures. Below 4 pixels they would run together, so the scale
  // is dropped. The title needs more than 16 pixels beyond its own width: with a room of 80, a
  // title of 60 is drawn and one of 64 is not.
  const int room = scale.width - TextWidth(low) - TextWidth(high);
  if (room < 4) return;
  Text({scale.x, y}, low, ink);
  TextRight({scale.Right(), y}, high, ink);
  if (room - TextWidth(kScaleTitle) > 16) TextCentred(scale, kScaleTitle, ink);
}

}  // namespace kavel
