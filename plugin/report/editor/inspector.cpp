// The panel with the options of the selected block.
#include "engine/report/tables.h"
#include "plugin/report/editor/commands.h"
#include "plugin/report/editor/views.h"
#include "plugin/report/editor/widgets.h"

namespace kavel {
namespace {

using enum EditorAction;

constexpr double kContentInset = 10;
// Leaves the same inset free on the right as DrawBlockInspector adds on the left; both must use
// kContentInset.
constexpr double kWidth = kInspectorWidth - 2 * kContentInset;
constexpr double kGap = 6;
// Room to the left of a frame's camera dropdown for its "FRAME n" label; the frame's checkboxes
// are indented alike.
constexpr double kFrameIndent = 50;

// The controls of one block. Each is put `gap` below the one before.
class Inspector {
 public:
  // Keeps references and dereferences the editor's scene, so the scene must not be null, and
  // section, block and paint must outlive the object. DrawReportEditor returns before it draws a
  // view when the scene is null.
  Inspector(EditorPaint& paint, const ReportSection& section, const ReportBlock& block, Point2 at)
      : paint_(paint), scene_(*paint.Editor().scene), section_(section), block_(block), at_(at) {}

  // Returns the height.
  double DrawInspectorContent() {
    // `at_` is a cursor that each control pushes down, so the height is simply the distance it has
    // travelled. It is not reset afterwards: a second call on the same object would draw below the
    // first, which is why each pass needs a new Inspector.
    const double top = at_.y;
    at_.y += DrawEditorLabel(paint_, BlockKindName(block_.kind), paint_.Colours().label, at_);
    switch (block_.kind) {
      case BlockKind::kRenderFrames:
        DrawFramesOptions();
        break;
      case BlockKind::kTable:
        DrawTableOptions();
        break;
      case BlockKind::kAllViews:
        DrawAllViewsOptions();
        break;
      default:
        Note("Typed on the page.", 4);
    }
    return at_.y - top;
  }

 private:
  EditorCommand CommandOf(EditorAction action, int frame = 0) const {
    // Stores ids rather than references, since the command stays in the hit regions after this
    // object is gone.
    return {action, section_.id, block_.id, frame};
  }

  // Claims a row and returns its top left corner.
  Point2 Row(double gap, double height, double indent = 0) {
    // With the cursor at 100, a gap of 6 and a height of 24 move it to 130 and return 106 as the
    // row's top.
    at_.y += gap + height;
    return {at_.x + indent, at_.y - height};
  }

  void Note(const std::string& text, double gap = kGap) {
    // Claims only the gap, as the height of wrapped text is known only once it has been laid out;
    // the next line adds it to the cursor.
    const Point2 at = Row(gap, 0);
    at_.y += DrawWrappedEditorText(paint_, text, paint_.Colours().muted, at, kWidth);
  }

  void Dropdown(const std::string& text, EditorAction action, double gap = kGap) {
    DrawEditorDropdown(paint_, text, CommandOf(action), Row(gap, kDropdownHeight), kWidth);
  }

  void Checkbox(const char* label, bool checked, EditorAction action) {
    DrawEditorCheckbox(paint_, label, checked, CommandOf(action), Row(kGap, kCheckboxHeight),
                       kWidth);
  }

  void DrawFramesOptions() {
    Dropdown(RenderLookName(block_.look), kLookMenu, 4);
    Dropdown(FrameShapeName(block_.shape), kShapeMenu);
    const std::string explanation = FrameAspect(block_, scene_).explanation;
    // An empty explanation is skipped altogether, since a Note would still claim its gap.
    if (!explanation.empty()) Note(explanation);

    const Point2 label = Row(kGap, 0);
    at_.y += DrawEditorLabel(paint_, "Layout", paint_.Colours().muted, label);
    // One row is claimed for all the layouts; the loop then moves only `choice.x`, so the choices
    // stand side by side and the cursor stays below them.
    Point2 choice = Row(4, kLayoutChoiceHeight);
    for (const ReportFrameLayout& layout : ReportFrameLayouts()) {
      DrawLayoutChoice(paint_, layout, layout.id == block_.frame_layout, block_.id, choice);
      choice.x += kLayoutChoiceWidth + kGap;
    }
    // Frames count from 0 in commands and from 1 in labels. The count comes from the block and the
    // scene together, so the panel's height can change with either.
    for (int frame = 0; frame < block_.FrameCount(scene_); ++frame) DrawFrameOptions(frame);
    DrawRenderStatus();
  }

