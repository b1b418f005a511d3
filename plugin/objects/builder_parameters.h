// The parameters of the Projector Builder. Lengths are centimetres.
#pragma once

#include <cstdint>

#include "engine/settings/casing_sizes.h"
#include "plugin/base/param.h"

namespace kavel {

// Identifies the object type to the host, and is also the id under which its description is
// loaded.
inline constexpr std::int32_t kProjectorBuilderObject = 1070176;

// Shared by both save buttons. Saving is refused while it is empty or names no existing folder.
inline constexpr Param<host::Filename> BUILDER_SAVE_FOLDER{.id = 3210};

inline constexpr Param<host::String> BUILDER_PROJECTOR_NAME{.id = 3001};
inline constexpr Param<double> BUILDER_BODY_WIDTH{.id = 3002, .fallback = 80};
inline constexpr Param<double> BUILDER_BODY_HEIGHT{.id = 3003, .fallback = 40};
inline constexpr Param<double> BUILDER_BODY_DEPTH{.id = 3004, .fallback = 110};
inline constexpr Param<double> BUILDER_LENS_OFFSET_X{.id = 3005};
inline constexpr Param<double> BUILDER_LENS_OFFSET_Y{.id = 3006};
// A plain number instead of a Param, because a button holds no value; its id arrives with
// MSG_BUTTON.
inline constexpr std::int32_t BUILDER_SAVE_PROJECTOR = 3007;  // a button
// Written only after a save has fully succeeded, so it keeps the previous text after a failure.
inline constexpr Param<host::String> BUILDER_PROJECTOR_STATUS{.id = 3008};

inline constexpr Param<host::String> BUILDER_LENS_NAME{.id = 3101};
// Decides which of L2, L3 and the rotation are shown.
inline constexpr Param<LensShape> BUILDER_LENS_TYPE{.id = 3102};
inline constexpr Param<double> BUILDER_LENS_DIAMETER{.id = 3103, .fallback = 10};
inline constexpr Param<double> BUILDER_LENS_L1{.id = 3104, .fallback = 5};
inline constexpr Param<double> BUILDER_LENS_L2{.id = 3105, .fallback = 20};
inline constexpr Param<double> BUILDER_LENS_L3{.id = 3106, .fallback = 15};
// ReadBuilderFields converts this to the degrees that the design and the preset files use.
inline constexpr Param<double> BUILDER_LENS_ROTATION{.id = 3107};  // radians
inline constexpr std::int32_t BUILDER_SAVE_LENS = 3108;            // a button
inline constexpr Param<host::String> BUILDER_LENS_STATUS{.id = 3109};

// The design, clamped to sizes that meshes can be built from. Any thread.
CasingParametersCm ReadBuilderFields(const host::BaseContainer& data);

}  // namespace kavel
