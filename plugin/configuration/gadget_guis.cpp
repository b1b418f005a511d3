// The custom GUIs that carry the gadgets' areas, and their registration.
#include <memory>

#include "plugin/configuration/calc_block_area.h"
#include "plugin/configuration/configuration.h"
#include "plugin/configuration/info_sheet_area.h"
#include "plugin/configuration/tr_scale_area.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

constexpr std::int32_t kAreaGadget = 1000;

// One row of the registration table. The GUI is made through a plain function pointer, so rows for
// different area classes fit into one array.
struct GadgetClass {
  const char* name;
  bool (*register_data_type)();
  std::int32_t data_type;
  std::int32_t gui_id;
  const char* gui_symbol;
  std::unique_ptr<host::iCustomGui> (*make_gui)();
};

// Hands the host's calls on to the area that it owns. The area keeps the record; the GUI itself
// has no copy of the value.
template <class Area, int kWidth>
class GadgetGui final : public host::iCustomGui {
 public:
  static std::unique_ptr<host::iCustomGui> Make() { return std::make_unique<GadgetGui>(); }

  bool CreateLayout() override {
    return AddUserArea(kAreaGadget, host::BFH_SCALEFIT | host::BFV_SCALEFIT, area_);
  }
  int CustomGuiWidth() override { return kWidth; }
  // Asked of the area each time, because the height of a data sheet depends on its sections.
  int CustomGuiHeight() override { return area_.GetMinSize().height; }
  bool SetData(const host::TriState& state) override {
    area_.SetData(state);
    // Also true for a value that the area ignored because it brought nothing new.
    return true;
  }
  host::TriState GetData() override { return area_.GetData(); }

 private:
  Area area_;
};

class GadgetGuiData final : public host::CustomGuiData {
 public:
  explicit GadgetGuiData(const GadgetClass& gadget) : gadget_(gadget) {}

  std::int32_t GetId() const override { return gadget_.gui_id; }
  const char* GetResourceSym() const override { return gadget_.gui_symbol; }
  std::int32_t GetResourceDataType() const override { return gadget_.data_type; }
  std::unique_ptr<host::iCustomGui> Alloc(const host::BaseContainer&) const override {
    // Each call gives a new GUI, and with it a new area that has its own record.
    return gadget_.make_gui();
  }

 private:
  GadgetClass gadget_;
};

constexpr GadgetClass kGadgets[] = {
    {"Projector Info Sheet", RegisterInfoSheetDataType, PROJECTOR_INFO_SHEET.type.id, 1070180,
     "BCINFOSHEETGUI", GadgetGui<InfoSheetArea, 380>::Make},
    {"Projector Calculation Block", RegisterCalcBlockDataType, PROJECTOR_CALC_BLOCK.type.id,
     1070178, "BCCALCBLOCKGUI", GadgetGui<CalcBlockArea, 150>::Make},
    {"Projector Throw Ratio Scale", RegisterTrScaleDataType, PROJECTOR_TR_SCALE.type.id,
     kTrScaleGui, "BCTRSCALEGUI", GadgetGui<TrScaleArea, 150>::Make},
};

bool RegisterGadget(const GadgetClass& gadget) {
  // The library and the data type come before the plugin that builds on them, and a refusal skips
  // the steps after it.
  return host::InstallCustomGuiLibrary(gadget.gui_id) && gadget.register_data_type() &&
         host::RegisterCustomGuiPlugin(gadget.name, std::make_unique<GadgetGuiData>(gadget));
}

}  // namespace

bool RegisterAmGadgets() {
  return std::ranges::all_of(kGadgets, RegisterGadget);
}

}  // namespace kavel
