// The fields that a query can name. Thread-safe.
#pragma once

#include <cstddef>
#include <span>
#include <string_view>

#include "engine/search/model_facts.h"

namespace kavel {

enum class SearchFieldKind { kText, kNumber, kYesNo, kLens };
enum class LensTest { kLensName, kLensType, kThrowRatio, kAperture };

// Of the last four members only the one for its kind is set.
struct SearchField {
  std::string_view key;
  SearchFieldKind kind = SearchFieldKind::kText;
  std::string_view unit;
  std::string_view label;  // in the Fields menu

  ModelText text = nullptr;
  ModelNumber number = nullptr;
  bool ProjectorRow::* flag = nullptr;
  LensTest lens_test = LensTest::kLensName;
};

// The keys of the fields that also have controls.
inline constexpr std::string_view kBrandKey = "brand";
inline constexpr std::string_view kLumensKey = "lumens";

std::span<const SearchField> SearchFields();

// The position in SearchFields.
std::size_t IndexOfField(const SearchField& field);

// `key` is in lower case and may be an alias. Returns null for an unknown one.
const SearchField* FindSearchField(std::string_view key);

}  // namespace kavel
