/*
 * Checks the unpacking of a compressed database container, first on content that must come back
 * unchanged and then on containers that are cut short, altered or announce a wrong size. A
 * successful call replaces the output, while a failed one leaves it alone and names the reason.
 */
#include "engine/catalogue/storage/packed_database.h"

#include <gtest/gtest.h>

#include "tests/engine/catalogue/packed.h"

namespace kavel {
namespace {

TEST(PackedDatabase, UnpacksWhatItAnnounces) {
  // The sizes cover an empty database, a single byte and three mebibytes. The old text in the
  // output must be gone even when nothing is unpacked.
  for (const std::size_t size : {std::size_t{0}, std::size_t{1}, std::size_t{3 << 20}}) {
    const std::string bytes(size, 'z');
    std::string output = "old";
    std::string error;
    EXPECT_TRUE(UnpackDatabaseContainer(Packed(bytes), &output, &error)) << error;
    EXPECT_TRUE(output == bytes) << size;
  }
}

TEST(PackedDatabase, SaysWhatIsWrongWithAContainer) {
  std::string text;
  for (int i = 0; i < 2000; ++i) text += std::to_string(i * i);
  const std::string good = Packed(text);
  const std::string size = std::to_string(text.size());
  const std::string more = std::to_string(text.size() + 1);
  std::string corrupt = good;
  // Byte 100 lies beyond the 16-byte header, so the header still reads well and the damage shows
  // only while inflating.
  corrupt[100] ^= 0x55;
  struct Case {
    std::string packed;
    std::string error;
  };
  // The largest size that may be announced is 536870912 bytes, or 512 MiB; one byte more is
  // refused before inflating. Announcing one byte too few fills the output before the stream ends,
  // hence "buf error".
  for (const Case& test : {
           Case{good.substr(0, 15), "not a packed database"},
           Case{"kvpz" + good.substr(4), "not a packed database"},
           Case{Packed(text, text.size(), 2),
                "unsupported container version 2 (this build reads version 1)"},
           Case{Packed(text, 536870913),
                "container announces 536870913 bytes, beyond the accepted maximum"},
           Case{Packed(text, 536870912),
                "container announces 536870912 bytes but inflated to " + size},
           Case{Packed(text, text.size() + 1),
                "container announces " + more + " bytes but inflated to " + size},
           Case{Packed(text, text.size() - 1), "cannot inflate the database container: buf error"},
           Case{good.substr(0, good.size() / 2),
                "cannot inflate the database container: data error"},
           Case{good.substr(0, good.size() - 1),
                "cannot inflate the database container: data error"},
           Case{good.substr(0, 16), "cannot inflate the database container: data error"},
           Case{corrupt, "cannot inflate the database container: data error"},
       }) {
    std::string output = "old";
    std::string error;
    EXPECT_FALSE(UnpackDatabaseContainer(test.packed, &output, &error)) << test.error;
    EXPECT_EQ(error, test.error);
    EXPECT_EQ(output, "old");
  }
  std::string error;
  EXPECT_FALSE(UnpackDatabaseContainer(good, nullptr, &error));
  EXPECT_EQ(error, "no output buffer");
}

}  // namespace
}  // namespace kavel
