#include "engine/update/candidate.h"

#include <gtest/gtest.h>

#include "engine/catalogue/storage/database_image.h"
#include "engine/update/update_error.h"
#include "tests/engine/catalogue/packed.h"
#include "tests/support/servers/update_site.h"

namespace kavel {
namespace {

// For the largest catalogue each step takes seconds, so it must not run to its end first.
TEST(Candidate, EveryLongStepNoticesAStop) {
  const std::string catalogue = CatalogueWithBrand("First", R"(
      WITH RECURSIVE Ids(Id) AS (SELECT 2 UNION SELECT Id + 1 FROM Ids WHERE Id < 1000)
      INSERT INTO Brands SELECT Id, Id FROM Ids;
      INSERT INTO Texture (FileData) VALUES (zeroblob(3000000)))");
  const ScratchFolder folder;
  const std::filesystem::path plain = folder.Write("plain", catalogue);
  const std::filesystem::path enciphered = folder.Write("enciphered", Enciphered(catalogue));
  const std::string packed = Packed(catalogue);

  std::stop_source source;
  const std::stop_token stop = source.get_token();
  const auto completed_steps = [&] {
    std::string steps;
    if (std::string bytes; DecryptFileToMemory(enciphered, kTestKey, &bytes, nullptr, stop)) {
      steps += "deciphered, ";
    }
    if (const auto image = ImageOfDecrypted(packed, stop).bytes; image && *image == catalogue) {
      steps += "unpacked, ";
    }
    try {
      LoadOnTrial(plain, stop);
      return steps + "loaded";
    } catch (const UpdateError& error) {
      return steps + error.what();
    }
  };
  EXPECT_EQ(completed_steps(), "deciphered, unpacked, loaded");
  source.request_stop();
  EXPECT_EQ(completed_steps(), "The update was stopped.");
}

}  // namespace
}  // namespace kavel
