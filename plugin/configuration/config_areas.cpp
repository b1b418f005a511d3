/*
 * Paints the panel's header, figure sheet, two lists and eye switches, and turns clicks into
 * actions. The header and the sheet keep what Show last gave them, whereas the lists and eyes read
 * their owner's data by reference at each draw, so the owner must redraw them after changing it. A
 * click changes nothing here: a list row registers its action while it is drawn, an eye sends its
 * own from InputEvent, and the receiver updates the model.
 */
#include "plugin/configuration/config_areas.h"

#include <algorithm>
#include <array>

#include "plugin/interface/area_shapes.h"
#include "plugin/interface/area_text.h"

namespace kavel {
namespace {

using host::PixelPoint;
using host::Rect;

constexpr int kMinWidth = 320;
constexpr double kMutedShade = 0.62;

constexpr int kHeaderHeight = 40;
constexpr int kNameLeft = 34;
constexpr int kChipPadding = 7;
constexpr int kChipGap = 6;

constexpr int kSheetColumns = 3;
// Up to twelve rows leave the sheet's height alone, so a change between two such models needs no
// new layout.
constexpr int kLeastSheetLines = 4;
constexpr int kSheetTitleHeight = 20;
constexpr int kSheetLineHeight = 34;
constexpr int kCellLeftMargin = 10;
constexpr int kCellMargins = 18;
// Bold, and as wide as the figures of a large projector get.
constexpr std::string_view kWideValue = "00000 / 00000 lm";

constexpr int kFewestListRows = 3;
constexpr int kMostListRows = 16;

// The depth of an eyelid at these distances from the centre.
using Lid = std::array<int, 5>;
constexpr Lid kLidColumns = {-6, -3, 0, 3, 6};
// Y grows downwards, so a negative depth lies above the centre. The two open lids meet at their
// ends, where both are 0; the closed lid hangs wholly below the centre.
constexpr Lid kUpperLid = {0, -2, -3, -2, 0};
constexpr Lid kLowerLid = {0, 2, 3, 2, 0};
constexpr Lid kClosedLid = {2, 4, 5, 4, 2};

void DrawLid(host::GeUserArea& area, const Lid& lid, const Colour& colour) {
  const auto [x, y] = area.Bounds().Centre();
  for (std::size_t i = 1; i < lid.size(); ++i) {
    kavel::DrawLine(area, {x + kLidColumns[i - 1], y + lid[i - 1]},
                    {x + kLidColumns[i], y + lid[i]}, colour);
  }
}

}  // namespace

bool ConfigHeaderArea::Show(const std::optional<Content>& content) {
  // The exchange stores the new content and compares the old, so equal content costs no redraw.
  // The dialog calls this at scene changes and uses the result to decide whether Apply needs an
  // update.
  if (std::exchange(content_, content) == content) return false;
  Redraw();
  return true;
}

host::Size ConfigHeaderArea::GetMinSize() {
  return {kMinWidth, kHeaderHeight};
}

void ConfigHeaderArea::Draw() {
  const GadgetPalette& colours = Colours();
  const Colour muted = colours.Shade(kMutedShade);
  DrawVerticalGradient(*this, {0, 0, GetWidth(), GetHeight() - 1}, colours.Shade(0.07),
                       colours.background);
  FillRect(*this, {0, GetHeight() - 1, GetWidth(), 1}, colours.HeaderRule());
  DrawGlyph(content_ ? kGadgetAccent : muted);
  if (!content_) {
    DrawLabel(Bounds().Moved(kNameLeft, 0), "No projector selected", {muted});
    return;
  }
  // The chips are laid from right to left and the name gets what remains. At a width of 320 with
  // one chip 64 wide, the chip starts at 246, `right` becomes 240 and the name is 240 - 8 - 34 =
  // 198 wide.
  int right = GetWidth() - 10;
  right = DrawChip(right, content_->custom ? "Custom" : "Database", kGadgetAccentDark) - kChipGap;
  if (content_->selected > 1) {
    right = DrawChip(right, std::to_string(content_->selected) + " selected", muted) - kChipGap;
  }
  DrawLabel({kNameLeft, 0, right - 8 - kNameLeft, GetHeight()}, content_->name,
            {colours.text, host::FONT_BOLD});
}

// A beam that opens downwards, with strokes two pixels wide.
void ConfigHeaderArea::DrawGlyph(const Colour& colour) {
  const int y = GetHeight() / 2;
  for (const int pass : {0, 1}) {
    const PixelPoint tip = {16 + pass, y - 6};
    kavel::DrawLine(*this, {tip.x - 6, y + 6}, tip, colour);
    kavel::DrawLine(*this, tip, {tip.x + 6, y + 6}, colour);
    kavel::DrawLine(*this, {13, y + pass}, {19, y + pass}, colour);
  }
}

int ConfigHeaderArea::DrawChip(int right, std::string_view text, const Colour& tint) {
  const int width = UserAreaTextWidth(*this, text) + 2 * kChipPadding;
  const int height = DrawGetFontHeight() + 6;
  const Rect chip = {right - width, GetHeight() / 2 - height / 2, width + 1, height + 1};
  UserAreaDrawRoundRect(*this, chip, Mix(Colours().background, tint, 0.22));
  DrawLabel(chip.Inset(kChipPadding, 0), text, {Mix(tint, Colours().text, 0.35)});
  return chip.x;
}

void SpecSheetArea::Show(std::vector<SpecSheetRow> rows) {
  // The height depends on the rows, so it is measured on both sides of the move. Going from 12
  // rows to 13 adds a fifth line and asks for a layout; going from 10 to 12 only redraws.
  const int height = GetMinSize().height;
  rows_ = std::move(rows);
  if (GetMinSize().height != height) LayoutChanged();
  Redraw();
}

host::Size SpecSheetArea::GetMinSize() {
  // The font must be set before the text is measured, since the width depends on it.
  DrawSetFont(host::FONT_BOLD);
  const int cell_width = UserAreaTextWidth(*this, kWideValue) + kCellMargins;
  // Rounds up to whole lines: 13 rows give 15 / 3 = 5, and a height of 20 + 5 * 34 + 2 = 192.
  const int lines = (static_cast<int>(rows_.size()) + kSheetColumns - 1) / kSheetColumns;
  return {std::max(kMinWidth, kSheetColumns * cell_width),
          kSheetTitleHeight + std::max(lines, kLeastSheetLines) * kSheetLineHeight + 2};
}

void SpecSheetArea::Draw() {
  const Rect strip = {0, 0, GetWidth(), kSheetTitleHeight};
  const Rect title = strip.Inset(12, 0);
  FillRect(*this, strip, Colours().band);
  DrawLabel(title, "SPECIFICATIONS", {Colours().Shade(kMutedShade)});
  if (rows_.empty()) {
    DrawLabel(LineAt(title.x, 32, title.width), "No model selected", {Colours().text_faint});
    return;
  }
  if (const auto missing = std::ranges::count(rows_, "", &SpecSheetRow::value); missing > 0) {
    DrawLabel(title, std::to_string(missing) + " N.C",
              {Colours().text_faint, host::FONT_STANDARD, Align::kRight});
  }
  for (int i = 0; i < std::ssize(rows_); ++i) DrawCell(i);
}

// The last cell also takes the empty ones beside it.
void SpecSheetArea::DrawCell(int index) {
  const int column_width = GetWidth() / kSheetColumns;
  const int x = index % kSheetColumns * column_width;
  const int y = kSheetTitleHeight + index / kSheetColumns * kSheetLineHeight;
  // Running to the right edge also takes up the pixels that the division drops: at a width of 320
  // the columns are 106 wide, but a last cell in the third gets 108.
  const int width = index + 1 == std::ssize(rows_) ? GetWidth() - x : column_width;
  const Colour grid = Colours().Shade(0.13);
  FillRect(*this, {x, y, 1, kSheetLineHeight}, grid);
  FillRect(*this, {0, y, GetWidth(), 1}, grid);

  const Rect label = LineAt(x + kCellLeftMargin, y + 2, width - kCellMargins);
  DrawLabel(label, rows_[index].label, {Colours().Shade(kMutedShade)});
  DrawSheetValue(label.Moved(0, 15), rows_[index].value);
}

host::Size BrandListArea::SizeFor(int width, std::size_t rows) {
  // One row still asks for the height of 3, and 40 rows ask for at most 16, or for fewer if
  // VisibleRowCount gives fewer.
  const int fitting = std::min(static_cast<int>(rows), VisibleRowCount().rows);
  return {ScaledLength(*this, width),
          HeaderHeight() + std::clamp(fitting, kFewestListRows, kMostListRows) * RowHeight()};
}

host::Size SeriesListArea::GetMinSize() {
  return SizeFor(150, Brand().catalogue.groups.size());
}

void SeriesListArea::Draw() {
  const std::vector<CatalogueGroup>& groups = Brand().catalogue.groups;
  DrawRows(static_cast<int>(groups.size()), [&](int index, const Rect& row) {
    DrawRow(row, index, groups[index].short_label, std::to_string(groups[index].items.size()),
            index == Brand().selected_group);
    AddHit(BelowHeader(row), kActionSeries, index);
  });
  FillRect(*this, {GetWidth() - 1, 0, 1, GetHeight()}, Colours().rule);
  // Drawn after the rows, so that it covers a row scrolled partly beneath it. BelowHeader trims
  // the click zones to match.
  DrawHeader("SERIES", groups.empty() ? "" : std::to_string(CountSeriesGroups(Brand().catalogue)));
}

host::Size ModelListArea::GetMinSize() {
  return SizeFor(170, Brand().members.size());
}

void ModelListArea::Draw() {
  const BrandProjectors& brand = Brand();
  DrawRows(static_cast<int>(brand.members.size()), [&](int index, const Rect& row) {
    // The members are positions in the catalogue's items, not ids. The click therefore carries the
    // model's own ref, which stays right whatever group is listed.
    const CatalogueItem& model = brand.catalogue.items[brand.members[index]];
    // A ref of 0 is never marked, even while the selected model is 0 as well.
    DrawRow(row, index, model.name, "", model.ref != 0 && model.ref == brand.selected_model);
    AddHit(BelowHeader(row), kActionModel, model.ref);
  });
  if (brand.members.empty()) DrawEmptyNote();
  DrawHeader("MODEL", std::to_string(brand.members.size()));
}

void ModelListArea::DrawEmptyNote() {
  const char* note =
      Brand().catalogue.items.empty() ? "No model in this brand." : "No model in this group.";
  const int top = HeaderHeight();
  const int x = (UsableWidth() - UserAreaTextWidth(*this, note)) / 2;
  UserAreaDrawText(*this, {x, CentredTextY(*this, top, GetHeight() - top)}, note,
                   {Colours().text_faint, {}});
}

host::Size VisibilityEyeArea::GetMinSize() {
  return {20, 16};
}

bool VisibilityEyeArea::InputEvent(const host::BaseContainer& message) {
  // Other input is left unhandled. The eye doesn't flip itself; the dialog toggles the value and
  // then redraws.
  if (!host::InputMessage::From(message).IsMouse(host::BFM_INPUT_MOUSELEFT)) return false;
  SendAreaAction(*this, {.action = kActionEye, .value = eye_});
  return true;
}

void VisibilityEyeArea::Draw() {
  if (!values_.IsEyeOpen(eye_)) return DrawLid(*this, kClosedLid, Colours().Shade(0.32));
  for (const Lid& lid : {kUpperLid, kLowerLid}) DrawLid(*this, lid, Colours().Shade(0.78));
  const auto [x, y] = Bounds().Centre();
  // Two crossed rectangles, 5 by 3 and 3 by 5, make a pupil of 5 by 5 without its corners.
  FillRect(*this, {x - 2, y - 1, 5, 3}, Colours().Shade(0.94));
  FillRect(*this, {x - 1, y - 2, 3, 5}, Colours().Shade(0.94));
}

}  // namespace kavel
