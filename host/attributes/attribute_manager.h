// The window in which the user edits parameters: those of the selected objects, of one other node,
// of a tool, or of a preferences page. It follows the change events while it is open. Drive it with
// a WindowDriver, in which a parameter's id is that of its gadget (see also GadgetIdOf). Main
// thread.
#pragma once

#include <functional>

#include "host/attributes/form.h"
#include "host/attributes/subject.h"
#include "host/scene/document.h"

namespace host {

// The static text that names what is shown.
inline constexpr std::int32_t kAttributeHeading = -3;

class AttributeManager final : public GeDialog {
 public:
  ~AttributeManager() override { Close(); }

  // Each opens the window if necessary, and returns false if that fails.
  // The active document's selected objects, with the entries that all of them have.
  bool ShowSelection();
  // A tag, a material, a shader or a video post.
  bool ShowNode(const BaseList2D& node);
  bool ShowTool(std::int32_t tool_id);
  // Makes and initialises the page; false if it is not registered or refuses.
  bool ShowPreferences(std::int32_t page_id);

  bool CreateLayout() override;
  bool InitValues() override;
  bool CoreMessage(std::int32_t id, const BaseContainer& message) override;
  bool Command(std::int32_t id, const BaseContainer& message) override;
  void DestroyWindow() override;

 private:
  using Subjects = std::vector<std::shared_ptr<Subject>>;
  // The nodes, and how often each has marked its description dirty.
  using Revision = std::vector<std::pair<BaseLink, std::uint32_t>>;

  bool Show(const String& title, std::function<Subjects()> source);
  void Refresh();
  Revision RevisionNow() const;
  bool HasNoteWithValue() const;
  void ShowValues();
  TriState StateOf(std::int32_t id) const;
  void Edit(const FormEntry& entry, std::int32_t gadget_id, const GeData& entered, bool in_drag);
  void FollowDragStep();
  void Browse(const FormEntry& entry);
  void PressButton(std::int32_t id);
  void BeginUndoStep();
  void EndUndoStep();

  std::function<Subjects()> source_;
  Subjects subjects_;
  std::optional<Revision> described_;  // what the form was built for
  Form form_{*this};
  Owned<BaseList2D> page_;
  BaseDocument* undo_document_ = nullptr;  // while a step is open
  bool following_drag_ = false;
};

}  // namespace host
