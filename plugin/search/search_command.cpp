// The Projector Search command.
#include <memory>

#include "host/plugins/command_data.h"
#include "plugin/base/icons.h"
#include "plugin/search/search.h"
#include "plugin/search/search_dialog.h"

namespace kavel {
namespace {

// Opens its dialog on demand and lets the host restore it with a saved layout. Both ways use the
// same plugin id and the same dialog object, so a restored window and an opened one share their
// search state.
class SearchCommand final : public host::CommandData {
 public:
  bool Execute(host::BaseDocument*, host::GeDialog*) override {
    return dialog_.Open({.plugin_id = kSearchCommand, .size = {1240, 860}});
  }
  bool RestoreLayout(void* saved) override {
    return dialog_.RestoreLayout(kSearchCommand, 0, saved);
  }

 private:
  SearchDialog dialog_;  // keeps its state between openings
};

}  // namespace

bool RegisterSearchCommand() {
  // The icon stays owned here and is lent as a plain pointer, so it has to live until the
  // registration returns. The command object is handed over for good.
  const std::unique_ptr<host::BaseBitmap> icon = LoadCommandIcon(CommandIcon::kSearch);
  return host::RegisterCommandPlugin(
      {.id = kSearchCommand,
       .name = "Projector Search",
       .icon = icon.get(),
       .help = "Search the projector database with field queries (brand=Panasonic, lumens>25000, "
               "weight<80, throw<0.8, quad=yes, ...), group the results the way you read them, "
               "compare as many models as you pin spec against spec, and add the one you picked to "
               "the scene with its lens.",
       .command = std::make_unique<SearchCommand>()});
}

}  // namespace kavel
