/*
 * Chooses the decoder by the data's first bytes, so a file's name or extension plays no part.
 */
#include "host/pictures/image_files.h"

#include "host/pictures/image_codecs.h"

namespace host {

std::optional<RawImage> DecodeImage(std::string_view bytes) {
  if (bytes.starts_with("\x89PNG")) return DecodePng(bytes);
  if (bytes.starts_with("\xFF\xD8")) return DecodeJpeg(bytes);
  if (bytes.starts_with("II") || bytes.starts_with("MM")) return DecodeTiff(bytes);
  return {};
}

}  // namespace host
