// The ids and parameters of the two shaders. engine/card/card_settings.h explains the card's.
#pragma once

#include <array>
#include <cstdint>

#include "plugin/base/param.h"

namespace kavel {

inline constexpr std::int32_t kTestPatternShader = 1069758;
inline constexpr std::int32_t kProjectorTextureShader = 1069828;

// Test Pattern. A new shader holds a default TestCardSettings. The fallbacks equal those defaults,
// except for greyscale, the title's text and the positions of the images.

inline constexpr Param<std::int32_t> CARD_WIDTH{1077, 1920};
inline constexpr Param<std::int32_t> CARD_HEIGHT{1078, 1080};
inline constexpr Param<std::int32_t> CARD_RATIO_WIDTH{1085, 0};
inline constexpr Param<std::int32_t> CARD_RATIO_HEIGHT{1086, 0};
inline constexpr Param<std::int32_t> CARD_DETAIL_SCALE{1087, 1};
inline constexpr Param<double> CARD_LINE_WIDTH{1021, 1};
inline constexpr Param<std::int32_t> CARD_GRID_STEP{1100, 100};
inline constexpr Param<std::int32_t> CARD_CIRCLE_SKIP{1107, 1};
inline constexpr Param<std::int32_t> CARD_ARROW_HEIGHT{1101, 60};
inline constexpr Param<double> CARD_ARROW_BORDER{1106, 1};

inline constexpr Param<bool> CARD_SHOW_FRAME{1030, true};
inline constexpr Param<bool> CARD_SHOW_CENTRE_CROSS{1102, true};
inline constexpr Param<bool> CARD_SHOW_CENTRE_ARROWS{1103, true};
inline constexpr Param<bool> CARD_SHOW_GRID{1020, true};
inline constexpr Param<bool> CARD_SHOW_EDGE_ARROWS{1104, true};
inline constexpr Param<bool> CARD_SHOW_DIAGONALS{1031, true};
inline constexpr Param<bool> CARD_SHOW_CORNER_ARROWS{1105, true};
inline constexpr Param<bool> CARD_SHOW_CIRCLES{1033, true};
inline constexpr Param<bool> CARD_GREYSCALE{1010, true};
inline constexpr Param<bool> CARD_INVERT{1011, false};

inline constexpr Param<host::Vector> CARD_BACKGROUND_COLOUR{1012, {0.25, 0.25, 0.25}};
inline constexpr Param<host::Vector> CARD_FRAME_COLOUR{1110, {1, 0, 1}};
inline constexpr Param<host::Vector> CARD_CENTRE_CROSS_COLOUR{1111, {1, 0, 1}};
inline constexpr Param<host::Vector> CARD_GRID_COLOUR{1014, {1, 1, 1}};
inline constexpr Param<host::Vector> CARD_ARROW_FILL_COLOUR{1112, {0, 0, 1}};
inline constexpr Param<host::Vector> CARD_ARROW_BORDER_COLOUR{1113, {1, 1, 1}};
inline constexpr Param<host::Vector> CARD_EDGE_ARROW_FILL_COLOUR{1114, {1, 0, 1}};
inline constexpr Param<host::Vector> CARD_DIAGONAL_COLOUR{1115, {0, 0, 1}};
inline constexpr std::array<Param<host::Vector>, 3> CARD_CIRCLE_COLOURS = {
    {{1116, {1, 0, 0}}, {1117, {0, 1, 0}}, {1118, {0, 0, 1}}}};

inline constexpr Param<bool> CARD_SOFT_TEXT_STYLE{1189, true};
inline constexpr Param<host::Vector> CARD_TEXT_FILL_COLOUR{1171, {1, 1, 1}};
inline constexpr Param<double> CARD_TEXT_OPACITY{1172, 1};
inline constexpr Param<double> CARD_TEXT_OUTLINE_WIDTH{1173, 2};
inline constexpr Param<host::Vector> CARD_TEXT_OUTLINE_COLOUR{1174, {0, 0, 0}};
inline constexpr Param<double> CARD_TITLE_SCALE{1192, 0.7};

struct CardTextParams {
  Param<bool> enabled;
  Param<host::String> text;
  Param<double> x, y, size, opacity;
};

struct CardLabelParams {
  Param<bool> enabled;
  Param<double> x, y, size;
};

struct CardImageParams {
  Param<bool> enabled;
  Param<host::Filename> file;
  Param<double> x, y, size, opacity;  // the size is the width, as a fraction of the card's
};

// On a projector's slide these three show its name, its model and its lens.
inline constexpr CardTextParams CARD_TITLE = {{1072, true}, {1073},      {1074, 0.5},
                                              {1075, 0.5},  {1188, 0.7}, {1187, 1}};
inline constexpr CardTextParams CARD_SECONDARY = {{1180, true}, {1181},       {1182, 0.5},
                                                  {1183, 0.5},  {1184, 0.08}, {1185, 0.5}};
inline constexpr CardTextParams CARD_FOOTER = {{1120, true}, {1121},        {1122, 0.5},
                                               {1123, 0.96}, {1140, 0.035}, {1186, 0.6}};

inline constexpr CardLabelParams CARD_RESOLUTION_LABEL = {
    {1076, true}, {1079, 0.04}, {1080, 0.96}, {1150, 0.05}};
inline constexpr CardLabelParams CARD_RATIO_LABEL = {
    {1081, true}, {1082, 0.96}, {1083, 0.95}, {1160, 0.05}};

inline constexpr std::array<CardTextParams, 3> CARD_TEXTS = {{
    {{1200, true}, {1201}, {1202, 0.04}, {1203, 0.78}, {1204, 0.035}, {1205, 1}},
    {{1210, true}, {1211}, {1212, 0.04}, {1213, 0.78 + 0.06}, {1214, 0.035}, {1215, 1}},
    {{1220, true}, {1221}, {1222, 0.04}, {1223, 0.9}, {1224, 0.035}, {1225, 1}},
}};
inline constexpr std::array<CardImageParams, 3> CARD_IMAGES = {{
    {{1250, true}, {1251}, {1252}, {1253}, {1254, 0.12}, {1255, 1}},
    {{1260, true}, {1261}, {1262}, {1263}, {1264, 0.12}, {1265, 1}},
    {{1270, true}, {1271}, {1272}, {1273}, {1274, 0.12}, {1275, 1}},
}};

// The card never reads these two. A projector keeps them here to migrate its slide's settings.
inline constexpr Param<std::int32_t> CARD_SETTINGS_VERSION{1190, 0};
inline constexpr Param<double> CARD_LEGACY_TITLE_SIZE{1130, 0.12};

// Projector DB Texture.

inline constexpr Param<std::int32_t> DBTEXTURE_ID{1000, 0};  // a Texture row of the catalogue
// sRGB; shown when there is no texture.
inline constexpr Param<host::Vector> DBTEXTURE_COLOUR{1001, {0, 0, 0}};
// Linear; multiplies the texture or the colour.
inline constexpr Param<host::Vector> DBTEXTURE_TINT{1002, {1, 1, 1}};

// In metres. A width above 0 selects the casing decal in place of the catalogue's texture.
inline constexpr Param<double> DBTEXTURE_CASING_WIDTH{1003, 0};
inline constexpr Param<double> DBTEXTURE_CASING_HEIGHT{1004, 0};
inline constexpr Param<double> DBTEXTURE_CASING_DEPTH{1005, 0};
inline constexpr Param<double> DBTEXTURE_CASING_LENS_X{1006, 0};
inline constexpr Param<double> DBTEXTURE_CASING_LENS_Y{1007, 0};
inline constexpr Param<double> DBTEXTURE_CASING_LENS_DIAMETER{1008, 0};
inline constexpr Param<bool> DBTEXTURE_CASING_UNBRANDED{1009, false};

}  // namespace kavel
