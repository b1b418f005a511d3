/*
 * Runs the optics summary on one projector of a small catalogue and reads the results back from
 * its container. The fixture holds a reference to the live container, so a test writes parameters,
 * calls Update and looks at texts, numbers and gadget records in the same place. Further tests
 * cover the fallback without catalogue data, the cached record, damaged numbers, and overrides
 * that are bound to a thread and a scope.
 */
#include "plugin/projector/optics/optics_update.h"

#include <cmath>
#include <limits>
#include <thread>

#include "engine/placement/choice_ids.h"
#include "plugin/base/lens_loss_override.h"
#include "plugin/base/preferences.h"
#include "plugin/projector/optics/model_rules.h"
#include "plugin/projector/optics/optics_readers.h"
#include "plugin/projector/optics/record_cache.h"
#include "plugin/projector/optics/spec_parameters.h"
#include "tests/support/small_catalogue.h"

namespace kavel {
namespace {

// The wide lens lights a picture 4 m wide from 5 m. The object is never evaluated.
class OpticsUpdate : public SmallCatalogue {
 protected:
  OpticsUpdate() {
    Set(data_, PROJECTOR_KIND, ProjectorKind::kDatabase);
    Set(data_, PROJECTOR_MODEL, kModel);
    Set(data_, PROJECTOR_LENS, kWideLens);
    Set(data_, PROJECTOR_CALC_MODE, CalcMode::kWidth);
    // A width of 400 cm at a throw ratio of 1.25 gives the distance of 500 cm that the texts show.
    Set(data_, COMPUTED_WIDTH_REQUEST, 400);
    Set(data_, PROJECTOR_THROW_RATIO, 1.25);
  }

  void Update() { BuildOpticsSummary(object_, nullptr, false); }
  std::string Text(const Param<host::String>& param) const { return Get(data_, param).Utf8(); }
  const TrScaleData& Scale() const { return *Get(data_, PROJECTOR_TR_SCALE); }

  void Stack(std::int32_t rows, std::int32_t columns) {
    Set(data_, STACK_ENABLED, true);
    Set(data_, STACK_ROWS, rows);
    Set(data_, STACK_COLUMNS, columns);
  }

