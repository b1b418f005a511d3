// Fault injection, for testing how a module handles host failures. Any thread.
#pragma once

#include <cstdint>
#include <limits>
#include <optional>

namespace host {

enum class Fault {
  kRegistration,  // by plug-in id
  kAllocation,    // by node type; 0 for a document
  kClone,         // by node type; 0 for a document
  kBitmap,
  kAlphaChannel,
  kGradient,
  kGradientRender,
  kImageLoad,
  kImageSave,
  kRamDisk,
  kRamDiskInit,
  kUrlAppend,
  kCollider,
  kLineBuffer,
  kRender,         // by the result code that the render returns
  kRenderBreak,    // by the index of the row before which the render stops
  kUvDerivatives,  // a shader gets zeros throughout one render
  kWorldPreferences,
  kFileRead,
  kFileWrite,
  kContainer,       // a node has no container; by type
  kArrays,          // a polygon object has no point and polygon arrays
  kParameter,       // a parameter cannot be read; by id
  kHyperFileValue,  // by zero-based index of the value
  kJob,
  kTimer,
  kParallelLoop,
  kWorldData,  // by plug-in id
  kDescription,
  kViewFrame,
  kInputState,  // by device
};

inline constexpr std::int32_t kAnyType = std::numeric_limits<std::int32_t>::min();
inline constexpr int kAlways = -1;

// Makes the next `times` calls of that kind and type fail.
void MakeFail(Fault fault, std::int32_t type = kAnyType, int times = 1);
void MakeNothingFail();

// Called by the host wherever a fault can be injected; uses up one injected failure.
bool FailsNow(Fault fault, std::int32_t type = 0);
// The same for a fault whose type is a value to fail with. Returns that type.
std::optional<std::int32_t> FailingType(Fault fault);

}  // namespace host
