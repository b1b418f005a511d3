/*
 * Reads the label font's bytes from the font folder through ReadFile.
 */
#include "plugin/base/label_font.h"

#include "engine/base/read_file.h"
#include "plugin/base/root_path.h"

namespace kavel {

std::string LoadLabelFont() {
  return ReadFile(FontFolder() / "DejaVuSans.ttf").value_or("");
}

}  // namespace kavel
