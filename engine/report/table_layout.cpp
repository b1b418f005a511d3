/*
 * Measures a table's texts, divides the content width among its columns, and sets title, head,
 * rows and notes on the pages. The constructor works in a fixed order: text widths decide the
 * column edges, and the edges decide which cells wrap and into how many lines. Place then goes
 * through the rows once and uses the line counts to ask for room before it sets a row. The widths
 * in text_widths_ are kept throughout, so that rows without wrapped cells need no second
 * measurement.
 */
#include "engine/report/table_layout.h"

#include <algorithm>
#include <numeric>
#include <span>

namespace kavel {
namespace {

constexpr ReportTextStyle kCellStyle = {8};
constexpr ReportTextStyle kStrongCellStyle = {8, FontWeight::kBold};
constexpr ReportTextStyle kTableTitleStyle = {8, FontWeight::kBold, PaperColours::kAccentInk};
constexpr Rgb kHeadFill = {0.886, 0.918, 0.957};
constexpr Rgb kRowRule = {0.86, 0.86, 0.86};

constexpr double kTitleHeight = 16;
constexpr double kLineHeight = 10;
constexpr double kRowPadding = 1.5;  // above and below the lines
constexpr double kHeadPadding = 3;
constexpr double kCellPadding = 4;
// The excess keeps rounding errors from wrapping the widest text.
constexpr double kCellSurround = 2 * kCellPadding + 0.01;
constexpr double kMachineIndent = 8;
constexpr double kNotesGap = 4;
constexpr std::size_t kNameColumn = 1;
constexpr std::size_t kMostRowsOnPage = 52;  // only to reserve memory

// Measures the table and fits its columns when it is constructed; Place then sets it on the pages.
class TableSetter {
 public:
  TableSetter(PageFlow& flow, const ReportTable& table) : flow_(flow), table_(table) {
    for (const ReportCell& note : table.notes) {
      notes_.push_back(flow.Wrap(
          note.text, note.red ? kNoteStyle.In(PaperColours::kWarning) : kNoteStyle, kContentWidth));
    }
    FitColumns(MeasureColumns());
    wrapped_lines_.reserve(table.rows.size());
    for (std::size_t row = 0; row < table.rows.size(); ++row) {
      wrapped_lines_.push_back(CountWrappedLines(row));
    }
  }

  void Place() {
    // Title, head and first row, with what KeptHeight adds, ask for room together, so that no
    // title or head is left alone at the foot of a page.
    flow_.Keep(kTitleHeight + (table_.rows.empty() ? NotesHeight() : HeadHeight() + KeptHeight(0)));
    PlaceTitle(table_.title);
    if (!table_.rows.empty()) PlaceHead(0);
    for (std::size_t row = 0; row < table_.rows.size(); ++row) {
      // A row that its predecessor holds is skipped, as KeptHeight(row - 1) has already counted
      // it; asking again could part a rig from its first machine. When Keep returns true, the
      // title and the head are repeated before the row.
      if (row > 0 && !StaysWithNext(row - 1) && flow_.Keep(KeptHeight(row))) {
        PlaceTitle(table_.title + " (continued)");
        PlaceHead(row);
      }
      PlaceRuleUnder(row, wrapped_lines_[row] == 0 ? PlacePlainRow(row) : PlaceWrappedRow(row));
    }
    flow_.Gap(kNotesGap);
    for (const WrappedText& note : notes_) flow_.Lines(note);
  }

 private:
  std::size_t ColumnCount() const { return table_.columns.size(); }

  // The last cell of a row with fewer cells than columns takes the rest of the width: with 3 cells
  // in 8 columns, cell 2 spans columns 2 to 7.
  bool Spans(const ReportRow& row, std::size_t column) const {
    return column + 1 == row.cells.size() && row.cells.size() < ColumnCount();
  }

  // A spanning text may start in a column of numbers, yet it is set left and may wrap like a text.
  bool IsText(const ReportRow& row, std::size_t column) const {
    return !table_.columns[column].is_number || Spans(row, column);
  }

  static double Indent(const ReportRow& row, std::size_t column) {
    return row.kind == ReportRowKind::kMachine && column == kNameColumn ? kMachineIndent : 0;
  }

