// The text parameters in which a projector shows the data sheet of its model. Any thread.
#pragma once

#include <memory>
#include <string>

#include "engine/display/spec_sheet.h"
#include "plugin/base/param.h"

namespace kavel {

inline constexpr Param<host::String> SPEC_BRAND{6010};
inline constexpr Param<host::String> SPEC_MODEL{6011};
inline constexpr Param<host::String> SPEC_LENS{6051};

struct SpecParameter {
  Param<host::String> param;
  std::string SpecSheetTexts::* text;
};

inline constexpr SpecParameter kSpecParameters[] = {
    {SPEC_BRAND, &SpecSheetTexts::brand},      {SPEC_MODEL, &SpecSheetTexts::model},
    {{6012}, &SpecSheetTexts::reference},      {{6020}, &SpecSheetTexts::chip_technology},
    {{6021}, &SpecSheetTexts::lamp_type},      {{6022}, &SpecSheetTexts::matrix},
    {{6023}, &SpecSheetTexts::image_ratio},    {{6024}, &SpecSheetTexts::quad_pixel_drive},
    {{6025}, &SpecSheetTexts::chip_size},      {{6026}, &SpecSheetTexts::refresh_rate},
    {{6027}, &SpecSheetTexts::contrast},       {{6030}, &SpecSheetTexts::normal_lumens},
    {{6031}, &SpecSheetTexts::eco_lumens},     {{6040}, &SpecSheetTexts::size},
    {{6041}, &SpecSheetTexts::weight},         {{6042}, &SpecSheetTexts::chassis_colour},
    {{6043}, &SpecSheetTexts::lens_mounting},  {{6044}, &SpecSheetTexts::power},
    {{6045}, &SpecSheetTexts::inclination},    {{6046}, &SpecSheetTexts::stack_limit},
    {{6050}, &SpecSheetTexts::lens_reference}, {SPEC_LENS, &SpecSheetTexts::lens_name},
    {{6052}, &SpecSheetTexts::lens_type},      {{6053}, &SpecSheetTexts::f_numbers},
};

// Every text is "-" for a custom projector, a null `database` or a model that it lacks.
void WriteSpecSheetParameters(host::BaseContainer& data, const ProjectorDatabase* database);
// The same, but reuses the texts that this thread wrote last while they still apply, as they do at
// every step of a drag.
void UpdateSpecSheetParameters(host::BaseContainer& data,
                               const std::shared_ptr<const ProjectorDatabase>& database);

}  // namespace kavel