  void DrawFrameOptions(int frame) {
    const std::string camera = block_.FrameCamera(scene_, frame);
    const std::string label = "FRAME " + std::to_string(frame + 1);
    const Point2 row = Row(kGap, kDropdownHeight, kFrameIndent);
    // The label gets 45 of the 50 units of indent, which keeps 5 free before the dropdown.
    paint_.Text(label,
                FittedStyle(paint_, label, SmallCapitals(paint_.Colours().muted), kFrameIndent - 5),
                at_.x, row.y, kDropdownHeight);
    DrawEditorDropdown(paint_, scene_.CameraLabel(camera), CommandOf(kCameraMenu, frame), row,
                       kWidth - kFrameIndent);
    // The two checkboxes apply to projector cameras alone, so choosing another camera makes the
    // panel shorter.
    if (!IsProjectorCameraId(camera)) return;
    const auto checkbox = [&](const char* text, bool checked, EditorAction action) {
      DrawEditorCheckbox(paint_, text, checked, CommandOf(action, frame),
                         Row(4, kCheckboxHeight, kFrameIndent), kWidth - kFrameIndent);
    };
    checkbox("Show test pattern", block_.FrameShowsTestPattern(scene_, frame), kTogglePattern);
    checkbox("Only this projector", block_.FrameProjectorAlone(scene_, frame), kToggleAlone);
  }

  void DrawTableOptions() {
    Dropdown(TableSourceName(block_.source), kSourceMenu, 4);
    // Expanding stacks is offered only for a source that has machine rows in this scene.
    if (TableHasMachineRows(block_.source, scene_)) {
      Checkbox("Expand stacks", block_.table.expand_stacks, kToggleExpandStacks);
    }
    Checkbox("Flag shifts out of lens range", block_.table.flag_shift_range, kToggleFlagRange);
    Note("Filled from the scene and the database.");
  }

  void DrawAllViewsOptions() {
    Dropdown(RenderLookName(block_.look), kLookMenu, 4);
    Dropdown(FramesPerRowText(block_.frames_per_row), kFramesPerRowMenu);
    Checkbox("Test pattern on all", block_.test_pattern_on_all, kTogglePatternOnAll);
    Checkbox("Only the viewed projector", block_.only_viewed_projector, kToggleOnlyViewed);
    Note("One frame per image — a rig counts once (" + std::to_string(scene_.projectors.size()) +
         ").");
    DrawRenderStatus();
  }

  // Shared by the two kinds of block that hold renders. The button is as wide as its own text
  // needs, not kWidth, and its command names the whole block, leaving the frame at 0.
  void DrawRenderStatus() {
    const RenderStatus status = RenderStatusOf(block_, scene_, paint_.Editor().render_store);
    const EditorButton button = {.label = status.button,
                                 .command = CommandOf(kRenderBlock),
                                 .text_size = kControlTextSize,
                                 .active = true,
                                 .disabled = !status.can_render};
    const Point2 at = Row(kGap, 24);
    DrawEditorButton(paint_, button, {at.x, at.y, ButtonWidth(paint_, button), 24});
    Note(status.note, 4);
  }

  EditorPaint& paint_;
  const ReportScene& scene_;
  const ReportSection& section_;
  const ReportBlock& block_;
  Point2 at_;
};

}  // namespace

// The order of the tests matters: queued frames come first, so a block that already has pictures
// shows its progress while it renders again, with the button disabled. A null store counts as
// nothing queued and nothing rendered. When nothing is queued, the button works only if the block
// has at least one frame.
RenderStatus RenderStatusOf(const ReportBlock& block, const ReportScene& scene,
                            const ReportRender* store) {
  const int frames = block.FrameCount(scene);
  const std::string look = RenderLookName(block.look);
  const int left = store != nullptr ? store->QueuedFrameCount(block.id) : 0;
  if (left > 0) {
    return {"Rendering…", false,
            "Rendering " + std::to_string(left) + (left > 1 ? " frames" : " frame") +
                " in Cinema 4D (" + look + " preset)…"};
  }
  // The time is also noted when every frame failed.
  if (store != nullptr && store->HasImages(block.id)) {
    return {"Re-render", frames > 0, look + " render · " + store->BlockRenderTime(block.id)};
  }
  return {"Create render", frames > 0, "Not rendered yet — frames show as placeholders."};
}

double DrawBlockInspector(EditorPaint& paint, const ReportSection& section,
                          const ReportBlock& block, Point2 at) {
  // Run twice, once to measure and once to draw. Each run builds its own Inspector, so both start
  // from the same point and arrive at the same height.
  const auto draw_content = [&] {
    return Inspector(paint, section, block, {at.x + kContentInset, at.y + 8})
        .DrawInspectorContent();
  };
  // The height has to be known before anything is drawn, because the background must be filled
  // beneath the controls. The 16 is the 8 above the content, matching the offset in
  // `draw_content`, and 8 below it: content 200 high gives a panel of 216, which is also the
  // height returned.
  const ReportBox frame = {at.x, at.y, kInspectorWidth, paint.Measure(draw_content) + 16};
  paint.Fill(paint.Colours().panel, frame);
  paint.Outline(paint.Colours().rule, frame);
  draw_content();
  return frame.h;
}

}  // namespace kavel
