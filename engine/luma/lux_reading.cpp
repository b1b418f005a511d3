/*
 * Turns a reading into lines of text for display. FormatReadoutLines puts the total first and then
 * adds a line per contribution, in the order given. LineOf joins the chosen fields with
 * AppendReadoutPart, which adds a separator before each part but the first.
 */
#include "engine/luma/lux_reading.h"

#include <utility>

#include "engine/base/number_text.h"

namespace kavel {
namespace {

constexpr std::size_t kLongestPart = 159;

void AppendReadoutPart(std::string& line, const std::string& part) {
  if (!line.empty()) line += " | ";
  line += part.substr(0, kLongestPart);
}

std::string LuxText(double lux) {
  return FixedNumberText(lux, 1) + " lux";
}

std::string LineOf(const LuxContribution& light, const ReadoutFields& fields) {
  std::string line;
  if (fields.show_lux) AppendReadoutPart(line, LuxText(light.lux));
  if (fields.show_distance) {
    // The distance is stored in centimetres: 253 becomes 2.53 m.
    AppendReadoutPart(line, FixedNumberText(light.distance_cm / 100, 2) + " m");
  }
  if (fields.show_mm_per_px && light.mm_per_px > 0) {
    AppendReadoutPart(line, FixedNumberText(light.mm_per_px, 2) + " mm/px");
  }
  return line;
}

}  // namespace

std::vector<std::string> FormatReadoutLines(const LuxReading& reading,
                                            const ReadoutFields& fields) {
  const std::size_t count = reading.contributions.size();
  // Comes before the fields are looked at, so this text appears even when all of them are off.
  if (count == 0) return {"No projector lights this point"};
  std::vector<std::string> lines;
  if (fields.show_lux && count >= 2) {
    AppendReadoutPart(lines.emplace_back(), "Total: " + LuxText(reading.total_lux) + " (" +
                                                std::to_string(count) + " projectors)");
  }
  for (const LuxContribution& light : reading.contributions) {
    std::string line = LineOf(light, fields);
    // A line is empty if every field is off, or if only the pixel size is on and it is unknown.
    if (!line.empty()) lines.push_back(std::move(line));
  }
  return lines;
}

}  // namespace kavel
