// The texts of the report's tables. Locale-independent and thread-safe.
#pragma once

#include <string>
#include <vector>

#include "engine/report/report.h"

namespace kavel {

// `decimals` is clamped to 0..6. Never returns a negative zero.
std::string RbFixed(double value, int decimals);

struct ReportColumn {
  std::string head;  // with the unit on a second line
  bool is_number = true;
};

struct ReportCell {
  std::string text;
  bool red = false;
};

enum class ReportRowKind { kPlain = 0, kTotal = 1, kMachine = 2 };

struct ReportRow {
  ReportRowKind kind = ReportRowKind::kPlain;
  // With fewer cells than columns, the last one is a text that spans the remaining columns.
  std::vector<ReportCell> cells;
};

struct ReportTable {
  std::string title;
  std::vector<ReportColumn> columns;
  std::vector<ReportRow> rows;
  std::vector<ReportCell> notes;
};

// Here and below, an unknown source counts as the first.
const char* TableSourceName(TableSource source);

// Without projectors the table has no rows, and one note that says so.
ReportTable FillReportTable(TableSource source, const ReportScene& scene,
                            const TableOptions& options = {});

// Whether the expanded table has machine rows. Cheap, unlike filling it.
bool TableHasMachineRows(TableSource source, const ReportScene& scene);

}  // namespace kavel
