// The projector's part of level L8: its ratios as text and colour, its automatic name, and the
// lists of a brand's models. Any thread.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/json.h"

namespace kavel {

class ProjectorDatabase;

// "ComposeAutoName" and "DbScanPg" throw if `database` is null; the others do not use it.
Json GeneratorHookL8(const std::string& name, const Json& input,
                     const ProjectorDatabase* database = nullptr);

// The test card's text for a ratio and a matrix as the catalogue stores them.
std::string RoundedCardRatioText(double ratio_h, double ratio_v, std::int32_t matrix_h,
                                 std::int32_t matrix_v);

}  // namespace kavel
