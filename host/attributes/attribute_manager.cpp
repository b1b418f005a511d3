/*
 * Shows the parameters that the chosen subjects have in common as a form, and writes edits back to
 * each of them. A Show function stores a source of subjects; Refresh asks it again, rebuilds the
 * form if nodes or descriptions have changed, and fills in the values. Command takes the user's
 * input to a button, a file dialog or Edit, and these changes come back as an event that refreshes
 * the form. An undo step can stay open during a drag; its last value, the next full Refresh or the
 * closing of the window ends it.
 */
#include "host/attributes/attribute_manager.h"

#include <set>
#include <utility>

#include "host/dialogs/controls.h"
#include "host/dialogs/panel.h"
#include "host/dialogs/tab_group.h"
#include "host/loop/events.h"
#include "host/loop/loop.h"
#include "host/plugins/preferences_page.h"
#include "host/system/prompts.h"

namespace host {
namespace {

constexpr Size kWindowSize = {440, 720};

// Without the hidden entries and the content of hidden groups.
std::vector<FormEntry> ShownEntries(Subject& subject) {
  Description description;
  if (!subject.Describe(description)) return {};
  // Group 0 is the top level. A hidden group never gets into the set, so its members and the
  // groups nested in it are skipped too. This relies on a group coming before its members.
  std::set<std::int32_t> shown_groups = {0};
  std::vector<FormEntry> entries;
  for (const DescriptionEntry& entry : description.Entries()) {
    if (entry.settings.GetBool(DESC_HIDE) || !shown_groups.contains(entry.group)) continue;
    if (entry.type == ParameterType::kGroup) shown_groups.insert(entry.id.id);
    // A static text without a value is laid out as a note. HasNoteWithValue watches for the moment
    // when this no longer holds.
    const bool is_note =
        entry.type == ParameterType::kStaticText && subject.Get(entry.id.id).IsNil();
    entries.push_back({entry.id.id, entry.type, entry.group, entry.settings, is_note});
  }
  return entries;
}

// Members follow their group, so going backwards also empties nested groups.
void DropEmptyGroups(std::vector<FormEntry>& entries) {
  // If A holds only B and B is empty, B goes first and A then counts no members. Erasing at i
  // moves only entries that have been visited already.
  for (std::size_t i = entries.size(); i-- > 0;) {
    if (entries[i].type == ParameterType::kGroup &&
        std::ranges::count(entries, entries[i].id, &FormEntry::group) == 0) {
      entries.erase(entries.begin() + i);
    }
  }
}

// An entry stays if every subject shows it with the same type in the same group. Its order and
// settings are those of the first subject.
std::vector<FormEntry> CommonEntries(const std::vector<std::shared_ptr<Subject>>& subjects) {
  if (subjects.empty()) return {};
  std::vector<FormEntry> common = ShownEntries(*subjects.front());
  for (std::size_t i = 1; i < subjects.size(); ++i) {
    const std::vector<FormEntry> others = ShownEntries(*subjects[i]);
    std::erase_if(common, [&others](const FormEntry& entry) {
      const auto other = std::ranges::find(others, entry.id, &FormEntry::id);
      return other == others.end() || other->type != entry.type || other->group != entry.group;
    });
  }
  // Last, because the comparison above can take away all the members of a group.
  DropEmptyGroups(common);
  return common;
}

}  // namespace

bool AttributeManager::ShowSelection() {
  // The selection is read anew at each refresh, so the form follows it. The other Show functions
  // capture a fixed subject.
  return Show("Attributes", [] {
    Subjects selected;
    if (const BaseDocument* document = GetActiveDocument()) {
      for (const BaseObject* object : document->GetActiveObjects()) {
        selected.push_back(NodeSubject(*object));
      }
    }
    return selected;
  });
}

bool AttributeManager::ShowNode(const BaseList2D& node) {
  return Show("Attributes", [subject = NodeSubject(node)] { return Subjects{subject}; });
}

bool AttributeManager::ShowTool(std::int32_t tool_id) {
  return Show("Attributes", [tool_id] { return Subjects{ToolSubject(tool_id)}; });
}

bool AttributeManager::ShowPreferences(std::int32_t page_id) {
  // The page belongs to this window, since it is not part of a document. An id without a page
  // gives null, and nothing opens.
  page_ = PreferencesPage::Alloc(page_id);
  return page_ != nullptr &&
         Show("Preferences", [subject = NodeSubject(*page_)] { return Subjects{subject}; });
}

bool AttributeManager::Show(const String& title, std::function<Subjects()> source) {
  source_ = std::move(source);
  // Forces a rebuild even if the new subjects compare equal to the old ones. An open window is
  // refreshed here, a new one by InitValues.
  described_.reset();
  if (IsOpen()) Refresh();
  return Open({.size = kWindowSize}) && SetTitle(title);
}

bool AttributeManager::CreateLayout() {
  Panel& panel = *Panel::Of(*this);
  panel.Add({kAttributeHeading, BFH_SCALEFIT, {}}, std::make_shared<Heading>());
  panel.Add({kAttributeTabs, BFH_SCALEFIT | BFV_SCALEFIT, {}}, std::make_shared<TabGroup>());
  return true;
}

bool AttributeManager::InitValues() {
  Refresh();
  return true;
}

bool AttributeManager::CoreMessage(std::int32_t id, const BaseContainer&) {
  if (id == EVMSG_CHANGE) Refresh();
  return true;
}

void AttributeManager::DestroyWindow() {
  EndUndoStep();
  form_.Clear();
  described_.reset();
  // The subjects go before the page that one of them may refer to.
  subjects_.clear();
  page_.reset();
}

// While a drag is followed, the subjects stay as they are and the undo step stays open.
void AttributeManager::Refresh() {
  if (!following_drag_) {
    EndUndoStep();  // of a drag that never sent its last value
    subjects_ = source_ ? source_() : Subjects();
  }
  std::erase_if(subjects_, [](const auto& subject) { return !subject->Exists(); });

  const Revision now = RevisionNow();
  // Compares the nodes without their dirty counts. If only a count differs, the form is rebuilt
  // but keeps what is being typed.
  const auto node = &Revision::value_type::first;
  const bool same_nodes = described_ && std::ranges::equal(now, *described_, {}, node, node);
  if (!same_nodes) form_.Clear();  // what is typed was meant for the others
  if (!same_nodes || now != *described_ || HasNoteWithValue()) {
    form_.Build(CommonEntries(subjects_));
    // Taken again and not copied from `now`, because describing the subjects may itself raise
    // their counts, and the next refresh would then rebuild for nothing.
    described_ = RevisionNow();
  }
  ShowValues();
}

AttributeManager::Revision AttributeManager::RevisionNow() const {
  Revision revision;
  for (const std::shared_ptr<Subject>& subject : subjects_) {
    const BaseList2D* node = subject->Node();
    // A subject without a node gives {null, 0}, so two of them cannot be told apart here.
    revision.emplace_back(node, node == nullptr ? 0 : node->GetDirty(DIRTYFLAGS_DESCRIPTION));
  }
  return revision;
}

// A static text that has got its first value needs another gadget.
bool AttributeManager::HasNoteWithValue() const {
  // Without subjects the form has been built empty, so front() is not reached.
  return std::ranges::any_of(form_.Entries(), [this](const FormEntry& entry) {
    return entry.is_note && !subjects_.front()->Get(entry.id).IsNil();
  });
}

void AttributeManager::ShowValues() {
  const std::size_t count = subjects_.size();
  SetString(kAttributeHeading, count == 0   ? String("Nothing selected")
                               : count == 1 ? subjects_.front()->Name()
                                            : String::FromUInt(count) + " objects");
  for (const FormEntry& entry : form_.Entries()) {
    // One subject that disables the parameter disables it for all.
    const bool enabled = std::ranges::all_of(
        subjects_, [&entry](const auto& subject) { return subject->IsEnabled(entry.id); });
    form_.Show(entry, StateOf(entry.id), enabled);
  }
}

// The first subject's value, and whether another one differs: 5, 5 and 7 give 5 and true. Needs at
// least one subject.
TriState AttributeManager::StateOf(std::int32_t id) const {
  const GeData first = subjects_.front()->Get(id);
  return {first, std::any_of(subjects_.begin() + 1, subjects_.end(),
                             [&](const auto& subject) { return subject->Get(id) != first; })};
}

bool AttributeManager::Command(std::int32_t id, const BaseContainer& message) {
  const FormEntry* found = form_.Find(ParameterOf(id));
  // A subject may have been deleted since the last refresh.
  std::erase_if(subjects_, [](const auto& subject) { return !subject->Exists(); });
  if (found == nullptr || subjects_.empty()) return false;
  const FormEntry entry = *found;  // a modal window of the module may rebuild the form
  if (entry.type == ParameterType::kButton) {
    PressButton(entry.id);
  } else if (id == GadgetIdOf(entry.id, ParameterPart::kBrowse)) {
    Browse(entry);
  } else {
    Edit(entry, id, message.GetData(BFM_ACTION_VALUE), message.GetBool(BFM_ACTION_INDRAG));
  }
  return true;
}

// Each object records its own changes, or none. The user undoes them together.
void AttributeManager::PressButton(std::int32_t id) {
  const BaseList2D* first = subjects_.front()->Node();
  BaseDocument* document = first == nullptr ? nullptr : first->GetDocument();
  const std::size_t steps = IsOpenDocument(document) ? document->GetUndoSteps() : 0;
  // Goes through a copy, because a button can run code that refreshes this window and replaces
  // subjects_.
  for (const std::shared_ptr<Subject>& subject : Subjects(subjects_)) subject->PressButton(id);
  // Asked again, because the button may have closed the document. With 4 steps before and three
  // objects that record one each, steps 5 to 7 become one.
  if (IsOpenDocument(document)) document->JoinUndoSteps(steps);
  EventAdd();
}

void AttributeManager::Browse(const FormEntry& entry) {
  Filename file = StateOf(entry.id).value.GetFilename();
  if (FileSelect(file, FileSelectMode::kLoad, entry.settings.GetString(DESC_NAME))) {
    // Passes the parameter's own id, as if the path had been typed into its field. A cancelled
    // dialog changes nothing.
    Edit(entry, entry.id, String(file.string()), false);
  }
}

void AttributeManager::Edit(const FormEntry& entry, std::int32_t gadget_id, const GeData& entered,
                            bool in_drag) {
  // Later values of a drag find the step already open, so the whole drag is undone at once.
  if (undo_document_ == nullptr) BeginUndoStep();
  for (const std::shared_ptr<Subject>& subject : Subjects(subjects_)) {
    if (!subject->Exists()) continue;
    // Worked out from each subject's own value, so a gadget for one part of a value can leave the
    // other parts different. The copy and the check above are needed because Set may change the
    // list or delete a subject.
    subject->Set(entry.id, EditedValue(entry, gadget_id, entered, subject->Get(entry.id)));
  }
  if (!in_drag) EndUndoStep();
  EventAdd();
  if (in_drag) FollowDragStep();
}

// The scene and the form follow each step, and the undo step stays open.
void AttributeManager::FollowDragStep() {
  // AnswerEvent leads to Refresh. Without the flag, that would end the undo step after the first
  // value of the drag.
  following_drag_ = true;
  AnswerEvent();
  following_drag_ = false;
  GeUpdateUI();  // the whole refresh, also if the drag never sends its last value
}

void AttributeManager::BeginUndoStep() {
  const BaseList2D* first = subjects_.front()->Node();
  // The edit still takes place, but without an undo step of this window.
  if (first == nullptr || !IsOpenDocument(first->GetDocument())) return;
  undo_document_ = first->GetDocument();
  undo_document_->StartUndo();
  for (const std::shared_ptr<Subject>& subject : subjects_) {
    // Has to come before the first Set, so that the old state is what gets recorded.
    undo_document_->AddUndo(UndoKind::kChange, subject->Node());
  }
}

void AttributeManager::EndUndoStep() {
  // The document may have been closed since a drag left the step open.
  BaseDocument* document = std::exchange(undo_document_, nullptr);
  if (IsOpenDocument(document)) document->EndUndo();
}

}  // namespace host
