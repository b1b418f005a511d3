/*
 * Runs the report's built-in self-test as the command line would and judges it by the console
 * summary, the recorded failures and the files it writes. The run needs both the scanned
 * arguments, which name the folder, and the call to start; whichever comes second sets it off, and
 * the two tests use opposite orders.
 */
#include <gtest/gtest.h>

#include "host/driver/window_driver.h"
#include "host/system/command_line.h"
#include "host/system/console.h"
#include "host/system/faults.h"
#include "plugin/report/report.h"
#include "tests/support/pdf_check.h"
#include "tests/support/projector_scene.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

using ReportSelfTest = ProjectorScene;

TEST_F(ReportSelfTest, PassesAndWritesSoundFiles) {
  const ScratchFolder scratch;
  // This folder does not exist yet, so the run has to create it.
  const std::filesystem::path folder = scratch.Path() / "new folder";
  const char* arguments[] = {"host", "-bc_report_window", "-bc_report_test", folder.c_str()};
  ScanReportTestArguments(4, arguments);
  RunReportSelfTest();
  // Gives the part that works through the report window time to finish before its files are read.
  host::RunFor(2000);

  const std::string results = ReadWholeFile(folder / "results.txt");
  EXPECT_EQ(host::ConsoleLines().back().text,
            "bc_report_test: 46 passed, 0 failed -> " + (folder / "results.txt").string())
      << results;
  EXPECT_EQ(host::CommandLineFailures(), std::vector<std::string>());
  EXPECT_FALSE(host::IsWindowOpen(kInstallationReportCommand));
  EXPECT_EQ(host::GetActiveDocument(), document_);
  EXPECT_FALSE(document_->IsChanged());
  EXPECT_TRUE(exists(folder / "top.png") && exists(folder / "projector.png"));

  ExpectSoundPdf(folder / "report.pdf");
  const auto lines = ReadPdfLines(folder / "report.pdf");
  EXPECT_EQ(ReadPdfLines(folder / "window.pdf"), lines);
  // The machines are 80 cm wide and 40 cm high. The rig's middle is at x = 1 m, its bottom at 2 m.
  for (int row = 0; row < 8; ++row) {
    for (int column = 0; column < 8; ++column) {
      // Column 0 is at 1 + 3.5 * 0.8 = 3.8 m and column 7 at -1.8 m; row 7 is at 4.8 m.
      const std::string line = "2 " + std::to_string(row + 1) + "," + std::to_string(column + 1) +
                               " " + FixedNumberText(3.8 - 0.8 * column, 3) + " " +
                               FixedNumberText(2 + 0.4 * row, 3) + " 0.000 0.00 0.00 0.00";
      EXPECT_EQ(CountPdfLines(lines, line), 1) << line;
    }
  }
}

TEST_F(ReportSelfTest, FailsTheCommandLineWhenACheckFails) {
  const ScratchFolder folder;
  const char* arguments[] = {"host", "-bc_report_test", folder.Path().c_str()};
  RunReportSelfTest();
  // Armed after the first call, which has no folder yet, so that the fault hits the run that the
  // scan sets off.
  host::MakeFail(host::Fault::kAllocation, 0);
  ScanReportTestArguments(3, arguments);
  EXPECT_EQ(host::ConsoleLines().back().text,
            "bc_report_test: 1 passed, 1 failed -> " + (folder.Path() / "results.txt").string());
  EXPECT_EQ(host::CommandLineFailures(),
            std::vector<std::string>{"The report's self-test failed."});
}

}  // namespace
}  // namespace kavel
