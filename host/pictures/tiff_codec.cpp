/*
 * Reads and writes TIFF images in memory by giving libtiff callbacks that work on a string.
 * Decoding first tries a direct copy of plain 8-bit RGB or RGBA scanlines, then falls back on
 * libtiff's general conversion, which yields RGBA. Encoding writes the plain layout, so its output
 * takes the direct path when read back. In both directions the TiffMemory must outlive the TIFF
 * handle, which keeps a pointer to it.
 */
#include "host/pictures/image_codecs.h"

#include <tiffio.h>

#include <algorithm>
#include <cstring>

namespace host {
namespace {

// A TIFF file in memory, for reading and writing.
struct TiffMemory {
  std::string bytes;
  // Shared by reading, writing and seeking. It may lie beyond the end: Read then returns 0, and
  // Write fills the gap with zeros.
  std::size_t position = 0;

  static TiffMemory& Of(thandle_t handle) { return *static_cast<TiffMemory*>(handle); }

  static tsize_t Read(thandle_t handle, tdata_t to, tsize_t size) {
    TiffMemory& file = Of(handle);
    if (file.position >= file.bytes.size()) return 0;
    // Copies fewer bytes near the end. string::copy throws for a position beyond the end, which
    // the check above rules out.
    const std::size_t taken = file.bytes.copy(static_cast<char*>(to), size, file.position);
    file.position += taken;
    return static_cast<tsize_t>(taken);
  }
  static tsize_t Write(thandle_t handle, tdata_t from, tsize_t size) {
    TiffMemory& file = Of(handle);
    const std::size_t end = file.position + size;
    // Only ever grows the string, so libtiff can go back and overwrite earlier bytes, such as
    // offsets, without losing what follows.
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
    // A negative offset arrives as a huge unsigned number, and the addition wraps round to the
    // intended position.
    return file.position = start + offset;
  }
  // Nothing to release: the string belongs to the TiffMemory and is still needed after closing.
  static int Close(thandle_t) { return 0; }
  static toff_t Size(thandle_t handle) { return Of(handle).bytes.size(); }

  TIFF* Open(const char* mode) {
    // The handlers apply to the whole process, so they are set once, on the first Open.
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
  // Stays 0 if the tag is absent and has no default, so a missing width or height fails the size
  // check. T must be the exact type libtiff stores for the tag, since the pointer passes through
  // variable arguments unchecked.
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
  // TIFFReadScanline writes this many bytes, so a larger value would overrun the row.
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
  // The final 1 makes libtiff stop at the first error instead of returning a partly decoded image.
  if (!TIFFReadRGBAImageOriented(tiff, image.width, image.height, pixels.data(),
                                 ORIENTATION_TOPLEFT, 1)) {
    return false;
  }
  // ReadPlainTiff may have failed halfway and left pixels behind.
  image.pixels.clear();
  for (const std::uint32_t pixel : pixels) {
    for (const std::uint32_t value :
         {TIFFGetR(pixel), TIFFGetG(pixel), TIFFGetB(pixel), TIFFGetA(pixel)}) {
      image.pixels.push_back(static_cast<std::uint8_t>(value));
    }
  }
  return true;
}

}  // namespace

std::optional<RawImage> DecodeTiff(std::string_view bytes) {
  // Copies the data, because the callbacks need a string of their own.
  TiffMemory file{std::string(bytes)};
  TIFF* tiff = file.Open("rm");
  if (tiff == nullptr) return {};
  const auto width = TiffField<std::uint32_t>(tiff, TIFFTAG_IMAGEWIDTH);
  const auto height = TiffField<std::uint32_t>(tiff, TIFFTAG_IMAGELENGTH);
  RawImage image;
  bool read = IsAcceptedSize(width, height);
  if (read) {
    image.width = static_cast<int>(width);
    image.height = static_cast<int>(height);
    // The second reader also runs if the first one fails during the scanlines, and it resets the
    // channels and pixels.
    read = ReadPlainTiff(tiff, image) || ReadOtherTiff(tiff, image);
  }
  TIFFClose(tiff);
  if (!read) return {};
  return image;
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
    // Declares that the colours are not multiplied by alpha.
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
  // The flush comes first in the condition so that it runs even after a failed row. It is needed
  // for its result, as TIFFClose returns none.
  written = TIFFFlush(tiff) && written;
  TIFFClose(tiff);
  // Taken after TIFFClose, which may still write to the string.
  return written ? file.bytes : std::string();
}

}  // namespace host
