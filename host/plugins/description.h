// What the attribute manager shows of a node: its parameters in groups, with their names, types,
// units and limits. Each resource is a file "res/description/NAME.json" beside the module. Main
// thread.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "host/scene/node.h"

namespace host {

// The module's resources: the folder "res" beside it.
struct GeResource {
  // Reads the descriptions. False without the folder; a file that states nonsense is left out, with
  // a warning on the console.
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
};

enum class ParameterUnit : std::int32_t {
  kNone,
  kLength,   // centimetres
  kAngle,    // radians, shown in degrees
  kPercent,  // 1 is shown as 100 %
};

// What the settings of an entry hold.
enum DescriptionKeys : std::int32_t {
  DESC_NAME = 1,
  DESC_SHORT_NAME = 2,
  DESC_ANIMATION_MODE = 10,
  DESC_CYCLE = 14,  // a container: a text for each value that can be chosen
  DESC_HIDE = 15,
  DESC_CUSTOM_GUI = 21,
  DESC_COLUMNS = 22,
  DESC_HORIZONTAL_SCALING = 30,
  DESC_UNIT = 101,
  DESC_MINIMUM = 102,
  DESC_MAXIMUM = 103,
  DESC_STEP = 104,
};

struct DescriptionEntry {
  DescId id = 0;
  ParameterType type = ParameterType::kStaticText;
  std::int32_t group = 0;  // the id of the group around it; 0 at the top
  BaseContainer settings = BaseContainer();
};

class Description {
 public:
  // Fills it with a copy of the resource that is registered for a plug-in or has that name. False
  // without one.
  bool LoadDescription(std::int32_t plugin_id);
  bool LoadDescription(const std::string& resource);

  // The settings of an entry, to read or change; null when there is no such entry.
  BaseContainer* GetParameter(const DescId& id);
  // Behind what the group already holds. False when the id is taken or no such group exists.
  bool AddEntry(DescriptionEntry entry);

  // Each group before its content, and that in its order.
  const std::vector<DescriptionEntry>& Entries() const { return entries_; }

 private:
  std::vector<DescriptionEntry> entries_;
};

// Names the resource of a plug-in. False when it does not exist or the host refuses.
bool RegisterDescription(std::int32_t plugin_id, const std::string& resource);

}  // namespace host
