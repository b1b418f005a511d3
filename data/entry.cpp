/*
 * Turns indented text files into one tree of entries and answers lookups on it. ReadLines splits a
 * line into entries and hangs them below the nearest less indented line. Lookups start at an entry
 * and climb through its parents, so a value set on an outer entry serves the inner ones. A lookup
 * marks what it finds as used, and CheckAllUsed relies on these marks, so it has to run after the
 * readers are done.
 */
#include "data/entry.h"

#include <algorithm>
#include <fstream>
#include <set>
#include <stdexcept>

#include "engine/base/number_text.h"
#include "engine/base/text.h"

namespace kavel {
namespace {

constexpr std::string_view kBlank = " \t\r";

// Returns the text before the next `end` and removes it, with the delimiter, from `text`.
std::string_view TakeUntil(std::string_view& text, char end) {
  const std::string_view part = text.substr(0, text.find(end));
  // Without the delimiter the part is the whole text; the min then keeps remove_prefix within
  // bounds and leaves the text empty.
  text.remove_prefix(std::min(part.size() + 1, text.size()));
  return Trimmed(part, kBlank);
}

// The first word becomes the key and the rest the value: "size 0.5 0.2" gives the key "size" and
// the value "0.5 0.2".
Entry& Add(Entry& parent, std::string_view text, const std::string& place) {
  auto entry = std::make_unique<Entry>();
  entry->key = TakeUntil(text, ' ');
  entry->value = Trimmed(text, kBlank);
  entry->place = place;
  entry->parent = &parent;
  return *parent.entries.emplace_back(std::move(entry));
}

void ReadLines(const std::filesystem::path& path, Entry& root) {
  // The stack of possible parents for the next line, by increasing indentation.
  struct Open {
    std::size_t indent;
    Entry* entry;
  };
  std::vector<Open> open;
  std::ifstream file(path);
  int number = 0;
  for (std::string line; std::getline(file, line);) {
    const std::string place = path.filename().string() + ":" + std::to_string(++number);
    std::string_view rest = std::string_view(line).substr(0, line.find('#'));
    if (Trimmed(rest, kBlank).empty()) continue;
    // Just spaces count as indentation; a tab ends it. Blank lines are gone by now, so a character
    // is found.
    const std::size_t indent = rest.find_first_not_of(' ');
    while (!open.empty() && open.back().indent >= indent) open.pop_back();
    Entry* owner = open.empty() ? &root : open.back().entry;
    const bool has_name = rest.find(':') != std::string_view::npos;
    // "lens A: f 2; weight 3" adds the entry lens A with the children f and weight. Without a
    // colon the entries become siblings, and deeper lines go below the last of them.
    if (has_name) owner = &Add(*owner, TakeUntil(rest, ':'), place);
    Entry* last = owner;
    while (!Trimmed(rest, kBlank).empty()) last = &Add(*owner, TakeUntil(rest, ';'), place);
    open.push_back({indent, has_name ? owner : last});
  }
}

// Returns the first matching entry, searching this entry and then its ancestors.
template <class Predicate>
const Entry* FindInScope(const Entry* scope, const Predicate& matches) {
  for (; scope != nullptr; scope = scope->parent) {
    for (const auto& entry : scope->entries) {
      if (!matches(*entry)) continue;
      entry->used = true;
      return entry.get();
    }
  }
  return nullptr;
}

}  // namespace

void Entry::Fail(const std::string& what) const {
  throw std::runtime_error(place + ": " + what);
}

std::vector<const Entry*> Entry::All(std::string_view wanted) const {
  std::vector<const Entry*> found;
  for (const auto& entry : entries) {
    if (entry->key != wanted) continue;
    entry->used = true;
    found.push_back(entry.get());
  }
  return found;
}

const Entry* Entry::Find(std::string_view wanted) const {
  // The first search takes a leaf such as "body B"; the second looks from that leaf's level
  // outwards for a "body B" with children. Lookups on the result then climb through the
  // definition's parents, not through those of the entry that refers to it. Both are marked as
  // used.
  const Entry* reference = FindInScope(
      this, [&](const Entry& entry) { return entry.key == wanted && entry.entries.empty(); });
  if (reference == nullptr) return nullptr;
  const Entry* definition = FindInScope(reference->parent, [&](const Entry& entry) {
    return entry.key == wanted && entry.value == reference->value && !entry.entries.empty();
  });
  return definition != nullptr ? definition : reference;
}

const Entry& Entry::Get(std::string_view wanted) const {
  const Entry* found = Find(wanted);
  if (found == nullptr) Fail(key + " " + value + " has no " + std::string(wanted));
  return *found;
}

std::string Entry::Text(std::string_view wanted) const {
  return Get(wanted).value;
}

std::string Entry::Text(std::string_view wanted, std::string_view otherwise) const {
  const Entry* found = Find(wanted);
  return found != nullptr ? found->value : std::string(otherwise);
}

std::string Entry::Choice(std::string_view wanted,
                          std::initializer_list<std::string_view> choices) const {
  const Entry& found = Get(wanted);
  if (std::ranges::find(choices, found.value) == choices.end()) {
    found.Fail(found.key + " cannot be \"" + found.value + "\"");
  }
  return found.value;
}

std::vector<double> Entry::Numbers(std::string_view wanted, std::size_t count) const {
  std::vector<double> numbers;
  const std::string text = Text(wanted);
  for (std::string_view rest = text; !rest.empty();) {
    const auto number = ReadNumber(TakeUntil(rest, ' '));
    if (!number) Get(wanted).Fail("not a number in \"" + text + "\"");
    numbers.push_back(*number);
  }
  // Runs before the count is checked: "shift 50" with a count of 2 yields 50 and 50, whereas one
  // number for a count of 3 fails below.
  if (numbers.size() == 1 && count == 2) numbers.push_back(numbers[0]);
  if (numbers.size() != count) {
    Get(wanted).Fail(std::to_string(count) + " numbers wanted in \"" + text + "\"");
  }
  return numbers;
}

double Entry::Number(std::string_view wanted) const {
  return Numbers(wanted, 1)[0];
}

double Entry::Number(std::string_view wanted, double otherwise) const {
  return Find(wanted) != nullptr ? Number(wanted) : otherwise;
}

std::unique_ptr<Entry> ReadEntries(const std::filesystem::path& folder) {
  // The directory iterator has no fixed order; the set sorts the paths, so the tree's order is
  // repeatable.
  std::set<std::filesystem::path> files;
  for (const auto& file : std::filesystem::directory_iterator(folder)) {
    if (file.path().extension() == ".txt") files.insert(file.path());
  }
  auto root = std::make_unique<Entry>();
  root->place = folder;
  root->used = true;
  for (const auto& file : files) ReadLines(file, *root);
  return root;
}

void CheckAllUsed(const Entry& root) {
  for (const auto& entry : root.entries) {
    // A parent is checked before its children, so the error points at the outermost unread entry.
    if (!entry->used) entry->Fail("nothing reads \"" + entry->key + "\" here");
    CheckAllUsed(*entry);
  }
}

}  // namespace kavel
