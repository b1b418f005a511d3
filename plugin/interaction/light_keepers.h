// Under camera mapping, those of the shining projectors that were selected last keep their real
// lights, which cast shadows. Main thread.
#pragma once

#include <cstdint>
#include <span>
#include <unordered_set>

#include "host/scene/document.h"

namespace kavel {

// One for each document.
class LightKeepers {
 public:
  // Notes newly selected projectors and hands out the lights. Returns whether it changed a
  // projector's light or a view.
  bool UpdateLightKeepers(host::BaseDocument& document,
                          std::span<host::BaseObject* const> projectors);

  // The next update counts every selected projector as newly selected.
  void ForgetSelection() { selected_.clear(); }

 private:
  void StampNewSelections(std::span<host::BaseObject* const> projectors);
  bool TurnOffFineTransparency(host::BaseDocument& document);

  std::unordered_set<std::uint64_t> selected_;  // by HashObjectIdentity
  bool warned_ = false;
};

}  // namespace kavel
