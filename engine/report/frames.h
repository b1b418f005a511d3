// The size and the place of a block's pictures. Thread-safe.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/report/page_style.h"
#include "engine/report/report.h"

namespace kavel {

// The ids of the layouts, as documents store them.
enum FrameLayoutId : std::int32_t { kOneFrame = 0, kTwoSideBySide = 1, kOneLargeTwoSmall = 2 };

struct ReportFrameLayout {
  std::int32_t id = 0;
  const char* name = "";
  std::span<const ReportBox> cells;  // on a grid of 40 x 24
};

// In display order.
std::span<const ReportFrameLayout> ReportFrameLayouts();
// The first layout if the block's is unknown.
const ReportFrameLayout& FrameLayoutOf(const ReportBlock& block);

struct BlockAspect {
  double ratio = 1;         // width / height
  std::string explanation;  // empty for a fixed shape
};
BlockAspect FrameAspect(const ReportBlock& block, const ReportScene& scene);

// The room under a frame for a label of one line, in layout units.
inline constexpr double kFrameLabelHeight = 15;

// One rectangle for each frame, in points from the block's top left corner. The page layout moves
// frames down for longer labels and shrinks those that are too high for a page.
std::vector<ReportBox> BlockFrameRects(const ReportBlock& block, const ReportScene& scene);

// The number of consecutive frames that must share a page. At least 1.
int FramesPerGroup(const ReportBlock& block);

}  // namespace kavel
