// The calculations of the attribute manager's gadgets, which levels L8 and L12 pass on to. Both
// throw for a name that they do not know. Any thread.
#pragma once

#include <string>

#include "engine/base/json.h"

namespace kavel {

class ProjectorDatabase;

// The graduation of the throw-ratio scale, and ratios as text.
Json AmGadgetsL8(const std::string& name, const Json& input);

// "ParseId" and "InfoSheet". Without a database the sheet is empty.
Json AmGadgetsL12(const std::string& name, const Json& input, const ProjectorDatabase* database);

}  // namespace kavel
