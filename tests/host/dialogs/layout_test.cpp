/*
 * Checks how a dialog turns minimum sizes and flags into gadget places. User areas with chosen
 * minimum sizes stand beside ordinary gadgets in a driven window, which is then resized, partly
 * hidden, rebuilt or scrolled. Places are compared in client pixels, and several expected numbers
 * include the gap of 4 between gadgets stacked above each other.
 */
#include "host/dialogs/user_area.h"
#include "tests/support/window_fixture.h"

namespace host {
namespace {

using Layout = WindowTest;

enum : std::int32_t {
  kHeader = 10,
  kLabel,
  kCombo,
  kLeft,
  kRight,
  kForm,
  kList,
  kApply,
  // Starts a run of ids: row i has kRows + i, which reaches 119 in the scroll test.
  kRows = 100
};

struct Block : GeUserArea {
  explicit Block(Size size) : minimum(size) {}
  Size GetMinSize() override { return minimum; }
  // Tests may change this while the dialog is open, but must call LayoutChanged for it to count.
  Size minimum;
};

struct Workbench {
  // Declared before the dialog, which receives them by reference, so that they are destroyed after
  // it.
  Block header{{200, 30}}, left{{80, 50}}, right{{120, 50}};
  ScriptedDialog dialog{[this](GeDialog& d) {
    d.AddUserArea(kHeader, BFH_SCALEFIT, header);
    d.GroupBegin(0, BFH_SCALEFIT, {.columns = 2, .title = "Lens", .border = {20, 0, 0, 10}});
    d.AddStaticText(kLabel, BFH_LEFT, "Type:");
    d.AddComboBox(kCombo, BFH_SCALEFIT);
    d.AddChild(kCombo, 0, "From database");
    d.AddCheckbox(0, BFH_LEFT, "Frame");
    d.AddSlider(0, BFH_SCALEFIT, 180);
    d.GroupEnd();
    d.AddSeparatorH();
    // Without spacing the two areas touch, which lets the test expect their widths to add up to
    // the client width.
    d.GroupBegin(kList, kScaleBoth, {.columns = 2, .spacing = {0, 0}});
    d.AddUserArea(kLeft, kScaleBoth, left);
    d.AddUserArea(kRight, kScaleBoth, right);
    d.GroupEnd();
    d.AddButton(kApply, BFH_RIGHT, "Apply");
  }};
};

TEST_F(Layout, AtAnySizeNothingOverlapsAndScalingGadgetsFillTheWindow) {
  Workbench bench;
  WindowDriver window = bench.dialog.Show();
  const Size minimum = window.ClientSize();
  for (const Size wanted : {Size{1, 1}, Size{301, 200}, Size{640, 481}, Size{2000, 10}}) {
    window.Resize(wanted);
    const Size client = window.ClientSize();
    EXPECT_EQ(client, Max(wanted, minimum));

    std::vector<GadgetState> leaves = window.States();
    // Groups enclose their children and would overlap them by design, so only the leaves are
    // compared.
    std::erase_if(leaves, [](const GadgetState& gadget) { return gadget.is_group; });
    for (std::size_t i = 0; i < leaves.size(); ++i) {
      // Cutting a place to the client area must change nothing, which proves that it lies wholly
      // inside.
      EXPECT_EQ(Intersection(leaves[i].place, {0, 0, client.width, client.height}),
                leaves[i].place);
      for (std::size_t j = 0; j < i; ++j) {
        EXPECT_TRUE(Intersection(leaves[i].place, leaves[j].place).IsEmpty()) << i << " " << j;
      }
    }
    const Rect left = window.State(kLeft).place;
    const Rect right = window.State(kRight).place;
    const Rect apply = window.State(kApply).place;
    EXPECT_EQ(window.State(kHeader).place, (Rect{0, 0, client.width, 30}));
    EXPECT_EQ(left.width + right.width, client.width);
    // Both get half of the spare width on top of their minimums, so the difference stays 40. An
    // odd spare width such as 101 splits into 50 and 51, hence the tolerance of 1.
    EXPECT_NEAR(right.width - left.width, 120 - 80, 1) << "the spare width is shared equally";
    EXPECT_EQ(left.Bottom() + 4, apply.y);
    EXPECT_EQ((Size{apply.Right(), apply.Bottom()}), client);
    EXPECT_EQ(bench.left.Bounds().GetSize(), left.GetSize());
  }
}

TEST_F(Layout, FlagsPlaceAGadgetInItsCell) {
  const struct {
    std::int32_t flags;
    Rect place;
  } cases[] = {{0, {40, 25, 20, 10}},
               {BFH_LEFT | BFV_TOP, {0, 0, 20, 10}},
               {BFH_RIGHT | BFV_BOTTOM, {80, 50, 20, 10}},
               {BFH_FIT | BFV_FIT, {0, 0, 100, 60}}};
  for (const auto& [flags, place] : cases) {
    // The tall block shares the row and the wide one the column of the small block, making its
    // cell 100 x 60. Centred, the small one lies at (100 - 20) / 2 = 40 and (60 - 10) / 2 = 25;
    // right and bottom give 80 and 50.
    Block small({20, 10}), tall({5, 60}), wide({100, 5});
    ScriptedDialog dialog([&](GeDialog& d) {
      d.GroupBegin(0, kScaleBoth, {.columns = 2});
      d.AddUserArea(kLeft, flags, small);
      d.AddUserArea(0, 0, tall);
      d.AddUserArea(0, 0, wide);
    });
    EXPECT_EQ(dialog.Show({400, 300}).State(kLeft).place, place) << flags;
  }
}

TEST_F(Layout, HiddenGadgetsTakeNoRoomAndNewSizesCountOnceAnnounced) {
  Workbench bench;
  const WindowDriver window = bench.dialog.Show();
  const int height = window.ClientSize().height;
  ASSERT_TRUE(bench.dialog.HideElement(kList, true));
  // The list takes its 50 pixels and one gap of 4 with it, and the window shrinks by both.
  EXPECT_EQ(window.ClientSize().height, height - 50 - 4);
  EXPECT_FALSE(window.State(kLeft).visible);
  EXPECT_TRUE(bench.left.GetVisibleRect().IsEmpty());

  bench.header.minimum.height += 7;
  bench.header.LayoutChanged();
  EXPECT_EQ(window.State(kHeader).place.height, 37);
}

TEST_F(Layout, AFlushedGroupTakesNewGadgetsUnderOldIdsEvenFromItsOwnButton) {
  ScriptedDialog dialog([](GeDialog& d) {
    d.GroupBegin(kForm, kScaleBoth);
    d.AddButton(kRows, 0, "More");
    d.GroupEnd();
  });
  dialog.on_command = [&dialog](std::int32_t) {
    // The order matters: after the flush new gadgets go into the group, until LayoutChanged ends
    // this and later ones land in the dialog itself. The flush also removes the button whose click
    // is still being handled.
    dialog.LayoutFlushGroup(kForm);
    dialog.AddStaticText(kRows, 0, "First");
    dialog.AddStaticText(kRows + 1, 0, "Second");
    dialog.LayoutChanged(kForm);
    dialog.AddButton(kApply, 0, "Outside");
  };
  WindowDriver window = dialog.Show();
  window.Click(kRows);
  EXPECT_EQ(window.State(kRows).text, "First");
  EXPECT_EQ(window.State(kForm).place.height, 20 + 4 + 20);
  // The form is 44 high and a gap of 4 follows, so the outside button starts at 48.
  EXPECT_EQ(window.State(kApply).place.y, 48);
}

TEST_F(Layout, AScrollGroupScrollsByWheelAndThumbAndClipsItsContent) {
  Block last({50, 20});
  ScriptedDialog dialog([&last](GeDialog& d) {
    d.ScrollGroupBegin(kForm, kScaleBoth, {0, 100});
    // Twenty rows of 20 with gaps of 4 take 480 pixels, which puts the last block far below the
    // 100 visible ones.
    for (int i = 0; i < 20; ++i) d.AddButton(kRows + i, BFH_SCALEFIT, "Row");
    d.AddUserArea(kLeft, BFH_SCALEFIT, last);
    d.GroupEnd();
    d.AddButton(kApply, BFH_SCALEFIT, "Apply");
  });
  WindowDriver window = dialog.Show({200, 0});
  // The scroll group counts with its 100 pixels, not its content: 100 + 4 + 20 for the button.
  EXPECT_EQ(window.ClientSize().height, 124);
  EXPECT_TRUE(last.GetVisibleRect().IsEmpty());
  window.Click(kApply);  // a row lies under it, clipped away
  EXPECT_EQ(dialog.commands, std::vector{std::int32_t{kApply}});

  EXPECT_TRUE(window.Wheel(kRows + 1, -120));
  EXPECT_EQ(window.State(kRows).place.y, -60);
  // Pulls the thumb at the right edge far past the end; scrolling stops where the last block meets
  // the bottom of the view.
  window.Drag(kForm, {{195, 20}, {195, 500}});
  EXPECT_EQ(last.GetVisibleRect(), last.Bounds());
  EXPECT_EQ(window.State(kLeft).place.Bottom(), 100);
}

}  // namespace
}  // namespace host
