// Lists the open documents; host/scene/document.h opens and closes them. Main thread.
#pragma once

#include <vector>

namespace host {

class BaseDocument;

// In the order in which they were opened.
std::vector<BaseDocument*> OpenDocuments();

}  // namespace host
