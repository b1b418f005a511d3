// The sample catalogue's source text as a tree of entries; README.md describes the syntax. Not
// thread-safe: reading an entry marks it as used.
#pragma once

#include <filesystem>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace kavel {

struct Entry {
  std::string key;
  std::string value;
  std::string place;  // file and line
  const Entry* parent = nullptr;
  std::vector<std::unique_ptr<Entry>> entries;
  mutable bool used = false;

  // Returns the direct children with that key.
  std::vector<const Entry*> All(std::string_view key) const;

  // Returns the nearest entry with that key, searching this entry and then its ancestors, or null.
  // If the entry refers to one defined in an enclosing scope, returns that definition.
  const Entry* Find(std::string_view key) const;

  // Return the nearest entry or its value; it is required unless `otherwise` is given. Errors throw
  // std::runtime_error with the source location.
  const Entry& Get(std::string_view key) const;
  std::string Text(std::string_view key) const;
  std::string Text(std::string_view key, std::string_view otherwise) const;
  double Number(std::string_view key) const;
  double Number(std::string_view key, double otherwise) const;
  // Returns exactly `count` numbers. A single number may stand for two equal ones.
  std::vector<double> Numbers(std::string_view key, std::size_t count) const;

  // Returns the nearest value, which must be one of `choices`.
  std::string Choice(std::string_view key, std::initializer_list<std::string_view> choices) const;

  [[noreturn]] void Fail(const std::string& what) const;
};

// Parses all ".txt" files in `folder`, sorted by name, into one tree.
std::unique_ptr<Entry> ReadEntries(const std::filesystem::path& folder);

// Throws for the first entry that was never read, which is usually a misspelt key.
void CheckAllUsed(const Entry& root);

}  // namespace kavel
