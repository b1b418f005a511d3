// The calculations of the attribute manager's gadgets, which levels L8, L12 and L13 pass on to.
// Each throws for a name that it does not know. Any thread.
#pragma once

#include <string>

#include "engine/base/json.h"

namespace kavel {

class ProjectorDatabase;

// The graduation of the throw-ratio scale, and ratios as text.
Json AmGadgetsL8(const std::string& name, const Json& input);

// "ParseId" and "InfoSheet". Without a database the sheet is empty.
Json AmGadgetsL12(const std::string& name, const Json& input, const ProjectorDatabase* database);

// The floors of typed values, and the figures that honour a request in the calculation block.
Json AmGadgetsL13(const std::string& name, const Json& input);

}  // namespace kavel
