/*
 * Turns a window into lines of text and compares such texts with some tolerance for rounding.
 * ReadWindow makes every page of tabs visible in turn and collects its gadgets, so reading changes
 * which page is shown. ReadAlike then walks through two texts side by side, matching numbers by
 * value and everything else character by character.
 */
#include "tests/module/careless/window_reading.h"

#include <algorithm>
#include <cmath>

#include "engine/base/number_text.h"
#include "host/attributes/form.h"

namespace kavel {
namespace {

void ReadShownPage(const host::WindowDriver& window, std::vector<std::string>& lines) {
  for (const host::GadgetState& gadget : window.States()) {
    if (!gadget.visible) continue;
    std::string line = std::to_string(gadget.id) + (gadget.enabled ? ": " : " (disabled): ") +
                       (gadget.mixed ? "mixed " : "") + gadget.text;
    for (const host::MenuItem& choice : gadget.choices) line += " | " + choice.text.Utf8();
    // Groups, and gadgets that the driver does not have, give only their state and no drawn texts.
    if (!gadget.is_group && window.Has(gadget.id)) {
      for (const std::string& text : window.DrawnTexts(gadget.id)) line += " / " + text;
    }
    lines.push_back(std::move(line));
  }
}

// The number that the text starts with, and what its last digit is worth.
struct WrittenNumber : NumberPrefix {
  explicit WrittenNumber(std::string_view text) : NumberPrefix(ReadNumberPrefix(text)) {
    const std::size_t point = text.substr(0, length).find('.');
    // In "12.50" the point is at 2 and the length is 5, so the last digit is worth 0.01. Without a
    // point it stays 1.
    if (point != std::string::npos) last_digit = std::pow(10, -double(length - point - 1));
  }
  double last_digit = 1;
};

}  // namespace

std::vector<std::string> ReadWindow(host::WindowDriver& window) {
  std::vector<std::string> lines;
  if (!window.Has(host::kAttributeTabs)) {
    ReadShownPage(window, lines);
  } else {
    for (const host::MenuItem& tab : window.State(host::kAttributeTabs).choices) {
      window.Reveal(tab.id);
      ReadShownPage(window, lines);
    }
  }
  return lines;
}

bool ReadAlike(std::string_view a, std::string_view b) {
  while (!a.empty() && !b.empty()) {
    const WrittenNumber x(a), y(b);
    // Where either side has no number, single characters must match.
    if (x.length == 0 || y.length == 0) {
      if (a.front() != b.front()) return false;
      a.remove_prefix(1);
      b.remove_prefix(1);
    } else {
      // The coarser text gets no extra room: "0.12" and "0.13" are alike, "1.2" and "1.25" are
      // not. The factor 1.01 absorbs floating-point error in a difference of exactly one digit.
      if (std::abs(x.value - y.value) > 1.01 * std::min(x.last_digit, y.last_digit)) return false;
      a.remove_prefix(x.length);
      b.remove_prefix(y.length);
    }
  }
  return a.empty() && b.empty();
}

}  // namespace kavel
