/*
 * Keeps the report as one JSON string in a container inside the document's data. Storing works on
 * a copy of that container, which is written back whole.
 */
#include "plugin/report/storage.h"

#include "engine/report/report_json.h"

namespace kavel {

std::optional<Report> LoadReport(host::BaseDocument& document) {
  const host::BaseContainer stored = Get(document.Data(), DOCUMENT_REPORT);
  if (!Has(stored, REPORT_JSON)) return Report();
  return ReportFromJson(Get(stored, REPORT_JSON).Utf8());
}

void StoreReport(host::BaseDocument& document, const Report& report) {
  host::BaseContainer stored = Get(document.Data(), DOCUMENT_REPORT);
  if (!LoadReport(document)) {
    // The unreadable text is copied before REPORT_JSON is overwritten. With entries 1 and 2 taken,
    // it goes to 3.
    std::int32_t free_entry = REPORT_JSON.id;
    while (stored.Has(free_entry)) ++free_entry;
    stored.SetData(free_entry, stored.GetData(REPORT_JSON.id));
  }
  Set(stored, REPORT_JSON, ReportToJson(report));
  Set(document.Data(), DOCUMENT_REPORT, stored);
  document.SetChanged();
}

}  // namespace kavel
