// Failures that a test provokes, to see how a module answers them. Any thread.
#pragma once

#include <cstdint>

namespace host {

enum class Fault {
  kRegistration,  // by plug-in id
  kAllocation,    // of a node, by type; of a document, with 0
  kClone,         // by type; of a document, with 0
  kBitmap,
  kClipMap,
  kImageLoad,
  kImageSave,
  kFileRead,
  kFileWrite,
  kHyperFileValue,  // by the number of the value, from 0
  kJob,
  kTimer,
  kWorldData,
  kDescription,
};

inline constexpr int kAlways = -1;

// The next `times` calls of that kind fail; `type` 0 means any.
void MakeFail(Fault fault, std::int32_t type = 0, int times = 1);
void MakeNothingFail();

// Asked by the host where the call could fail; counts it.
bool FailsNow(Fault fault, std::int32_t type = 0);

}  // namespace host
