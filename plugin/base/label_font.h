// The font in which the plug-in renders text into images. Any thread.
#pragma once

#include <string>

namespace kavel {

// Reads the font file. Returns an empty string on failure.
std::string LoadLabelFont();

}  // namespace kavel
