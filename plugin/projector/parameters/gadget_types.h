// The gadgets' records as parameters of a projector. Any thread, once the types are registered.
#pragma once

#include <cstdint>

#include "engine/display/gadget_data.h"
#include "host/values/custom_data.h"

namespace kavel {

// A parameter that holds a record of a custom data type.
template <class Record>
struct GadgetParam {
  std::int32_t id;
  host::CustomType<Record> type;
};

inline constexpr GadgetParam<InfoSheetData> PROJECTOR_INFO_SHEET{.id = 6100, .type = {1070179}};
inline constexpr GadgetParam<CalcBlockData> PROJECTOR_CALC_BLOCK{.id = 2015, .type = {1069936}};
inline constexpr GadgetParam<TrScaleData> PROJECTOR_TR_SCALE{.id = 2017, .type = {1070177}};

// The gadget that edits PROJECTOR_TR_SCALE.
inline constexpr std::int32_t kTrScaleGui = 1070175;

// Null when absent. The record lives until the parameter is written again.
template <class Record>
const Record* Get(const host::BaseContainer& data, const GadgetParam<Record>& param) {
  return host::GetCustomData(data, param.id, param.type);
}

template <class Record>
void Set(host::BaseContainer& data, const GadgetParam<Record>& param, const Record& record) {
  data.SetData(param.id, host::MakeCustomData(param.type, record));
}

// Each returns false when the host refuses the type. Main thread.
[[nodiscard]] bool RegisterInfoSheetDataType();
[[nodiscard]] bool RegisterCalcBlockDataType();
[[nodiscard]] bool RegisterTrScaleDataType();

}  // namespace kavel
