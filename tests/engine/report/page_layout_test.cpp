/*
 * Lays out reports into pages and checks the resulting draw items for what a reader would notice:
 * overlaps, overflow, split groups, stray lines and blank pages. Pages runs the layout, Body
 * leaves out what stands below the body, and ExpectNoOverlapOrOverflow applies the general rules
 * to every page. Some tests vary the length of the text to move the page ends, and two compare
 * with or measure the editor's continuous sheet, which LayoutReportEditorView makes from the same
 * report and scene.
 */
#include "engine/report/page_layout.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <random>

#include "engine/report/demo.h"
#include "tests/support/report_samples.h"

namespace kavel {
namespace {

// The body ends 748 units down the page; the thousandth of a point absorbs rounding.
constexpr double kBodyBottom = (792 - 44) * kPointsPerUnit + 1e-3;

std::vector<ReportPage> Pages(const Report& report, const ReportScene& scene = {}) {
  return LayoutReportPages(report, scene, SampleFonts());
}

// The index of the first page with a text that starts so; -1 for none.
int PageOf(const std::vector<ReportPage>& pages, std::string_view start) {
  for (std::size_t i = 0; i < pages.size(); ++i) {
    for (const ReportDrawItem& item : pages[i].items) {
      if (item.text.starts_with(start)) return static_cast<int>(i);
    }
  }
  return -1;
}

std::vector<ReportDrawItem> Body(const ReportPage& page) {
  std::vector<ReportDrawItem> items = page.items;
  // Goes by the top of an item, so one that starts in the body and runs past its end stays in and
  // is caught by the overflow check.
  std::erase_if(items, [](const ReportDrawItem& item) { return item.box.y > kBodyBottom; });
  return items;
}

std::string Repeated(const std::string& text, int count) {
  std::string result;
  for (int i = 0; i < count; ++i) result += text;
  return result;
}

void ExpectNoOverlapOrOverflow(const std::vector<ReportPage>& pages) {
  for (const ReportPage& page : pages) {
    std::vector<ReportDrawItem> items = Body(page);
    // Only texts and pictures must keep clear of each other; other kinds of item may lie beneath
    // them.
    std::erase_if(items, [](const ReportDrawItem& item) {
      return item.kind != DrawItemKind::kText && item.kind != DrawItemKind::kImage;
    });
    // A page without any text or picture in its body fails here, so a needless extra page is
    // noticed.
    EXPECT_FALSE(items.empty());
    for (const ReportDrawItem& item : items) {
      EXPECT_LE(item.box.Bottom(), kBodyBottom) << item.text;
      EXPECT_LE(item.box.Right(), 516.001 * kPointsPerUnit) << item.text;
      // Shrinking one box by 0.01 on each side lets neighbours touch without counting as an
      // overlap.
      const ReportBox inner = item.box.Inset(0.01, 0.01);
      // Looks only at earlier items, so each pair is compared once and no item with itself.
      for (const ReportDrawItem* other = items.data(); other != &item; ++other) {
        if (!inner.Within(other->box).IsEmpty()) ADD_FAILURE() << item.text << ", " << other->text;
      }
    }
  }
}

// A growing paragraph pushes everything after it over the end of a page, line by line.
TEST(ReportPages, KeepTogetherWhatBelongsTogetherWhereverThePageEnds) {
  const ReportScene scene = SampleScene({SampleProjector("Single"), SampleRig("Rig", 2, 2)});
  for (int lines = 1; lines <= 46; ++lines) {
    SCOPED_TRACE(lines);
    Report report = ReportOf({BlockKind::kText});
    report.sections[0].blocks[0].text = Repeated("filler\n", lines);
    ReportSection second = MakeReportSection(report, "Second");
    second.blocks = {MakeReportBlock(report, BlockKind::kTable),
                     MakeReportBlock(report, BlockKind::kAllViews)};
    second.blocks[0].source = TableSource::kLensShift;
    report.sections.push_back(second);

    const std::vector<ReportPage> pages = Pages(report, scene);
    ExpectNoOverlapOrOverflow(pages);
    // "+10.00" stands in the first row of the table, so the heading may not be left behind at the
    // foot of a page.
    EXPECT_EQ(PageOf(pages, "Second"), PageOf(pages, "+10.00"));
    // The line that sums up the rig must stay with the row of its first machine.
    EXPECT_EQ(PageOf(pages, "4 machines"), PageOf(pages, "1,1"));
    EXPECT_EQ(PageOf(pages, "View from each"), std::ssize(pages) - 1);
    // Two projectors give two views, and both must be on the last page with their heading.
    EXPECT_EQ(std::ranges::count(pages.back().items, DrawItemKind::kImage, &ReportDrawItem::kind),
              2);

    const EditorLayout sheet = LayoutReportEditorView(report, scene, SampleFonts());
    // The sheet marks each entry where a new page begins; the first page has no such mark, hence
    // one fewer than the pages.
    EXPECT_EQ(std::ranges::count_if(sheet.entries, &EditorLayoutEntry::page),
              std::ssize(pages) - 1);
    // PageOf counts from 0 and PageStartingAtSection from 1, so index 1 becomes page 2. The limit
    // on lines leaves out the long fillers, which may reach the second page themselves, so that
    // the section no longer opens it.
    const bool opens_page = PageOf(pages, "Second") == 1 && lines < 40;
    if (opens_page) {
      EXPECT_EQ(PageStartingAtSection(sheet, second.id), 2);
    }
  }
}

TEST(ReportPages, LeaveNoLineOfAParagraphAlone) {
  // The fixed seed gives the same 100 reports on every run, so a failing round can be repeated.
  std::mt19937 random(33);
  for (int round = 0; round < 100; ++round) {
    SCOPED_TRACE(round);
    Report report = ReportOf({BlockKind::kText, BlockKind::kAllViews, BlockKind::kText});
    int paragraphs = 0;
    const auto paragraph = [&] {
      // Each word carries the number of its paragraph, as in "p12- ", so a wrapped line shows by
      // its start where it belongs. The hyphen ends the number, which keeps p1 apart from p12.
      return Repeated("p" + std::to_string(++paragraphs) + "- ", 1 + random() % 120);
    };
    report.summary = Repeated("word ", random() % 1000);
    report.venue = paragraph();
    report.client = paragraph();
    for (ReportBlock& block : report.sections[0].blocks) {
      block.caption = paragraph();
      for (int i = 0; i < 20; ++i) block.text += paragraph() + "\n";
    }
    const std::vector<ReportPage> pages = Pages(report, SampleScene({SampleProjector("A")}));
    ExpectNoOverlapOrOverflow(pages);

    std::map<std::string, std::vector<int>> lines;  // of each paragraph, on each page that has any
    for (const ReportPage& page : pages) {
      std::map<std::string, int> here;
      for (const ReportDrawItem& item : Body(page)) {
        if (item.text.starts_with("p")) ++here[item.text.substr(0, item.text.find('-'))];
      }
      for (const auto& [name, count] : here) lines[name].push_back(count);
    }
    for (const auto& [name, counts] : lines) {
      // A paragraph may have one line if it stays on one page, but once divided it needs two or
      // more on each: counts of 3 and 2 pass, 5 and 1 fail.
      EXPECT_TRUE(counts.size() == 1 || std::ranges::min(counts) > 1) << name;
    }
  }
}

// Combines extremes that leave no natural place to break or fit: a name of 900 words, a word of
// 300 letters, a frame 400 times as high as wide, a coordinate with 301 digits before the point,
// and hundreds of empty lines. Only the general rules are checked, since no particular division
// into pages is wanted.
TEST(ReportPages, HoldTextsAndPicturesOfAnySize) {
  ReportProjector tall = SampleProjector(Repeated("name ", 900));
  tall.resolution = {10, 4000};
  tall.machines[0].position = {-9.9e9, -9.9e9, 1e300};
  const ReportScene scene = SampleScene({tall, SampleRig(std::string(300, 'W'), 1, 2)});
  Report report = MakeDemoReport(scene);
  report.title = report.venue = report.sections[0].title = Repeated("long words ", 150);
  report.sections[0].blocks[0].text = Repeated("\n", 200) + "end" + Repeated("\n", 200);
  report.sections[0].blocks[1].frame_layout = 2;
  report.sections[0].blocks[1].caption = Repeated("caption ", 900);
  ExpectNoOverlapOrOverflow(Pages(report, scene));
}

// At the full width of 472 units a frame of 1080 × 1920 would be about 839 high, more than the 748
// where the body ends. It must shrink in both directions, keeping 1080 / 1920 = 0.5625, yet stay
// over 600 points high.
TEST(ReportPages, ShrinkAPortraitFrameToShareThePageWithItsHeading) {
  ReportProjector portrait = SampleProjector("Portrait");
  portrait.resolution = {1080, 1920};
  const ReportScene scene = SampleScene({portrait});
  Report report = ReportOf({BlockKind::kRenderFrames});
  report.show_header = false;
  report.sections[0].blocks[0].cameras = {scene.projectors[0].id};
  report.sections[0].blocks[0].caption = "Caption";

  const std::vector<ReportPage> pages = Pages(report, scene);
  ASSERT_EQ(pages.size(), 1u);
  const ReportBox box =
      std::ranges::find(pages[0].items, DrawItemKind::kImage, &ReportDrawItem::kind)->box;
  EXPECT_NEAR(box.w / box.h, 0.5625, 1e-9);
  EXPECT_GT(box.h, 600);
}

TEST(ReportPages, AreBlankOnlyForAnEmptyReport) {
  Report report = {.show_header = false};
  // Even a report with nothing in it gets one page.
  ASSERT_EQ(Pages(report).size(), 1u);
  EXPECT_TRUE(Body(Pages(report)[0]).empty());

  report = ReportOf({BlockKind::kText});
  // With the header on page one, new_page moves the section to a second page. Without a header
  // nothing precedes the section, so the break must not leave a blank page. The venue is empty, so
  // its label is left out too.
  report.sections[0].new_page = true;
  EXPECT_EQ(Pages(report).size(), 2u);
  EXPECT_EQ(PageOf(Pages(report), "VENUE"), -1);
  report.show_header = false;
  EXPECT_EQ(Pages(report).size(), 1u);
}

TEST(ReportSheet, HasAnEmptyLineInPlaceOfTheCaption) {
  const Report report = ReportOf({BlockKind::kAllViews});
  const EditorLayout sheet =
      LayoutReportEditorView(report, SampleScene({SampleProjector("A")}), SampleFonts());
  const EditorLayoutEntry& entry = sheet.entries.at(1);
  EXPECT_EQ(entry.items.back().text, "A");
  // The 17.5 units below the projector's name are the empty line where a caption can be typed.
  EXPECT_NEAR(entry.top + entry.height - entry.items.back().box.Bottom(), 17.5 * kPointsPerUnit,
              1e-6);
  EXPECT_DOUBLE_EQ(sheet.height, entry.top + entry.height);
}

}  // namespace
}  // namespace kavel
