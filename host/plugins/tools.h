// The registered tools, as the user sees them. Main thread.
#pragma once

#include "host/plugins/tool_data.h"

namespace host {

struct Tool {
  String name;
  std::int32_t flags = 0;
  std::shared_ptr<const BaseBitmap> icon;
  String help;
  std::unique_ptr<DescriptionToolData> data;
  BaseContainer settings = BaseContainer();
};

// Null for an unknown id and for the host's own Move tool.
Tool* FindTool(std::int32_t id);

// Makes it the document's active tool and raises an event. Returns false if the id is neither
// kMoveTool nor that of an enabled tool.
bool ActivateTool(BaseDocument& document, std::int32_t id);

void ForgetTools();

}  // namespace host
