/*
 * Finds where a text must be cut and where a caret can stand by measuring prefixes that end on
 * code-point boundaries. CaretStops measures them once when built, and its lookups then search the
 * stored stops.
 */
#include "engine/display/text_measure.h"

#include <algorithm>
#include <cmath>

#include "engine/display/text_edit.h"

namespace kavel {

std::string ShortenText(std::string_view text, double max_width, const TextMeasure& measure) {
  if (measure(text) <= max_width) return std::string(text);

  std::string candidate;
  const auto cut_at = [&](int length) -> std::string& {
    return candidate.assign(text.substr(0, length)).append("...");
  };
  // Both are code-point boundaries: the longest prefix known to fit, the shortest known not to.
  int fits = 0;
  int too_long = static_cast<int>(text.size());
  while (NextCodePointBoundary(text, fits) < too_long) {
    // The second bound lies beyond fits, so the range shrinks in every round. The midpoint alone
    // could fall back to fits and loop forever.
    const int middle = std::max(PreviousCodePointBoundary(text, (fits + too_long) / 2 + 1),
                                NextCodePointBoundary(text, fits));
    (measure(cut_at(middle)) <= max_width ? fits : too_long) = middle;
  }
  // Cut again, as the last candidate tried may have been too long.
  return std::move(cut_at(fits));
}

CaretStops::CaretStops(std::string_view text, double origin, const TextMeasure& measure)
    : stops_{{0, origin}} {
  for (int offset = 0; offset < static_cast<int>(text.size());) {
    offset = NextCodePointBoundary(text, offset);
    stops_.push_back({offset, origin + measure(text.substr(0, offset))});
  }
}

double CaretStops::XOf(int offset) const {
  if (IsEmpty()) return 0;
  // An offset raised to 0 is past the first stop, so std::prev has an element.
  const auto after = std::ranges::upper_bound(stops_, std::max(offset, 0), {}, &Stop::offset);
  return std::prev(after)->x;
}

int CaretStops::OffsetAt(double x) const {
  if (IsEmpty()) return 0;
  return std::ranges::min(stops_, {}, [x](const Stop& stop) { return std::abs(stop.x - x); })
      .offset;
}

}  // namespace kavel
