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

  // Notes newly selected projectors and hands out no lights. For use while no picture is mapped.
  void StampNewSelections(std::span<host::BaseObject* const> projectors);

 private:
  bool TurnOffFineTransparency(host::BaseDocument& document);

  std::unordered_set<std::uint64_t> selected_;  // by HashObjectIdentity
  bool warned_ = false;
};

}  // namespace kavel
