// The published data of a catalogue projector and its lens as display texts. Thread-safe.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/catalogue/projector_spec.h"

namespace kavel {

// The sheet of the attribute manager. A figure that is not published reads "-".
struct SpecSheetTexts {
  std::string brand = "-";
  std::string model = "-";
  std::string reference = "-";
  std::string chip_technology = "-";
  std::string lamp_type = "-";
  std::string matrix = "-";
  std::string image_ratio = "-";
  std::string quad_pixel_drive = "-";
  std::string chip_size = "-";
  std::string refresh_rate = "-";
  std::string contrast = "-";
  std::string normal_lumens = "-";
  std::string eco_lumens = "-";
  std::string size = "-";
  std::string weight = "-";
  std::string chassis_colour = "-";
  std::string lens_mounting = "-";
  std::string power = "-";
  std::string inclination = "-";
  std::string stack_limit = "-";
  std::string lens_reference = "-";
  std::string lens_name = "-";
  std::string lens_type = "-";
  std::string f_numbers = "-";
};

SpecSheetTexts MakeSpecSheetTexts(const ProjectorSpec& spec);

// A row of the configuration panel's sheet. The value is empty when it is not published.
struct SpecSheetRow {
  std::string label;
  std::string value;
};

// Empty when `database` is null or lacks the projector. `frame_choice` is a value of the frame
// menu.
std::vector<SpecSheetRow> SpecSheetRows(const ProjectorDatabase* database, std::int32_t projector,
                                        std::int32_t frame_choice);

std::string SpecTextOrDash(const std::string& text);
// "-" unless one of the two is positive; a negative one is "N.C".
std::string LumenPairText(double iso, double ansi);
// Empty for a negative value.
std::string SpecRealText(double value, int decimals, std::string_view suffix);
// Empty unless the value is positive.
std::string SpecIntText(std::int32_t value, std::string_view suffix);
// Empty unless both are positive.
std::string SpecMatrixText(std::int32_t width, std::int32_t height);
// Width, height and depth in metres. A negative one reads "N.C"; empty unless one is positive.
std::string SpecSizeText(const ProjectorSpec& spec);
// With slashes between them and "N.C" for an empty one; empty when all are.
std::string JoinSpecTexts(std::initializer_list<std::string> texts);
// Whole numbers. A negative one reads "N.C" and drops the suffix; empty when both are.
std::string SpecPairText(double first, double second, std::string_view suffix);

}  // namespace kavel
