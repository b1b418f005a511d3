// The colours of the report editor. The sheet itself keeps its PaperColours in every theme.
#pragma once

#include "engine/pictures/colour_ramp.h"

namespace kavel {

// The defaults suit a dark theme.
struct EditorPalette {
  Rgb background = ByteColour(43, 43, 43);
  Rgb well = ByteColour(35, 35, 35);   // behind the sheet and inside controls
  Rgb panel = ByteColour(51, 51, 51);  // the inspector and tooltips
  Rgb hovered = ByteColour(61, 61, 61);
  Rgb rule = ByteColour(70, 70, 70);
  Rgb text = ByteColour(242, 242, 242);
  Rgb label = ByteColour(208, 208, 208);
  Rgb muted = ByteColour(166, 166, 166);
  Rgb faint = ByteColour(110, 110, 110);
  Rgb accent = ByteColour(47, 127, 216);
  Rgb active_label = ByteColour(220, 234, 251);
  Rgb tag = ByteColour(142, 194, 240);
  Rgb mark = ByteColour(87, 165, 234);
  Rgb number = ByteColour(38, 104, 176);
  Rgb bar_rule = ByteColour(28, 63, 107);
  Rgb hovered_active = ByteColour(44, 60, 78);
  Rgb active = ByteColour(43, 51, 60);
  Rgb bar_top = ByteColour(53, 53, 53);
  Rgb bar_bottom = ByteColour(35, 35, 35);
};

// The defaults on a dark background, otherwise shades between the two colours.
EditorPalette MakeEditorPalette(const Rgb& background, const Rgb& text);
// The same for the host's theme. Main thread.
EditorPalette MakeThemedEditorPalette();
// For controls on the sheet, where the labels of a dark theme could not be read.
const EditorPalette& PaperPalette();

}  // namespace kavel
