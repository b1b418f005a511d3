/*
 * Splits the query text into terms, turns the terms into conditions and chips, and rewrites the
 * text when a field or a term changes. TokenizeQuery comes first: ParseQuery reads its terms, and
 * the index in a chip leads back to the term that QueryWithoutTerm can drop. Rewriting works on
 * the raw terms, so it keeps their spelling and normalizes only quotes and blanks.
 */
#include "engine/search/query.h"

#include <algorithm>
#include <optional>
#include <unordered_set>
#include <utility>

#include "engine/base/text.h"

namespace kavel {
namespace {

// Of two operators at the same place the earlier in this list wins.
constexpr std::string_view kOperators[] = {">=", "<=", "=", ">", "<", ":"};

constexpr std::string_view kYesWords[] = {"1", "y", "on", "yes", "true"};
constexpr std::string_view kNoWords[] = {"0", "n", "no", "off", "false"};

QueryTerm SplitTerm(const std::string& token) {
  std::size_t position = std::string::npos;
  std::string_view op;
  for (const std::string_view candidate : kOperators) {
    const std::size_t found = token.find(candidate);
    // Skips an operator without a key before it, and one that is absent or not further left than
    // the best so far. In "lumens>=5000", ">=" is found at 6, so "=" at 7 and ">" at 6 both lose.
    if (found == 0 || found >= position) continue;
    position = found;
    op = candidate;
  }
  // A plain word is also its own value; otherwise ParseQuery would skip it as a term without one.
  if (op.empty()) return {.raw = token, .value = token};
  return {token, LowerCase(token.substr(0, position)), std::string(op),
          token.substr(position + op.size())};
}

std::optional<bool> ParseYesNo(std::string_view text) {
  const std::string word = LowerCase(TrimBlanks(text));
  if (std::ranges::count(kYesWords, word) != 0) return true;
  if (std::ranges::count(kNoWords, word) != 0) return false;
  return std::nullopt;
}

bool TakesNumber(const SearchField& field) {
  if (field.kind != SearchFieldKind::kLens) return field.kind == SearchFieldKind::kNumber;
  return field.lens_test == LensTest::kThrowRatio || field.lens_test == LensTest::kAperture;
}

std::optional<FieldCondition> ParseCondition(const QueryTerm& term, const SearchField& field) {
  if (TakesNumber(field)) {
    // The fallback operator is equality for the lens figures and a minimum for the model's
    // figures.
    const CompareOp colon =
        field.kind == SearchFieldKind::kLens ? CompareOp::kEqual : CompareOp::kAtLeast;
    const auto test = ParseNumberTest(term.value, CompareOpFromText(term.op, colon));
    if (!test) return std::nullopt;
    // The condition keeps a pointer to the field, which must therefore be an entry of the constant
    // table and not a copy.
    return FieldCondition{.field = &field, .test = *test};
  }
  if (field.kind == SearchFieldKind::kYesNo) {
    const std::optional<bool> wanted = ParseYesNo(term.value);
    if (!wanted) return std::nullopt;
    return FieldCondition{.field = &field, .wanted = *wanted};
  }
  return FieldCondition{.field = &field, .text = LowerCase(term.value)};
}

std::string ChipText(const QueryTerm& term, const FieldCondition& condition) {
  const SearchField& field = *condition.field;
  // The chip shows the field's own key, so a term typed with the alias "tr" reads "throw".
  std::string text(field.key);
  if (field.kind == SearchFieldKind::kYesNo) return text + (condition.wanted ? " = yes" : " = no");
  if (!TakesNumber(field)) return text + " = " + term.value;
  text.append(" ").append(condition.test.Text());
  if (!field.unit.empty()) text.append(" ").append(field.unit);
  return text;
}

std::string Quoted(std::string_view text) {
  return '"' + std::string(text) + '"';
}

std::string QuotedIfNeeded(std::string_view text) {
  // Raw terms contain no quotes, as the tokenizer drops them, so wrapping the text needs no
  // escaping.
  const bool has_blank = text.find_first_of(kQueryBlanks) != std::string_view::npos;
  return has_blank ? Quoted(text) : std::string(text);
}

void AppendToken(std::string& query, std::string_view token) {
  if (!query.empty()) query += ' ';
  query += token;
}

}  // namespace

std::vector<QueryTerm> TokenizeQuery(std::string_view query) {
  std::vector<QueryTerm> terms;
  std::string token;
  const auto end_token = [&] {
    if (!token.empty()) terms.push_back(SplitTerm(token));
    token.clear();
  };
  bool in_quotes = false;
  for (const char c : query) {
    // A quote only switches whether blanks separate terms, even in the middle of one: brand="Big
    // Screen" becomes the single term brand=Big Screen. An unclosed quote reaches to the end of
    // the query.
    if (c == '"') {
      in_quotes = !in_quotes;
    } else if (!in_quotes && kQueryBlanks.find(c) != std::string_view::npos) {
      end_token();
    } else {
      token += c;
    }
  }
  end_token();
  return terms;
}

SearchQuery ParseQuery(std::span<const QueryTerm> terms) {
  SearchQuery query;
  // The views point into the raw texts of `terms`, which outlive this set.
  std::unordered_set<std::string_view> seen;
  for (std::int32_t index = 0; index < std::ssize(terms); ++index) {
    const QueryTerm& term = terms[index];
    // A key still waiting for its value, as QueryWithFieldKey leaves it, has no effect yet.
    if (term.value.empty()) continue;
    // A repeated term gets a chip each time, so each can be removed, but it adds its word or
    // condition only once.
    const bool is_new = seen.insert(term.raw).second;
    const SearchField* field = FindSearchField(term.key);
    if (field == nullptr) {
      query.chips.push_back({Quoted(term.raw), index, false});
      if (is_new) query.free_words.push_back(LowerCase(term.raw));
    } else if (std::optional<FieldCondition> condition = ParseCondition(term, *field)) {
      // The chip's text must be made before the condition is moved away. A known field whose value
      // does not parse adds neither chip nor condition.
      query.chips.push_back({ChipText(term, *condition), index, true});
      const bool of_lens = field->kind == SearchFieldKind::kLens;
      auto& conditions = of_lens ? query.lens_conditions : query.model_conditions;
      if (is_new) conditions.push_back(std::move(*condition));
    }
  }
  return query;
}

std::string SetQueryField(std::string_view query, std::string_view key, std::string_view value) {
  std::string rewritten;
  for (const QueryTerm& term : TokenizeQuery(query)) {
    const SearchField* field = FindSearchField(term.key);
    // Comparing the key of the field found also removes terms typed with an alias: setting "serie"
    // drops "series=x". `key` itself must not be an alias, or nothing would match.
    if (field == nullptr || field->key != key) AppendToken(rewritten, QuotedIfNeeded(term.raw));
  }
  // The new term goes to the end with quotes around the value alone, while kept terms are quoted
  // whole; both split into the same raw text again.
  if (!value.empty()) AppendToken(rewritten, std::string(key) + "=" + QuotedIfNeeded(value));
  return rewritten;
}

std::string QueryWithoutTerm(std::span<const QueryTerm> terms, std::size_t index) {
  std::string query;
  for (std::size_t i = 0; i < terms.size(); ++i) {
    if (i != index) AppendToken(query, QuotedIfNeeded(terms[i].raw));
  }
  return query;
}

std::string QueryWithFieldKey(std::string query, std::string_view key) {
  if (!query.empty() && !query.ends_with(' ')) query += ' ';
  return query.append(key).append("=");
}

}  // namespace kavel
