/*
 * Writes whole reports to a PDF in a scratch folder and reads them back with outside tools to see
 * what a reader would get. The fixture's Write lays out the pages, supplies the pictures and
 * returns the error text of WritePdfReport, which is empty on success. The tests cover long
 * tables, bookmarks and pictures under a decimal comma, and failures.
 */
#include "engine/report/pdf.h"

#include <gtest/gtest.h>

#include "engine/report/demo.h"
#include "engine/report/page_layout.h"
#include "tests/support/decimal_comma.h"
#include "tests/support/pdf_check.h"
#include "tests/support/report_samples.h"

namespace kavel {
namespace {

class ReportPdf : public testing::Test {
 protected:
  std::string Write(const Report& report, const ReportScene& scene,
                    const ReportFonts& fonts = SampleFonts()) {
    // One red and one blue pixel, three bytes each, make a picture of 2 × 1.
    static constexpr std::uint8_t kPixels[] = {255, 0, 0, 0, 0, 255};
    // Only the first frame of a block has a picture; the others give nothing, so the PDF must show
    // a placeholder for them.
    const auto first_frames_only = [](const FrameKey& key) {
      return key.frame == 0 ? std::optional(RgbPixels{2, 1, kPixels}) : std::nullopt;
    };
    return WritePdfReport(file_, LayoutReportPages(report, scene, fonts), report, first_frames_only,
                          fonts);
  }

  ScratchFolder folder_;
  // Must stay below folder_, since members are initialised in the order they are declared.
  std::filesystem::path file_ = folder_.Path() / "report.pdf";
};

TEST_F(ReportPdf, PrintsEveryRowOfTwoHundredProjectorsOnce) {
  std::vector<ReportProjector> projectors;
  for (int i = 1; i <= 198; ++i) projectors.push_back(SampleProjector("P" + std::to_string(i)));
  projectors.push_back(SampleProjector("Łódź Ω"));
  projectors.push_back(SampleProjector(std::string(300, 'm')));
  const ReportScene scene = SampleScene(projectors);
  Report report = MakeDemoReport(scene);
  report.title = "Łódź Ω";
  report.sections[0].blocks[0].text += " " + std::string(300, 'w');
  ASSERT_EQ(Write(report, scene), "");

  ExpectSoundPdf(file_);
  const auto pages = ReadPdfLines(file_);
  // Stops at 199 because the name of number 200, 300 letters long, does not fit on one line; the
  // total below still counts it.
  for (int i = 1; i <= 199; ++i) {
    for (const char* figures :
         {"Norvane H20 NG-14 1920 × 1200 20000 1", "-2.500 4.123 -12.000 -12.50 4.00 0.00",
          "12.00 8.00 5.00 1.500 4.17 500", "1 1650 1650 7.5 49.5", "+10.00 -35.50 0.0"}) {
      // Each set of figures belongs to another table, and a count of exactly 1 shows that no page
      // break lost or repeated the row.
      const std::string row = std::to_string(i) + " " + projectors[i - 1].name + " " + figures;
      ASSERT_EQ(CountPdfLines(pages, row), 1) << row;
    }
  }
  // 200 * 1650 = 330000, 200 * 7.5 = 1500 and 200 * 49.5 = 9900.
  EXPECT_EQ(CountPdfLines(pages, "Total 200 330000 1500.0 9900.0"), 1);
  for (const std::vector<std::string>& lines : pages) {
    // Finds the first table row of the page by a name that starts with P1; the length rules out
    // short lines with the same name. The column headings must stand above it on each such page.
    const auto row = std::ranges::find_if(lines, [](const std::string& line) {
      return line.find(" P1") != std::string::npos && line.size() > 20;
    });
    if (row == lines.end()) continue;
    EXPECT_TRUE(std::any_of(lines.begin(), row, [](const std::string& line) {
      return line.starts_with("No. Name");
    })) << *row;
  }
  EXPECT_NE(RunPdfTool("pdfinfo", file_).find("Łódź Ω"), std::string::npos);
}

TEST_F(ReportPdf, HasBookmarksPicturesAndPlaceholdersInAnyLocale) {
  ExpectWithDecimalComma([&] {
    const ReportScene scene = SampleScene({SampleRig("Rig", 8, 8)});
    Report report = MakeDemoReport(scene);
    // Parentheses and the backslash have a meaning of their own in PDF strings, and \xFF is not
    // valid UTF-8. The search below stops before the backslash, which JSON output would escape.
    report.sections[2].title = "Wi\xFF(ok)\\";
    ASSERT_EQ(Write(report, scene), "");
    ExpectSoundPdf(file_);
    const std::string outline = RunPdfTool("qpdf --json --json-key=outlines", file_);
    for (const char* title : {"01 Overview", "02 Projectors", "03 Wi\uFFFD(ok)"}) {
      EXPECT_NE(outline.find(title), std::string::npos) << outline;
    }
    // The demo shows three frames here, two in the overview and one for the rig. Two are the first
    // of their block and get a picture, and the third is the one not rendered.
    EXPECT_EQ(RunPdfTool("pdfimages -list", file_, "| grep -c ' rgb '"), "2\n");
    EXPECT_EQ(CountPdfLines(ReadPdfLines(file_), "Not rendered"), 1);
  });
}

TEST_F(ReportPdf, AFailureSaysWhyAndLeavesTheOldFile) {
  folder_.Write("report.pdf", "old");
  // The scratch folder holds no fonts, so writing must fail before it touches the old report.
  EXPECT_EQ(Write(MakeDemoReport({}), {}, ReportFonts(folder_.Path())),
            "The fonts in res/fonts are missing. Reinstall the plug-in.");
  EXPECT_EQ(ReadWholeFile(file_), "old");

  file_ = folder_.Path() / "missing/report.pdf";
  EXPECT_EQ(Write({}, {}),
            file_.string() +
                " could not be written. Check that it is not open elsewhere, and check the folder, "
                "its permissions and the free space.");
}

}  // namespace
}  // namespace kavel
