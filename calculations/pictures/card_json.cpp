/*
 * Writes a JSON object of card settings into a shader's container, one member at a time.
 * ApplyCardSettingsJson sends the circle colours and the two entry lists to their own functions
 * and looks other keys up in a table. In either case the parameter's type selects the ReadFor
 * overload that converts the value before it is set. An image value is not a path: converting it
 * paints a picture, saves it as a PNG and stores the new file's name. A key that matches nothing
 * throws.
 */
#include "calculations/pictures/card_json.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <stdexcept>
#include <string_view>
#include <variant>

#include "calculations/pictures/bitmap_json.h"
#include "calculations/scratch/folder.h"
#include "engine/math/unit_range.h"
#include "plugin/base/host_colours.h"
#include "plugin/base/host_values.h"
#include "plugin/shaders/shaders.h"

namespace kavel {
namespace {

// The parameter's type says how the JSON value is read.
struct CardSettingKey {
  // The member name as written in the case file. The rows here are built from string literals, so
  // the view stays valid.
  std::string_view key;
  std::variant<Param<std::int32_t>, Param<double>, Param<bool>, Param<host::Vector>,
               Param<host::String>, Param<host::Filename>>
      param;
};

constexpr CardSettingKey kCardSettingKeys[] = {
    {"disp_w", CARD_WIDTH},
    {"disp_h", CARD_HEIGHT},
    {"ratio_w", CARD_RATIO_WIDTH},
    {"ratio_h", CARD_RATIO_HEIGHT},
    {"pixel_scale", CARD_DETAIL_SCALE},
    {"line_width", CARD_LINE_WIDTH},
    {"grid_step", CARD_GRID_STEP},
    {"circle_skip", CARD_CIRCLE_SKIP},
    {"arrow_height", CARD_ARROW_HEIGHT},
    {"arrow_border", CARD_ARROW_BORDER},
    {"show_frame", CARD_SHOW_FRAME},
    {"show_axes", CARD_SHOW_CENTRE_CROSS},
    {"show_axis_arrows", CARD_SHOW_CENTRE_ARROWS},
    {"show_grid", CARD_SHOW_GRID},
    {"show_grid_arrows", CARD_SHOW_EDGE_ARROWS},
    {"show_diagonals", CARD_SHOW_DIAGONALS},
    {"show_diag_arrows", CARD_SHOW_CORNER_ARROWS},
    {"show_circles", CARD_SHOW_CIRCLES},
    {"monochrome", CARD_GREYSCALE},
    {"invert", CARD_INVERT},
    {"bg", CARD_BACKGROUND_COLOUR},
    {"frame", CARD_FRAME_COLOUR},
    {"axes", CARD_CENTRE_CROSS_COLOUR},
    {"grid", CARD_GRID_COLOUR},
    {"arrow_fill", CARD_ARROW_FILL_COLOUR},
    {"arrow_border_color", CARD_ARROW_BORDER_COLOUR},
    {"grid_arrow_fill", CARD_EDGE_ARROW_FILL_COLOUR},
    {"diag", CARD_DIAGONAL_COLOUR},
    {"tint", CARD_SOFT_TEXT_STYLE},
    {"text_color", CARD_TEXT_FILL_COLOUR},
    {"text_alpha", CARD_TEXT_OPACITY},
    {"text_border", CARD_TEXT_OUTLINE_WIDTH},
    {"text_border_color", CARD_TEXT_OUTLINE_COLOUR},
    {"text_scale", CARD_TITLE_SCALE},
    {"show_name", CARD_TITLE.enabled},
    {"name", CARD_TITLE.text},
    {"name_x", CARD_TITLE.x},
    {"name_y", CARD_TITLE.y},
    {"name_height", CARD_TITLE.size},
    {"name_alpha", CARD_TITLE.opacity},
    {"show_model", CARD_SECONDARY.enabled},
    {"model", CARD_SECONDARY.text},
    {"model_x", CARD_SECONDARY.x},
    {"model_y", CARD_SECONDARY.y},
    {"model_size", CARD_SECONDARY.size},
    {"model_alpha", CARD_SECONDARY.opacity},
    {"show_lens", CARD_FOOTER.enabled},
    {"lens", CARD_FOOTER.text},
    {"lens_x", CARD_FOOTER.x},
    {"lens_y", CARD_FOOTER.y},
    {"lens_size", CARD_FOOTER.size},
    {"lens_alpha", CARD_FOOTER.opacity},
    {"show_res", CARD_RESOLUTION_LABEL.enabled},
    {"res_x", CARD_RESOLUTION_LABEL.x},
    {"res_y", CARD_RESOLUTION_LABEL.y},
    {"res_size", CARD_RESOLUTION_LABEL.size},
    {"show_ratio", CARD_RATIO_LABEL.enabled},
    {"ratio_x", CARD_RATIO_LABEL.x},
    {"ratio_y", CARD_RATIO_LABEL.y},
    {"ratio_size", CARD_RATIO_LABEL.size},
};

using EntryKeys = std::array<CardSettingKey, 6>;

// Free texts and images differ only in their content.
EntryKeys KeysOfEntry(const auto& entry, const CardSettingKey& content) {
  // The content row is the only one whose key and parameter type vary; the other five are shared.
  // EntryKeys has a fixed size of six, so a new common field needs that number raised too.
  return {{content,
           {"show", entry.enabled},
           {"x", entry.x},
           {"y", entry.y},
           {"size", entry.size},
           {"alpha", entry.opacity}}};
}

EntryKeys KeysOfText(std::size_t index) {
  return KeysOfEntry(CARD_TEXTS[index], {"text", CARD_TEXTS[index].text});
}

EntryKeys KeysOfImage(std::size_t index) {
  return KeysOfEntry(CARD_IMAGES[index], {"picture", CARD_IMAGES[index].file});
}

// Red rises to the right and green downwards, blue is an XOR pattern, and alpha is a soft disc.
void PaintCardPicture(host::BaseBitmap& bitmap) {
  const int width = bitmap.GetWidth();
  const int height = bitmap.GetHeight();
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      // Dividing by the size less one makes the last column and row reach 255: a width of 5 gives
      // red 0, 63, 127, 191, 255. The max avoids a division by zero for a single column or row.
      // Blue keeps only the low byte: at (5, 2) the XOR is 7, and 37 * 7 = 259 becomes 3.
      bitmap.SetPixel(x, y,
                      {static_cast<std::uint8_t>(x * 255 / std::max(width - 1, 1)),
                       static_cast<std::uint8_t>(y * 255 / std::max(height - 1, 1)),
                       static_cast<std::uint8_t>(37 * (x ^ y))});
      if (!bitmap.HasAlpha()) continue;
      // Offsets of the pixel's centre from the bitmap's centre, as fractions of each side. The
      // disc therefore becomes an ellipse in a bitmap that is not square.
      const double dx = (x + 0.5) / width - 0.5;
      const double dy = (y + 0.5) / height - 0.5;
      // The value is 1 at a distance of 0.375, 0.5 at 0.4375 and 0 at 0.5, so the fade takes up
      // the outer quarter of the radius. Nearer the centre it exceeds 1 and in the corners it is
      // negative.
      bitmap.SetAlpha(x, y, UnitToByte((1 - 2 * std::sqrt(dx * dx + dy * dy)) * 4));
    }
  }
}