  static ReportTextStyle StyleOf(const ReportRow& row, std::size_t column) {
    if (row.kind == ReportRowKind::kTotal) return kStrongCellStyle;
    if (row.cells[column].red) return kCellStyle.In(PaperColours::kWarning);
    const bool repeats_number = row.kind == ReportRowKind::kMachine && column == 0;
    return repeats_number ? kCellStyle.In(PaperColours::kMutedInk) : kCellStyle;
  }

  WrappedText HeadOf(std::size_t column) const {
    return flow_.Wrap(table_.columns[column].head, kStrongCellStyle, kContentWidth);
  }

  void MeasureRow(std::size_t index, std::vector<double>& column_widths) {
    const ReportRow& row = table_.rows[index];
    const ReportTextStyle style = StyleOf(row, 0);  // the cells differ in colour only
    const std::span widths(&text_widths_[index * ColumnCount()], row.cells.size());
    // The machines of a rig repeat most cells of the row above.
    std::span<const ReportCell> above;
    // Widths may be copied only from a row of the same kind: a total is bold, so the same text
    // measures differently there.
    if (index > 0 && table_.rows[index - 1].kind == row.kind) above = table_.rows[index - 1].cells;
    for (std::size_t column = 0; column < widths.size(); ++column) {
      const std::string& text = row.cells[column].text;
      // With 5 columns, cell 2 of row 3 copies text_widths_[12] to text_widths_[17]. The row above
      // has been measured by then, since rows are taken in order.
      widths[column] = column < above.size() && above[column].text == text
                           ? text_widths_[(index - 1) * ColumnCount() + column]
                           : flow_.Fonts().MeasureText(text, style);
      // A spanning text counts towards span_width_ and not its first column, which it would
      // otherwise stretch far beyond its numbers.
      double& needed = Spans(row, column) ? span_width_ : column_widths[column];
      needed = std::max(needed, widths[column] + Indent(row, column));
    }
  }

  // Measures every cell once, and returns the width that each column needs without wrapping.
  std::vector<double> MeasureColumns() {
    const ReportFonts& fonts = flow_.Fonts();
    std::vector<double> widths(ColumnCount());
    for (std::size_t column = 0; column < ColumnCount(); ++column) {
      const WrappedText& head = heads_.emplace_back(HeadOf(column));
      for (const TextLine& line : head.lines) {
        widths[column] =
            std::max(widths[column], fonts.MeasureText(line.Of(head.text), head.style));
      }
    }
    text_widths_.resize(table_.rows.size() * ColumnCount());
    for (std::size_t index = 0; index < table_.rows.size(); ++index) MeasureRow(index, widths);
    for (double& width : widths) width += kCellSurround;
    return widths;
  }

  // Narrows the widest text columns alike until the table fits.
  void NarrowTextColumns(std::vector<double>& widths) const {
    std::vector<std::size_t> texts;
    double room = kContentWidth;
    for (std::size_t column = 0; column < ColumnCount(); ++column) {
      if (table_.columns[column].is_number) {
        room -= widths[column];
      } else {
        texts.push_back(column);
      }
    }
    // Narrowest first, so that what a column leaves of its share passes to the wider ones. With
    // room 300 and widths 50, 120 and 200, the shares are 100, 125 and 130: the first two stay as
    // they are and the last shrinks to 130. Widest first would leave 50 unused.
    std::ranges::sort(texts, {}, [&](std::size_t column) { return widths[column]; });
    for (std::size_t i = 0; i < texts.size(); ++i) {
      double& width = widths[texts[i]];
      width = std::min(width, room / static_cast<double>(texts.size() - i));
      room -= width;
    }
  }

  void FitColumns(std::vector<double> widths) {
    NarrowTextColumns(widths);
    // The name and the columns after it share the spare width. The name gives up its share as far
    // as a text that spans those columns needs it.
    const double spare = kContentWidth - std::accumulate(widths.begin(), widths.end(), 0.0);
    const double others = static_cast<double>(ColumnCount() - kNameColumn - 1);
    // How far the name can grow before a spanning text, which starts in the column after it, no
    // longer fits on one line.
    const double beside_span =
        kContentWidth - widths[0] - widths[kNameColumn] - span_width_ - kCellSurround;
    // With spare 60 and 5 other columns the even share is 10. If beside_span is 4, the name gets 4
    // and the others (60 - 4) / 5 = 11.2 each; a negative beside_span gives the name nothing.
    const double name_share = std::max(std::min(spare / (others + 1), beside_span), 0.0);
    // One edge more than there are columns: column c lies between edges_[c] and edges_[c + 1], and
    // the last edge comes to the content width.
    edges_ = {0, widths[0], widths[0] + widths[kNameColumn] + name_share};
    for (std::size_t column = kNameColumn + 1; column < ColumnCount(); ++column) {
      edges_.push_back(edges_.back() + widths[column] + (spare - name_share) / others);
    }
  }

