// The report as the JSON text that documents store. Thread-safe.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/report/report.h"

namespace kavel {

std::string ReportToJson(const Report& report);

// Returns nullopt if the text is damaged, of another format or of a newer version.
std::optional<Report> ReportFromJson(std::string_view text);

}  // namespace kavel
