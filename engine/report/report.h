// The installation report as the user composes it: a header, and sections made of blocks. Plain
// values; texts are UTF-8. The enumerators' numbers are stored in documents.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/report/report_scene.h"

namespace kavel {

enum class BlockKind : std::int32_t { kText = 0, kRenderFrames = 1, kTable = 2, kAllViews = 3 };
enum class RenderLook : std::int32_t { kViewport = 0, kRealistic = 1 };
enum class FrameShape : std::int32_t {
  kFromProjector = 0,
  kSixteenToNine = 1,
  kFourToThree = 2,
  kPanoramic = 3,
};
enum class TableSource : std::int32_t {
  kInventory = 0,
  kPlacement = 1,
  kSurfaces = 2,
  kPower = 3,
  kLensShift = 4,
};

inline constexpr int kBlockKindCount = 4;
inline constexpr int kRenderLookCount = 2;
inline constexpr int kFrameShapeCount = 4;
inline constexpr int kTableSourceCount = 5;
inline constexpr int kMostFramesPerRow = 3;

// A value that is none of the enumerators gets the name of the first.
const char* BlockKindName(BlockKind kind);
const char* RenderLookName(RenderLook look);
const char* FrameShapeName(FrameShape shape);

struct TableOptions {
  bool expand_stacks = true;
  bool flag_shift_range = true;

  friend bool operator==(const TableOptions&, const TableOptions&) = default;
};

struct ReportBlock {
  std::int32_t id = 0;
  BlockKind kind = BlockKind::kText;
  std::string text;
  std::string caption;
  RenderLook look = RenderLook::kViewport;

  // Render frames. The lists have an entry for each frame, but may be shorter.
  FrameShape shape = FrameShape::kFromProjector;
  std::int32_t frame_layout = 0;  // a FrameLayoutId; any other value counts as one frame
  std::vector<std::string> cameras;
  std::vector<bool> test_pattern;
  std::vector<bool> projector_alone;

  // All views.
  std::int32_t frames_per_row = 2;
  bool test_pattern_on_all = true;
  bool only_viewed_projector = false;

  // Table.
  TableSource source = TableSource::kInventory;
  TableOptions table;

  bool HasFrames() const {
    return kind == BlockKind::kRenderFrames || kind == BlockKind::kAllViews;
  }
  int FrameCount(const ReportScene& scene) const;
  // The top view where no camera was chosen.
  std::string FrameCamera(const ReportScene& scene, int frame) const;
  // Both are false unless the frame is seen from a projector.
  bool FrameShowsTestPattern(const ReportScene& scene, int frame) const;
  bool FrameProjectorAlone(const ReportScene& scene, int frame) const;

  friend bool operator==(const ReportBlock&, const ReportBlock&) = default;
};

struct ReportSection {
  std::int32_t id = 0;
  std::string title;
  std::vector<ReportBlock> blocks;
  bool new_page = false;

  friend bool operator==(const ReportSection&, const ReportSection&) = default;
};

struct Report {
  std::string title;
  std::string venue;
  std::string client;
  std::string dates;
  std::string version;
  std::string summary;
  bool show_header = true;
  std::vector<ReportSection> sections;
  std::int32_t next_id = 1;  // for sections and blocks alike; 0 is no id

  friend bool operator==(const Report&, const Report&) = default;
};

inline constexpr char kNewSectionTitle[] = "New section";

// Both take the report's next id; the caller inserts the result.
ReportBlock MakeReportBlock(Report& report, BlockKind kind);
ReportSection MakeReportSection(Report& report, std::string title);

// Whether it holds a text that it did not begin with.
bool HasWrittenText(const ReportBlock& block);
bool HasWrittenText(const ReportSection& section);

// These return null for an unknown id.
ReportSection* FindReportSection(Report& report, std::int32_t id);
const ReportBlock* FindReportBlock(const Report& report, std::int32_t id);
ReportBlock* FindReportBlock(Report& report, std::int32_t id);

// "01" for the first section.
std::string SectionNumberText(std::size_t index);

}  // namespace kavel
