/*
 * Lays out children in a grid, frames them under a title and scrolls them if they are too high.
 * MeasureGrid collects the visible children and the least size of each column and row; ContentSize
 * sums these up, and ArrangeGrid measures again and shares out the room actually given. Both rely
 * on the children having been measured. ScrollGroup reports a small height, remembers the full one
 * and arranges its content anew at each scroll.
 */
#include "host/dialogs/groups.h"

#include <utility>

namespace host {
namespace {

// The BFV_ bits; the BFH_ bits are the same, shifted.
constexpr int kHorizontalShift = 3;
// Both position bits together mean FIT. BFH_SCALEFIT, 56, shifted right by three is 7, which is
// all three bits.
constexpr std::int32_t kAtStart = 1;
constexpr std::int32_t kAtEnd = 2;
constexpr std::int32_t kScales = 4;

struct Span {
  int start = 0;
  int length = 0;
};

// Where a gadget stands within its cell, in one direction.
Span Aligned(Span cell, int minimum, std::int32_t flags) {
  const bool at_start = (flags & kAtStart) != 0;
  const bool at_end = (flags & kAtEnd) != 0;
  if (at_start && at_end) return cell;
  // A track is at least as long as each minimum held in it, so this is not negative. In a cell of
  // 100 at 10, a gadget of 40 starts at 10, 70 or, centred, 40.
  const int spare = cell.length - minimum;
  return {cell.start + (at_start ? 0 : at_end ? spare : spare / 2), minimum};
}

// The columns or the rows of a grid.
class Tracks {
 public:
  explicit Tracks(int spacing) : spacing_(spacing) {}

  void Hold(std::size_t index, int minimum, std::int32_t flags) {
    // Cells are held in order, so a new index is at most one past the last track.
    if (index == tracks_.size()) tracks_.emplace_back();
    tracks_[index].minimum = std::max(tracks_[index].minimum, minimum);
    tracks_[index].scales |= (flags & kScales) != 0;
  }

  int Minimum() const {
    // Starts one spacing short because the loop adds one after each track: 30 and 50 with a
    // spacing of 4 give 84.
    int sum = tracks_.empty() ? 0 : -spacing_;
    for (const Track& track : tracks_) sum += track.minimum + spacing_;
    return sum;
  }

  std::vector<Span> Share(Span room) const {
    int spare = std::max(0, room.length - Minimum());
    int scaling = static_cast<int>(std::ranges::count_if(tracks_, &Track::scales));
    std::vector<Span> spans;
    for (const Track& track : tracks_) {
      // Dividing by the scaling tracks still to come leaves no pixel over: 10 spare pixels among
      // three become 3, 3 and 4. If no track scales, the spare room stays empty at the end.
      const int extra = track.scales ? spare / scaling-- : 0;
      spare -= extra;
      spans.push_back({room.start, track.minimum + extra});
      room.start += spans.back().length + spacing_;
    }
    return spans;
  }

