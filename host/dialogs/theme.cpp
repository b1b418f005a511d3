#include "host/dialogs/theme.h"

#include <cmath>

#include "host/dialogs/desktop.h"
#include "host/pictures/text.h"

namespace host {
namespace {

constexpr double kDigitWidthPerEm = 0.636;
constexpr double kCapitalHeightPerEm = 0.73;

Theme& CurrentTheme() {
  static Theme theme = Theme::Dark();
  return theme;
}

int FontSize() {
  return static_cast<int>(std::lround(CurrentTheme().digit_width / kDigitWidthPerEm));
}

}  // namespace

Theme Theme::Dark() {
  return {.colours = {{COLOR_BG, {43, 43, 43}},
                      {COLOR_BG_EDIT, {30, 30, 30}},
                      {COLOR_SELECTION, {47, 127, 216}},
                      {COLOR_TEXT, {228, 228, 228}},
                      {COLOR_TEXT_EDIT, {228, 228, 228}},
                      {COLOR_TEXT_SELECTED, {255, 255, 255}}}};
}

Theme Theme::Light() {
  Theme theme = Dark();
  theme.colours[COLOR_BG] = {224, 224, 224};
  theme.colours[COLOR_BG_EDIT] = {250, 250, 250};
  theme.colours[COLOR_TEXT] = {30, 30, 30};
  theme.colours[COLOR_TEXT_EDIT] = {20, 20, 20};
  return theme;
}

const Theme& GetTheme() {
  return CurrentTheme();
}

void SetTheme(Theme theme) {
  CurrentTheme() = std::move(theme);
  InvalidateWindows();
}

std::optional<Rgb8> GetColorRGB(ThemeColour id) {
  const auto found = CurrentTheme().colours.find(id);
  if (found == CurrentTheme().colours.end()) return {};
  return found->second;
}

Font& GetInterfaceFont(FontId id) {
  return Font::Get({FontSize(), id == FONT_BOLD ? FontWeight::kBold : FontWeight::kRegular});
}

int InterfaceBaseline() {
  // Capitals are centred in the line.
  const int capitals = static_cast<int>(std::lround(FontSize() * kCapitalHeightPerEm));
  return (CurrentTheme().font_height + capitals) / 2;
}

}  // namespace host
