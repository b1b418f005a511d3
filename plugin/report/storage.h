// Keeps a report in its document. Main thread.
#pragma once

#include <optional>

#include "engine/report/report.h"
#include "host/scene/document.h"
#include "plugin/base/param.h"
#include "plugin/report/report.h"

namespace kavel {

inline constexpr Param<host::BaseContainer> DOCUMENT_REPORT{.id = kInstallationReportCommand};
// Inside DOCUMENT_REPORT. The entries after it hold reports that could not be read.
inline constexpr Param<host::String> REPORT_JSON{.id = 1};

// An empty report if the document has none; nullopt if it has one that cannot be read.
std::optional<Report> LoadReport(host::BaseDocument& document);

// Marks the document as changed. A stored report that cannot be read moves to the next free entry.
void StoreReport(host::BaseDocument& document, const Report& report);

}  // namespace kavel
