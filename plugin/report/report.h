// The installation report: its command, and the self-test that the host's command line can ask for.
// Main thread.
#pragma once

#include <cstdint>

namespace kavel {

inline constexpr std::int32_t kInstallationReportCommand = 1070268;
// The one gadget of the command's dialog: the editor.
inline constexpr std::int32_t kReportEditorGadget = 1000;

// Returns false when the host refuses the command.
[[nodiscard]] bool RegisterInstallationReportCommand();

// Notes "-bc_report_test FOLDER" and "-bc_report_window". Once the host has started, it also runs
// the self-test.
void ScanReportTestArguments(std::int32_t argc, const char* const* argv);
// Notes that the host has started, and runs the self-test if it was asked for.
void RunReportSelfTest();

}  // namespace kavel
