// The two shaders of the plug-in, and the RAM disk for the textures that it generates.
//
// "Test Pattern" draws the numbered test card on slides and gobos. "Projector DB Texture" paints
// projector bodies with an image of the catalogue, or with the casing decal.
//
// The functions that take a shader build a card of their own from its container. They are safe on
// any thread, also while that shader is being rendered. They fail, and do nothing, when the shader
// is null, has no container or is not a Test Pattern shader.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "engine/base/file_stamp.h"
#include "engine/card/card_geometry.h"
#include "engine/card/gobo.h"
#include "engine/pictures/pixel_buffer.h"
#include "host/pictures/bitmap.h"
#include "host/scene/material.h"
#include "plugin/shaders/parameters.h"
#include "plugin/shaders/texture_ram_disk.h"

namespace kavel {

// Main thread, at start-up.
[[nodiscard]] bool RegisterTestPatternShader();
[[nodiscard]] bool RegisterProjectorTextureShader();

// The settings that a projector last gave its card, which must be a Test Pattern shader. Those in
// the card itself may differ since, because the user can edit them there. An undo of the card and a
// copy bring them along; files do not. Main thread.
host::BaseContainer& GivenCardSettings(host::BaseShader& card);

// Renders a window of the card into the whole bitmap, sRGB-encoded, as for a gobo.
[[nodiscard]] bool RenderTestPattern(const host::BaseShader* shader, host::BaseBitmap* bitmap,
                                     const CardWindow& window);

// The stamps of the card's image files. A kept picture of the card is stale when they change.
using CardImageStamps = std::array<FileStamp, kCardEntries>;
CardImageStamps TestPatternImageStamps(const host::BaseShader& shader);

// The texture that views show, and its size when its longer side is 2^exponent pixels.
[[nodiscard]] bool TestPatternGLImage(host::BaseShader* shader, host::BaseBitmap* bitmap,
                                      bool linear_workflow);
std::optional<CardSize> TestPatternGLImageSize(const host::BaseShader* shader,
                                               std::int32_t exponent, bool no_scale);

std::optional<CardLayout> ReadTestCardLayout(const host::BaseShader* shader);
// Reads the container of a shader of any type.
std::optional<TestCardSettings> ReadTestCardSettings(const host::BaseShader* shader);

// One linear colour per point. With `through_output`, as the shader returns it to a view.
std::optional<std::vector<Rgb>> SampleTestPatternAt(const host::BaseShader* shader,
                                                    std::span<const CardPoint> points,
                                                    bool through_output);

// The casing decal that a Projector DB Texture shader prepares from the DBTEXTURE_CASING_*
// parameters, as RGB. Empty when they describe no body or the shader cannot be made.
PixelBuffer RenderProjectorTextureToBuffer(const host::BaseContainer& parameters);

// The curve with which that shader decodes its colours.
double SRGBToLinearExact(double x);

}  // namespace kavel
