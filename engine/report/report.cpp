/*
 * Answers questions about a report's blocks and frames, makes new blocks and sections, and finds
 * them by id. Stored values may be out of range and the lists for each frame too short, so lookups
 * check the index and fall back to a default. New ids come from the report's own counter, which
 * sections and blocks share.
 */
#include "engine/report/report.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/report/frames.h"

namespace kavel {
namespace {

template <std::size_t count, class Enum>
const char* NameOf(const std::array<const char*, count>& names, Enum value) {
  // A negative value turns into a huge index here, so the one comparison below catches it too.
  const auto index = static_cast<std::size_t>(value);
  return names[index < count ? index : 0];
}

template <class List>
bool HasIndex(const List& list, int index) {
  return index >= 0 && index < std::ssize(list);
}

// MakeReportBlock sets this caption and HasWrittenText compares with it, so a caption that was not
// edited does not count as written.
const char* InitialCaption(BlockKind kind) {
  return kind == BlockKind::kAllViews ? "View from each projector" : "";
}

bool IsWritten(const std::string& text, const char* initial) {
  return !text.empty() && text != initial;
}

// The camera is checked first, so a flag that is still set has no effect once the frame shows
// another view. A frame beyond the end of the list counts as false.
bool ProjectorFrameFlag(const ReportBlock& block, const ReportScene& scene, int frame, bool for_all,
                        const std::vector<bool>& per_frame) {
  if (!IsProjectorCameraId(block.FrameCamera(scene, frame))) return false;
  if (block.kind == BlockKind::kAllViews) return for_all;
  return HasIndex(per_frame, frame) && per_frame[frame];
}

}  // namespace

const char* BlockKindName(BlockKind kind) {
  // The names must stand in the order of the enumerators' numbers, which are the index.
  return NameOf<kBlockKindCount>({"Text", "Render frames", "Table", "All VPs view"}, kind);
}

const char* RenderLookName(RenderLook look) {
  return NameOf<kRenderLookCount>({"Viewport", "Realistic"}, look);
}

const char* FrameShapeName(FrameShape shape) {
  return NameOf<kFrameShapeCount>({"From projector", "16:9", "4:3", "Panoramic"}, shape);
}

// All views have one frame for each projector, so the count follows the scene. For render frames
// it is the number of cells in the layout, however many cameras are stored.
int ReportBlock::FrameCount(const ReportScene& scene) const {
  if (kind == BlockKind::kAllViews) return static_cast<int>(scene.projectors.size());
  if (kind != BlockKind::kRenderFrames) return 0;
  return static_cast<int>(FrameLayoutOf(*this).cells.size());
}

std::string ReportBlock::FrameCamera(const ReportScene& scene, int frame) const {
  if (kind == BlockKind::kAllViews) {
    return HasIndex(scene.projectors, frame) ? scene.projectors[frame].id : kTopCameraId;
  }
  return HasIndex(cameras, frame) && !cameras[frame].empty() ? cameras[frame] : kTopCameraId;
}

bool ReportBlock::FrameShowsTestPattern(const ReportScene& scene, int frame) const {
  return ProjectorFrameFlag(*this, scene, frame, test_pattern_on_all, test_pattern);
}

bool ReportBlock::FrameProjectorAlone(const ReportScene& scene, int frame) const {
  return ProjectorFrameFlag(*this, scene, frame, only_viewed_projector, projector_alone);
}

ReportBlock MakeReportBlock(Report& report, BlockKind kind) {
  ReportBlock block = {.id = report.next_id++, .kind = kind, .caption = InitialCaption(kind)};
  // Only the first frame gets an entry; FrameCamera gives the top view for the others.
  if (kind == BlockKind::kRenderFrames) block.cameras = {kTopCameraId};
  return block;
}

ReportSection MakeReportSection(Report& report, std::string title) {
  return {.id = report.next_id++, .title = std::move(title)};
}

bool HasWrittenText(const ReportBlock& block) {
  return IsWritten(block.text, "") || IsWritten(block.caption, InitialCaption(block.kind));
}

// An empty title counts as not written, like the initial one. A single block with written text is
// enough to make the section count.
bool HasWrittenText(const ReportSection& section) {
  return IsWritten(section.title, kNewSectionTitle) ||
         std::ranges::any_of(section.blocks,
                             [](const ReportBlock& block) { return HasWrittenText(block); });
}

// The pointer leads into the report's own list, so adding or removing sections can make it
// invalid.
ReportSection* FindReportSection(Report& report, std::int32_t id) {
  const auto found = std::ranges::find(report.sections, id, &ReportSection::id);
  return found == report.sections.end() ? nullptr : &*found;
}

const ReportBlock* FindReportBlock(const Report& report, std::int32_t id) {
  for (const ReportSection& section : report.sections) {
    const auto found = std::ranges::find(section.blocks, id, &ReportBlock::id);
    if (found != section.blocks.end()) return &*found;
  }
  return nullptr;
}

ReportBlock* FindReportBlock(Report& report, std::int32_t id) {
  // The cast is allowed because the report itself is not const. Without as_const this overload
  // would call itself.
  return const_cast<ReportBlock*>(FindReportBlock(std::as_const(report), id));
}

std::string SectionNumberText(std::size_t index) {
  // Index 8 gives "09" and index 9 gives "10".
  return (index < 9 ? "0" : "") + std::to_string(index + 1);
}

}  // namespace kavel
