// Keeps one piece of work on one catalogue. Any thread.
#pragma once

namespace kavel {

// While one exists, GetProjectorDatabase checks the catalogue's file only at its first call on this
// thread and then keeps returning that result. For short work with many look-ups, such as a build;
// do not hold one while waiting for the user. Scopes may nest.
class HeldCatalogue {
 public:
  HeldCatalogue();
  ~HeldCatalogue();
  HeldCatalogue(const HeldCatalogue&) = delete;
  HeldCatalogue& operator=(const HeldCatalogue&) = delete;
};

}  // namespace kavel
