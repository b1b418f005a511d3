/*
 * Computes where a block's pictures go, in layout units that BlockFrameRects turns into points at
 * the end. A block of all views gets rows of equally wide pictures, each with its own projector's
 * aspect; other blocks take the columns of a fixed layout and one aspect for all cells. The
 * rectangles come in the order of the frames, and LabelFrames relies on that when it uses the
 * position as the frame's index.
 */
#include "engine/report/frames.h"

#include <algorithm>

namespace kavel {
namespace {

constexpr double kGridWidth = 40;
// CellRects takes only x and width from a cell, and works out y and height from the aspect.
constexpr ReportBox kOneCell[] = {{0, 0, 40, 24}};
constexpr ReportBox kTwoCells[] = {{0, 6, 19, 12}, {21, 6, 19, 12}};
constexpr ReportBox kThreeCells[] = {{0, 0, 26, 24}, {28, 0, 12, 11}, {28, 13, 12, 11}};
constexpr ReportFrameLayout kLayouts[] = {{kOneFrame, "1 frame", kOneCell},
                                          {kTwoSideBySide, "2 side by side", kTwoCells},
                                          {kOneLargeTwoSmall, "1 large, 2 small", kThreeCells}};

// The text in InheritedAspect names this ratio, so both have to change together.
constexpr double kDefaultAspect = 16.0 / 10;
constexpr double kViewGap = 12;

double AspectOf(const ReportProjector& projector) {
  if (!projector.resolution) return kDefaultAspect;
  return static_cast<double>(projector.resolution->width) / projector.resolution->height;
}

// The first frame whose camera is a projector with a known resolution decides for the whole block.
BlockAspect InheritedAspect(const ReportBlock& block, const ReportScene& scene) {
  for (int frame = 0; frame < block.FrameCount(scene); ++frame) {
    const ReportProjector* projector = scene.FindProjector(block.FrameCamera(scene, frame));
    if (projector == nullptr || !projector->resolution) continue;
    return {AspectOf(*projector), std::to_string(projector->resolution->width) + " × " +
                                      std::to_string(projector->resolution->height) + ", from " +
                                      projector->name};
  }
  return {kDefaultAspect, "Pick a projector camera to inherit its aspect (16:10 for now)"};
}

std::vector<ReportBox> CellRects(const ReportBlock& block, const ReportScene& scene) {
  const double aspect = FrameAspect(block, scene).ratio;
  std::vector<ReportBox> rects;
  for (const ReportBox& cell : FrameLayoutOf(block).cells) {
    const ReportBox box = cell.Scaled(kContentWidth / kGridWidth);
    // Compares with the previous cell only, so the cells of one column must be neighbours in the
    // table. Below a picture 96 high, the next one starts at 96 + 15 = 111.
    const bool is_below = !rects.empty() && rects.back().x == box.x;
    const double y = is_below ? rects.back().Bottom() + kFrameLabelHeight : 0;
    rects.push_back({box.x, y, box.w, box.w / aspect});
  }
  return rects;
}

std::vector<ReportBox> AllViewsRects(const ReportBlock& block, const ReportScene& scene) {
  const int per_row = FramesPerGroup(block);
  const double width = (kContentWidth - (per_row - 1) * kViewGap) / per_row;
  std::vector<ReportBox> rects;
  double top = 0;
  double next_top = 0;
  for (const ReportProjector& projector : scene.projectors) {
    const int column = static_cast<int>(rects.size()) % per_row;
    if (column == 0) top = next_top;
    rects.push_back({column * (width + kViewGap), top, width, width / AspectOf(projector)});
    // The tallest picture sets the next row: heights of 100 and 140 in the first row put the
    // second at 140 + 15 = 155.
    next_top = std::max(next_top, rects.back().Bottom() + kFrameLabelHeight);
  }
  return rects;
}

}  // namespace

std::span<const ReportFrameLayout> ReportFrameLayouts() {
  return kLayouts;
}

const ReportFrameLayout& FrameLayoutOf(const ReportBlock& block) {
  const auto* found = std::ranges::find(kLayouts, block.frame_layout, &ReportFrameLayout::id);
  return found == std::end(kLayouts) ? kLayouts[0] : *found;
}

BlockAspect FrameAspect(const ReportBlock& block, const ReportScene& scene) {
  switch (block.shape) {
    case FrameShape::kSixteenToNine:
      return {16.0 / 9};
    case FrameShape::kFourToThree:
      return {4.0 / 3};
    case FrameShape::kPanoramic:
      return {21.0 / 9};
    default:
      return InheritedAspect(block, scene);
  }
}

std::vector<ReportBox> BlockFrameRects(const ReportBlock& block, const ReportScene& scene) {
  if (!block.HasFrames()) return {};
  std::vector<ReportBox> rects =
      block.kind == BlockKind::kAllViews ? AllViewsRects(block, scene) : CellRects(block, scene);
  for (ReportBox& rect : rects) rect = rect.Scaled(kPointsPerUnit);
  return rects;
}

int FramesPerGroup(const ReportBlock& block) {
  if (block.kind == BlockKind::kAllViews) {
    // The lower bound also matters to AllViewsRects, which divides by this number.
    return std::clamp(block.frames_per_row, 1, kMostFramesPerRow);
  }
  return static_cast<int>(FrameLayoutOf(block).cells.size());
}

}  // namespace kavel
