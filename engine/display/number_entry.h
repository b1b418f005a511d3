// Typing a number into a field that a gadget draws itself. A point and a comma both separate the
// decimals, in every locale. Pure functions; thread-safe.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/display/text_edit.h"

namespace kavel {

// What may replace the selection of an unsigned number: the digits of `offered`, and its first
// separator unless the rest of the field has one. At most 16 characters.
std::string FilterUnsignedEntry(const InlineTextEdit& field, std::string_view offered);

// Whether a signed number takes the character: a digit, its only separator or a leading minus.
bool SignedEntryAccepts(const InlineTextEdit& field, char typed);

// The number that the text starts with. Nullopt without a digit, or when the number overflows.
std::optional<double> ReadNumberEntry(std::string text);

}  // namespace kavel
