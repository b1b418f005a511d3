// The names that projector objects get by themselves, as "Acme X1 – ZL-2", and how such a name
// follows a new choice while it keeps the words that the user has put into it. Safe on any thread.
#pragma once

#include <cstdint>
#include <string>

#include "engine/catalogue/projector_database.h"

namespace kavel {

struct AutoName {
  std::string head;  // brand and model
  std::string model;
  std::string lens;  // empty when the name has no lens part
};

// Where a label is empty its fallback serves.
struct AutoNameLabels {
  std::string brand;
  std::string model;
  std::string model_fallback;
  bool with_lens = false;
  std::string lens;
  std::string lens_fallback;
};

AutoName MakeAutoName(const AutoNameLabels& labels);
// All texts are empty for an unknown projector; an unknown lens is left out.
AutoName ComposeAutoName(const ProjectorDatabase& database, std::int32_t projector,
                         std::int32_t lens);

std::string AutoNameFull(const AutoName& name);
// Cuts a full name at its last separator, a dash or a hyphen between blanks. `model` stays empty.
AutoName SplitAutoName(const std::string& name);

struct AutoRename {
  bool valid = false;  // when not set, the object keeps its name
  std::string new_name;
  std::string remember;  // to be passed as `remembered` the next time
};

// The new name of an object called `current` whose last automatic name was `remembered`.
AutoRename RenameWithAutoName(const std::string& current, const std::string& remembered,
                              const AutoName& fresh);

}  // namespace kavel
