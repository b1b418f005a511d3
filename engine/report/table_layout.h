// Sets a table on the pages. Thread-safe.
#pragma once

#include "engine/report/page_flow.h"
#include "engine/report/tables.h"

namespace kavel {

// Breaks between rows and repeats the head. Texts wrap within their column; numbers never do.
void FlowTable(PageFlow& flow, const ReportTable& table);

}  // namespace kavel
