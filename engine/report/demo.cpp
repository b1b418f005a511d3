/*
 * Builds a starter report from a scene: the title and placeholder details first, then an overview,
 * the tables and the projector views. The section builders and the block helpers are all handed
 * the same report, so it has to exist before the first section is made. The scene supplies only
 * the title and the camera of one overview picture.
 */
#include "engine/report/demo.h"

#include "engine/report/frames.h"

namespace kavel {
namespace {

constexpr char kOpenDetail[] = "To be confirmed";

ReportSection OverviewSection(Report& report, const ReportScene& scene) {
  ReportSection section = MakeReportSection(report, "Overview");
  ReportBlock text = MakeReportBlock(report, BlockKind::kText);
  text.text =
      "This report lists every projector of the installation with its lens, position, aim and lens "
      "shift, the picture that it makes and the power that it draws. Check the measurements on "
      "site before rigging.";
  ReportBlock frames = MakeReportBlock(report, BlockKind::kRenderFrames);
  frames.frame_layout = kTwoSideBySide;
  // The lists here and below run in parallel, one entry per frame: the first is the plain top
  // view, the second a test pattern from the first projector alone. Without projectors the second
  // frame uses the view camera, as front() must not be called on an empty list.
  frames.cameras = {kTopCameraId,
                    scene.projectors.empty() ? kViewCameraId : scene.projectors.front().id};
  frames.test_pattern = {false, true};
  frames.projector_alone = {false, true};  // test patterns that overlap add up to white
  frames.caption = "The installation at a glance";
  section.blocks = {text, frames};
  return section;
}

ReportSection ProjectorsSection(Report& report) {
  ReportSection section = MakeReportSection(report, "Projectors");
  // Makes one table per source, in numeric order. The cast relies on the sources being numbered
  // from 0 to kTableSourceCount - 1 without gaps.
  for (int source = 0; source < kTableSourceCount; ++source) {
    section.blocks.push_back(MakeReportBlock(report, BlockKind::kTable));
    section.blocks.back().source = TableSource{source};
  }
  return section;
}

ReportSection ViewsSection(Report& report) {
  ReportSection section = MakeReportSection(report, "Views");
  section.blocks = {MakeReportBlock(report, BlockKind::kAllViews)};
  section.blocks[0].only_viewed_projector = true;
  return section;
}

}  // namespace

Report MakeDemoReport(const ReportScene& scene) {
  const std::string stem = scene.DocumentStem();
  // A scene whose document has no stem gets a general title, so the title is never empty.
  Report report = {.title = stem.empty() ? "Projection plan" : stem,
                   .venue = kOpenDetail,
                   .client = kOpenDetail,
                   .dates = kOpenDetail,
                   .version = "1.0",
                   .summary = "Equipment, placement, optics and power."};
  // A braced list is evaluated from left to right, so the sections are made in the order in which
  // they appear. They are stored in the report only once all three are complete.
  report.sections = {OverviewSection(report, scene), ProjectorsSection(report),
                     ViewsSection(report)};
  return report;
}

}  // namespace kavel
