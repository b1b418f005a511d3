/*
 * Draws the narrow bars of the projector search: header, filter chips, grouping levels, compare
 * options, result tabs and the title of the specifications. Each Draw reads the shared search
 * state and changes none of it. Pills and tabs register their rectangle with an action and a value
 * while they are drawn, so what can be clicked always follows what was painted. Several bars paint
 * parts of one page frame, which joins up across their borders.
 */
#include "plugin/search/bars.h"

#include "plugin/base/icons.h"

namespace kavel {
namespace {

using host::PixelPoint;
using host::Rect;

constexpr int kPillMargin = 9;
constexpr int kPillMarkWidth = 16;
constexpr int kPillGap = 8;

std::string MoreChipsText(std::ptrdiff_t count) {
  return std::string("+") + std::to_string(count) + " more";
}

}  // namespace

void SearchHeaderArea::Draw() {
  const Rect bounds = Bounds();
  DrawVerticalGradient(*this, bounds, Colours().raised, Colours().panel);
  Fill({0, bounds.height - 1, bounds.width, 1}, kNavyLine);

  if (const host::BaseBitmap* icon = LoadAppIcon(IsDark(Colours().panel), Scaled(18))) {
    const int size = icon->GetWidth();
    // This is the colour halfway down the gradient, where the icon is centred.
    DrawSetPen(Mix(Colours().raised, Colours().panel, 0.5));
    DrawBitmap(*icon, {Scaled(14), bounds.Centre().y - size / 2, size, size},
               {0, 0, size, icon->GetHeight()});
  }
  Text({Scaled(38), TextY(bounds)}, "Projector Search", Colours().text_strong, host::FONT_BOLD);

  std::string catalogue = version_.empty() ? "DATABASE" : "DATABASE v" + version_;
  catalogue += " \u00B7 " + std::to_string(State().index->Models().size()) + " MODELS";
  TextRight({bounds.width - Scaled(14), TextY(bounds)}, catalogue, Colours().text_dim);
}

// Must agree with the margins that DrawMarkedPill passes on, since callers use it to decide
// whether a pill fits before they draw it. A text 60 wide gives 60 + 2 * 9 + 16 = 94.
int PillBarArea::MarkedPillWidth(std::string_view text) {
  return TextWidth(text) + 2 * kPillMargin + kPillMarkWidth;
}

PixelPoint PillBarArea::DrawMarkedPill(int x, std::string_view text, const PillStyle& colours,
                                       SearchAction action, std::int32_t value) {
  const int middle = GetHeight() / 2;
  const Rect pill =
      DrawPill(*this, {x, middle}, text,
               {colours.fill, colours.border, colours.text, kPillMargin, kPillMarkWidth});
  AddAction(pill, action, value);
  // The centre of the space kept free for the mark. A pill 94 wide at x = 0 has it at 82, while
  // its text ends at 69.
  return {pill.Right() - 12, middle};
}

void PillBarArea::DrawRemovablePill(int x, std::string_view text, const PillStyle& colours,
                                    SearchAction action, std::int32_t value) {
  DrawCross(DrawMarkedPill(x, text, colours, action, value), 3, Colours().text_faint);
}

// Returns the x where the content after the title may start. The strip is painted first, or it
// would cover the frame and the title.
int PillBarArea::BeginPageBar(std::string_view title, unsigned rounded_corners) {
  DrawStrip(Bounds(), Colours().panel);
  DrawPageFrame(kFrameLeft | kFrameRight | rounded_corners);
  return Text({Scaled(11), TextY(Bounds())}, title, Colours().text_normal) + Scaled(12);
}

void FilterChipsArea::Draw() {
  const std::vector<QueryChip>& chips = State().query.chips;
  const int y = TextY(Bounds());
  if (chips.empty()) Text({0, y}, "No filter: the whole library.", Colours().text_dim);
  int x = 0;
  // `left` counts the chips not yet drawn, including the current one.
  for (std::ptrdiff_t left = std::ssize(chips); const QueryChip& chip : chips) {
    const int end = x + MarkedPillWidth(chip.text);
    // Every chip but the last leaves room to count those after it.
    const int reserve = left > 1 ? kPillGap + TextWidth(MoreChipsText(left - 1)) : 0;
    // Say the area is 300 wide, each chip 100 and the count 50. The first chip needs 100 + 58 and
    // the second 208 + 58, so both fit within 298. The third would end at 316, so "+1 more" takes
    // its place at 216, in the room that the second chip had reserved.
    if (end + reserve > GetWidth() - 2) {
      Text({x, y}, MoreChipsText(left), Colours().text_dim);
      return;
    }
    const Colour& ink = chip.field_term ? Colours().text_normal : Colours().text_strong;
    DrawRemovablePill(x, chip.text, {Colours().background, Accents().rule, ink},
                      SearchAction::kRemoveTerm, chip.term_index);
    x = end + kPillGap;
    --left;
  }
}

void GroupByBarArea::Draw() {
  constexpr std::string_view kAddLevel = "Add level";
  const int x = DrawLevels(BeginPageBar("GROUP BY", kRoundTopRight)) + kPillGap;
  // The pill for a new level is left out if it does not fit whole; the levels themselves take
  // precedence.
  if (x + MarkedPillWidth(kAddLevel) > GetWidth() - 4) return;
  const Colour& ink = Colours().text_dim;
  const PixelPoint mark = DrawMarkedPill(x, kAddLevel, {Colours().panel, Accents().rule, ink},
                                         SearchAction::kAddLevel, 0);
  DrawArrowDown({mark.x - 3, mark.y}, 4, ink);
}

int GroupByBarArea::DrawLevels(int x) {
  const std::vector<ResultColumn>& levels = State().tree_controls.group_levels;
  if (levels.empty()) return Text({x, TextY(Bounds())}, "Flat list", Colours().text_faint);
  for (std::int32_t i = 0; i < std::ssize(levels); ++i) {
    const std::string_view label = SearchColumnById(levels[i]).label;
    const int end = x + MarkedPillWidth(label);
    // Keeps room at the right end for the pill that adds a level. Levels past this limit are not
    // drawn.
    if (end > GetWidth() - Scaled(92)) break;
    // The value is the position in group_levels, so it is valid only for the levels as they are
    // now.
    DrawRemovablePill(x, label, {Colours().panel, Accents().rule, Colours().text_normal},
                      SearchAction::kRemoveLevel, i);
    x = end;
    // An arrow stands only between two levels, so the last one returns its bare right end.
    if (i + 1 == std::ssize(levels)) break;
    DrawArrowRight({x + 7, GetHeight() / 2}, Colours().text_faint);
    x += 18;
  }
  return x;
}

void CompareBarArea::Draw() {
  const int x = BeginPageBar("COMPARE", kRoundTopLeft | kRoundTopRight);
  // The pill shows its own state: highlighted while only differences are listed, plain otherwise.
  // Its action carries no value because it toggles.
  const PillStyle style =
      State().compared.differences_only
          ? PillStyle{Colours().selection, kFrameBlue, Accents().text, kPillMargin}
          : PillStyle{Colours().panel, Accents().rule, Colours().text_dim, kPillMargin};
  AddAction(DrawPill(*this, {x, GetHeight() / 2}, "Differences only", style),
            SearchAction::kToggleDifferences);
}

void ResultTabsArea::Draw() {
  constexpr int kTabGap = 4;
  constexpr int kPageCorner = 6;  // the page's frame is rounded there
  const Rect results = DrawTab(0, SearchTab::kResults, "Results", State().results.size());
  const Rect compare = DrawTab(results.Right() + kTabGap, SearchTab::kCompare, "Compare",
                               State().compared.projectors.size());

  // The top edge of the page, which is open below the active tab.
  const Rect& active = State().tab == SearchTab::kResults ? results : compare;
  const int y = GetHeight() - 1;
  // The line runs on both sides of the active tab and leaves its width open, so the tab and the
  // page look like one surface. With the active tab at x = 100, the left part covers 6 to 101 and
  // so meets the tab's own border.
  Fill({kPageCorner, y, active.x + 1 - kPageCorner, 1}, kFrameBlue);
  Fill({active.Right(), y, GetWidth() - kPageCorner - active.Right(), 1}, kFrameBlue);
}

Rect ResultTabsArea::DrawTab(int x, SearchTab tab, std::string_view label, std::size_t count) {
  constexpr int kRadius = 5;
  constexpr int kMargin = 14;
  constexpr int kCountGap = 8;
  const bool active = tab == State().tab;
  const std::string number = std::to_string(count);
  // Margins lie outside and one gap between: a label 50 wide and a number 10 wide make 50 + 8 + 10
  // + 28 = 96. The caller places the next tab from the right edge of this rectangle.
  const Rect place = {x, 0, TextWidth(label) + kCountGap + TextWidth(number) + 2 * kMargin,
                      GetHeight()};

  // The lower corners lie outside the area, which leaves the tab open at the bottom.
  const Rect shape = {x, 0, place.width, place.height + kRadius};
  FillRoundRect(*this, shape, kRadius, active ? Colours().panel : Colours().background);
  OutlineRoundRect(*this, shape, kRadius, active ? kFrameBlue : Accents().rule);
  const int y = TextY(place);
  const int end = Text({x + kMargin, y}, label, active ? Accents().text : Colours().text_dim);
  Text({end + kCountGap, y}, number, active ? Colours().text_dim : Colours().text_faint);
  // Takes `place` rather than `shape`, which reaches below the area. The tab travels as an
  // integer, so the receiver has to cast it back to SearchTab.
  AddAction(place, SearchAction::kSwitchTab, static_cast<std::int32_t>(tab));
  return place;
}

void SpecTitleArea::Draw() {
  DrawStrip(Bounds(), Colours().panel);
  RuleAt(0, Bounds());
  Text({Scaled(14), TextY(Bounds())}, "SPECIFICATIONS", Colours().text_normal);
  // Drawn last, so that the strip and the rule do not paint over the page's right edge.
  DrawPageFrame(kFrameRight);
}

}  // namespace kavel
