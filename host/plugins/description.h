// Descriptions define what the attribute manager shows for a node: its parameters in groups, with
// their names, types, units and limits. Each resource is a file "res/description/NAME.json" beside
// the module. Main thread.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "host/scene/node.h"

namespace host {

// The module's resources: the folder "res" beside it.
struct GeResource {
  // Loads the descriptions. Returns false if the folder is missing; an invalid file is skipped with
  // a console warning.
  static bool Init();
  static void Free();
};

enum class ParameterType {
  kGroup,
  kStaticText,
  kButton,
  kBool,
  kInt32,
  kFloat,
  kVector,
  kString,
  kFilename,
  kLink,
  kCustom,  // see DESC_DATA_TYPE
};

enum class ParameterUnit : std::int32_t {
  kNone,
  kLength,   // centimetres
  kAngle,    // radians, shown in degrees
  kPercent,  // 1 is shown as 100 %
  kColour,   // a vector that is shown as a swatch
};

// Keys of an entry's settings container.
enum DescriptionKeys : std::int32_t {
  DESC_NAME = 1,
  DESC_SHORT_NAME = 2,
  DESC_ANIMATION_MODE = 10,
  DESC_CYCLE = 14,  // a container that maps each choice to its label
  DESC_HIDE = 15,
  DESC_CUSTOM_GUI = 21,  // its id, or the resource symbol that a file gives as "gui"
  DESC_COLUMNS = 22,
  DESC_HORIZONTAL_SCALING = 30,
  DESC_UNIT = 101,
  DESC_MINIMUM = 102,
  DESC_MAXIMUM = 103,
  DESC_STEP = 104,
  // The id of a custom data type. A file gives its resource symbol as "data_type"; that of an
  // unregistered type loads as 0.
  DESC_DATA_TYPE = 105,
};

struct DescriptionEntry {
  DescId id = 0;
  ParameterType type = ParameterType::kStaticText;
  std::int32_t group = 0;  // id of the enclosing group; 0 at the top level
  BaseContainer settings = BaseContainer();
};

class Description {
 public:
  // Loads a copy of the resource registered for a plug-in, or of the resource with that name.
  // Returns false if there is none.
  bool LoadDescription(std::int32_t plugin_id);
  bool LoadDescription(const std::string& resource);

  // Returns the entry's settings for reading or editing, or null if there is no such entry.
  BaseContainer* GetParameter(const DescId& id);
  // Appends the entry to its group. Returns false if the id is taken or the group does not exist.
  bool AddEntry(DescriptionEntry entry);

  // In display order: each group precedes its members.
  const std::vector<DescriptionEntry>& Entries() const { return entries_; }

 private:
  std::vector<DescriptionEntry> entries_;
};

// Assigns a description resource to a plug-in. Returns false if the resource does not exist or the
// host refuses.
bool RegisterDescription(std::int32_t plugin_id, const std::string& resource);

}  // namespace host