host::Filename SaveCardPicture(const Json& picture) {
  // Numbers the files, so that within one run a later picture does not overwrite one that an
  // earlier shader still names.
  static std::int32_t count = 0;
  const std::int32_t width = JsonIntegerOrFlag(picture.at("w"));
  const std::int32_t height = JsonIntegerOrFlag(picture.at("h"));
  const bool alpha = picture.value("alpha", true);
  const std::unique_ptr<host::BaseBitmap> bitmap = host::BaseBitmap::Alloc(width, height);
  // The order matters: AddAlpha is called only on a bitmap that exists, and only if alpha is
  // wanted. PaintCardPicture then finds out from the bitmap itself whether to write alpha.
  if (bitmap == nullptr || (alpha && !bitmap->AddAlpha())) {
    throw std::runtime_error("no picture bitmap");
  }
  PaintCardPicture(*bitmap);
  const host::Filename file =
      ParityScratchFolder() / ("kavel_parity_l11_picture_" + std::to_string(++count) + ".png");
  if (!bitmap->Save(file, host::ImageFormat::kPng)) {
    throw std::runtime_error("picture not saved: " + file.string());
  }
  return file;
}

// Serves the parameter types without an overload below, double and bool. For the others the plain
// functions win overload resolution over this template.
template <class T>
T ReadFor(const Param<T>&, const Json& value) {
  return value.get<T>();
}
std::int32_t ReadFor(const Param<std::int32_t>&, const Json& value) {
  return JsonIntegerOrFlag(value);
}
host::Vector ReadFor(const Param<host::Vector>&, const Json& value) {
  return ToHostColour(ParseColourJson(value));
}
host::String ReadFor(const Param<host::String>&, const Json& value) {
  return ToC4DString(value.get<std::string>());
}
// Reading has a side effect here: each call writes another file.
host::Filename ReadFor(const Param<host::Filename>&, const Json& value) {
  return SaveCardPicture(value);
}

