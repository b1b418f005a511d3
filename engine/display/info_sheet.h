// The data sheet of the attribute manager: a catalogue model with its lens and frame, as titled
// sections of texts. Thread-safe.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/display/gadget_data.h"

namespace kavel {

class ProjectorDatabase;

struct InfoSheetRequest {
  InfoSheetData ids;
  bool loss_shown = false;
  double live_tr = 0;         // the current throw ratio; 0 or less for none
  bool live_several = false;  // the selected projectors differ in it
  bool quad_pixel = false;

  friend bool operator==(const InfoSheetRequest&, const InfoSheetRequest&) = default;
};

struct InfoSheetCell {
  std::string label;
  std::string value;  // empty when it is not published
};

struct InfoSheetSection {
  std::string caption;
  std::vector<InfoSheetCell> cells;
};

struct InfoSheet {
  std::vector<InfoSheetSection> sections;
  std::string title;
  std::string subtitle;
  std::string frame_caption;  // empty without a frame
  std::string frame_name;
  std::string empty_reason = "No model selected.";  // shown when there are no sections
};

InfoSheet LayoutInfoSheet(const InfoSheetRequest& request, const ProjectorDatabase& database);

// Such as "16/10". Empty when the ratio is not known.
std::string InfoSheetRatio(std::int32_t matrix_h, std::int32_t matrix_v, double ratio_h,
                           double ratio_v);

}  // namespace kavel
