// Sets the pictures of a block on the pages, with their labels and the caption. Thread-safe.
#pragma once

#include "engine/report/page_flow.h"
#include "engine/report/report.h"

namespace kavel {

// The caption flows under its own role, because the editor shows a field in its place.
void FlowFrames(PageFlow& flow, const ReportSection& section, const ReportBlock& block,
                const ReportScene& scene);

}  // namespace kavel
