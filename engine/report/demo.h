// A complete report to start from. Thread-safe.
#pragma once

#include "engine/report/report.h"

namespace kavel {

// An overview with two views, the five tables, and the view from every projector.
Report MakeDemoReport(const ReportScene& scene);

}  // namespace kavel
