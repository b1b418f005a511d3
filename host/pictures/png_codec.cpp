/*
 * Converts between PNG data in memory and RawImage. Decoding uses libpng's low-level interface
 * with its own read and error callbacks, and has libpng turn the various pixel layouts into 8-bit
 * RGB or RGBA. Encoding uses libpng's simplified interface, which needs no jump handling.
 */
#include "host/pictures/image_codecs.h"

#include <png.h>

#include <csetjmp>
#include <cstring>

namespace host {
namespace {

// libpng reports errors through longjmp. Objects that must survive the jump are kept outside the
// function that calls setjmp.

struct PngSource {
  // The bytes not yet read; shrinks from the front.
  std::string_view left;
};

void ReadPngBytes(png_structp png, png_bytep to, std::size_t size) {
  auto& source = *static_cast<PngSource*>(png_get_io_ptr(png));
  // png_error does not return: it ends in LeavePng, which jumps back into ReadPng.
  if (size > source.left.size()) png_error(png, "the file ends early");
  std::memcpy(to, source.left.data(), size);
  source.left.remove_prefix(size);
}

void IgnorePngWarning(png_structp, png_const_charp) {}
[[noreturn]] void LeavePng(png_structp png, png_const_charp) {
  png_longjmp(png, 1);
}

bool ReadPng(png_structp png, png_infop info, RawImage& image, std::vector<png_bytep>& rows) {
  if (setjmp(png_jmpbuf(png))) return false;
  // Must precede png_read_info, which checks the header against these limits.
  png_set_user_limits(png, kLongestSide, kLongestSide);
  png_read_info(png, info);
  // Turns palettes and low bit depths into full samples, and transparency entries into an alpha
  // channel.
  png_set_expand(png);
  png_set_scale_16(png);
  png_set_gray_to_rgb(png);
  png_set_interlace_handling(png);
  // Makes the queries below report the layout after the conversions, so the channel count fits the
  // rows that libpng writes.
  png_read_update_info(png, info);
  image.width = static_cast<int>(png_get_image_width(png, info));
  image.height = static_cast<int>(png_get_image_height(png, info));
  image.channels = png_get_channels(png, info);
  const std::size_t row_size = std::size_t(image.width) * image.channels;
  image.pixels.resize(row_size * image.height);
  for (int y = 0; y < image.height; ++y) rows.push_back(&image.pixels[row_size * y]);
  png_read_image(png, rows.data());
  png_read_end(png, nullptr);
  return true;
}

}  // namespace

std::optional<RawImage> DecodePng(std::string_view bytes) {
  png_structp png =
      png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, LeavePng, IgnorePngWarning);
  if (png == nullptr) return {};
  png_infop info = png_create_info_struct(png);
  PngSource source{bytes};
  png_set_read_fn(png, &source, ReadPngBytes);
  RawImage image;
  std::vector<png_bytep> rows;
  // A null `info` skips reading but still reaches the clean-up below.
  const bool read = info != nullptr && ReadPng(png, info, image, rows);
  png_destroy_read_struct(&png, &info, nullptr);
  if (!read) return {};
  return image;
}

std::string EncodePng(const RawImage& image) {
  png_image png = {};
  png.version = PNG_IMAGE_VERSION;
  png.width = image.width;
  png.height = image.height;
  png.format = image.channels == 4 ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
  // An upper bound; writing replaces it with the real size, to which the string is then cut.
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
  std::string bytes(size, '\0');
  if (!png_image_write_to_memory(&png, bytes.data(), &size, 0, image.pixels.data(), 0, nullptr)) {
    return {};
  }
  bytes.resize(size);
  return bytes;
}

}  // namespace host
