// The parameters that the plug-in writes into materials and into the host's shaders.
#pragma once

#include <cstdint>

#include "host/scene/material.h"
#include "plugin/base/param.h"
#include "plugin/base/projector_links.h"

namespace kavel {

// Which of the plug-in's materials this is. Slides and the user's materials have no mark.
enum class MaterialMark : std::int32_t {
  kNone = 0,
  kBody = 1,   // a body's catalogue colour, or a casing
  kPart = 2,   // any other catalogue colour
  kOwned = 3,  // a lit lens
};
inline constexpr Param<MaterialMark> MATERIAL_MARK{.id = 1070099};
inline constexpr Param<host::BaseLink> MATERIAL_OWNER{.id = kProjectorObject};

// The host's standard material.
inline constexpr Param<std::int32_t> MATERIAL_TEXTURE_EXPONENT{.id = host::MATERIAL_PREVIEW_SIZE};
inline constexpr Param<host::Vector> COLOUR_CHANNEL_COLOUR{.id = host::MATERIAL_COLOR_COLOR};
inline constexpr Param<host::BaseLink> COLOUR_CHANNEL_SHADER{.id = host::MATERIAL_COLOR_SHADER};
inline constexpr Param<host::Vector> GLOW_COLOUR{.id = host::MATERIAL_LUMINANCE_COLOR};
inline constexpr Param<double> GLOW_BRIGHTNESS{.id = host::MATERIAL_LUMINANCE_BRIGHTNESS};
inline constexpr Param<double> GLOW_MIX_STRENGTH{.id = host::MATERIAL_LUMINANCE_MIX_STRENGTH};
inline constexpr Param<host::TextureMixMode> GLOW_MIX_MODE{.id = host::MATERIAL_LUMINANCE_MIX_MODE};
inline constexpr Param<host::BaseLink> GLOW_SHADER{.id = host::MATERIAL_LUMINANCE_SHADER};
inline constexpr Param<host::Vector> FILTER_COLOUR{.id = host::MATERIAL_TRANSPARENCY_COLOR};
inline constexpr Param<double> FILTER_BRIGHTNESS{.id = host::MATERIAL_TRANSPARENCY_BRIGHTNESS};
inline constexpr Param<host::TextureMixMode> FILTER_MIX_MODE{
    .id = host::MATERIAL_TRANSPARENCY_MIX_MODE};
inline constexpr Param<host::BaseLink> FILTER_SHADER{.id = host::MATERIAL_TRANSPARENCY_SHADER};
// Host settings that bodies and slides store as 1. The plug-in never reads them.
inline constexpr Param<std::int32_t> MATERIAL_BODY_SETTING{.id = 504};
inline constexpr Param<double> MATERIAL_SLIDE_SETTING{.id = 1005};

// The host's bitmap and colour shaders.
inline constexpr Param<host::Filename> IMAGE_SHADER_FILE{.id = host::BITMAPSHADER_FILENAME};
inline constexpr Param<host::Vector> FLAT_SHADER_COLOUR{.id = host::COLORSHADER_COLOR};
inline constexpr Param<double> FLAT_SHADER_BRIGHTNESS{.id = host::COLORSHADER_BRIGHTNESS};

}  // namespace kavel
