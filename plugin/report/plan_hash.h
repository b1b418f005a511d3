// Identifies the plan that a report's rendered views show. Main thread.
#pragma once

#include <cstdint>

#include "engine/report/report_scene.h"
#include "host/scene/document.h"

namespace kavel {

// Covers what the tables print and what renders show: shapes, places and lamps, but no cameras and
// no materials. Equal objects that change places make another plan. The order of the objects, the
// selection and rounding errors do not. The document must be evaluated, and `scene` be its present
// one. Comparable only within one run.
std::uint64_t HashPlan(const host::BaseDocument& document, const ReportScene& scene);

}  // namespace kavel
