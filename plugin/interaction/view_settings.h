// The display settings of a view. Any thread.
#pragma once

#include <cstdint>

#include "host/viewport/view.h"

namespace kavel {

// 0 when the setting cannot be read.
inline std::int32_t ReadViewSetting(const host::BaseDraw& view, host::ViewParameters id) {
  host::GeData value;
  return view.GetParameter(id, value) ? value.GetInt32() : 0;
}

}  // namespace kavel
