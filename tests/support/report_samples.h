// The shipped fonts and hand-made scene snapshots, for the report's tests and benchmarks.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/base/build_folders.h"
#include "engine/report/fonts.h"
#include "engine/report/report.h"

namespace kavel {

inline const ReportFonts& SampleFonts() {
  static const ReportFonts fonts(BuildFolder() / "plugins/kavel/res/fonts");
  return fonts;
}

// 20,000 lm on a picture of 8 x 5 m from 12 m.
inline ReportProjector SampleProjector(std::string name) {
  return {
      .name = std::move(name),
      .model = "Norvane H20",
      .lens = "NG-14",
      .resolution = ReportResolution{1920, 1200},
      .rated_lumens = 20000,
      .power_w = 1650,
      .weight_kg = 49.5,
      .shift_checked = true,
      .angles = {.heading = -12.5, .pitch = 4},
      .beam = ReportBeam{1200, 800, 500, 1.5, 20000},
      .machines = {{.position = Vector3D{-250, 412.34, -1200}, .shift_h = 10, .shift_v = -35.5}}};
}

// The lenses of the top row run out of vertical shift, and miss by 12.5 cm.
inline ReportProjector SampleRig(std::string name, int rows, int columns) {
  ReportProjector rig = SampleProjector(std::move(name));
  rig.rig = {rows, columns, 40, 75, false};
  rig.machines.clear();
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < columns; ++column) {
      const bool misses = row == rows - 1;
      rig.machines.push_back({.row = row,
                              .column = column,
                              .position = Vector3D{-75.0 * column, 100.0 + 40 * row, -1200},
                              .shift_h = 2.5 * column,
                              .shift_v = -4.0 * row,
                              .residual_v = misses,
                              .miss_distance = misses ? 12.5 : 0});
    }
  }
  return rig;
}

inline ReportScene SampleScene(std::vector<ReportProjector> projectors) {
  for (std::size_t i = 0; i < projectors.size(); ++i) {
    projectors[i].id = MakeCameraId(kProjectorCameraPrefix, i + 1);
  }
  return {.document_name = "Town hall.c4d",
          .database_version = "12",
          .projectors = projectors,
          .cameras = ListCameraChoices(projectors, {})};
}

// One section with one block of each of the kinds.
inline Report ReportOf(const std::vector<BlockKind>& kinds) {
  Report report;
  report.sections = {MakeReportSection(report, "Section")};
  for (BlockKind kind : kinds) report.sections[0].blocks.push_back(MakeReportBlock(report, kind));
  return report;
}

}  // namespace kavel
