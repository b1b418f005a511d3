/*
 * Holds a picture as interleaved RGB bytes, with alpha in a separate plane that exists only once
 * it is added. Loading and cloning obtain the bitmap through Alloc, so its size limits apply to
 * them too, and failure gives null. Save joins the two planes again for the encoder. Pixel access
 * outside the picture is ignored or gives a default.
 */
#include "host/pictures/bitmap.h"

#include "host/pictures/image_files.h"
#include "host/system/faults.h"
#include "host/system/files.h"

namespace host {

// The size_t factor comes first so that the whole product is computed in that type and not in int.
BaseBitmap::BaseBitmap(int width, int height)
    : width_(width), height_(height), rgb_(std::size_t(3) * width * height) {}

std::unique_ptr<BaseBitmap> BaseBitmap::Alloc(int width, int height) {
  if (width < 1 || height < 1 || width > kLongestSide || height > kLongestSide) return nullptr;
  if (FailsNow(Fault::kBitmap)) return nullptr;
  return std::unique_ptr<BaseBitmap>(new BaseBitmap(width, height));
}

std::unique_ptr<BaseBitmap> BaseBitmap::Load(const Filename& file) {
  const std::optional<std::string> bytes = ReadFile(file);
  return bytes ? LoadFromMemory(*bytes) : nullptr;
}

std::unique_ptr<BaseBitmap> BaseBitmap::LoadFromMemory(std::string_view bytes) {
  if (FailsNow(Fault::kImageLoad)) return nullptr;
  const std::optional<RawImage> image = DecodeImage(bytes);
  if (!image) return nullptr;
  std::unique_ptr<BaseBitmap> bitmap = Alloc(image->width, image->height);
  if (bitmap == nullptr) return nullptr;
  if (image->channels == 4 && !bitmap->AddAlpha()) return nullptr;
  const std::size_t pixels = std::size_t(image->width) * image->height;
  const std::uint8_t* from = image->pixels.data();
  // The source advances by its own channel count, the target by 3: in an RGBA image, pixel 2 is
  // read from byte 8 and written to byte 6.
  for (std::size_t i = 0; i < pixels; ++i, from += image->channels) {
    std::copy(from, from + 3, &bitmap->rgb_[3 * i]);
    if (image->channels == 4) bitmap->alpha_[i] = from[3];
  }
  return bitmap;
}

std::unique_ptr<BaseBitmap> BaseBitmap::GetClone() const {
  std::unique_ptr<BaseBitmap> clone = Alloc(width_, height_);
  if (clone == nullptr) return nullptr;
  clone->rgb_ = rgb_;
  clone->alpha_ = alpha_;
  return clone;
}

bool BaseBitmap::Save(const Filename& file, ImageFormat format, bool with_alpha) const {
  if (FailsNow(Fault::kImageSave)) return false;
  // Asking for alpha on a bitmap without it writes three channels and is no failure.
  RawImage image{width_, height_, with_alpha && HasAlpha() ? 4 : 3, {}};
  if (image.channels == 3) {
    image.pixels = rgb_;
  } else {
    image.pixels.reserve(4 * alpha_.size());
    for (std::size_t i = 0; i < alpha_.size(); ++i) {
      image.pixels.insert(image.pixels.end(), &rgb_[3 * i], &rgb_[3 * i] + 3);
      image.pixels.push_back(alpha_[i]);
    }
  }
  const std::string bytes = format == ImageFormat::kPng ? EncodePng(image) : EncodeTiff(image);
  // An empty encoding counts as failure, and then no file is written.
  return !bytes.empty() && WriteFile(file, bytes);
}

Rgb8 BaseBitmap::GetPixel(int x, int y) const {
  if (!Inside(x, y)) return {};
  const std::uint8_t* pixel = Row(y) + 3 * x;
  return {pixel[0], pixel[1], pixel[2]};
}

void BaseBitmap::SetPixel(int x, int y, Rgb8 colour) {
  if (!Inside(x, y)) return;
  std::uint8_t* pixel = Row(y) + 3 * x;
  pixel[0] = colour.r;
  pixel[1] = colour.g;
  pixel[2] = colour.b;
}

bool BaseBitmap::AddAlpha() {
  if (FailsNow(Fault::kAlphaChannel)) return false;
  // An existing plane keeps its values; a new one starts opaque.
  if (!HasAlpha()) alpha_.assign(std::size_t(width_) * height_, 255);
  return true;
}

std::uint8_t BaseBitmap::GetAlpha(int x, int y) const {
  // One byte per pixel: at width 10, the point (3, 2) is at index 23. Without a plane, or outside
  // the picture, the answer is opaque.
  return HasAlpha() && Inside(x, y) ? alpha_[std::size_t(width_) * y + x] : 255;
}

void BaseBitmap::SetAlpha(int x, int y, std::uint8_t alpha) {
  if (HasAlpha() && Inside(x, y)) alpha_[std::size_t(width_) * y + x] = alpha;
}

}  // namespace host
