// Writes laid-out pages as a PDF file with searchable text, embedded font subsets and one bookmark
// for each section. Thread-safe.
#pragma once

#include <filesystem>
#include <span>
#include <string>

#include "engine/report/painter.h"
#include "engine/report/report.h"

namespace kavel {

// Returns the error, or an empty string on success. A failure leaves an existing file unchanged.
[[nodiscard]] std::string WritePdfReport(const std::filesystem::path& file,
                                         std::span<const ReportPage> pages, const Report& report,
                                         const FrameImages& images, const ReportFonts& fonts);

}  // namespace kavel
