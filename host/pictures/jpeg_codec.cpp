#include "host/pictures/image_codecs.h"

#include <csetjmp>
#include <cstdio>  // jpeglib.h needs FILE

// clang-format off
#include <jpeglib.h>
#include <jerror.h>  // its codes depend on jpeglib.h
// clang-format on

namespace host {
namespace {

// libjpeg reports errors through longjmp. Objects that must survive the jump are kept outside the
// function that calls setjmp.

struct JpegErrors {
  jpeg_error_mgr manager;
  std::jmp_buf leave;
};

void LeaveJpeg(j_common_ptr jpeg) {
  std::longjmp(reinterpret_cast<JpegErrors*>(jpeg->err)->leave, 1);
}
// libjpeg pads a truncated file with grey and only warns, so treat that warning as an error.
void OnJpegWarning(j_common_ptr jpeg, int) {
  if (jpeg->err->msg_code == JWRN_JPEG_EOF) LeaveJpeg(jpeg);
}

bool ReadJpeg(jpeg_decompress_struct& jpeg, JpegErrors& errors, std::string_view bytes,
              RawImage& image) {
  if (setjmp(errors.leave)) return false;
  jpeg_create_decompress(&jpeg);
  jpeg_mem_src(&jpeg, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
  jpeg_read_header(&jpeg, TRUE);
  if (!IsAcceptedSize(jpeg.image_width, jpeg.image_height)) return false;
  jpeg.out_color_space = JCS_RGB;
  jpeg_start_decompress(&jpeg);
  image.width = static_cast<int>(jpeg.output_width);
  image.height = static_cast<int>(jpeg.output_height);
  const std::size_t row_size = std::size_t(3) * image.width;
  image.pixels.resize(row_size * image.height);
  while (jpeg.output_scanline < jpeg.output_height) {
    JSAMPROW row = &image.pixels[row_size * jpeg.output_scanline];
    jpeg_read_scanlines(&jpeg, &row, 1);
  }
  jpeg_finish_decompress(&jpeg);
  return true;
}

}  // namespace

std::optional<RawImage> DecodeJpeg(std::string_view bytes) {
  jpeg_decompress_struct jpeg = {};
  JpegErrors errors;
  jpeg.err = jpeg_std_error(&errors.manager);
  errors.manager.error_exit = LeaveJpeg;
  errors.manager.emit_message = OnJpegWarning;
  RawImage image;
  const bool read = ReadJpeg(jpeg, errors, bytes, image);
  jpeg_destroy_decompress(&jpeg);
  if (!read) return {};
  return image;
}

}  // namespace host
