/*
 * Shows the data sheet of the selected model, or a line of text when there is none to show. A
 * sheet is made from a request and a database. The request joins the record from the host with
 * live state read from the selected projectors, so it can go out of date although no new record
 * arrives; scene changes are therefore checked as well. RefreshInfoSheet stores the request and
 * the database, makes the sheet from them and asks for a new layout if the height changed.
 * Measuring and drawing read the finished sheet.
 */
#include "plugin/configuration/info_sheet_area.h"

#include <cmath>
#include <optional>

#include "host/dialogs/messages.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/base/preferences.h"
#include "plugin/configuration/selected_projectors.h"
#include "plugin/interface/area_shapes.h"

namespace kavel {
namespace {

constexpr int kMinWidth = 320;
constexpr int kEmptyHeight = 90;
constexpr int kHeaderHeight = 44;
constexpr int kCaptionHeight = 19;
constexpr int kCellHeight = 38;
constexpr int kFooterHeight = 6;
constexpr int kMargin = 12;
constexpr int kCellMargin = 6;

int SectionHeight(const InfoSheetSection& section) {
  // Two cells share a row and an odd last one gets its own: 5 cells make (5 + 1) / 2 = 3 rows, so
  // 19 + 3 * 38 = 133 pixels.
  return kCaptionHeight + kCellHeight * static_cast<int>((section.cells.size() + 1) / 2);
}

// The part of the request that the record does not carry: the state of the selected projectors that
// have its model and lens.
void ReadLiveState(InfoSheetRequest& request) {
  // Stays empty until a projector matches, so that a selection without a match ends as false.
  std::optional<bool> all_quad_pixel;
  for (const host::BaseObject* projector : CollectSelectedProjectors()) {
    const host::BaseContainer& data = projector->Data();
    if (Get(data, PROJECTOR_MODEL) != request.ids.id_projector ||
        Get(data, PROJECTOR_LENS) != request.ids.id_lens) {
      continue;
    }
    const double ratio = Get(data, PROJECTOR_THROW_RATIO);
    // Compared before live_tr is overwritten, so each ratio is measured against that of the match
    // before it. Once set, the flag stays, even if later ratios agree.
    request.live_several |=
        request.live_tr > 0 && std::abs(ratio - request.live_tr) > kParamTolerance;
    request.live_tr = ratio;
    all_quad_pixel = all_quad_pixel.value_or(true) && Get(data, PROJECTOR_QUAD_PIXEL);
  }
  request.quad_pixel = all_quad_pixel.value_or(false);
}

}  // namespace

InfoSheetArea::InfoSheetArea() : GadgetArea(PROJECTOR_INFO_SHEET.type) {}

bool InfoSheetArea::InitValues() {
  sheet_ = MakeSheet();
  return true;
}

host::Size InfoSheetArea::GetMinSize() {
  if (sheet_.sections.empty()) return {kMinWidth, kEmptyHeight};
  int height = kHeaderHeight + kFooterHeight;
  for (const InfoSheetSection& section : sheet_.sections) height += SectionHeight(section);
  return {kMinWidth, height};
}

bool InfoSheetArea::CoreMessage(std::int32_t id, const host::BaseContainer& message) {
  // The ratio, the quad-pixel switch, the preferences and the database can change without a new
  // record. Comparing first avoids a new sheet at every change of the scene.
  if (id == host::EVMSG_CHANGE &&
      (CurrentRequest() != request_ || GetProjectorDatabase() != database_)) {
    RefreshInfoSheet();
  }
  return GadgetArea::CoreMessage(id, message);
}

void InfoSheetArea::RefreshInfoSheet() {
  const int height = GetMinSize().height;
  request_ = CurrentRequest();
  database_ = GetProjectorDatabase();
  // MakeSheet reads request_ and database_, so both are set before it; the old height had to be
  // taken before sheet_ is replaced.
  sheet_ = MakeSheet();
  Redraw();
  if (GetMinSize().height == height) return;
  LayoutChanged();
  if (host::iCustomGui* gui = Gui()) gui->SendLayoutChanged();
}

InfoSheetRequest InfoSheetArea::CurrentRequest() const {
  InfoSheetRequest request = {.ids = Shown(), .loss_shown = PrefsLensLoss()};
  // In a mixed selection the record stands for the first projector alone, so no live state is
  // gathered.
  if (!IsMixed() && request.ids.id_projector > 0) ReadLiveState(request);
  return request;
}

InfoSheet InfoSheetArea::MakeSheet() const {
  InfoSheet empty;
  if (IsMixed()) return empty;
  if (request_.ids.id_projector <= 0) {
    empty.empty_reason = "No model selected -- this projector is not from the database.";
  } else if (database_ == nullptr) {
    empty.empty_reason = "The projector database is not loaded.";
  } else {
    return LayoutInfoSheet(request_, *database_);
  }
  return empty;
}

void InfoSheetArea::Draw() {
  const int width = GetWidth() - kMargin;
  if (IsMixed()) {
    DrawLabel(LineAt(kMargin, 20, width), "Multiple projectors selected",
              {Colours().text_dim, host::FONT_BOLD});
    DrawLabel(LineAt(kMargin, 42, width),
              "They are different models, so there is no one datasheet to show.",
              {Colours().text_faint});
  } else if (sheet_.sections.empty()) {
    DrawLabel(LineAt(kMargin, 18, width), sheet_.empty_reason, {Colours().text_faint});
  } else {
    DrawHeader();
    int y = kHeaderHeight;
    for (const InfoSheetSection& section : sheet_.sections) y = DrawSection(section, y);
  }
}

void InfoSheetArea::DrawHeader() {
  FillRect(*this, {0, 0, GetWidth(), kHeaderHeight - 1}, Colours().header);
  FillRect(*this, {0, kHeaderHeight - 1, GetWidth(), 1}, Colours().HeaderRule());
  const auto draw_column = [this](int left, int right, const auto& heading, const auto& detail) {
    DrawLabel(LineAt(left, 6, right - left), heading, {Colours().text_strong, host::FONT_BOLD});
    DrawLabel(LineAt(left, 23, right - left), detail, {Colours().text_dim});
  };
  const int middle = GetWidth() / 2;
  const int right = GetWidth() - kMargin;
  const bool has_frame = !sheet_.frame_caption.empty();
  // At a width of 380 the columns run from 12 to 184 and from 196 to 368. Without a frame the
  // title gets 12 to 368.
  draw_column(kMargin, has_frame ? middle - kCellMargin : right, sheet_.title, sheet_.subtitle);
  if (has_frame) draw_column(middle + kCellMargin, right, sheet_.frame_caption, sheet_.frame_name);
}

int InfoSheetArea::DrawSection(const InfoSheetSection& section, int top) {
  const host::Rect caption = {0, top, GetWidth(), kCaptionHeight};
  FillRect(*this, caption, Colours().band);
  DrawLabel(caption.Inset(kMargin, 0), section.caption, {Colours().text_dim});

  const int column = GetWidth() / 2;
  const int text_width = column - 2 * kCellMargin;
  for (int i = 0; i < std::ssize(section.cells); ++i) {
    // Cells fill row by row: at a width of 380, cell 3 lands at x = 190, one row down.
    const int x = i % 2 * column;
    const int y = caption.Bottom() + i / 2 * kCellHeight;
    // A left cell draws the line above its whole row, a right one the divider between the two, so
    // an odd last cell has no divider.
    FillRect(*this, x == 0 ? host::Rect{0, y, GetWidth(), 1} : host::Rect{x, y, 1, kCellHeight},
             Colours().rule);
    const auto& [label, value] = section.cells[i];
    DrawLabel(LineAt(x + kCellMargin, y + 4, text_width), label, {Colours().text_dim});
    DrawSheetValue(LineAt(x + kCellMargin, y + 19, text_width), value);
  }
  return top + SectionHeight(section);
}

}  // namespace kavel