  // The order of these two members matters: data_ refers into object_. Both are ready before the
  // constructor's body runs, which is why it can write to data_.
  host::BaseObject& object_ = *document_->InsertObject(host::BaseObject::Alloc(kProjectorObject));
  host::BaseContainer& data_ = *object_.GetDataInstance();
};

TEST_F(OpticsUpdate, DescribesACatalogueProjector) {
  const ScopedLensLossPref with_loss(true);
  Update();
  // The numbers follow from one another: 4 m over 2000 pixels is 2 mm, 10000 lm less 5 % is 9500
  // lm, and 9500 lm on 4 m x 2 m is 1187.5 lux, shown as 1188.
  const std::pair<Param<host::String>, const char*> texts[] = {
      {SUMMARY_MATRIX, "2000 x 1000"},
      {SUMMARY_LUMENS, "10000 lumens"},
      {SUMMARY_RATIO_RANGE, "1.000 - 3.000"},
      {SUMMARY_LENS_RANGE, "1.000 - 3.000"},
      {SUMMARY_WIDTH, "4.00 m"},
      {SUMMARY_DISTANCE, "5.00 m"},
      {SUMMARY_PIXEL_SIZE, "2.00 mm"},
      {SUMMARY_LUX, "1188 lux"},
      {SUMMARY_STATUS, "Feasible"},
      {STACK_LAYOUT_TEXT, "Stacking off -- one machine. Model max 3 without frame."},
      {STACK_LIGHT_TEXT, "10000 lm rated, less 5.0 % in the lens at TR 1.250 = 9500 lm on screen."},
      {STACK_LOAD_TEXT, "25 kg, 800 W at 220 V for this machine."},
      {StackUnitLine(0), "One machine: the shift on the Optics tab is the whole of it."},
      {kSpecParameters[0].param, "Maker"},
      {kSpecParameters[20].param, "W-1"}};
  for (const auto& [param, text] : texts) EXPECT_EQ(Text(param), text) << param.id;
  EXPECT_EQ(Scale().lens_name, "W-1");
  EXPECT_FALSE(Scale().editable);
  ASSERT_EQ(Scale().count, 2);
  EXPECT_EQ(Scale().bands[1].tr_max, 1.5);
  EXPECT_TRUE(Scale().bands[1].active);

  Set(data_, PROJECTOR_LENS, kLongLens);
  Update();
  // No shift was stored, so the 0.25 is the centre of the long lens alone.
  EXPECT_EQ(ShiftWithLensCentre(data_), (Point2{0, 0.25}));
}

TEST_F(OpticsUpdate, DescribesACustomProjectorWithoutTheCatalogue) {
  // The first update fills the texts from the catalogue. Without it, the dashes at the end would
  // not show that old catalogue texts are cleared.
  Update();
  Set(data_, PROJECTOR_KIND, ProjectorKind::kCustom);
  Set(data_, PROJECTOR_MODEL, 0);
  Set(data_, PROJECTOR_CALC_MODE, CalcMode::kDistance);
  Set(data_, CUSTOM_THROW_RATIO_MIN, 1.1);
  Set(data_, CUSTOM_THROW_RATIO_MAX, 1.7);
  Set(data_, CUSTOM_CENTER_LENS_X, 0.1);
  Update();
  EXPECT_EQ(Text(SUMMARY_LENS_RANGE), "N/A (Custom)");
  EXPECT_EQ(Get(data_, COMPUTED_CENTER_LENS_X), 0.1);
  EXPECT_EQ(Scale(), (TrScaleData{.tr = 1.25, .axis_min = 1.1, .axis_max = 1.7, .editable = true}));
  for (const SpecParameter& row : kSpecParameters) EXPECT_EQ(Text(row.param), "-");
}

TEST_F(OpticsUpdate, FallsBackWhenTheModelOrTheCatalogueGoes) {
  Update();
  for (const bool closed : {false, true}) {
    // The first pass empties the table while the catalogue is open, the second closes it. Both
    // must end in the same fallback.
    closed ? CloseCatalogue() : UpdateCatalogue("DELETE FROM Projectors");
    Update();
    EXPECT_EQ(Text(SUMMARY_MATRIX), "1920 x 1080 (DB fallback)");
    EXPECT_TRUE(Text(SUMMARY_LUMENS).ends_with(" lumens (DB fallback)"));
    EXPECT_EQ(Text(SUMMARY_RATIO_RANGE), "Projector #1 / Lens #1");
    EXPECT_EQ(Text(SUMMARY_LENS_RANGE), "-");
    EXPECT_EQ(Text(kSpecParameters[0].param), "-");
    // The fallback replaces the model's data and leaves the width of the picture as it was asked
    // for.
    EXPECT_EQ(Get(data_, PROJECTOR_WIDTH), 400);
  }
}

TEST_F(OpticsUpdate, KeepsTheTypedValueOfTheMode) {
  Set(data_, COMPUTED_SCENE_DISTANCE, 500);  // at most 5 m wide: 2.5 mm and 800 lx
  Set(data_, PROJECTOR_CALC_MODE, CalcMode::kPixel);
  // 9 mm over 2000 pixels would be a picture 18 m wide, far beyond the 5 m in reach. The typed
  // value stays in its field, while the illuminance comes from the real picture: 10000 lm on 5 m x
  // 2.5 m is 800 lx.
  Set(data_, PROJECTOR_PIXEL_SIZE, 9);
  const ScopedLensLossPref without_loss(false);
  Update();
  EXPECT_EQ(Get(data_, PROJECTOR_PIXEL_SIZE), 9);
  EXPECT_DOUBLE_EQ(Get(data_, PROJECTOR_LUX), 800);

  Set(data_, PROJECTOR_CALC_MODE, CalcMode::kLux);
  // 1 lx would need 10000 square metres, so again the typed value stays and the pixel size is that
  // of the widest picture, 5000 mm / 2000.
  Set(data_, PROJECTOR_LUX, 1);
  Update();
  EXPECT_DOUBLE_EQ(Get(data_, PROJECTOR_PIXEL_SIZE), 2.5);
  EXPECT_EQ(Get(data_, PROJECTOR_LUX), 1);
}

TEST_F(OpticsUpdate, HoldsAndDescribesAStack) {
  const ScopedLensLossPref without_loss(false);
  Stack(2, 2);
  Set(data_, PROJECTOR_FRAME_CHOICE, ChoiceIdFromDatabaseId(kFrame));
  // 10 m is more than the lens shift can make up, so the layout text must say that the gap was
  // held.
  Set(data_, STACK_GAP, 1000);
  StoreShift(data_, {0, 0.1});
  Update();
  EXPECT_EQ(Text(SUMMARY_LUMENS), "40000 lumens");
  EXPECT_EQ(Text(STACK_LAYOUT_TEXT),
            "2 piled up x 2 side by side, 0.50 m apart (frame) and 4.00 m across. The frame takes "
            "4 on a table. Horizontal gap held to what the lens shift can make up.");
  EXPECT_EQ(Text(STACK_LIGHT_TEXT), "4 x 10000 lm = 40000 lm on screen. Black level adds up too.");
  EXPECT_TRUE(Text(StackUnitLine(3)).starts_with("row 2, col 2     H +"));
  EXPECT_TRUE(Text(StackUnitLine(3)).ends_with("V +15.00 %"));
  // The sheet holds the frame's database id, although the parameter holds the choice id made from
  // it.
  EXPECT_EQ(*Get(data_, PROJECTOR_INFO_SHEET), (InfoSheetData{kModel, kWideLens, kFrame}));

  Stack(1, 1);
  Set(data_, PROJECTOR_FRAME_CHOICE, kCustomFrameChoice);
  Update();
  // Four machines had filled this line before. With one machine left it has to be emptied, or the
  // old text would remain.
  EXPECT_EQ(Text(StackUnitLine(1)), "");
  EXPECT_EQ(Get(data_, PROJECTOR_INFO_SHEET)->frame_ref, InfoSheetData::kCustomFrame);
}

TEST_F(OpticsUpdate, ReadsTheRecordOnceAndLeavesTheCacheAloneWhenGivenOne) {
  const RecordCache& cache = RecordsOf(&object_)->cache;
  Update();
  // A copy of the cache's pointer. Comparing it later shows whether the same record is still in
  // use and not merely an equal one.
  const auto record = cache.settings;
  Update();  // takes the first results as the requested pixel size and illuminance
  const host::BaseContainer settled = data_;
  Update();
  EXPECT_EQ(cache.settings, record);
  EXPECT_EQ(data_, settled);

  // The caller's pointer into the cache must survive.
  Set(data_, PROJECTOR_LENS, kLongLens);
  BuildOpticsSummary(object_, record.get(), false);
  EXPECT_EQ(cache.settings, record);
}

TEST_F(OpticsUpdate, CutsALongLensNameBetweenCharacters) {
  // 62 letters and the two bytes of the last character make 64 bytes in UTF-8. A cut after 63
  // would leave half a character, so the name has to end after 62.
  const std::string start(62, 'x');
  UpdateCatalogue("UPDATE Lenses SET Ref = '" + start + "é'");
  Update();
  EXPECT_EQ(Scale().lens_name, start);
}

TEST_F(OpticsUpdate, RecoversFromNumbersThatAreNotFiniteOrHuge) {
  Stack(std::numeric_limits<std::int32_t>::max(), 3);
  // Copied after the call of Stack, so it keeps the huge number of rows for the last check.
  const host::BaseContainer sound = data_;
  for (const ProjectorKind kind : {ProjectorKind::kDatabase, ProjectorKind::kCustom}) {
    for (const double bad : {std::nan(""), HUGE_VAL, -HUGE_VAL, 1e300}) {
      for (const Param<double>& param :
           {PROJECTOR_WIDTH, COMPUTED_WIDTH_REQUEST, PROJECTOR_DISTANCE, PROJECTOR_THROW_RATIO,
            COMPUTED_SCENE_DISTANCE, PROJECTOR_SHIFT_H, STACK_GAP, CUSTOM_LUMENS, CUSTOM_SHIFT_UP,
            CUSTOM_BODY_WIDTH, CUSTOM_LENS_DIAMETER, CUSTOM_THROW_RATIO_MAX}) {
        SCOPED_TRACE(testing::Message() << param.id << " = " << bad);
        // Each combination starts from the same container, so that one bad number cannot hide or
        // cause the failure of the next.
        data_ = sound;
        Stack(3, 3);
        Set(data_, PROJECTOR_KIND, kind);
        Set(data_, param, bad);
        ApplyProjectorRecord(data_, nullptr);
        Update();
        // No exact results are asked for, only that width, distance and ratio are finite and above
        // zero again.
        for (const Param<double>& result :
             {PROJECTOR_WIDTH, PROJECTOR_DISTANCE, PROJECTOR_THROW_RATIO}) {
          EXPECT_TRUE(Get(data_, result) > 0 && std::isfinite(Get(data_, result))) << result.id;
        }
      }
    }
  }
  data_ = sound;
  Update();
  EXPECT_EQ(Text(StackUnitLine(7)),
            "... and 4088 more machines -- see the report for the whole rig.");
}

TEST_F(OpticsUpdate, OverridesHoldForOneThreadAndOneScope) {
  const bool stored = PrefsLensLoss();
  // Used twice: on another thread while the overrides are in force here, and on this thread after
  // their scope has ended.
  const auto expect_no_override = [&] {
    EXPECT_EQ(PrefsLensLoss(), stored);
    EXPECT_EQ(RelationsForModel(kModel).size(), 2u);
  };
  {
    // Declared before the override that is built on it, so it is destroyed after it.
    const std::vector<RelationRow> relations = {{.IdProjector = kModel, .IdLens = 5}};
    const CalcRelationsOverride lenses(relations);
    const ScopedLensLossPref loss(!stored);
    EXPECT_EQ(PrefsLensLoss(), !stored);
    // Lens 5 comes from the override's single relation, which shows that the selection reads the
    // override and not the catalogue's two rows.
    EXPECT_EQ(SelectLensCandidates(data_, {}, 400).value().at(0).lens_id, 5);
    // Joined at once, so the other thread does its checks while both overrides still hold on this
    // one.
    std::thread(expect_no_override).join();
  }
  expect_no_override();
}

}  // namespace
}  // namespace kavel
