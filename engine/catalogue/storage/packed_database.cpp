/*
 * Checks the 16-byte header of a packed catalogue and inflates the zlib stream behind it into a
 * SQLite file image. The checks run from cheap to costly: header length and magic, version,
 * announced size, then inflation and a comparison of the real size with the announced one. The
 * first check also makes the later header reads valid. The caller's output is assigned only after
 * the last check, so a failure leaves it as it was.
 */
#include "engine/catalogue/storage/packed_database.h"

#include <zlib.h>

#include <algorithm>
#include <climits>
#include <cstdint>

#include "engine/base/fail.h"

namespace kavel {
namespace {

// Magic (4 bytes), version (1), reserved (3), unpacked size (8, little-endian).
constexpr std::string_view kMagic = "KVPZ";
constexpr std::size_t kVersionAt = 4;
constexpr std::size_t kSizeAt = 8;
constexpr std::size_t kHeaderSize = 16;

constexpr int kVersion = 1;
// 512 MiB, or 536,870,912, computed as an int before the conversion; from 2048 << 20 on, the shift
// would no longer fit.
constexpr std::uint64_t kMostBytes = 512 << 20;
constexpr std::uint64_t kMostInflation = 1032;  // deflate's maximum compression ratio
constexpr std::size_t kChunkSize = 1 << 20;     // inflated between two polls of the stop token

std::uint64_t AnnouncedSize(std::string_view packed) {
  std::uint64_t size = 0;
  // Starts at the last of the eight bytes because the number is little-endian: 00 10 and six zero
  // bytes give 0x1000, or 4096. Without the unsigned cast, bytes from 0x80 up could be
  // sign-extended over the higher bits.
  for (std::size_t i = 8; i-- > 0;) {
    size = size << 8 | static_cast<std::uint8_t>(packed[kSizeAt + i]);
  }
  return size;
}

const char* InflaterText(int status) {
  switch (status) {
    case Z_BUF_ERROR:
      return "buf error";
    case Z_MEM_ERROR:
      return "out of memory";
    default:
      return "data error";
  }
}

// Inflates at most `limit` bytes into `output`. Returns zlib's status, Z_OK on success.
int Inflate(std::string_view payload, std::size_t limit, std::string& output,
            const std::stop_token& stop) {
  output.reserve(limit);
  z_stream stream = {};
  int status = inflateInit(&stream);
  if (status != Z_OK) return status;
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(payload.data()));
  stream.avail_in = static_cast<uInt>(std::min<std::size_t>(payload.size(), UINT_MAX));
  // Grows the output in 1 MiB steps, so a limit of 2.5 MiB takes at most three rounds. Z_FINISH
  // yields Z_BUF_ERROR while the stream has not ended; another round helps only if the output was
  // full and the limit leaves room.
  do {
    const std::size_t done = output.size();
    output.resize(std::min(done + kChunkSize, limit));
    stream.next_out = reinterpret_cast<Bytef*>(output.data() + done);
    stream.avail_out = static_cast<uInt>(output.size() - done);
    status = inflate(&stream, Z_FINISH);
  } while (status == Z_BUF_ERROR && stream.avail_out == 0 && output.size() < limit &&
           !stop.stop_requested());
  // Input used up without an end of stream is treated as a truncated payload, hence a data error.
  // With input left over, Z_BUF_ERROR stands.
  const bool cut_short = status == Z_BUF_ERROR && stream.avail_in == 0;
  // Drops the zero-filled rest of the last chunk.
  output.resize(stream.total_out);
  inflateEnd(&stream);
  if (status == Z_STREAM_END) return Z_OK;
  return cut_short ? Z_DATA_ERROR : status;
}

}  // namespace

bool IsPackedDatabase(std::string_view bytes) {
  return bytes.size() >= kHeaderSize && bytes.starts_with(kMagic);
}

bool UnpackDatabaseContainer(std::string_view packed, std::string* output, std::string* error,
                             const std::stop_token& stop) {
  if (output == nullptr) return Fail(error, "no output buffer");
  if (!IsPackedDatabase(packed)) return Fail(error, "not a packed database");
  const int version = static_cast<std::uint8_t>(packed[kVersionAt]);
  if (version != kVersion) {
    return Fail(error, "unsupported container version " + std::to_string(version) +
                           " (this build reads version " + std::to_string(kVersion) + ")");
  }
  const std::uint64_t announced = AnnouncedSize(packed);
  const std::string announces = "container announces " + std::to_string(announced) + " bytes";
  if (announced > kMostBytes) return Fail(error, announces + ", beyond the accepted maximum");

  // A 100-byte payload caps the reservation at 103,200 bytes, whatever the header announces.
  const std::string_view payload = packed.substr(kHeaderSize);
  // The header is untrusted: allocate no more than the payload can expand to.
  const std::size_t limit = std::min(announced, payload.size() * kMostInflation);
  std::string unpacked;
  const int status = Inflate(payload, limit, unpacked, stop);
  if (status != Z_OK) {
    return Fail(error,
                std::string("cannot inflate the database container: ") + InflaterText(status));
  }
  // Catches a stream that ends early; one that runs past the limit has already failed in Inflate.
  if (unpacked.size() != announced) {
    return Fail(error, announces + " but inflated to " + std::to_string(unpacked.size()));
  }
  *output = std::move(unpacked);
  return true;
}

}  // namespace kavel
