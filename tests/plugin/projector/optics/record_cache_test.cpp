/*
 * Checks when a projector's cached record is read from the catalogue again, and what a caller gets
 * when no record can be had. The tests write choices into one container, ask for the record
 * through one cache, and compare addresses, since a fresh read shows as a different pointer. The
 * shift region kept beside the record has to change in the same step as the record.
 */
#include "plugin/projector/optics/record_cache.h"

#include <cmath>
#include <functional>

#include "engine/placement/choice_ids.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/base/held_catalogue.h"
#include "tests/support/small_catalogue.h"

namespace kavel {
namespace {

class RecordCacheTest : public SmallCatalogue {
 protected:
  RecordCacheTest() {
    Set(data_, PROJECTOR_MODEL, kModel);
    Set(data_, PROJECTOR_LENS, kWideLens);
  }

  const ProjectorSettings* Record() { return ProjectorRecordForObject(cache_, data_); }

  // Keeps its own copy of the cached pointer across the change. The old record therefore stays
  // alive, and a new one cannot land at the same address and pass for it.
  bool IsReadAgainAfter(const std::function<void()>& change) {
    Record();
    const auto before = cache_.settings;
    change();
    return Record() != before.get();
  }

  host::BaseContainer data_;
  RecordCache cache_;
};

TEST_F(RecordCacheTest, ReadsTheCatalogueOnlyWhenAChoiceOrTheFileChanged) {
  // The width is neither a choice nor part of the catalogue, so the same record must come back.
  EXPECT_FALSE(IsReadAgainAfter([&] { Set(data_, PROJECTOR_WIDTH, 300); }));
  EXPECT_TRUE(IsReadAgainAfter([&] { Set(data_, PROJECTOR_LENS, kLongLens); }));
  EXPECT_TRUE(IsReadAgainAfter([&] { Set(data_, PROJECTOR_LEGACY_CUSTOM_FRAME, true); }));
  EXPECT_TRUE(IsReadAgainAfter([&] { Set(data_, PROJECTOR_ACCESSORY_CHOICE, 1001); }));
  // The nearest number below 1 in a single component is enough, so colours are compared without a
  // tolerance.
  EXPECT_TRUE(IsReadAgainAfter(
      [&] { Set(data_, PROJECTOR_BODY_COLOUR, {1, std::nextafter(1.0, 0.0), 1}); }));
  EXPECT_TRUE(IsReadAgainAfter([&] { cache_.Invalidate(); }));
  EXPECT_TRUE(IsReadAgainAfter([&] { UpdateCatalogue("UPDATE Projectors SET Weight = 30"); }));
  EXPECT_EQ(Record()->Weight, 30);
}

TEST_F(RecordCacheTest, OnePieceOfWorkSeesOneCatalogue) {
  const auto before = GetProjectorDatabase();
  {
    const HeldCatalogue outer;
    {
      const HeldCatalogue inner;
      EXPECT_EQ(GetProjectorDatabase(), before);
    }
    UpdateCatalogue("UPDATE Projectors SET Weight = 30");
    // The inner hold has ended by now, but the outer one still pins the catalogue across the
    // update.
    EXPECT_EQ(GetProjectorDatabase(), before);
  }
  EXPECT_EQ(GetProjectorDatabase()->FindProjector(kModel)->Weight, 30);
}

TEST_F(RecordCacheTest, TellsAnUnknownModelFromAMissingCatalogue) {
  ASSERT_TRUE(Record()->FromDatabase);
  UpdateCatalogue("DELETE FROM Projectors WHERE IdProjector = 1");
  // An unknown model yields a record that is marked as not from the database, while a closed
  // catalogue yields null.
  ASSERT_NE(Record(), nullptr);
  EXPECT_FALSE(Record()->FromDatabase);
  EXPECT_FALSE(RegionHasArea(cache_.shift_region));

  CloseCatalogue();
  EXPECT_EQ(Record(), nullptr);
  EXPECT_EQ(cache_.Current(), nullptr);
}

TEST_F(RecordCacheTest, KeepsTheShiftRegionInStep) {
  Set(data_, PROJECTOR_KIND, ProjectorKind::kCustom);
  Set(data_, CUSTOM_MATRIX_WIDTH, 800);
  Set(data_, CUSTOM_MATRIX_HEIGHT, 600);
  // A custom projector has no record, yet its region is worked out from the matrix: 600 / 800 =
  // 0.75.
  EXPECT_EQ(Record(), nullptr);
  EXPECT_EQ(cache_.shift_region.polygon.size(), 8u);
  EXPECT_EQ(cache_.shift_region.aspect, 0.75);

  Set(data_, PROJECTOR_KIND, ProjectorKind::kDatabase);
  Record();
  EXPECT_EQ(cache_.shift_region.polygon.size(), 4u);
  EXPECT_EQ(cache_.shift_region.aspect, 0.5);

  // The outline of the former lens must not survive the change, so the region is emptied.
  Set(data_, PROJECTOR_LENS, kLongLens);
  Record();
  EXPECT_TRUE(cache_.shift_region.polygon.empty());
  EXPECT_EQ(cache_.shift_region.width, 0);
}

TEST_F(RecordCacheTest, ReadsTheFiguresOfTheDefaultLensForOneThatDoesNotFit) {
  Set(data_, PROJECTOR_LENS, 99);
  Set(data_, PROJECTOR_FRAME_CHOICE, ChoiceIdFromDatabaseId(kFrame));
  ProjectorSettings figures;
  ReadDatabaseOptics(data_, figures);
  EXPECT_TRUE(figures.FromDatabase);
  EXPECT_EQ(figures.Lumens, 10000);
  EXPECT_EQ(figures.ThrowRatioMin, 2);
  EXPECT_EQ(figures.ThrowRatioMax, 3);
  EXPECT_EQ(figures.FrameStackHeight, 0.5);

  Set(data_, PROJECTOR_KIND, ProjectorKind::kCustom);
  ProjectorSettings untouched;
  ReadDatabaseOptics(data_, untouched);
  EXPECT_FALSE(untouched.FromDatabase);
}

}  // namespace
}  // namespace kavel
