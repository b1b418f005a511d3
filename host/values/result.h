// The result of a host service that can fail: a value, or the text of the error.
#pragma once

#include <cassert>
#include <utility>
#include <variant>

#include "host/values/string.h"

namespace host {

struct Error {
  String text;
};

template <class T>
class [[nodiscard]] Result {
 public:
  Result(T value) : outcome_(std::move(value)) {}
  Result(Error error) : outcome_(std::move(error)) {}

  bool IsOk() const { return std::holds_alternative<T>(outcome_); }
  const T& GetValue() const {
    assert(IsOk());
    return std::get<T>(outcome_);
  }
  const Error& GetError() const {
    assert(!IsOk());
    return std::get<Error>(outcome_);
  }

 private:
  std::variant<T, Error> outcome_;
};

}  // namespace host
