/*
 * Checks the report model without drawing pages: a report must survive the way to JSON and back,
 * and damaged JSON must be refused. It then checks which camera and options a frame gets, what
 * size the frames have, how the demo report is put together and where text wraps. Scenes, fonts
 * and short reports come from the shared samples, and SampleScene numbers its projectors in order,
 * so camera ids can be written out here.
 */
#include <gtest/gtest.h>

#include "engine/base/text.h"
#include "engine/report/demo.h"
#include "engine/report/frames.h"
#include "engine/report/report_json.h"
#include "tests/support/report_samples.h"

namespace kavel {
namespace {

TEST(ReportJson, KeepsEveryField) {
  // These values follow the member order of Report, so a new string member among them would shift
  // the rest.
  Report report = {"Łódź Ω", "venue", "client", "dates", "v2", "two\nlines", false};
  report.sections = {MakeReportSection(report, "\"quoted\"")};
  report.sections[0].new_page = true;
  // Taking the id from next_id keeps next_id above every id in use, which ReportFromJson insists
  // on.
  report.sections[0].blocks = {{.id = report.next_id++,
                                .kind = BlockKind::kAllViews,
                                .text = "text",
                                .caption = "caption",
                                .look = RenderLook::kRealistic,
                                .shape = FrameShape::kPanoramic,
                                .frame_layout = 2,
                                .cameras = {"view", ""},
                                .test_pattern = {false, true},
                                .projector_alone = {true},
                                .frames_per_row = 3,
                                .test_pattern_on_all = false,
                                .only_viewed_projector = true,
                                .source = TableSource::kLensShift,
                                .table = {false, false}}};
  // A refused text gives an empty optional, which is unequal to any report.
  EXPECT_EQ(ReportFromJson(ReportToJson(report)), report);
}

TEST(ReportJson, AFieldThatAnOlderReportLacksHasItsDefault) {
  const Report report = ReportOf({BlockKind::kTable});
  // Renaming the key makes the field absent and at the same time adds an unknown key, which must
  // be ignored.
  const std::string older = ReplaceAll(ReportToJson(report), "\"expand_stacks\"", "\"other\"");
  EXPECT_EQ(ReportFromJson(older), report);
}

TEST(ReportJson, RefusesWhatItCannotEditSafely) {
  const std::string sound = ReportToJson(ReportOf({BlockKind::kText}));
  ASSERT_TRUE(ReportFromJson(sound));
  // Each pair damages a text just shown to be sound, so the damage alone explains the refusal.
  // Changing id 2 to 1 gives two parts the same id, and next_id 2 would hand out an id already
  // taken. A pair whose first text no longer occurs leaves the report sound and fails the test.
  const std::pair<const char*, const char*> damages[] = {
      {"\"version\":1", "\"version\":2"},
      {"kavel.report", "other"},
      {"\"kind\":0", "\"kind\":4"},
      {"\"kind\":0", "\"kind\":1e30"},
      {"\"frames_per_row\":2", "\"frames_per_row\":0"},
      {"\"id\":2", "\"id\":1"},
      {"\"next_id\":3", "\"next_id\":2"},
      {"\"venue\":\"\"", "\"venue\":7"},
      {"}", ""},
  };
  for (const auto& [from, to] : damages) {
    EXPECT_FALSE(ReportFromJson(ReplaceAll(sound, from, to))) << to;
  }
}

TEST(ReportBlock, ProjectorOptionsCountOnlyInProjectorFrames) {
  const ReportScene scene = SampleScene({SampleProjector("A"), SampleProjector("B")});
  // An empty camera falls back to "top", which is no projector, so the test pattern set for frame
  // 0 has no effect. Frame 2 has a projector but no entry in test_pattern, and a missing entry
  // counts as false.
  const ReportBlock frames = {.kind = BlockKind::kRenderFrames,
                              .frame_layout = 2,
                              .cameras = {"", scene.projectors[0].id, scene.projectors[1].id},
                              .test_pattern = {true, true}};
  EXPECT_EQ(frames.FrameCamera(scene, 0), "top");
  EXPECT_FALSE(frames.FrameShowsTestPattern(scene, 0));
  EXPECT_TRUE(frames.FrameShowsTestPattern(scene, 1));
  EXPECT_FALSE(frames.FrameShowsTestPattern(scene, 2));
  EXPECT_FALSE(frames.FrameProjectorAlone(scene, 1));

  // Here the frames follow from the scene, one for each projector, so index 2 lies past the end
  // and must answer false.
  const ReportBlock all = {.kind = BlockKind::kAllViews, .only_viewed_projector = true};
  EXPECT_EQ(all.FrameCount(scene), 2);
  EXPECT_EQ(all.FrameCamera(scene, 1), "proj:0000000000000002");
  EXPECT_TRUE(all.FrameProjectorAlone(scene, 1));
  EXPECT_FALSE(all.FrameProjectorAlone(scene, 2));
}

// Compares in layout units, of which 560 make 595.276 points, so that expected boxes can be worked
// out by hand.
void ExpectUnits(const ReportBox& points, const ReportBox& units) {
  const ReportBox box = points.Scaled(560 / 595.276);
  EXPECT_NEAR(box.x, units.x, 1e-9);
  EXPECT_NEAR(box.y, units.y, 1e-9);
  EXPECT_NEAR(box.w, units.w, 1e-9);
  EXPECT_NEAR(box.h, units.h, 1e-9);
}

TEST(ReportFrames, CellsGiveTheWidthAndTheAspectTheHeight) {
  ReportProjector square = SampleProjector("Square");
  square.resolution = {1000, 1000};
  const ReportScene scene = SampleScene({SampleProjector("Wide"), square, square});

  // The first cell takes 0.65 of the width of 472, which is 306.8, and the aspect of 1920 × 1200
  // gives 306.8 / 1.6 = 191.75.
  ReportBlock block = {.kind = BlockKind::kRenderFrames, .frame_layout = 2};
  ExpectUnits(BlockFrameRects(block, scene).at(0), {0, 0, 306.8, 191.75});
  // The first camera that is a projector, here Square, sets the aspect for the whole block, so the
  // third frame is square although it looks through Wide. It starts at 141.6 + 15 = 156.6, below
  // the second.
  block.cameras = {"top", scene.projectors[1].id, scene.projectors[0].id};
  ExpectUnits(BlockFrameRects(block, scene).at(2), {330.4, 156.6, 141.6, 141.6});
  EXPECT_EQ(FrameAspect(block, scene).explanation, "1000 × 1000, from Square");
  block = {.kind = BlockKind::kRenderFrames, .shape = FrameShape::kPanoramic, .frame_layout = 9};
  ExpectUnits(BlockFrameRects(block, scene).at(0), {0, 0, 472, 472 * 9 / 21.0});

  // Two views share a row, 230 + 12 + 230 = 472, and each keeps its own aspect. The taller one
  // sets the row height, so the third starts at 230 + 15 = 245.
  const std::vector<ReportBox> views = BlockFrameRects({.kind = BlockKind::kAllViews}, scene);
  ExpectUnits(views.at(0), {0, 0, 230, 143.75});
  ExpectUnits(views.at(1), {242, 0, 230, 230});
  ExpectUnits(views.at(2), {0, 245, 230, 230});
}

TEST(ReportDemo, LooksThroughTheFirstProjectorOrElseTheView) {
  const auto cameras = [](const ReportScene& scene) {
    return MakeDemoReport(scene).sections.at(0).blocks.at(1).cameras;
  };
  EXPECT_EQ(cameras({}), (std::vector<std::string>{"top", "view"}));
  EXPECT_EQ(cameras(SampleScene({SampleProjector("A")})).at(1), "proj:0000000000000001");
  EXPECT_TRUE(ReportFromJson(ReportToJson(MakeDemoReport({}))));
}

TEST(ReportDemo, ShowsEachProjectorAlone) {
  const ReportScene scene = SampleScene({SampleProjector("A"), SampleProjector("B")});
  const Report demo = MakeDemoReport(scene);
  // Frame 1 is the one through the projector, as frame 0 looks from the top.
  EXPECT_TRUE(demo.sections.at(0).blocks.at(1).FrameProjectorAlone(scene, 1));
  EXPECT_TRUE(demo.sections.at(2).blocks.at(0).FrameProjectorAlone(scene, 1));
}

// "1 2" measures 1303 + 651 + 1303 = 3257, so it fits at 3257 and breaks at 3256. A break swallows
// one space, a word too long for a line is cut, and even at width 1 a line takes one character. A
// hyphen allows a break after it, but not at the start of a word or before a comma. A soft hyphen
// needs room only at the end of a line: 3 * 1255 + 739 = 4504 fits in 4600 but not in 4400.
TEST(ReportFonts, WrapsAtSpacesAndInsideLongWords) {
  // At size 2048 a digit of DejaVu Sans is 1303 wide and a space 651.
  const struct {
    std::string text;
    double width;
    std::vector<std::string> lines;
  } cases[] = {
      {"", 5000, {""}},
      {"\n", 5000, {"", ""}},
      {"1 2", 1303, {"1", "2"}},
      {"1 2", 3257, {"1 2"}},
      {"1 2", 3256, {"1", "2"}},
      {"1  2", 1303, {"1", " ", "2"}},
      {"1 23456 7\n", 2700, {"1", "23", "45", "6", "7", ""}},
      {"Łó ź", 1, {"Ł", "ó", "ź"}},
      // A hyphen is 739 wide, and an "a" 1255.
      {"aa-aa", 4000, {"aa-", "aa"}},
      {"a aa–aa", 5500, {"a aa–", "aa"}},
      {"11 2-3", 4700, {"11", "2-3"}},
      {"22-33", 4000, {"22-", "33"}},
      {"a -a", 3100, {"a", "-a"}},
      {"a aa-,", 5500, {"a", "aa-,"}},
      {"aaa\u00ADaaa", 4600, {"aaa\u00AD", "aaa"}},
      {"aaa\u00ADaaa", 4400, {"aaa", "\u00ADaaa"}},
      {"a\u00ADa\u00AD\na", 2600, {"a\u00ADa", "a"}},
  };
  for (const auto& [text, width, wanted] : cases) {
    std::vector<std::string> lines;
    for (const TextLine& line : SampleFonts().WrapText(text, {2048}, width)) {
      lines.emplace_back(line.Of(text));
    }
    EXPECT_EQ(lines, wanted) << text << " in " << width;
  }
}

TEST(ReportFonts, HaveEveryGlyphOfTheEditor) {
  for (FontWeight weight : {FontWeight::kRegular, FontWeight::kBold}) {
    for (char32_t character : std::u32string(U"⤓↑↓×·—…°")) {
      // Glyph 0 is what a font shows for a character it lacks.
      EXPECT_NE(SampleFonts().Of({.weight = weight}).GlyphOf(character).index, 0);
    }
  }
}

}  // namespace
}  // namespace kavel
