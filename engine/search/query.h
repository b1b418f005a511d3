// The query language of the search, as in: brand=acme lumens>25000 throw<0.8 "short throw".
// Nothing in it is an error: a term with an unknown key is free text, and a term whose value cannot
// be read is dropped. Thread-safe.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/search/fields.h"
#include "engine/search/query_numbers.h"

namespace kavel {

struct QueryTerm {
  std::string raw;    // as typed, without quotes
  std::string key;    // in lower case; empty without an operator
  std::string op;     // empty for free text
  std::string value;  // the whole term if there is no operator

  friend bool operator==(const QueryTerm&, const QueryTerm&) = default;
};

// Splits at blanks outside double quotes. An open quote runs to the end.
std::vector<QueryTerm> TokenizeQuery(std::string_view query);

// The field's kind and lens test say which of the other members applies.
struct FieldCondition {
  const SearchField* field = nullptr;
  std::string text;  // in lower case
  NumberTest test;
  bool wanted = false;
};

// Shows the user how a term was understood.
struct QueryChip {
  std::string text;
  std::int32_t term_index = 0;
  bool field_term = false;

  friend bool operator==(const QueryChip&, const QueryChip&) = default;
};

// A model must satisfy everything in it. A repeated term adds a chip, but no second condition.
struct SearchQuery {
  std::vector<std::string> free_words;  // in lower case
  std::vector<FieldCondition> model_conditions;
  std::vector<FieldCondition> lens_conditions;  // must all hold for the same lens
  std::vector<QueryChip> chips;
};

SearchQuery ParseQuery(std::span<const QueryTerm> terms);

// Replaces all terms of the field by "key=value" at the end, or by nothing if `value` is empty.
std::string SetQueryField(std::string_view query, std::string_view key, std::string_view value);
std::string QueryWithoutTerm(std::span<const QueryTerm> terms, std::size_t index);
// Appends "key=", for the user to complete.
std::string QueryWithFieldKey(std::string query, std::string_view key);

}  // namespace kavel
