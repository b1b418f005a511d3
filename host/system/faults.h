// Failures that a test provokes, to see how a module answers them. Any thread.
#pragma once

#include <cstdint>
#include <limits>

namespace host {

enum class Fault {
  kRegistration,  // by plug-in id
  kAllocation,    // of a node, by type; of a document, with 0
  kClone,         // by type; of a document, with 0
  kBitmap,
  kAlphaChannel,
  kClipMap,
  kGradient,
  kGradientRender,
  kImageLoad,
  kImageSave,
  kFileRead,
  kFileWrite,
  kContainer,       // a node without one, by type
  kArrays,          // a polygon object without points and polygons
  kParameter,       // one that cannot be read, by id
  kHyperFileValue,  // by the number of the value, from 0
  kJob,
  kTimer,
  kParallelLoop,
  kWorldData,  // by plug-in id
  kDescription,
  kViewFrame,
};

inline constexpr std::int32_t kAnyType = std::numeric_limits<std::int32_t>::min();
inline constexpr int kAlways = -1;

// The next `times` calls of that kind and type fail.
void MakeFail(Fault fault, std::int32_t type = kAnyType, int times = 1);
void MakeNothingFail();

// Asked by the host where the call could fail; counts it.
bool FailsNow(Fault fault, std::int32_t type = 0);

}  // namespace host