  double TextLeft(const ReportRow& row, std::size_t column) const {
    return edges_[column] + kCellPadding + Indent(row, column);
  }

  double TextRoom(const ReportRow& row, std::size_t column) const {
    return (Spans(row, column) ? kContentWidth : edges_[column + 1]) - kCellPadding -
           TextLeft(row, column);
  }

  bool Wraps(std::size_t index, std::size_t column) const {
    const ReportRow& row = table_.rows[index];
    // A newline calls for wrapping even where the text is narrow enough. Numbers are left out:
    // they stay on one line at whatever width.
    return IsText(row, column) &&
           (text_widths_[index * ColumnCount() + column] > TextRoom(row, column) ||
            std::ranges::count(row.cells[column].text, '\n') > 0);
  }

  std::vector<TextLine> CellLines(std::size_t index, std::size_t column) const {
    const ReportRow& row = table_.rows[index];
    const std::string& text = row.cells[column].text;
    if (!Wraps(index, column)) return {{0, static_cast<int>(text.size())}};
    return flow_.Fonts().WrapText(text, StyleOf(row, column), TextRoom(row, column));
  }

  // Returns 0 for a row whose cells are all set as they are.
  std::size_t CountWrappedLines(std::size_t index) const {
    // Cells that fit are not counted, which keeps 0 free to mean a plain row; PlacePlainRow then
    // reuses the measured widths.
    std::size_t count = 0;
    for (std::size_t column = 0; column < table_.rows[index].cells.size(); ++column) {
      if (Wraps(index, column)) count = std::max(count, CellLines(index, column).size());
    }
    return count;
  }

  double HeadHeight() const {
    std::size_t lines = 1;
    for (const WrappedText& head : heads_) lines = std::max(lines, head.lines.size());
    return static_cast<double>(lines) * kLineHeight + 2 * kHeadPadding;
  }

  double NotesHeight() const {
    double height = notes_.empty() ? 0 : kNotesGap;
    for (const WrappedText& note : notes_) height += note.Height();
    return height;
  }

  // A rig stays with its first machine, and the last projector with the total.
  bool StaysWithNext(std::size_t row) const {
    // Holds for a plain row before a machine or a total. Machine rows hold nothing, so a long rig
    // can break between its machines.
    return row + 1 < table_.rows.size() && table_.rows[row].kind == ReportRowKind::kPlain &&
           table_.rows[row + 1].kind != ReportRowKind::kPlain;
  }

  // The height of a row and of all that has to share its page.
  double KeptHeight(std::size_t row) const {
    const std::size_t lines = std::max<std::size_t>(wrapped_lines_[row], 1);
    const double height = static_cast<double>(lines) * kLineHeight + 2 * kRowPadding;
    // Goes one row further at most, because the held row is not plain and so holds none itself.
    // Two rows of one line need 13 + 13 = 26.
    if (StaysWithNext(row)) return height + KeptHeight(row + 1);
    // The last row asks for the notes' height as well, so that they do not end up alone on a page.
    return row + 1 == table_.rows.size() ? height + NotesHeight() : height;
  }

  void PlaceTitle(const std::string& title) {
    const double top = flow_.Take(kTitleHeight);
    flow_.Text(title, kTableTitleStyle,
               {0, top, flow_.Fonts().MeasureText(title, kTableTitleStyle), kTitleHeight - 3});
  }

  double AlignedRight(std::size_t column, double width) const {
    return edges_[column + 1] - kCellPadding - width;
  }

