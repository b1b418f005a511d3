/*
 * Sets a block's pictures and their caption. LabelFrames gives each rectangle from BlockFrameRects
 * a wrapped label, FlowFrames cuts the frames into groups that must share a page, and PlaceGroup
 * shrinks and draws one group. The last group also keeps room for the start of the caption, which
 * flows afterwards under an owner of its own. PageFlow carries the position from step to step, so
 * the groups have to be placed in reading order.
 */
#include "engine/report/frame_layout.h"

#include <algorithm>
#include <map>
#include <span>

#include "engine/report/frames.h"

namespace kavel {
namespace {

constexpr ReportTextStyle kLabelStyle = {7.5, FontWeight::kBold};
constexpr double kLabelGap = kFrameLabelHeight - 12;  // a line of the label is 12 high
constexpr double kRowGap = 8;
// Labels and the caption may not squeeze the pictures off their page. A longer label is cut, and a
// longer caption continues on the next page.
constexpr std::size_t kMostLabelLines = 12;
constexpr double kMostKeptCaption = 112;
// Keeps a column's room above zero when labels and caption use it all up, so that no picture gets
// a negative size.
constexpr double kSmallestFrameHeight = 1;

struct LabelledFrame {
  FrameKey key;
  ReportBox box;  // in layout units; y is not used
  std::string label;
  // Byte offsets into `label`, not pointers, so they stay valid when the frame is moved into the
  // vector.
  std::vector<TextLine> lines;

  double LabelHeight() const {
    return kLabelGap + static_cast<double>(lines.size()) * kLabelStyle.LineHeight();
  }
};

std::vector<LabelledFrame> LabelFrames(const ReportFonts& fonts, const ReportBlock& block,
                                       const ReportScene& scene) {
  std::vector<LabelledFrame> frames;
  for (const ReportBox& rect : BlockFrameRects(block, scene)) {
    const int index = static_cast<int>(frames.size());
    LabelledFrame frame = {.key = {block.id, index},
                           .box = rect.Scaled(1 / kPointsPerUnit),
                           .label = scene.CameraLabel(block.FrameCamera(scene, index))};
    frame.lines = fonts.WrapText(frame.label, kLabelStyle, frame.box.w);
    frame.lines.resize(std::min(frame.lines.size(), kMostLabelLines));
    frames.push_back(std::move(frame));
  }
  return frames;
}

// Frames with the same x stand below one another.
struct FrameColumn {
  double pictures = 0;
  double labels = 0;
};

// Places frames that share a page, shrunk so that `following` fits under them.
void PlaceGroup(PageFlow& flow, std::span<const LabelledFrame> group, double following) {
  std::map<double, FrameColumn> columns;
  for (const LabelledFrame& frame : group) {
    columns[frame.box.x].pictures += frame.box.h;
    columns[frame.box.x].labels += frame.LabelHeight();
  }
  // One factor for the whole group, set by its tightest column. It starts at 1, so pictures are
  // never enlarged. Labels keep their size: with 400 left after the labels, 500 of pictures shrink
  // by 0.8.
  double shrink = 1;
  for (const auto& [x, column] : columns) {
    const double room = std::max(flow.Room() - following - column.labels, kSmallestFrameHeight);
    shrink = std::min(shrink, room / column.pictures);
  }
  double height = 0;
  for (const auto& [x, column] : columns) {
    height = std::max(height, column.pictures * shrink + column.labels);
  }

  // Reserves the caption's room as well, which Take(height) alone would not do.
  flow.Keep(height + following);
  const double top = flow.Take(height);
  std::map<double, double> filled;
  for (const LabelledFrame& frame : group) {
    double& used = filled[frame.box.x];
    const ReportBox box = {frame.box.x, top + used, frame.box.w * shrink, frame.box.h * shrink};
    flow.Image(box, frame.key);
    flow.Shape(DrawItemKind::kOutline, box, PaperColours::kRule);
    double y = box.Bottom() + kLabelGap / 2;
    for (const TextLine& line : frame.lines) {
      flow.TextRun(line.Of(frame.label), kLabelStyle, box.x, y);
      y += kLabelStyle.LineHeight();
    }
    // A picture of 200 shrunk by half, with a label of one line, uses 100 + 15, so the next in its
    // column starts at 115.
    used += box.h + frame.LabelHeight();
  }
}

}  // namespace

void FlowFrames(PageFlow& flow, const ReportSection& section, const ReportBlock& block,
                const ReportScene& scene) {
  const WrappedText caption = flow.Wrap(block.caption, kCaptionStyle, kContentWidth);
  // Wrap returns at least one line even for an empty caption, hence the explicit 0.
  const double kept_caption =
      block.caption.empty() ? 0 : std::min(caption.Height(), kMostKeptCaption);
  const std::vector<LabelledFrame> frames = LabelFrames(flow.Fonts(), block, scene);
  if (frames.empty()) {
    flow.Keep(kNoteStyle.LineHeight() + kept_caption);
    flow.Lines(flow.Wrap(kNoProjectorsText, kNoteStyle, kContentWidth));
  }
  for (std::span rest = frames; !rest.empty();) {
    // The last group may be short: seven frames in groups of two give 2, 2, 2 and 1.
    const std::span group = rest.first(std::min<std::size_t>(FramesPerGroup(block), rest.size()));
    rest = rest.subspan(group.size());
    PlaceGroup(flow, group, rest.empty() ? kept_caption : 0);
    if (!rest.empty()) flow.Gap(kRowGap);
  }
  if (block.caption.empty()) return;
  flow.SetOwner({FlowRole::kCaption, section.id, block.id});
  flow.Lines(caption);
}

}  // namespace kavel
