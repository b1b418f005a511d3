// The self-test's cases for the editor and for the tables of a rig. Main thread.
#pragma once

#include "engine/report/fonts.h"
#include "engine/report/report.h"
#include "plugin/report/self_test/test_log.h"

namespace kavel {

// Edits the scene's demo report, and adds 32 lines. Each case starts where the one before ended.
void RunReportEditorSelfTest(ReportTestLog& log, const ReportScene& scene,
                             const ReportFonts& fonts);

// What the pages of a report say.
struct RigTableText {
  bool red_text = false;
  bool red_note = false;
  bool last_machine = false;  // of a rig of 8 x 8
  bool machine_count = false;

  friend bool operator==(const RigTableText&, const RigTableText&) = default;
};

// Gives the options to the first block of the first section, and lays the report out.
RigTableText ProbeRigTableText(Report report, const ReportScene& scene, const TableOptions& options,
                               const ReportFonts& fonts);

}  // namespace kavel
