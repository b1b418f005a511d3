// The record of what plug-in classes draw into a view: one entry per call, with its arguments.
#pragma once

#include <array>
#include <cstdint>
#include <variant>
#include <vector>

#include "host/pictures/bitmap.h"
#include "host/values/matrix.h"
#include "host/values/string.h"

namespace host {

class BaseObject;

enum AlphaMode : std::int32_t {
  ALPHA_IGNORED = 10,
  ALPHA_BLENDED = 12,  // every other mode is blended too
};

// One corner of a textured polygon; v grows downwards.
struct TextureCorner {
  Vector point;
  Vector colour = Vector(1);
  Vector normal = Vector(0, 0, 1);
  double u = 0;
  double v = 0;

  friend bool operator==(const TextureCorner&, const TextureCorner&) = default;
};

namespace drawn {

struct WorldSpace {
  const BaseObject* object = nullptr;  // for comparison only; may dangle
  Matrix matrix;
  std::int32_t z_offset = 0;
  friend bool operator==(const WorldSpace&, const WorldSpace&) = default;
};
struct ScreenSpace {
  friend bool operator==(const ScreenSpace&, const ScreenSpace&) = default;
};
struct Pen {
  Vector colour;
  friend bool operator==(const Pen&, const Pen&) = default;
};
struct Transparency {
  std::int32_t value = 0;
  friend bool operator==(const Transparency&, const Transparency&) = default;
};
struct LightList {
  std::int32_t mode = 0;
  friend bool operator==(const LightList&, const LightList&) = default;
};
struct DepthTest {
  bool on = true;
  friend bool operator==(const DepthTest&, const DepthTest&) = default;
};
struct LineOffset {
  std::int32_t value = 0;
  friend bool operator==(const LineOffset&, const LineOffset&) = default;
};

struct Line {
  Vector from;
  Vector to;
  std::int32_t flags = 0;
  friend bool operator==(const Line&, const Line&) = default;
};
// In pixels, regardless of the current space.
struct ScreenLine {
  Vector from;
  Vector to;
  friend bool operator==(const ScreenLine&, const ScreenLine&) = default;
};
struct Polygon {
  std::array<Vector, 4> points;  // the fourth point and colour are used only in a quad
  std::array<Vector, 4> colours;
  bool quad = false;
  friend bool operator==(const Polygon&, const Polygon&) = default;
};
struct Texture {
  const BaseBitmap* bitmap = nullptr;  // for comparison only; may dangle
  std::vector<TextureCorner> corners;
  AlphaMode alpha_mode = ALPHA_BLENDED;
  std::int32_t flags = 0;
  friend bool operator==(const Texture&, const Texture&) = default;
};
struct Handle {
  Vector point;
  std::int32_t type = 0;
  std::int32_t flags = 0;
  friend bool operator==(const Handle&, const Handle&) = default;
};
struct Text {
  std::int32_t x = 0;
  std::int32_t y = 0;
  String text;
  friend bool operator==(const Text&, const Text&) = default;
};

}  // namespace drawn

using DrawCall =
    std::variant<drawn::WorldSpace, drawn::ScreenSpace, drawn::Pen, drawn::Transparency,
                 drawn::LightList, drawn::DepthTest, drawn::LineOffset, drawn::Line,
                 drawn::ScreenLine, drawn::Polygon, drawn::Texture, drawn::Handle, drawn::Text>;

}  // namespace host
