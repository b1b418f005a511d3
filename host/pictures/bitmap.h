// Pictures of the host: 8-bit RGB, top row first, with an alpha channel when asked for.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "host/system/live.h"
#include "host/values/container.h"

namespace host {

struct Rgb8 {
  std::uint8_t r = 0;
  std::uint8_t g = 0;
  std::uint8_t b = 0;

  friend bool operator==(const Rgb8&, const Rgb8&) = default;
};

enum class ImageFormat : std::int32_t { kTiff = 1100, kPng = 1023671 };

class BaseBitmap {
 public:
  // Black, without alpha. Null below 1 x 1, above 8192 x 8192 or when it cannot be made.
  static std::unique_ptr<BaseBitmap> Alloc(int width, int height);
  // PNG, TIFF or JPEG; deeper pictures are reduced to 8 bits. Null when the file cannot be read.
  static std::unique_ptr<BaseBitmap> Load(const Filename& file);
  static std::unique_ptr<BaseBitmap> LoadFromMemory(std::string_view bytes);
  // Null when it cannot be made.
  std::unique_ptr<BaseBitmap> GetClone() const;

  // False when the file cannot be written; an older file is then as it was.
  bool Save(const Filename& file, ImageFormat format, bool with_alpha = true) const;

  int GetWidth() const { return width_; }
  int GetHeight() const { return height_; }

  // Outside the picture nothing is read (black) or written.
  Rgb8 GetPixel(int x, int y) const;
  void SetPixel(int x, int y, Rgb8 colour);
  // 3 bytes a pixel.
  const std::uint8_t* Row(int y) const { return &rgb_[std::size_t(3) * width_ * y]; }
  std::uint8_t* Row(int y) { return &rgb_[std::size_t(3) * width_ * y]; }

  bool HasAlpha() const { return !alpha_.empty(); }
  // Opaque. False when it cannot be added.
  bool AddAlpha();
  // 255 where there is none.
  std::uint8_t GetAlpha(int x, int y) const;
  void SetAlpha(int x, int y, std::uint8_t alpha);

 private:
  BaseBitmap(int width, int height);
  bool Inside(int x, int y) const { return x >= 0 && y >= 0 && x < width_ && y < height_; }

  int width_;
  int height_;
  std::vector<std::uint8_t> rgb_;
  std::vector<std::uint8_t> alpha_;
  LiveCount live_{"BaseBitmap"};
};

}  // namespace host
