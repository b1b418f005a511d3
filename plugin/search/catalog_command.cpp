// The Projector Catalog command and its modal dialog.
#include <memory>
#include <optional>
#include <vector>

#include "engine/search/catalogue_list.h"
#include "host/dialogs/dialog.h"
#include "host/dialogs/tree_view.h"
#include "host/plugins/command_data.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/base/icons.h"
#include "plugin/search/search.h"

namespace kavel {
namespace {

constexpr char kTitle[] = "Projector Catalog";

// The tree view holds no data of its own: it asks this object for handles, names and the
// selection, which come from `list_`. Typing and the arrow keys change `list_` and then call
// ShowList. OK, Enter and a left click all end in Pick, which stores the result and closes the
// dialog.
class CatalogDialog final : public host::GeDialog, private host::TreeViewFunctions {
 public:
  // Returns when the dialog has closed; nullopt if nothing was picked.
  std::optional<ProjectorPick> Run() {
    // The dialog is modal, so this call returns only after it has closed, and `picked_` is final
    // by then.
    GeDialog::Open({.type = host::DialogType::kModalResizeable,
                    .plugin_id = kCatalogCommand,
                    .size = {380, 460}});
    return picked_;
  }

  bool CreateLayout() override {
    constexpr std::int32_t kScaleBoth = host::BFH_SCALEFIT | host::BFV_SCALEFIT;
    SetTitle(kTitle);
    GroupBegin(0, kScaleBoth, {.border = {6, 6, 6, 6}, .spacing = {0, 4}});
    AddEditText(CATALOG_WORDS, host::BFH_SCALEFIT);
    AddTreeView(CATALOG_LIST, kScaleBoth, 320, *this);
    AddStaticText(CATALOG_STATUS, host::BFH_SCALEFIT, "");
    return GroupEnd();
  }

  bool InitValues() override {
    list_ = CatalogueList(GetProjectorDatabase().get());
    // Sized once, before the tree view asks for a row. Resizing it later could move the elements
    // and leave the tree view with dead handles. HandleOf relies on the row count never growing
    // beyond this size.
    row_handles_.resize(list_.RowCount());
    ShowList();
    Activate(CATALOG_WORDS);
    return true;
  }

  bool Command(std::int32_t id, const host::BaseContainer& message) override {
    if (id == host::IDC_OK) {
      // Without a selection Pick does nothing and the dialog stays open.
      Pick(list_.Selected());
    } else if (id == CATALOG_WORDS) {
      FollowSearchField(message);
    } else {
      return GeDialog::Command(id, message);
    }
    return true;
  }

  bool Message(const host::BaseContainer& message, host::BaseContainer& result) override {
    // Enter is consumed only if it picked something. Otherwise it goes on to the base class like
    // other messages.
    if (host::InputMessage::From(message).IsKey(host::KEY_ENTER) && Pick(list_.Selected())) {
      return true;
    }
    return GeDialog::Message(message, result);
  }

 private:
  void FollowSearchField(const host::BaseContainer& message) {
    // The arrow keys arrive as flags on the text field's own command. With neither flag set the
    // text is searched instead, and a false result leaves the view untouched.
    const bool down = message.GetBool(host::BFM_ACTION_KEY_DOWN);
    if (down || message.GetBool(host::BFM_ACTION_KEY_UP)) {
      list_.MoveSelection(down);
    } else if (!list_.Search(GetString(CATALOG_WORDS).value_or("").Utf8())) {
      return;
    }
    ShowList();
  }

  void ShowList() {
    ScrollToSelection(CATALOG_LIST);
    SetString(CATALOG_STATUS, list_.StatusText());
  }

  // Only the first pick counts. Returns whether this was it.
  bool Pick(std::optional<std::size_t> row) {
    // Closing may not stop events already on their way, so a second click can't replace the first
    // pick.
    if (picked_ || !row) return false;
    picked_ = list_.Row(*row).pick;
    Close();
    return true;
  }

  host::TreeRow GetFirst() override { return HandleOf(0); }
  // The tree view walks the rows with this. With 3 rows, the handle of row 2 leads to index 3,
  // which HandleOf turns into null, and the walk ends. The handle passed in must not be null,
  // since the result of RowOf is dereferenced unchecked.
  host::TreeRow GetNext(host::TreeRow row) override { return HandleOf(*RowOf(row) + 1); }
  host::String GetName(host::TreeRow row) override { return list_.Row(*RowOf(row)).label; }
  bool IsSelected(host::TreeRow row) override { return RowOf(row) == list_.Selected(); }
  void Select(host::TreeRow row) override { list_.Select(RowOf(row)); }
  // A single left click on a row picks it at once. False leaves other buttons, and clicks outside
  // the rows, to the tree view.
  bool MouseDown(host::TreeRow row, std::int32_t button) override {
    if (row == nullptr || button != host::BFM_INPUT_MOUSELEFT) return false;
    Pick(RowOf(row));
    return true;
  }

  host::TreeRow HandleOf(std::size_t row) {
    return row < list_.RowCount() ? &row_handles_[row] : nullptr;
  }
  std::optional<std::size_t> RowOf(host::TreeRow handle) const {
    if (handle == nullptr) return std::nullopt;
    // The elements are one byte each, so the distance from the first is the row index: the address
    // of element 4 gives 4.
    return static_cast<const char*>(handle) - row_handles_.data();
  }

  CatalogueList list_;
  std::vector<char> row_handles_;  // the tree view knows a row by the address of its element
  std::optional<ProjectorPick> picked_;
};

class CatalogCommand final : public host::CommandData {
 public:
  // Closing the dialog without a pick adds nothing but still counts as executed.
  bool Execute(host::BaseDocument* document, host::GeDialog*) override {
    if (const std::optional<ProjectorPick> pick = CatalogDialog().Run()) {
      const std::string name = NameOfPick(GetProjectorDatabase().get(), *pick);
      AddProjectorFromCatalog(document, *pick, name);
    }
    return true;
  }
};

}  // namespace

bool RegisterCatalogCommand() {
  // Owned here and freed on return, so it outlives the registration call that gets the raw
  // pointer.
  const std::unique_ptr<host::BaseBitmap> icon = LoadCommandIcon(CommandIcon::kCatalog);
  return host::RegisterCommandPlugin(
      {.id = kCatalogCommand,
       .name = kTitle,
       .icon = icon.get(),
       .help = "Search the catalog and add a projector with its default lens",
       .command = std::make_unique<CatalogCommand>()});
}

}  // namespace kavel
