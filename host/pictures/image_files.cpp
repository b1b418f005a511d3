#include "host/pictures/image_files.h"

#include <jpeglib.h>
#include <png.h>
#include <tiffio.h>

#include <jerror.h>  // its codes depend on jpeglib.h

#include <algorithm>
#include <csetjmp>
#include <cstring>

namespace host {
namespace {

bool HasSize(std::uint32_t width, std::uint32_t height) {
  return width >= 1 && height >= 1 && width <= kLongestSide && height <= kLongestSide;
}

// libpng and libjpeg report errors through longjmp. Objects that must survive the jump are kept
// outside the function that calls setjmp.

struct PngSource {
  std::string_view left;
};

void ReadPngBytes(png_structp png, png_bytep to, std::size_t size) {
  auto& source = *static_cast<PngSource*>(png_get_io_ptr(png));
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
  png_set_user_limits(png, kLongestSide, kLongestSide);
  png_read_info(png, info);
  png_set_expand(png);
  png_set_scale_16(png);
  png_set_gray_to_rgb(png);
  png_set_interlace_handling(png);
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

std::optional<RawImage> DecodePng(std::string_view bytes) {
  png_structp png =
      png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, LeavePng, IgnorePngWarning);
  if (png == nullptr) return {};
  png_infop info = png_create_info_struct(png);
  PngSource source{bytes};
  png_set_read_fn(png, &source, ReadPngBytes);
  RawImage image;
  std::vector<png_bytep> rows;
  const bool read = info != nullptr && ReadPng(png, info, image, rows);
  png_destroy_read_struct(&png, &info, nullptr);
  if (!read) return {};
  return image;
}

struct JpegErrors {
  jpeg_error_mgr manager;
  std::jmp_buf leave;
};

void LeaveJpeg(j_common_ptr jpeg) {
  std::longjmp(reinterpret_cast<JpegErrors*>(jpeg->err)->leave, 1);
}
// libjpeg pads a truncated file with grey and only warns, so treat that warning as an error.
void HearJpegWarning(j_common_ptr jpeg, int) {
  if (jpeg->err->msg_code == JWRN_JPEG_EOF) LeaveJpeg(jpeg);
}

bool ReadJpeg(jpeg_decompress_struct& jpeg, JpegErrors& errors, std::string_view bytes,
              RawImage& image) {
  if (setjmp(errors.leave)) return false;
  jpeg_create_decompress(&jpeg);
  jpeg_mem_src(&jpeg, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
  jpeg_read_header(&jpeg, TRUE);
  if (!HasSize(jpeg.image_width, jpeg.image_height)) return false;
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

std::optional<RawImage> DecodeJpeg(std::string_view bytes) {
  jpeg_decompress_struct jpeg = {};
  JpegErrors errors;
  jpeg.err = jpeg_std_error(&errors.manager);
  errors.manager.error_exit = LeaveJpeg;
  errors.manager.emit_message = HearJpegWarning;
  RawImage image;
  const bool read = ReadJpeg(jpeg, errors, bytes, image);
  jpeg_destroy_decompress(&jpeg);
  if (!read) return {};
  return image;
}

// A TIFF file in memory, for reading and writing.
struct TiffMemory {
  std::string bytes;
  std::size_t position = 0;

  static TiffMemory& Of(thandle_t handle) { return *static_cast<TiffMemory*>(handle); }

  static tsize_t Read(thandle_t handle, tdata_t to, tsize_t size) {
    TiffMemory& file = Of(handle);
    if (file.position >= file.bytes.size()) return 0;
    const std::size_t taken = file.bytes.copy(static_cast<char*>(to), size, file.position);
    file.position += taken;
    return static_cast<tsize_t>(taken);
  }
  static tsize_t Write(thandle_t handle, tdata_t from, tsize_t size) {
    TiffMemory& file = Of(handle);
    const std::size_t end = file.position + size;
    if (end > file.bytes.size()) file.bytes.resize(end);
    std::memcpy(&file.bytes[file.position], from, size);
    file.position = end;
    return size;
  }
  static toff_t Seek(thandle_t handle, toff_t offset, int origin) {
    TiffMemory& file = Of(handle);
    const std::size_t start = origin == SEEK_SET   ? 0
                              : origin == SEEK_CUR ? file.position
                                                   : file.bytes.size();
    return file.position = start + offset;
  }
  static int Close(thandle_t) { return 0; }
  static toff_t Size(thandle_t handle) { return Of(handle).bytes.size(); }

  TIFF* Open(const char* mode) {
    static const bool quiet = [] {
      TIFFSetErrorHandler(nullptr);
      TIFFSetWarningHandler(nullptr);
      return true;
    }();
    (void)quiet;
    return TIFFClientOpen("memory", mode, this, Read, Write, Seek, Close, Size, nullptr, nullptr);
  }
};

template <class T>
T TiffField(TIFF* tiff, std::uint32_t tag) {
  T value = 0;
  TIFFGetFieldDefaulted(tiff, tag, &value);
  return value;
}

// Reads the scanlines directly: 8-bit RGB or RGBA, the layout that EncodeTiff writes.
bool ReadPlainTiff(TIFF* tiff, RawImage& image) {
  const auto samples = TiffField<std::uint16_t>(tiff, TIFFTAG_SAMPLESPERPIXEL);
  if (TiffField<std::uint16_t>(tiff, TIFFTAG_BITSPERSAMPLE) != 8 ||
      TiffField<std::uint16_t>(tiff, TIFFTAG_PHOTOMETRIC) != PHOTOMETRIC_RGB ||
      TiffField<std::uint16_t>(tiff, TIFFTAG_PLANARCONFIG) != PLANARCONFIG_CONTIG ||
      TiffField<std::uint16_t>(tiff, TIFFTAG_ORIENTATION) != ORIENTATION_TOPLEFT ||
      TIFFIsTiled(tiff) || (samples != 3 && samples != 4)) {
    return false;
  }
  image.channels = samples;
  const std::size_t row_size = std::size_t(image.width) * samples;
  if (TIFFScanlineSize(tiff) != static_cast<tmsize_t>(row_size)) return false;
  image.pixels.resize(row_size * image.height);
  for (int y = 0; y < image.height; ++y) {
    if (TIFFReadScanline(tiff, &image.pixels[row_size * y], y) < 0) return false;
  }
  return true;
}

// Reads any other layout through libtiff's RGBA conversion.
bool ReadOtherTiff(TIFF* tiff, RawImage& image) {
  image.channels = 4;
  std::vector<std::uint32_t> pixels(std::size_t(image.width) * image.height);
  if (!TIFFReadRGBAImageOriented(tiff, image.width, image.height, pixels.data(),
                                 ORIENTATION_TOPLEFT, 1)) {
    return false;
  }
  image.pixels.clear();
  for (const std::uint32_t pixel : pixels) {
    for (const std::uint32_t value :
         {TIFFGetR(pixel), TIFFGetG(pixel), TIFFGetB(pixel), TIFFGetA(pixel)}) {
      image.pixels.push_back(static_cast<std::uint8_t>(value));
    }
  }
  return true;
}

std::optional<RawImage> DecodeTiff(std::string_view bytes) {
  TiffMemory file{std::string(bytes)};
  TIFF* tiff = file.Open("rm");
  if (tiff == nullptr) return {};
  const auto width = TiffField<std::uint32_t>(tiff, TIFFTAG_IMAGEWIDTH);
  const auto height = TiffField<std::uint32_t>(tiff, TIFFTAG_IMAGELENGTH);
  RawImage image;
  bool read = HasSize(width, height);
  if (read) {
    image.width = static_cast<int>(width);
    image.height = static_cast<int>(height);
    read = ReadPlainTiff(tiff, image) || ReadOtherTiff(tiff, image);
  }
  TIFFClose(tiff);
  if (!read) return {};
  return image;
}

}  // namespace

std::optional<RawImage> DecodeImage(std::string_view bytes) {
  if (bytes.starts_with("\x89PNG")) return DecodePng(bytes);
  if (bytes.starts_with("\xFF\xD8")) return DecodeJpeg(bytes);
  if (bytes.starts_with("II") || bytes.starts_with("MM")) return DecodeTiff(bytes);
  return {};
}

std::string EncodePng(const RawImage& image) {
  png_image png = {};
  png.version = PNG_IMAGE_VERSION;
  png.width = image.width;
  png.height = image.height;
  png.format = image.channels == 4 ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
  std::string bytes(size, '\0');
  if (!png_image_write_to_memory(&png, bytes.data(), &size, 0, image.pixels.data(), 0, nullptr)) {
    return {};
  }
  bytes.resize(size);
  return bytes;
}

std::string EncodeTiff(const RawImage& image) {
  TiffMemory file;
  TIFF* tiff = file.Open("w");
  if (tiff == nullptr) return {};
  TIFFSetField(tiff, TIFFTAG_IMAGEWIDTH, image.width);
  TIFFSetField(tiff, TIFFTAG_IMAGELENGTH, image.height);
  TIFFSetField(tiff, TIFFTAG_BITSPERSAMPLE, 8);
  TIFFSetField(tiff, TIFFTAG_SAMPLESPERPIXEL, image.channels);
  TIFFSetField(tiff, TIFFTAG_PHOTOMETRIC, PHOTOMETRIC_RGB);
  TIFFSetField(tiff, TIFFTAG_PLANARCONFIG, PLANARCONFIG_CONTIG);
  TIFFSetField(tiff, TIFFTAG_ORIENTATION, ORIENTATION_TOPLEFT);
  TIFFSetField(tiff, TIFFTAG_COMPRESSION, COMPRESSION_NONE);
  if (image.channels == 4) {
    const std::uint16_t kind = EXTRASAMPLE_UNASSALPHA;
    TIFFSetField(tiff, TIFFTAG_EXTRASAMPLES, 1, &kind);
  }
  const std::size_t row_size = std::size_t(image.width) * image.channels;
  std::vector<std::uint8_t> row(row_size);  // libtiff may modify the buffer
  bool written = true;
  for (int y = 0; y < image.height && written; ++y) {
    std::copy_n(&image.pixels[row_size * y], row_size, row.begin());
    written = TIFFWriteScanline(tiff, row.data(), y) >= 0;
  }
  written = TIFFFlush(tiff) && written;
  TIFFClose(tiff);
  return written ? file.bytes : std::string();
}

}  // namespace host
