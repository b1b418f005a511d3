// Automatic names of projector objects, such as "Acme X1 – ZL-2", and how a name is updated for a
// new model or lens while keeping the words that the user added. Thread-safe.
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

// An empty label is replaced by its fallback.
struct AutoNameLabels {
  std::string brand;
  std::string model;
  std::string model_fallback;
  bool with_lens = false;
  std::string lens;
  std::string lens_fallback;
};

AutoName MakeAutoName(const AutoNameLabels& labels);
// All strings are empty for an unknown projector. An unknown lens is omitted.
AutoName ComposeAutoName(const ProjectorDatabase& database, std::int32_t projector,
                         std::int32_t lens);

std::string AutoNameFull(const AutoName& name);
// Splits a full name at its last separator, a dash or hyphen between spaces. `model` stays empty.
AutoName SplitAutoName(const std::string& name);

struct AutoRename {
  bool valid = false;  // if false, the object keeps its name
  std::string new_name;
  std::string remember;  // pass as `remembered` in the next call
};

// Computes the new name of an object named `current` whose last automatic name was `remembered`.
AutoRename RenameWithAutoName(const std::string& current, const std::string& remembered,
                              const AutoName& fresh);

}  // namespace kavel
