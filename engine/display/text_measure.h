// Fitting texts to a width and placing a caret in them, for any way of measuring. Texts are UTF-8.
// Any thread on which the measuring function may run.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace kavel {

// The width of a text. A longer prefix must never be narrower.
using TextMeasure = std::function<double(std::string_view)>;

// `text` if it fits. Otherwise its longest prefix that fits together with "...", followed by those
// dots; the dots alone when nothing fits.
std::string ShortenText(std::string_view text, double max_width, const TextMeasure& measure);

// The positions that a caret can take in one line of text.
class CaretStops {
 public:
  CaretStops() = default;
  // The text starts at `origin`.
  CaretStops(std::string_view text, double origin, const TextMeasure& measure);

  // True until a text was measured.
  bool IsEmpty() const { return stops_.empty(); }
  // The x of the last stop at or before the byte offset; 0 when empty.
  double XOf(int offset) const;
  // The byte offset of the stop nearest to `x`, the earlier of two; 0 when empty.
  int OffsetAt(double x) const;

 private:
  struct Stop {
    int offset;
    double x;
  };
  std::vector<Stop> stops_;
};

}  // namespace kavel
