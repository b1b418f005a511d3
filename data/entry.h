// The text of the sample catalogue as a tree of entries; README.md tells how it is written.
// Plain values; one thread at a time, because reading an entry marks it as used.
#pragma once

#include <filesystem>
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

  // Those right below this one that have that key.
  std::vector<const Entry*> All(std::string_view key) const;

  // The nearest entry with that key: in this one, or else in one around it. When it names one that
  // is described elsewhere around, that one. Null when there is none.
  const Entry* Find(std::string_view key) const;

  // The nearest entry and what it says. Without `otherwise` it must be there. These throw
  // std::runtime_error with the place of the text that is wrong.
  const Entry& Get(std::string_view key) const;
  std::string Text(std::string_view key) const;
  std::string Text(std::string_view key, std::string_view otherwise) const;
  double Number(std::string_view key) const;
  double Number(std::string_view key, double otherwise) const;
  // As many numbers as asked for. One may stand for two that are the same.
  std::vector<double> Numbers(std::string_view key, std::size_t count) const;

  [[noreturn]] void Fail(const std::string& what) const;
};

// All ".txt" files of a folder, in the order of their names, below one root.
std::unique_ptr<Entry> ReadEntries(const std::filesystem::path& folder);

// Fails for the first entry that nothing has read: a key with a slip of the pen.
void CheckAllUsed(const Entry& root);

}  // namespace kavel