 private:
  struct Track {
    int minimum = 0;
    bool scales = false;
  };
  int spacing_;
  std::vector<Track> tracks_;
};

int TitleHeight() {
  return GetTheme().font_height + 2;
}

}  // namespace

struct Group::Grid {
  List cells;
  std::size_t cells_per_row;
  Tracks columns;
  Tracks rows;
};

Group::Grid Group::MeasureGrid() const {
  Grid grid = {{},
               static_cast<std::size_t>(std::max(options_.columns, 1)),
               Tracks(options_.spacing.width),
               Tracks(options_.spacing.height)};
  for (const std::shared_ptr<Gadget>& child : children_) {
    // A hidden child gets no cell, so the ones after it move up, possibly into another column.
    if (child->IsHidden()) continue;
    const std::size_t cell = grid.cells.size();
    const Size minimum = child->MinSize();
    grid.columns.Hold(cell % grid.cells_per_row, minimum.width, child->Flags() >> kHorizontalShift);
    grid.rows.Hold(cell / grid.cells_per_row, minimum.height, child->Flags());
    grid.cells.push_back(child);
  }
  return grid;
}

BorderSpace Group::Border() const {
  BorderSpace border = options_.border;
  if (!options_.title.IsEmpty()) {
    // The content keeps clear of the title and the frame.
    constexpr int kClearance = 4;
    // The clearance is a minimum, not an addition: a border of 10 stays 10, and only the top
    // grows, by the title's height.
    border = {std::max(border.left, kClearance), std::max(border.top, kClearance) + TitleHeight(),
              std::max(border.right, kClearance), std::max(border.bottom, kClearance)};
  }
  return border;
}

Size Group::ContentSize() {
  const Grid grid = MeasureGrid();
  const BorderSpace border = Border();
  const int title_width =
      options_.title.IsEmpty() ? 0 : LabelWidth(options_.title, FONT_BOLD) + 4 * kTextInset;
  return {std::max(grid.columns.Minimum() + border.left + border.right, title_width),
          grid.rows.Minimum() + border.top + border.bottom};
}

void Group::ArrangeGrid(const Rect& place) {
  const Grid grid = MeasureGrid();
  const BorderSpace border = Border();
  const std::vector<Span> columns =
      grid.columns.Share({place.x + border.left, place.width - border.left - border.right});
  const std::vector<Span> rows =
      grid.rows.Share({place.y + border.top, place.height - border.top - border.bottom});
  for (std::size_t cell = 0; cell < grid.cells.size(); ++cell) {
    Gadget& child = *grid.cells[cell];
    const Span x = Aligned(columns[cell % grid.cells_per_row], child.MinSize().width,
                           child.Flags() >> kHorizontalShift);
    const Span y = Aligned(rows[cell / grid.cells_per_row], child.MinSize().height, child.Flags());
    // The clip is the group's own visible part, not `place`, which in a scroll group may reach far
    // outside it.
    child.Arrange({x.start, y.start, x.length, y.length}, Visible());
  }
}

void Group::Clear() {
  for (const std::shared_ptr<Gadget>& child : std::exchange(children_, {})) child->Remove();
}

void Group::Paint(Surface& surface, const Look& look) {
  if (options_.title.IsEmpty()) return;
  const Rect& frame = Place();
  const Rect title = {frame.x, frame.y, frame.width, TitleHeight()};
  PaintBox(surface, frame, look.background, look.rule);
  surface.SetClip(Intersection(Visible(), title));
  // The same box again in the heading colour; the clip confines it to the title strip, so its
  // edges match the frame.
  PaintBox(surface, frame, look.heading, look.rule);
  PaintLabel(surface, options_.title, title.Inset(2 * kTextInset, 0), look.text, Align::kLeft,
             FONT_BOLD);
}

Size ScrollGroup::ContentSize() {
  const Size content = Group::ContentSize();
  // Remembered before the height is cut down, because ArrangeContent needs the full one to scroll
  // over.
  content_height_ = content.height;
  return {content.width + kScrollBarWidth, std::min(content.height, ControlHeight())};
}

void ScrollGroup::ArrangeContent() {
  scroller_.SetHeights(Place().height, content_height_);
  Rect content = Place().Moved(0, -scroller_.Offset());
  // Without scrolling the content gets the whole place, so scaling rows can grow. Otherwise it
  // gives up the bar's width and keeps its full height, and rows stay at their minimum.
  if (scroller_.IsNeeded()) {
    content.width -= kScrollBarWidth;
    content.height = content_height_;
  }
  ArrangeGrid(content);
}

void ScrollGroup::Reveal(const Gadget& inner) {
  // Places already include the scroll, so the offset is added back: with the group at 100, an
  // offset of 50 and the gadget at 120, its top in the content is 70.
  const int top = inner.Place().y - Place().y + scroller_.Offset();
  scroller_.Reveal(top, top + inner.Place().height);
  ArrangeContent();
}

void ScrollGroup::Paint(Surface& surface, const Look& look) {
  scroller_.Paint(*this, surface, look);
}

bool ScrollGroup::Input(const InputMessage& input) {
  if (!scroller_.Input(*this, input)) return false;
  // Scrolling changes no sizes, so placing the children again is enough and no new measuring is
  // asked for.
  ArrangeContent();
  return true;
}

}  // namespace host
