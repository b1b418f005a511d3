#include "plugin/projector/parameters/gadget_types.h"

#include <algorithm>
#include <cmath>
#include <compare>
#include <memory>
#include <tuple>

#include "engine/display/calc_block.h"

namespace kavel {
namespace {

constexpr std::int32_t kDataTypeInfo = 8;

// A figure that is measured in the scene. Its last digits depend on where the projector stands, and
// with them whether the solver keeps 1e-6 away from the end of a lens. Nearly equal ones count as
// equal; the user cannot type so small a difference.
struct Figure {
  double value = 0;

  friend std::partial_ordering operator<=>(Figure a, Figure b) {
    const double smaller = std::min(std::abs(a.value), std::abs(b.value));
    if (std::abs(a.value - b.value) <= 1e-5 * smaller) return std::partial_ordering::equivalent;
    return a.value <=> b.value;
  }
  friend bool operator==(Figure a, Figure b) { return (a <=> b) == 0; }
};

// Unordered values count as greater.
template <class Fields>
int Order(const Fields& a, const Fields& b) {
  const std::partial_ordering order = a <=> b;
  if (order == 0) return 0;
  return order < 0 ? -1 : 1;
}

int CompareGadgets(const InfoSheetData& a, const InfoSheetData& b) {
  const auto fields = [](const InfoSheetData& sheet) {
    return std::tie(sheet.id_projector, sheet.id_lens, sheet.frame_ref);
  };
  return Order(fields(a), fields(b));
}

// Without the inputs of the other modes, which may be those of an earlier build.
int CompareGadgets(const CalcBlockData& a, const CalcBlockData& b) {
  const auto fields = [](const CalcBlockData& block) {
    return std::tuple(block.mode, Figure(block.sw_cm), Figure(block.l_aux_cm),
                      Figure(block.pixel_mm), Figure(block.lux),
                      Figure(block.*CalcInputOf(block).wanted), Figure(block.l_cm),
                      Figure(block.sh_cm));
  };
  return Order(fields(a), fields(b));
}

int CompareGadgets(const TrScaleData& a, const TrScaleData& b) {
  const auto fields = [](const TrScaleData& scale) {
    return std::tuple(Figure(scale.tr), Figure(scale.axis_min), Figure(scale.axis_max),
                      scale.editable, scale.count, std::string_view(scale.lens_name));
  };
  const auto band = [](const TrScaleWindow& window) {
    return std::tuple(Figure(window.tr_min), Figure(window.tr_max), window.rgb, window.active);
  };
  if (fields(a) == fields(b) && std::ranges::equal(a.UsedBands(), b.UsedBands(), {}, band, band)) {
    return 0;
  }
  return b.tr > a.tr ? -1 : 1;
}

// Call `visit` for each field that a file of that disk level holds, in order, until it fails. The
// other fields are recomputed after loading.
bool VisitStored(InfoSheetData& sheet, std::int32_t level, const auto& visit) {
  return visit(sheet.id_projector) && visit(sheet.id_lens) && (level < 1 || visit(sheet.frame_ref));
}

bool VisitStored(CalcBlockData& block, std::int32_t, const auto& visit) {
  auto mode = static_cast<std::int32_t>(block.mode);
  if (!visit(mode)) return false;
  block.mode = static_cast<CalcMode>(mode);
  return visit(block.sw_cm) && visit(block.l_aux_cm) && visit(block.pixel_mm) && visit(block.lux);
}

bool VisitStored(TrScaleData& scale, std::int32_t, const auto& visit) {
  return visit(scale.tr);
}

struct FieldWriter {
  host::HyperFile& file;
  bool operator()(std::int32_t value) const { return file.WriteInt32(value); }
  bool operator()(double value) const { return file.WriteFloat64(value); }
};

struct FieldReader {
  host::HyperFile& file;
  bool operator()(std::int32_t& value) const { return file.ReadInt32(value); }
  bool operator()(double& value) const { return file.ReadFloat64(value); }
};

template <class Record>
class GadgetDataType final : public host::RecordDataType<Record> {
 public:
  GadgetDataType(host::CustomType<Record> type, const char* symbol, std::int32_t disk_level)
      : host::RecordDataType<Record>(type, symbol), disk_level_(disk_level) {}

 private:
  int CompareRecords(const Record& a, const Record& b) const override {
    return CompareGadgets(a, b);
  }
  bool WriteRecord(const Record& record, host::HyperFile& file) const override {
    Record visited = record;
    return VisitStored(visited, disk_level_, FieldWriter{file});
  }
  bool ReadRecord(Record& record, host::HyperFile& file, std::int32_t level) const override {
    return level < 0 || VisitStored(record, level, FieldReader{file});
  }

  std::int32_t disk_level_;
};

template <class Record>
bool RegisterDataType(const GadgetParam<Record>& param, const char* name, const char* symbol,
                      std::int32_t disk_level) {
  return host::RegisterCustomDataTypePlugin(
      {.name = name,
       .info = kDataTypeInfo,
       .instance = std::make_unique<GadgetDataType<Record>>(param.type, symbol, disk_level),
       .disk_level = disk_level});
}

}  // namespace

bool RegisterInfoSheetDataType() {
  return RegisterDataType(PROJECTOR_INFO_SHEET, "Projector Info Sheet", "BCINFOSHEET", 1);
}

bool RegisterCalcBlockDataType() {
  return RegisterDataType(PROJECTOR_CALC_BLOCK, "Projector Calculation Block", "BCCALCBLOCK", 0);
}

bool RegisterTrScaleDataType() {
  return RegisterDataType(PROJECTOR_TR_SCALE, "Projector Throw Ratio Scale", "BCTRSCALE", 0);
}

}  // namespace kavel
