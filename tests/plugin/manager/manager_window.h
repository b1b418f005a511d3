// A scene with the Projector Manager open. Rows are addressed by the name that the list shows and
// columns by their title, as a user finds them.
#pragma once

#include <algorithm>
#include <initializer_list>
#include <string>
#include <vector>

#include "host/driver/window_driver.h"
#include "host/plugins/command_data.h"
#include "plugin/manager/manager.h"
#include "plugin/manager/stored_groups.h"
#include "tests/support/projector_scene.h"

namespace kavel {

using Names = std::vector<std::string>;

class ManagerWindow : public ProjectorScene {
 protected:
  // Appends custom projectors to the scene.
  void Add(const Names& names, const std::string& group = "") {
    for (const std::string& name : names) {
      // Collected anew on each pass, so the projector just inserted becomes the predecessor of the
      // next one and the scene keeps the order of the names. An empty scene has no predecessor to
      // give.
      const std::vector<host::BaseObject*> earlier = CollectSceneProjectors(document_);
      host::BaseObject* projector =
          document_->InsertObject(host::BaseObject::Alloc(kProjectorObject), nullptr,
                                  earlier.empty() ? nullptr : earlier.back());
      projector->SetName(name);
      SetProjectorGroup(projector, group);
    }
    Settle();
  }

  // Takes the first projector of that name, so a test needs distinct names. An unknown name
  // throws, because a reference has no null to return.
  host::BaseObject& Projector(const std::string& name) const {
    for (host::BaseObject* projector : CollectSceneProjectors(document_)) {
      if (projector->GetName().Utf8() == name) return *projector;
    }
    throw std::invalid_argument("No projector is named " + name);
  }
  ProjectorManagerState State(const std::string& name) const {
    return ProjectorManagerState::Read(&Projector(name));
  }

  template <class Predicate>
  Names Those(const Predicate& wanted) const {
    Names names;
    for (const host::BaseObject* projector : CollectSceneProjectors(document_)) {
      if (wanted(projector)) names.push_back(projector->GetName().Utf8());
    }
    return names;
  }
  Names Lit() const { return Those(IsProjectorLit); }
  Names Selected() const {
    return Those([](auto* projector) { return projector->GetBit(host::BIT_ACTIVE); });
  }

  // Whether the area shows that text.
  bool Shows(std::int32_t area, const std::string& text) {
    return window_.FindText(area, text).has_value();
  }
  // The names of the visible rows, from the top.
  Names Listed() {
    Names texts = window_.DrawnTexts(kManagerList);
    // Cuts the title and whatever is drawn after it. This relies on the rows being drawn before
    // the header.
    texts.erase(std::ranges::find(texts, "PROJECTOR"), texts.end());
    // Drops texts of digits alone; an empty text goes too, as find_first_not_of returns npos for
    // it. A projector named 12 would be missing from the result.
    std::erase_if(texts, [](const std::string& text) {
      return text.find_first_not_of("0123456789") == std::string::npos;
    });
    return texts;
  }

  // The crossing of two texts: x from the column title, y from the row's name. A text that is not
  // drawn makes value() throw, which fails the test.
  host::PixelPoint At(const std::string& row, const std::string& column = "PROJECTOR") {
    return {window_.FindText(kManagerList, column).value().Centre().x,
            window_.FindText(kManagerList, row).value().Centre().y};
  }
  void Click(const std::string& row, const std::string& column = "PROJECTOR",
             std::int32_t qualifier = 0) {
    window_.Click(kManagerList, At(row, column), {.qualifier = qualifier});
  }
  void Select(const Names& rows) {
    // The first row is clicked plainly to start a new selection, and the others with Shift to join
    // it.
    for (const std::string& row : rows) Click(row, "PROJECTOR", row == rows[0] ? 0 : host::QSHIFT);
  }
  // Drags from a cell through the offsets.
  void Drag(const std::string& row, const std::string& column,
            std::initializer_list<host::PixelPoint> offsets,
            host::DragEnd end = host::DragEnd::kRelease) {
    const host::PixelPoint start = At(row, column);
    std::vector<host::PixelPoint> path = {start};
    // Each offset counts from the start and not from the point before: {4, 0} and then {-10, 0}
    // ends 10 pixels left of the press.
    for (const auto [x, y] : offsets) path.push_back({start.x + x, start.y + y});
    window_.Drag(kManagerList, path, {}, end);
  }
  void Fold(const std::string& group) { window_.Click(kManagerList, {{10, At(group).y}}); }
  void Choose(const std::string& row, const std::string& item) {
    host::AnswerMenu(item);
    window_.RightClick(kManagerList, At(row));
  }
  void Undo() {
    EXPECT_TRUE(document_->DoUndo());
    Settle();
  }
  std::size_t UndoSteps() const { return document_->GetUndoSteps(); }

  static host::WindowDriver OpenManager() {
    // EXPECT and not ASSERT, because ASSERT_TRUE returns without a value and would not compile
    // here.
    EXPECT_TRUE(host::CallCommand(kProjectorManagerCommand));
    return host::WindowDriver(kProjectorManagerCommand);
  }

  // Set up after the scene and before the body of a derived fixture's constructor, so projectors
  // added there arrive while the manager is already open.
  host::WindowDriver window_ = OpenManager();
};

}  // namespace kavel
