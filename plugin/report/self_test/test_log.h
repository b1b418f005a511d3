// The result lines of the report's self-test.
#pragma once

#include <string>
#include <string_view>

namespace kavel {

struct ReportTestLog {
  std::string text;
  int passed = 0;
  int failed = 0;
};

inline void AddReportTestResult(ReportTestLog& log, bool passed, std::string_view text) {
  log.text.append(passed ? "PASS  " : "FAIL  ").append(text).append("\n");
  ++(passed ? log.passed : log.failed);
}

}  // namespace kavel
