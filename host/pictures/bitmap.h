// Host bitmaps: 8-bit RGB, top row first, with an optional alpha channel.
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
  // Creates a black bitmap without alpha. Returns null for sizes outside 1 x 1 to 8192 x 8192, or
  // if allocation fails.
  static std::unique_ptr<BaseBitmap> Alloc(int width, int height);
  // Loads PNG, TIFF or JPEG, reduced to 8 bits per channel. Returns null if the file cannot be
  // read.
  static std::unique_ptr<BaseBitmap> Load(const Filename& file);
  static std::unique_ptr<BaseBitmap> LoadFromMemory(std::string_view bytes);
  // Returns null if allocation fails.
  std::unique_ptr<BaseBitmap> GetClone() const;

  // Returns false if the file cannot be written; an existing file is then left unchanged.
  bool Save(const Filename& file, ImageFormat format, bool with_alpha = true) const;

  int GetWidth() const { return width_; }
  int GetHeight() const { return height_; }

  // Outside the bitmap, reads return black and writes are ignored.
  Rgb8 GetPixel(int x, int y) const;
  void SetPixel(int x, int y, Rgb8 colour);
  // 3 bytes per pixel.
  const std::uint8_t* Row(int y) const { return &rgb_[std::size_t(3) * width_ * y]; }
  std::uint8_t* Row(int y) { return &rgb_[std::size_t(3) * width_ * y]; }

  bool HasAlpha() const { return !alpha_.empty(); }
  // Adds a fully opaque alpha channel. Returns false on failure.
  bool AddAlpha();
  // Returns 255 if there is no alpha channel.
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
