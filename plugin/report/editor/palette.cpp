/*
 * Derives the editor's colours from a background and a text colour. A dark background keeps the
 * defaults of EditorPalette, and a lighter one is mixed by small shares towards the text, black,
 * white or the accent. The host's theme and the paper both go through this one function.
 */
#include "plugin/report/editor/palette.h"

#include "engine/report/page_style.h"
#include "plugin/base/host_colours.h"
#include "plugin/interface/palette.h"

namespace kavel {

EditorPalette MakeEditorPalette(const Rgb& background, const Rgb& text) {
  EditorPalette palette;
  // The sum of 1.5 is an average channel of 0.5. A background of {0.4, 0.5, 0.5} sums to 1.4, so
  // both arguments are ignored.
  if (background.r + background.g + background.b < 1.5) return palette;
  const auto towards = [&](const Rgb& other, double share) {
    return MixColours(background, other, share);
  };
  constexpr Rgb kBlack = {0, 0, 0};
  palette.background = background;
  palette.well = towards(kBlack, 0.09);
  palette.panel = towards(text, 0.05);
  palette.hovered = towards(text, 0.11);
  palette.rule = towards(text, 0.13);
  palette.text = towards(text, 0.96);
  palette.label = towards(text, 0.88);
  palette.muted = towards(text, 0.75);
  palette.faint = towards(text, 0.42);
  // This and the tag borrow darker default blues, because their own pale defaults would hardly
  // show on a light background.
  palette.active_label = palette.bar_rule;
  palette.tag = palette.number;
  palette.hovered_active = towards(palette.accent, 0.2);
  palette.active = towards(palette.accent, 0.1);
  palette.bar_top = towards({1, 1, 1}, 0.06);
  palette.bar_bottom = towards(kBlack, 0.06);
  return palette;
}

EditorPalette MakeThemedEditorPalette() {
  return MakeEditorPalette(ToRgb(ThemeColourOr(host::COLOR_BG, {})),
                           ToRgb(ThemeColourOr(host::COLOR_TEXT, {})));
}

const EditorPalette& PaperPalette() {
  // Built on the first call and kept, so the returned reference stays valid.
  static const EditorPalette palette = MakeEditorPalette(PaperColours::kPaper, PaperColours::kInk);
  return palette;
}

}  // namespace kavel
