/*
 * Checks how a registered data type is compared, saved and loaded inside a BaseContainer.
 * SavedDial writes bytes in a session of its own; the tests then open a second session, register
 * the type again or leave it out, and load those bytes. Registrations end with their session, so a
 * test that needs the type registers it itself. MakeFail forces the error paths.
 */
#include "host/values/custom_data.h"

#include <gtest/gtest.h>

#include "host/driver/session.h"
#include "host/system/faults.h"

namespace host {
namespace {

struct Dial {
  std::int32_t position = 0;
  std::int32_t stops = 12;  // stored from level 1 on
};
constexpr CustomType<Dial> kDial{1900010};
constexpr std::int32_t kVolume = 1, kName = 2;

class DialType : public RecordDataType<Dial> {
 public:
  DialType() : RecordDataType(kDial, "DIAL") {}

 private:
  // Ignores stops, so {3, 5} equals {3, 6}. Subtracting two comparisons yields -1, 0 or 1 without
  // the overflow that a.position - b.position could have.
  int CompareRecords(const Dial& a, const Dial& b) const override {
    return (a.position > b.position) - (a.position < b.position);
  }
  bool WriteRecord(const Dial& dial, HyperFile& file) const override {
    return file.WriteInt32(dial.position) && file.WriteInt32(dial.stops);
  }
  // WriteRecord stores both numbers whatever the level, so at level 0 the stored stops stays
  // unread and the field keeps its 12. The container must still find the value that follows.
  bool ReadRecord(Dial& dial, HyperFile& file, std::int32_t level) const override {
    return file.ReadInt32(dial.position) && (level < 1 || file.ReadInt32(dial.stops));
  }
};

bool RegisterDial(std::int32_t disk_level = 1) {
  return RegisterCustomDataTypePlugin(
      {.name = "Dial", .instance = std::make_unique<DialType>(), .disk_level = disk_level});
}

std::string Saved(const BaseContainer& data) {
  HyperFile file = HyperFile::OfHost();
  return file.WriteContainer(data) ? file.Bytes() : "refused";
}

BaseContainer Loaded(const std::string& bytes) {
  BaseContainer data;
  EXPECT_TRUE(HyperFile::OfHost(bytes).ReadContainer(data));
  return data;
}

// A dial at 3 of 5, followed by another value.
std::string SavedDial(std::int32_t disk_level) {
  Session session;
  EXPECT_TRUE(RegisterDial(disk_level));
  BaseContainer data;
  data.SetData(kVolume, MakeCustomData(kDial, {3, 5}));
  data.SetData(kName, "behind");
  return Saved(data);
}

TEST(CustomData, ExistsOnlyOnceRegisteredAndComparesByItsClass) {
  Session session;
  EXPECT_TRUE(MakeCustomData(kDial, {}).IsNil());
  EXPECT_FALSE(RegisterCustomDataTypePlugin({.name = "Nothing"}));
  // The fault strikes once: the first RegisterDial fails, the second succeeds and the third is
  // refused because the type is already there.
  MakeFail(Fault::kRegistration, kDial.id);
  EXPECT_FALSE(RegisterDial());
  ASSERT_TRUE(RegisterDial());
  EXPECT_FALSE(RegisterDial());
  EXPECT_EQ(FindCustomDataType("DIAL"), kDial.id);

  const GeData value = MakeCustomData(kDial, {3, 5});
  EXPECT_EQ(GetCustomData(value, kDial)->stops, 5);
  EXPECT_EQ(GetCustomData(value, CustomType<Dial>{kDial.id + 1}), nullptr);
  EXPECT_TRUE(value == MakeCustomData(kDial, {3, 6}));
  EXPECT_FALSE(value == MakeCustomData(kDial, {4, 5}));
  MakeFail(Fault::kAllocation, kDial.id);
  EXPECT_TRUE(MakeCustomData(kDial, {}).IsNil());
}

TEST(CustomData, IsReadAtItsStoredLevelWithoutSpoilingWhatFollows) {
  for (const auto& [level, stops] : {std::pair(0, 12), std::pair(1, 5)}) {
    const std::string bytes = SavedDial(level);
    Session session;
    ASSERT_TRUE(RegisterDial());
    const BaseContainer data = Loaded(bytes);
    EXPECT_EQ(GetCustomData(data, kVolume, kDial)->position, 3);
    EXPECT_EQ(GetCustomData(data, kVolume, kDial)->stops, stops);
    EXPECT_EQ(data.GetString(kName), "behind");
  }
}

TEST(CustomData, FailsASaveButKeepsWhatWasRead) {
  const std::string bytes = SavedDial(1);
  Session session;
  ASSERT_TRUE(RegisterDial());
  // Counted from 0, value 1 is the second number of the record: position is read as 3, while stops
  // keeps its default 12. With kAlways the fault lasts, so the later save fails as well.
  MakeFail(Fault::kHyperFileValue, 1, kAlways);
  const BaseContainer data = Loaded(bytes);
  EXPECT_EQ(GetCustomData(data, kVolume, kDial)->position, 3);
  EXPECT_EQ(GetCustomData(data, kVolume, kDial)->stops, 12);
  EXPECT_EQ(Saved(data), "refused");
}

TEST(CustomData, SurvivesASessionWithoutItsModule) {
  const std::string bytes = SavedDial(1);
  Session session;
  const BaseContainer data = Loaded(bytes);
  EXPECT_EQ(GetCustomData(data, kVolume, kDial), nullptr);
  // An unknown type yields no record, yet its bytes are kept and written back unchanged.
  EXPECT_EQ(Saved(data), bytes);
}

}  // namespace
}  // namespace host
