// The parameters of a projector object. Lengths are centimetres, lens shifts image widths, angles
// radians, unless noted. A fallback is the value of an absent parameter, not that of a new object.
#pragma once

#include <cstdint>

#include "engine/optics/calc_mode.h"
#include "plugin/base/param.h"
#include "plugin/base/projector_links.h"

namespace kavel {

// Sent to a projector after its container was changed wholesale. The data, which may be null, is a
// host::BaseContainer with the parameters from before the change.
inline constexpr std::int32_t MSG_PROJECTOR_RECONFIGURED = 1069549;

enum class ProjectorKind : std::int32_t { kDatabase = 0, kCustom = 1 };

// What the position of the object once stood for when the build changed. Documents have it; nothing
// reads it any more.
enum class PlacementMode : std::int32_t { kLens = 0, kBase = 1 };

// Identity. Brand, model and lens are catalogue ids.
inline constexpr Param<ProjectorKind> PROJECTOR_KIND{.id = 5000};
inline constexpr Param<std::int32_t> PROJECTOR_BRAND{.id = 1001};
inline constexpr Param<std::int32_t> PROJECTOR_MODEL{.id = 1002};
inline constexpr Param<std::int32_t> PROJECTOR_LENS{.id = 1003};
inline constexpr std::int32_t kAutomaticLens = 0;  // the model's default
inline constexpr Param<bool> PROJECTOR_LENS_LOCKED{.id = 4007};
// How many lenses cover the throw ratio, as decimal text; empty when unknown.
inline constexpr Param<host::String> PROJECTOR_LENS_COUNT{.id = 1004};
// The automatic name last given, and the model (upper half) and lens it was made for.
inline constexpr Param<host::String> PROJECTOR_AUTO_NAME{.id = 1005};
inline constexpr Param<std::int64_t> PROJECTOR_AUTO_NAME_KEY{.id = 1006};
inline constexpr Param<PlacementMode> PROJECTOR_PLACEMENT_MODE{.id = 1010};

// Optics.
inline constexpr Param<CalcMode> PROJECTOR_CALC_MODE{.id = 2001};
inline constexpr Param<double> PROJECTOR_WIDTH{.id = 2002};  // of the picture
inline constexpr Param<double> PROJECTOR_DISTANCE{.id = 2003};
inline constexpr Param<double> PROJECTOR_PIXEL_SIZE{.id = 2004};  // mm
inline constexpr Param<double> PROJECTOR_LUX{.id = 2005};
inline constexpr Param<double> PROJECTOR_MIN_DISTANCE{.id = 2006};
inline constexpr Param<double> PROJECTOR_MAX_DISTANCE{.id = 2007};
inline constexpr Param<double> PROJECTOR_THROW_RATIO{.id = 2008};
// Through the object's parameter interface these two are in half pictures, as the user sees them.
inline constexpr Param<double> PROJECTOR_SHIFT_H{.id = 2009};
inline constexpr Param<double> PROJECTOR_SHIFT_V{.id = 2010};
inline constexpr Param<bool> PROJECTOR_FORMULA_RANGE{.id = 2012};  // of a locked lens
inline constexpr Param<double> PROJECTOR_BANK{.id = 2013};
// The projector is turned like any object instead of aiming at its target.
inline constexpr Param<bool> PROJECTOR_FREE_FROM_TARGET{.id = 2014};
inline constexpr Param<bool> PROJECTOR_QUAD_PIXEL{.id = 2019};
inline constexpr Param<double> PROJECTOR_IMAGE_WIDTH{.id = 3001};
inline constexpr Param<double> PROJECTOR_IMAGE_HEIGHT{.id = 3002};

// Texts that the optics update writes.
inline constexpr Param<host::String> SUMMARY_MATRIX{.id = 1101};
inline constexpr Param<host::String> SUMMARY_LUMENS{.id = 1102};
inline constexpr Param<host::String> SUMMARY_RATIO_RANGE{.id = 1103};
inline constexpr Param<host::String> SUMMARY_LENS_RANGE{.id = 1108};
inline constexpr Param<host::String> SUMMARY_WIDTH{.id = 2102};
inline constexpr Param<host::String> SUMMARY_DISTANCE{.id = 2103};
inline constexpr Param<host::String> SUMMARY_PIXEL_SIZE{.id = 2104};
inline constexpr Param<host::String> SUMMARY_LUX{.id = 2105};
inline constexpr Param<host::String> SUMMARY_STATUS{.id = 3003};

// What the viewport draws.
inline constexpr Param<bool> DISPLAY_BEAM{.id = 4001};
inline constexpr Param<bool> DISPLAY_HANDLES{.id = 4002};
inline constexpr Param<bool> DISPLAY_HUD{.id = 4003};
inline constexpr Param<bool> DISPLAY_TOOLBAR{.id = 4004};  // with the name band
inline constexpr Param<bool> DISPLAY_THROW_RANGE{.id = 4005};
inline constexpr Param<bool> DISPLAY_SCREEN{.id = 4006};
inline constexpr Param<bool> DISPLAY_UNSELECTED{.id = 4008};
inline constexpr Param<bool> DISPLAY_BANK_DIAL{.id = 4009};
inline constexpr Param<bool> DISPLAY_SLIDE{.id = 4011, .fallback = true};

// Appearance.
inline constexpr Param<host::Vector> PROJECTOR_BODY_COLOUR{.id = 4010, .fallback = {1, 1, 1}};
inline constexpr Param<host::Filename> PROJECTOR_SLIDE_IMAGE{.id = 4012};
inline constexpr Param<double> PROJECTOR_SLIDE_STRENGTH{.id = 5013, .fallback = 1};
inline constexpr Param<host::BaseLink> PROJECTOR_SLIDE_MATERIAL{.id = 9010};
inline constexpr Param<host::BaseLink> PROJECTOR_LENS_ON_MATERIAL{.id = 9011};
// Orders the projectors by their last selection; 0 for one that was never selected.
inline constexpr Param<std::int32_t> PROJECTOR_SELECTION_STAMP{.id = 9020};
// Keeps its light and its projection box while pictures are mapped onto the scene.
inline constexpr Param<bool> PROJECTOR_KEEPS_LIGHT{.id = 9021};
// The share of its full light that each machine throws in a frame of the report, which renders a
// copy of the scene.
inline constexpr Param<double> PROJECTOR_FRAME_LIGHT{.id = 9022, .fallback = 1};

// A custom projector.
inline constexpr Param<std::int32_t> CUSTOM_MATRIX_WIDTH{.id = 5001};
inline constexpr Param<std::int32_t> CUSTOM_MATRIX_HEIGHT{.id = 5002};
inline constexpr Param<double> CUSTOM_LUMENS{.id = 5003};
inline constexpr Param<double> CUSTOM_THROW_RATIO_MIN{.id = 5004};
inline constexpr Param<double> CUSTOM_THROW_RATIO_MAX{.id = 5005};
inline constexpr Param<double> CUSTOM_BODY_WIDTH{.id = 5102};
inline constexpr Param<double> CUSTOM_BODY_HEIGHT{.id = 5103};
inline constexpr Param<double> CUSTOM_BODY_DEPTH{.id = 5104};
inline constexpr Param<std::int32_t> CUSTOM_LENS_TYPE{.id = 5201};  // a LensShape
inline constexpr Param<double> CUSTOM_LENS_DIAMETER{.id = 5202};
inline constexpr Param<double> CUSTOM_LENS_L1{.id = 5203};
inline constexpr Param<double> CUSTOM_LENS_L2{.id = 5211};
inline constexpr Param<double> CUSTOM_LENS_L3{.id = 5212};
inline constexpr Param<double> CUSTOM_LENS_OFFSET_X{.id = 5204};
inline constexpr Param<double> CUSTOM_LENS_OFFSET_Y{.id = 5205};
inline constexpr Param<double> CUSTOM_LENS_ROTATION{.id = 5213};  // degrees
// Shift travel: fractions or percentages, as AsFraction reads them.
inline constexpr Param<double> CUSTOM_SHIFT_UP{.id = 5206};
inline constexpr Param<double> CUSTOM_SHIFT_DOWN{.id = 5207};
inline constexpr Param<double> CUSTOM_SHIFT_LEFT{.id = 5208};
inline constexpr Param<double> CUSTOM_SHIFT_RIGHT{.id = 5209};
inline constexpr Param<double> CUSTOM_CENTER_LENS_X{.id = 5216};
inline constexpr Param<double> CUSTOM_CENTER_LENS_Y{.id = 5217};
// The shift of older documents. Their presence marks the older encoding of the travel.
inline constexpr Param<double> LEGACY_SHIFT_H{.id = 5214};
inline constexpr Param<double> LEGACY_SHIFT_V{.id = 5215};
// The body size that the custom frame was last fitted to.
inline constexpr Param<host::Vector> CUSTOM_BODY_SIZE{.id = 9044};

// What the attribute manager shows. An absent or zero mask shows everything.
inline constexpr Param<std::int32_t> SHOW_FIELDS_MASK{.id = 5011};
inline constexpr Param<bool> SHOW_LENS_L2{.id = 9001, .fallback = true};
inline constexpr Param<bool> SHOW_LENS_L3{.id = 9002, .fallback = true};
inline constexpr Param<bool> SHOW_LENS_ROTATION{.id = 9003, .fallback = true};
inline constexpr Param<bool> SHOW_SPEC_SHEET{.id = 9004, .fallback = true};
inline constexpr Param<bool> SHOW_CENTER_LENS_X{.id = 9005};
inline constexpr Param<bool> SHOW_CENTER_LENS_Y{.id = 9006};

// Frame and accessory. The choices are menu values (engine/placement/choice_ids.h); in older
// documents a switch stands for the custom frame.
inline constexpr Param<std::int32_t> PROJECTOR_FRAME_CHOICE{.id = 7030};
inline constexpr Param<std::int32_t> PROJECTOR_ACCESSORY_CHOICE{.id = 7033};
inline constexpr Param<bool> PROJECTOR_LEGACY_CUSTOM_FRAME{.id = 5301};
inline constexpr Param<double> CUSTOM_FRAME_WIDTH{.id = 5302};
inline constexpr Param<double> CUSTOM_FRAME_HEIGHT{.id = 5303};
inline constexpr Param<double> CUSTOM_FRAME_DEPTH{.id = 5304};
inline constexpr Param<double> CUSTOM_FRAME_TUBE_DIAMETER{.id = 5305};

// Stacking. Rows are piled up, columns stand side by side.
inline constexpr Param<bool> STACK_ENABLED{.id = 7007};
inline constexpr Param<std::int32_t> STACK_ROWS{.id = 7001};
inline constexpr Param<std::int32_t> STACK_COLUMNS{.id = 7009};
inline constexpr Param<double> STACK_TYPED_PITCH{.id = 7004};
inline constexpr Param<double> STACK_GAP{.id = 7013};  // between columns
inline constexpr Param<bool> STACK_SHOW_OUTLINE{.id = 7008};
inline constexpr Param<std::int32_t> STACK_LEGACY_ANCHOR{.id = 7002};  // a StackAnchor
// The point of the rig that the object's position stands for, from the bottom machine.
inline constexpr Param<host::Vector> STACK_APPLIED_ORIGIN{.id = 60025};
// The picture's width for which the lens shift makes up for that; 0 in older documents.
inline constexpr Param<double> STACK_SHIFT_WIDTH{.id = 60028};
inline constexpr Param<bool> STACK_GAP_HELD{.id = 60026};  // limited by the lens shift
// Every machine can shift its picture onto the common one.
inline constexpr Param<bool> STACK_FITS{.id = 60019, .fallback = true};
inline constexpr Param<host::String> STACK_LAYOUT_TEXT{.id = 7010};
inline constexpr Param<host::String> STACK_LIGHT_TEXT{.id = 7011};
inline constexpr Param<host::String> STACK_LOAD_TEXT{.id = 7012};
inline constexpr std::int32_t kStackUnitLines = 8;
constexpr Param<host::String> StackUnitLine(std::int32_t line) {
  return {.id = 7020 + line};
}

// Results of the optics update and of the build; never edited by the user.
inline constexpr Param<std::int32_t> COMPUTED_MATRIX_WIDTH{.id = 60010};  // with quad pixels
inline constexpr Param<std::int32_t> COMPUTED_MATRIX_HEIGHT{.id = 60011};
inline constexpr Param<double> COMPUTED_CENTER_LENS_X{.id = 60012};  // adds to the shift
inline constexpr Param<double> COMPUTED_CENTER_LENS_Y{.id = 60013};
inline constexpr Param<double> COMPUTED_SCENE_DISTANCE{.id = 60014};    // from lens to target
inline constexpr Param<double> COMPUTED_WIDTH_REQUEST{.id = 60015};     // before any lens bounds it
inline constexpr Param<host::Vector> COMPUTED_LENS_POINT{.id = 60016};  // world
inline constexpr Param<host::Vector> COMPUTED_TARGET{.id = 60017};      // world
inline constexpr Param<bool> COMPUTED_HAS_TARGET{.id = 60018};
inline constexpr Param<double> COMPUTED_GATE_CLEARANCE{.id = 60027};
// The stand is where the user put the machine, and the lens that it had there; 0 for the mounted
// one. Typed figures are judged from it. The body is ahead of it only for a picture that no lens
// gives there.
inline constexpr Param<std::int32_t> STAND_LENS{.id = 60030};
inline constexpr Param<double> PROJECTOR_OFF_STAND{.id = 60029};
// How far the light leaves ahead of where it did on the stand.
inline constexpr Param<double> PROJECTOR_LENS_AHEAD{.id = 60031};

// On generated objects: the place of a stack unit's null, and the number of its camera.
inline constexpr Param<std::int32_t> STACK_UNIT_ROW{.id = 60020};
inline constexpr Param<std::int32_t> STACK_UNIT_COLUMN{.id = 60021};
inline constexpr Param<std::int32_t> CAMERA_UNIT_NUMBER{.id = 9030};
// On a child camera that follows one of the projector's generated cameras: 1.
inline constexpr Param<std::int32_t> MAPPING_CAMERA_MARK{.id = kProjectorObject};

}  // namespace kavel