// Returns false when `keys` has no such key.
bool ApplyKeyed(host::BaseContainer& data, std::span<const CardSettingKey> keys,
                const std::string& key, const Json& value) {
  const auto row = std::ranges::find(keys, key, &CardSettingKey::key);
  if (row == keys.end()) return false;
  // The value is converted before Set runs, so a value that cannot be read leaves this parameter
  // as it was.
  std::visit([&](const auto& param) { Set(data, param, ReadFor(param, value)); }, row->param);
  return true;
}

// Here and below, values of the wrong shape are indexed and iterated unchecked on purpose: case
// files expect the JSON library's own errors.
void ApplyCircleColours(host::BaseContainer& data, const Json& colours) {
  // Surplus colours are ignored, and circles without a colour in the list keep the value they
  // have.
  for (std::size_t i = 0; i < std::min(colours.size(), CARD_CIRCLE_COLOURS.size()); ++i) {
    Set(data, CARD_CIRCLE_COLOURS[i], ReadFor(CARD_CIRCLE_COLOURS[i], colours[i]));
  }
}

void ApplyEntries(host::BaseContainer& data, const std::string& setting, const Json& entries,
                  EntryKeys (*keys_of)(std::size_t)) {
  // Entries beyond kCardEntries are ignored without an error, and so are their fields, known or
  // not.
  for (std::size_t i = 0; i < std::min(entries.size(), kCardEntries); ++i) {
    const Json& entry = entries[i];
    for (auto member = entry.begin(); member != entry.end(); ++member) {
      // The array from keys_of(i) is a temporary that lives until this call returns. ApplyKeyed
      // may search it but must not keep a pointer to a row.
      if (ApplyKeyed(data, keys_of(i), member.key(), *member)) continue;
      throw std::runtime_error("unknown " + setting + " field " + member.key());
    }
  }
}

}  // namespace

std::int32_t JsonIntegerOrFlag(const Json& value) {
  return value.is_boolean() ? value.get<bool>() : JsonInteger(value);
}

host::Owned<host::BaseShader> MakeTestCardShader(const Json& settings) {
  host::Owned<host::BaseShader> shader = host::BaseShader::Alloc(kTestPatternShader);
  // A failed allocation and a shader without a container both end as null data, so one test covers
  // them.
  host::BaseContainer* data = shader == nullptr ? nullptr : shader->GetDataInstance();
  if (data == nullptr) throw std::runtime_error("no Test Pattern shader");
  ApplyCardSettingsJson(*data, settings);
  return shader;
}

void ApplyCardSettingsJson(host::BaseContainer& data, const Json& settings) {
  for (auto member = settings.begin(); member != settings.end(); ++member) {
    const std::string& key = member.key();
    // These three keys hold lists and have no row in the table, so they must be caught before the
    // lookup, which would report them as unknown.
    if (key == "circle") {
      ApplyCircleColours(data, *member);
    } else if (key == "custom_texts") {
      ApplyEntries(data, key, *member, KeysOfText);
    } else if (key == "images") {
      ApplyEntries(data, key, *member, KeysOfImage);
    } else if (!ApplyKeyed(data, kCardSettingKeys, key, *member)) {
      throw std::runtime_error("unknown card setting " + key);
    }
  }
}

}  // namespace kavel
