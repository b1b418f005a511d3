/*
 * Derives the palette of the host's gadgets from a handful of theme colours and draws the shapes
 * they share. Look::Current reads the theme at each call and mixes most shades from the background
 * and text colours, so a Look is a snapshot that does not follow a later change of theme. Disabled
 * fades such a snapshot towards its own background. The painters take plain colours, so a caller
 * picks them from whichever Look applies.
 */
#include "host/dialogs/look.h"

namespace host {
namespace {

constexpr Rgb8 kBlack = {0, 0, 0};
constexpr Rgb8 kWhite = {255, 255, 255};
constexpr double kCornerRadius = 3.5;

Rgb8 Colour(ThemeColour id) {
  const std::optional<Rgb8> colour = GetColorRGB(id);
  return colour ? *colour : Theme::Dark().colours.at(id);
}

}  // namespace

int ControlHeight() {
  return GetTheme().font_height + 4;
}

int LabelWidth(const String& text, FontId font) {
  return GetInterfaceFont(font).Width(text);
}

Look Look::Current() {
  const Rgb8 background = Colour(COLOR_BG);
  const Rgb8 text = Colour(COLOR_TEXT);
  // 383 is about half of the largest sum, 765: a grey of 127 adds up to 381 and is dark, one of
  // 128 to 384 and is light.
  const bool dark = background.r + background.g + background.b < 383;
  return {.background = background,
          .title_bar = Mix(background, kBlack, dark ? 0.38 : 0.10),
          .heading = Mix(background, text, 0.07),
          .rule = Mix(background, text, 0.13),
          .control = Mix(background, kWhite, dark ? 0.11 : 0.55),
          .edge = Mix(background, text, dark ? 0.15 : 0.22),
          .field = Colour(COLOR_BG_EDIT),
          .field_text = Colour(COLOR_TEXT_EDIT),
          .text = Mix(background, text, 0.93),
          .faint_text = Mix(background, text, 0.56),
          .accent = Colour(COLOR_SELECTION),
          .on_accent = Colour(COLOR_TEXT_SELECTED)};
}

Look Look::Disabled() const {
  Look faded = *this;
  // Taken from the unfaded look, so the loop below fades it once, like the rest.
  faded.accent = faint_text;
  for (Rgb8* colour : {&faded.control, &faded.edge, &faded.field, &faded.field_text, &faded.text,
                       &faded.faint_text, &faded.accent, &faded.on_accent}) {
    *colour = Mix(*colour, background, 0.55);
  }
  return faded;
}

void PaintBox(Surface& surface, const Rect& box, Rgb8 fill, Rgb8 edge) {
  // The edge is a full box that the smaller fill covers except for a ring one pixel wide. The
  // fill's radius is one less to keep the ring even at the corners.
  surface.FillRounded(box, kCornerRadius, edge);
  surface.FillRounded(box.Inset(1, 1), kCornerRadius - 1, fill);
}

void PaintLabel(Surface& surface, const String& text, const Rect& box, Rgb8 colour, Align align,
                FontId font) {
  // A text wider than the box has no spare room, so it starts at the left whatever the alignment
  // and loses its end.
  const int spare = std::max(0, box.width - LabelWidth(text, font));
  const int x = box.x + (align == Align::kLeft ? 0 : align == Align::kCentre ? spare / 2 : spare);
  const int y = box.y + (box.height - GetTheme().font_height) / 2 + InterfaceBaseline();
  const Rect clip = surface.Clip();
  surface.SetClip(Intersection(clip, box.Inset(-1, 0)));  // glyphs may overhang their advance
  surface.Text(text, {x, y}, GetInterfaceFont(font), colour);
  surface.SetClip(clip);
}

void PaintChevron(Surface& surface, PixelPoint centre, Direction direction, double reach,
                  Rgb8 colour) {
  const auto at = [&](double across, double along) -> FinePoint {
    if (direction == Direction::kRight) return {centre.x + along, centre.y + across};
    return {centre.x + across, centre.y + (direction == Direction::kDown ? along : -along)};
  };
  // The two strokes meet at the tip. With a reach of 4 they start 4 to either side and 2 behind
  // the centre, and end 2 ahead of it.
  for (const double side : {-reach, reach}) {
    surface.Stroke(at(side, -reach / 2), at(0, reach / 2), 1.3, colour);
  }
}

}  // namespace host