  void PlaceHead(std::size_t first_row) {
    const double top = flow_.Take(HeadHeight());
    // For an estimate of the items on this page: 10 rows and 6 columns give 12 * 7 = 84, with
    // title and head as the two extra rows and the rule as the extra item of a row.
    const std::size_t rows = std::min(table_.rows.size() - first_row, kMostRowsOnPage);
    flow_.Expect((rows + 2) * (ColumnCount() + 1));
    flow_.Shape(DrawItemKind::kFilledBox, {0, top, kContentWidth, HeadHeight()}, kHeadFill);
    for (std::size_t column = 0; column < ColumnCount(); ++column) {
      const WrappedText& head = heads_[column];
      double y = top + kHeadPadding;
      for (const TextLine& line : head.lines) {
        const double width = flow_.Fonts().MeasureText(line.Of(head.text), head.style);
        const double x = table_.columns[column].is_number ? AlignedRight(column, width)
                                                          : edges_[column] + kCellPadding;
        flow_.Text(line.Of(head.text), head.style, {x, y, width, kLineHeight});
        y += kLineHeight;
      }
    }
  }

  void PlaceCellLine(std::size_t index, std::size_t column, std::string_view text, double width,
                     double y) {
    const ReportRow& row = table_.rows[index];
    const double x = IsText(row, column) ? TextLeft(row, column) : AlignedRight(column, width);
    flow_.Text(text, StyleOf(row, column), {x, y, width, kLineHeight});
  }

  // Both return the bottom of the row.
  double PlacePlainRow(std::size_t index) {
    const std::vector<ReportCell>& cells = table_.rows[index].cells;
    const double y = flow_.Take(kLineHeight + 2 * kRowPadding) + kRowPadding;
    const double* widths = &text_widths_[index * ColumnCount()];
    for (std::size_t column = 0; column < cells.size(); ++column) {
      PlaceCellLine(index, column, cells[column].text, widths[column], y);
    }
    return y + kLineHeight + kRowPadding;
  }

  // Line by line, so that even a row that is higher than a page stays inside the margins.
  double PlaceWrappedRow(std::size_t index) {
    const ReportRow& row = table_.rows[index];
    std::vector<std::vector<TextLine>> cells;
    for (std::size_t column = 0; column < row.cells.size(); ++column) {
      cells.push_back(CellLines(index, column));
    }
    const std::size_t lines = wrapped_lines_[index];
    double y = 0;
    for (std::size_t line = 0; line < lines; ++line) {
      const double above = line == 0 ? kRowPadding : 0;
      // The padding goes to the first and last lines: three lines take 11.5 + 10 + 11.5 = 33, as
      // KeptHeight counts. Take may move on to another page, so y is set anew for each line and
      // the returned bottom belongs to the last one.
      y = flow_.Take(above + kLineHeight + (line + 1 == lines ? kRowPadding : 0)) + above;
      for (std::size_t column = 0; column < cells.size(); ++column) {
        if (line >= cells[column].size()) continue;
        const std::string_view run = cells[column][line].Of(row.cells[column].text);
        PlaceCellLine(index, column, run, flow_.Fonts().MeasureText(run, StyleOf(row, column)), y);
      }
    }
    return y + kLineHeight + kRowPadding;
  }

  void PlaceRuleUnder(std::size_t row, double bottom) {
    const bool closes =
        row + 1 < table_.rows.size() && table_.rows[row + 1].kind == ReportRowKind::kTotal;
    const double thickness = closes ? 0.7 : 0.4;
    // The rule lies inside the row, with its lower side at the bottom, so it adds no height. Above
    // a total it is thicker and in another colour to close the sum.
    flow_.Shape(DrawItemKind::kRule, {0, bottom - thickness, kContentWidth, thickness},
                closes ? PaperColours::kMutedInk : kRowRule);
  }

  // Both are references, so the flow and the table must outlive the setter; FlowTable uses it
  // within one statement.
  PageFlow& flow_;
  const ReportTable& table_;
  std::vector<WrappedText> heads_;
  std::vector<WrappedText> notes_;
  std::vector<double> text_widths_;         // of all cells, row by row
  double span_width_ = 0;                   // of the widest text that spans columns
  std::vector<double> edges_;               // of the columns, from 0 to the content width
  std::vector<std::size_t> wrapped_lines_;  // of each row; 0 if no cell wraps
};

}  // namespace

void FlowTable(PageFlow& flow, const ReportTable& table) {
  TableSetter(flow, table).Place();
}

}  // namespace kavel
