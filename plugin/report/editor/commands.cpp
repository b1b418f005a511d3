/*
 * Turns an editor command into a change of the report. RunEditorCommand asks for consent where
 * text would be lost, then offers the command to the block, the section and the editor in turn; a
 * handler ignores actions that are not its own. ShowEditorPopupMenu builds a list of entries with
 * matching effects and applies the one picked. Changes end in NotifyChanged, with a block's id
 * where its rendered views may no longer fit. What concerns the scene, rendering or files is
 * handed to the listener.
 */
#include "plugin/report/editor/commands.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "engine/report/tables.h"

namespace kavel {
namespace {

using enum EditorAction;

// Swaps an item with its neighbour. Returns false at the end of the list.
template <class Item>
bool MoveItem(std::vector<Item>& items, std::int32_t id, int step) {
  // An unknown id gives an index equal to the size, which the next test refuses. In a list of
  // three, moving index 2 by 1 gives 3 and is refused as well.
  const auto index = std::ranges::find(items, id, &Item::id) - items.begin();
  const auto other = index + step;
  if (index == std::ssize(items) || other < 0 || other == std::ssize(items)) return false;
  std::swap(items[index], items[other]);
  return true;
}

void Toggle(bool& flag) {
  flag = !flag;
}

void Toggle(std::vector<bool>& flags, int frame) {
  // Frames past the end count as off. Toggling frame 2 of an empty list makes it false, false,
  // true.
  if (frame >= std::ssize(flags)) flags.resize(frame + 1);
  flags[frame].flip();
}

void AddSection(ReportEditor& editor, std::int32_t place) {
  // `place` combines two flags. With neither, the section goes to the end and asks for no new
  // page.
  Report& report = *editor.report;
  ReportSection section = MakeReportSection(report, kNewSectionTitle);
  section.new_page = (place & kSectionOnNewPage) != 0;
  section.blocks = {MakeReportBlock(report, BlockKind::kText)};
  report.sections.insert(
      (place & kSectionAtTop) != 0 ? report.sections.begin() : report.sections.end(),
      std::move(section));
  editor.NotifyChanged();
}

void RemoveSection(ReportEditor& editor, ReportSection& section) {
  // The blocks are moved out first, because the erase below ends the life of what `section` refers
  // to, and their ids are still needed.
  const std::vector<ReportBlock> blocks = std::move(section.blocks);
  std::vector<ReportSection>& sections = editor.report->sections;
  sections.erase(sections.begin() + (&section - sections.data()));
  // One call for each block lets the listener forget its views; the last call also covers a
  // section without blocks. It all comes after the erase, so that the listener finds the report
  // without the section.
  for (const ReportBlock& block : blocks) editor.NotifyChanged(block.id);
  editor.NotifyChanged();
}

// Asks before written text is deleted.
bool MayRun(const ReportEditor& editor, const EditorCommand& command) {
  const char* question = nullptr;
  if (command.action == kSectionRemove) {
    const ReportSection* section = FindReportSection(*editor.report, command.section);
    if (section != nullptr && HasWrittenText(*section)) {
      question = "Delete the section with all that is written in it?";
    }
  } else if (command.action == kBlockRemove) {
    const ReportBlock* block = FindReportBlock(*editor.report, command.block);
    if (block != nullptr && HasWrittenText(*block)) {
      question = "Delete the block with all that is written in it?";
    }
  }
  // Without a listener there is nobody to ask, and the command runs.
  return question == nullptr || editor.listener == nullptr || editor.listener->Confirm(question);
}

void InsertBlock(ReportEditor& editor, ReportSection& section, BlockKind kind,
                 std::int32_t next_block) {
  // An id that is not in the section, such as 0, finds the end, so the block is appended.
  const auto place = std::ranges::find(section.blocks, next_block, &ReportBlock::id);
  editor.selected_block = section.blocks.insert(place, MakeReportBlock(*editor.report, kind))->id;
  editor.NotifyChanged();
}

void RunOnEditor(ReportEditor& editor, const EditorCommand& command) {
  // Without a listener these actions do nothing.
  const auto ask = [&](DialogAction action) {
    if (editor.listener != nullptr) editor.listener->RunAction(action, command.block);
  };
  switch (command.action) {
    case kDemo:
      return ask(DialogAction::kDemo);
    case kReload:
      return ask(DialogAction::kReload);
    case kRenderAll:
      return ask(DialogAction::kRenderAll);
    case kExport:
      return ask(DialogAction::kExport);
    case kRenderBlock:
      return ask(DialogAction::kRenderBlock);
    case kEditView:
      editor.mode = EditorMode::kEdit;
      return;
    case kPagesView:
      // Text editing and the selection belong to the Edit view, so both end before the pages are
      // shown.
      EndTextEdit(editor);
      editor.mode = EditorMode::kPages;
      editor.selected_block = 0;
      return;
    case kHeaderAdd:
    case kHeaderRemove:
      EndTextEdit(editor);
      // The flag is set rather than flipped, so a repeated command leaves the header as it is.
      editor.report->show_header = command.action == kHeaderAdd;
      return editor.NotifyChanged();
    case kAddSection:
      return AddSection(editor, command.sub);
    default:
      return;
  }
}

void RunOnSection(ReportEditor& editor, const EditorCommand& command, ReportSection& section) {
  switch (command.action) {
    case kSectionUp:
    case kSectionDown:
      // At either end of the list nothing moves, and no change is announced.
      if (MoveItem(editor.report->sections, section.id, command.action == kSectionUp ? -1 : 1)) {
        editor.NotifyChanged();
      }
      return;
    case kSectionRemove:
      return RemoveSection(editor, section);
    case kToggleNewPage:
      Toggle(section.new_page);
      return editor.NotifyChanged();
    case kAddText:
      return InsertBlock(editor, section, BlockKind::kText, command.block);
    case kAddRenderFrames:
      return InsertBlock(editor, section, BlockKind::kRenderFrames, command.block);
    case kAddTable:
      return InsertBlock(editor, section, BlockKind::kTable, command.block);
    case kAddAllViews:
      return InsertBlock(editor, section, BlockKind::kAllViews, command.block);
    case kBlockUp:
    case kBlockDown:
      if (MoveItem(section.blocks, command.block, command.action == kBlockUp ? -1 : 1)) {
        editor.NotifyChanged();
      }
      return;
    case kBlockRemove:
      if (std::erase_if(section.blocks,
                        [&](const ReportBlock& block) { return block.id == command.block; }) > 0) {
        // Passing the id of the deleted block lets the listener drop the views rendered for it.
        editor.NotifyChanged(command.block);
      }
      return;
    default:
      return;
  }
}

void RunOnBlock(ReportEditor& editor, const EditorCommand& command, ReportBlock& block) {
  switch (command.action) {
    case kSelectBlock:
      // Selecting the selected block again clears the selection. The selection is no part of the
      // report, so no change is announced.
      editor.selected_block = editor.selected_block == block.id ? 0 : block.id;
      return;
    case kSetLayout:
      // Picking the present layout again returns early; otherwise the notice below would discard
      // the block's views for nothing.
      if (std::exchange(block.frame_layout, command.sub) == command.sub) return;
      break;
    case kTogglePattern:
      Toggle(block.test_pattern, command.frame);
      break;
    case kToggleAlone:
      Toggle(block.projector_alone, command.frame);
      break;
    case kTogglePatternOnAll:
      Toggle(block.test_pattern_on_all);
      break;
    case kToggleOnlyViewed:
      Toggle(block.only_viewed_projector);
      break;
    case kToggleExpandStacks:
      Toggle(block.table.expand_stacks);
      break;
    case kToggleFlagRange:
      Toggle(block.table.flag_shift_range);
      break;
    default:
      return;
  }
  editor.NotifyChanged(block.id);
}

// A menu, and for each of its entries what picking it does to the block.
struct BlockMenu {
  host::Menu entries;
  std::vector<std::function<void(ReportBlock&)>> effects;
};

void AddPopupMenuEntry(BlockMenu& menu, const std::string& label, bool current,
                       std::function<void(ReportBlock&)> effect) {
  // Ids count on with the entries: the third gets 900002. Entries and effects grow together, so
  // one index serves both.
  const auto id = static_cast<std::int32_t>(kFirstMenuEntry + menu.entries.size());
  menu.entries.push_back({.id = id, .text = label, .ticked = current});
  menu.effects.push_back(std::move(effect));
}

// Offers the values `first` to `last` of an option.
template <class Value, class Name>
BlockMenu OptionMenu(const ReportBlock& block, Value ReportBlock::* option, int first, int last,
                     const Name& name) {
  BlockMenu menu;
  // `last` is included, which is why callers that start at 0 pass a count less 1.
  for (int number = first; number <= last; ++number) {
    const Value value{number};
    AddPopupMenuEntry(menu, name(value), block.*option == value,
                      [option, value](ReportBlock& target) { target.*option = value; });
  }
  return menu;
}

BlockMenu CameraMenu(const ReportBlock& block, const ReportScene& scene, int frame) {
  // At least frame + 1, so the effect below can index the frame even if the block counts fewer.
  const std::size_t frames = std::max(block.FrameCount(scene), frame + 1);
  BlockMenu menu;
  for (const CameraChoice& camera : scene.cameras) {
    AddPopupMenuEntry(menu, camera.label, camera.id == block.FrameCamera(scene, frame),
                      [frame, frames, id = camera.id](ReportBlock& target) {
                        // Cameras may be stored for fewer frames than the block shows. With one
                        // stored and three frames, picking for the last fills the middle one with
                        // the top camera.
                        if (target.cameras.size() < frames) {
                          target.cameras.resize(frames, kTopCameraId);
                        }
                        target.cameras[frame] = id;
                      });
  }
  return menu;
}

BlockMenu MenuFor(const EditorCommand& command, const ReportBlock& block,
                  const ReportScene& scene) {
  switch (command.action) {
    case kLookMenu:
      return OptionMenu(block, &ReportBlock::look, 0, kRenderLookCount - 1, RenderLookName);
    case kShapeMenu:
      return OptionMenu(block, &ReportBlock::shape, 0, kFrameShapeCount - 1, FrameShapeName);
    case kFramesPerRowMenu:
      return OptionMenu(block, &ReportBlock::frames_per_row, 1, kMostFramesPerRow,
                        FramesPerRowText);
    case kSourceMenu:
      return OptionMenu(block, &ReportBlock::source, 0, kTableSourceCount - 1, TableSourceName);
    default:
      // Actions not named above get the camera menu.
      return CameraMenu(block, scene, command.frame);
  }
}

}  // namespace

void RunEditorCommand(ReportEditor& editor, const EditorCommand& command) {
  // The question is asked before anything is looked up, because the report may be replaced while
  // it is open.
  if (editor.report == nullptr || editor.scene == nullptr || !MayRun(editor, command)) return;
  // Each action belongs to exactly one of the three.
  if (ReportBlock* block = FindReportBlock(*editor.report, command.block)) {
    RunOnBlock(editor, command, *block);
  }
  // Looked up afresh instead of being kept from before RunOnBlock, whose notice reaches the
  // listener.
  if (ReportSection* section = FindReportSection(*editor.report, command.section)) {
    RunOnSection(editor, command, *section);
  }
  RunOnEditor(editor, command);
}

void ShowEditorPopupMenu(ReportEditor& editor, const EditorCommand& command) {
  if (editor.listener == nullptr || editor.report == nullptr || editor.scene == nullptr) return;
  ReportBlock* block = FindReportBlock(*editor.report, command.block);
  if (block == nullptr) return;
  const BlockMenu menu = MenuFor(command, *block, *editor.scene);
  // Widened first, so that the subtraction cannot overflow for a very low id. An id of 0 gives
  // -900000 and is refused below.
  const std::int64_t index =
      std::int64_t{editor.listener->ShowPopupMenu(menu.entries)} - kFirstMenuEntry;
  if (index < 0 || index >= std::ssize(menu.entries) || menu.entries[index].ticked) return;
  // The dialog's timer may have replaced the report while the menu was open.
  block = FindReportBlock(*editor.report, command.block);
  if (block == nullptr) return;
  // The effect takes its target as an argument instead of holding the block the menu was built
  // from, so it works on the one found just now.
  menu.effects[index](*block);
  editor.NotifyChanged(command.action == kSourceMenu ? kGeneralChange : block->id);
}

}  // namespace kavel
