// Plausibility rules for the sample catalogue, which has to look like a real one to anyone who
// plans with it. Its figures are fitted to these rules, not the other way round.
#include "data/sample_catalogue.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "data/entry.h"
#include "engine/base/build_folders.h"
#include "engine/catalogue/accessories.h"
#include "engine/catalogue/manifest.h"
#include "engine/catalogue/materials.h"
#include "engine/catalogue/projector_database.h"
#include "engine/catalogue/projector_spec.h"
#include "engine/catalogue/queries.h"
#include "engine/catalogue/textures.h"
#include "engine/geometry/casing_placement.h"
#include "engine/optics/lens_windows.h"
#include "engine/placement/stack_fit.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

// Opened once and shared by the tests. The object is not destroyed, so references to its rows stay
// valid to the end. A failed opening is reported at each call, since the check sits outside the
// static initialisation.
const ProjectorDatabase& Catalogue() {
  static ProjectorDatabase& database = *new ProjectorDatabase(ProjectorDatabase::DefaultPath());
  static const bool opened = database.Open();
  EXPECT_TRUE(opened);
  return database;
}

void ExpectBetween(double value, double low, double high) {
  EXPECT_GE(value, low);
  EXPECT_LE(value, high);
}

// The parsed source text, read on the first call and then kept for good, so that entries can be
// handed out by reference.
const Entry& SourceText() {
  static const Entry& root = *ReadEntries(SourceFolder() / "data/catalogue").release();
  return root;
}

const Entry& SourceOfLens(const std::string& ref) {
  for (const Entry* brand : SourceText().All("brand")) {
    for (const Entry* family : brand->All("lenses")) {
      for (const Entry* lens : family->All("lens")) {
        if (lens->value == ref) return *lens;
      }
    }
  }
  // There is nothing to return here, so this relies on Fail not coming back.
  SourceText().Fail("no lens " + ref);
}

// The release year of a model's series, which only the source text records.
int YearOf(const ProjectorRow& projector) {
  const std::string& series = Catalogue().FindSerie(projector.IdSerie)->Label;
  for (const Entry* brand : SourceText().All("brand")) {
    for (const Entry* entry : brand->All("series")) {
      if (entry->value == series) return static_cast<int>(entry->Number("year"));
    }
  }
  // Without a match, 0 gives years = -2016 in the test of light and weight, which is outside its
  // limits.
  return 0;
}

TEST(SampleCatalogue, HasManyModelsOfManyBrands) {
  const ProjectorDatabase& catalogue = Catalogue();
  EXPECT_GE(catalogue.Brands().size(), 8);
  EXPECT_GE(catalogue.Projectors().size(), 120);
  std::set<std::string> refs;
  std::set<double> lumens;
  for (const ProjectorRow& projector : catalogue.Projectors()) {
    EXPECT_TRUE(refs.insert(projector.Ref).second) << projector.Ref;
    lumens.insert(NormalLumens(projector));
  }
  EXPECT_EQ(*lumens.begin(), 3000);
  EXPECT_EQ(*lumens.rbegin(), 50000);
  EXPECT_FALSE(catalogue.Manifest().version.empty());
}

TEST(SampleCatalogue, LightGrowsWithWeightAndPower) {
  // The values in 2016 and their yearly improvement.
  struct Yield {
    double lumens_per_watt, better_per_watt;
    double lumens_per_kilogram, better_per_kilogram;
  };
  const std::map<std::string, Yield> yields = {
      {"Mercury lamp", {12, 0, 700, 0}},
      {"Xenon lamp", {6.2, 0, 210, 0}},
      {"Laser phosphor", {10, 0.05, 330, 0.04}},
      {"RGB laser", {7, 0.04, 230, 0.05}},
      {"LED", {9, 0.06, 450, 0.04}},
  };
  for (const ProjectorRow& projector : Catalogue().Projectors()) {
    SCOPED_TRACE(projector.Ref);
    // Years before or after 2016, so the limits allow series from 2012 to 2025.
    const int years = YearOf(projector) - 2016;
    ExpectBetween(years, -4, 9);
    const Yield& yield =
        yields.at(Catalogue().FindLampType(SpecParseId(projector.IdLampType))->Label);
    // Improvements compound: a laser phosphor model of 2020 is expected to give 10 * 1.05^4 =
    // 12.16 lumens per watt.
    const double per_watt = yield.lumens_per_watt * std::pow(1 + yield.better_per_watt, years);
    const double per_kilogram =
        yield.lumens_per_kilogram * std::pow(1 + yield.better_per_kilogram, years);
    const double lumens = NormalLumens(projector);
    EXPECT_LT(projector.LumensEcoANSI, projector.LumensNormalANSI);
    if (projector.LumensNormalISO > 0) {
      // Equal figures would hide code that reads the wrong one.
      ExpectBetween(std::abs(projector.LumensNormalANSI / lumens - 1), 0.02, 0.2);
      EXPECT_NE(projector.LumensEcoISO, projector.LumensEcoANSI);
    }
    // Without a weight the checks below on power and density are left out as well.
    if (projector.Weight < 0) continue;
    if (projector.PowerStrike220 >= 0) {
      ExpectBetween(projector.PowerStrike220 / projector.PowerNormal220, 1.05, 1.5);
    }
    // The quotient compares the model with its expected yield: 24000 lumens from 2000 W are 12 per
    // watt, and 12 / 12.16 = 0.99 is within the limits.
    ExpectBetween(lumens / projector.PowerNormal220 / per_watt, 0.8, 1.25);
    ExpectBetween(lumens / projector.Weight / per_kilogram, 0.65, 1.5);
    // An implausible density points to a typo.
    const double litres = projector.Width * projector.Height * projector.Depth * 1000;
    // Kilograms per litre: 25 kg in 0.48 x 0.17 x 0.56 m, or 45.7 litres, give 0.55.
    ExpectBetween(projector.Weight / litres, 0.15, 0.6);
    EXPECT_LT(projector.PowerEco220, projector.PowerNormal220);
  }
}

TEST(SampleCatalogue, EveryModelMakesACompleteRecord) {
  const ProjectorDatabase& catalogue = Catalogue();
  int drawn = 0;
  for (const ProjectorRow& projector : catalogue.Projectors()) {
    SCOPED_TRACE(projector.Ref);
    // Lens 0 leaves the choice open, so the plan must report the default lens; the record below is
    // then built with the lens it chose.
    const ModelMaterialPlan plan = ResolveModelMaterials(catalogue, projector.IdProjector, 0, true);
    EXPECT_EQ(plan.LensStatus, kLensByDefault);
    EXPECT_EQ(plan.Body.MaterialStatus, kMaterialOwn);
    // On two booleans != is an exclusive or: a lens has either a PBR material or painted slots,
    // and exactly one of them.
    EXPECT_NE(plan.Lens.IdPbrMaterial != 0, plan.Lens.SlotStatus == kSlotsPainted);
    const ProjectorSpec spec =
        BuildProjectorSpec(catalogue, projector.IdProjector, plan.IdLens, true);
    for (const std::string* text :
         {&spec.BrandLabel, &spec.SerieLabel, &spec.Label, &spec.ChipTechnologyLabel,
          &spec.LampTypeLabel, &spec.ChassisColorLabel, &spec.LensMountingLabel, &spec.LensLabel,
          &spec.LensTypeLabel}) {
      EXPECT_FALSE(text->empty());
    }
    // Built-in mounting and having just one lens must go together, in both directions.
    EXPECT_EQ(spec.LensMountingLabel == "Built-In",
              catalogue.LensesOfProjector(projector.IdProjector).size() == 1);
    // The stated ratio must match the pixels within 1 %: 16 to 9 with 3840 x 2160 gives 9 / 16 *
    // 3840 / 2160 = 1.
    EXPECT_NEAR(spec.ImageRatioV / spec.ImageRatioH * spec.MatrixH / spec.MatrixV, 1, 0.01);

    // Models may lack a drawing; the counts after the loop demand that both kinds occur.
    if (projector.Model3DName.empty()) continue;
    ++drawn;
    const ProceduralModelPlacement placement = ResolveProceduralModel(
        catalogue.GetModel3D(projector.Model3DName), catalogue.GetModel3D(spec.LensModel3DName));
    EXPECT_NEAR(placement.body_size.x, projector.Width, 1e-9);
    EXPECT_NEAR(placement.body_size.y, projector.Height, 1e-9);
    EXPECT_NEAR(placement.body_size.z, projector.Depth, 1e-9);
    ASSERT_TRUE(placement.has_mesh_shift && placement.has_proj_dir);
    // 1 or -1, as a bent lens may throw backwards over the body.
    EXPECT_NEAR(std::abs(placement.proj_dir.z), 1, 1e-9);
    EXPECT_FALSE(placement.fallback_lens);
  }
  EXPECT_GT(drawn, 90);
  EXPECT_LT(drawn, static_cast<int>(catalogue.Projectors().size()));
  for (const PbrMaterialRow& material : catalogue.PbrMaterials()) {
    TextureBlob texture;
    if (material.AlbedoTextureId == 0) continue;
    ASSERT_TRUE(catalogue.ReadTexture(material.AlbedoTextureId, texture));
    EXPECT_EQ(texture.MimeType, "image/png");
  }
}

TEST(SampleCatalogue, LensesReachWhatTheirThrowAllows) {
  const ProjectorDatabase& catalogue = Catalogue();
  int convex = 0, hollow = 0;
  for (const RelationRow& relation : catalogue.Relations()) {
    const ProjectorRow& projector = *catalogue.FindProjector(relation.IdProjector);
    SCOPED_TRACE(projector.Ref + " with " + catalogue.FindLens(relation.IdLens)->Ref);
    const double shortest = relation.CommercialRatioMin, longest = relation.CommercialRatioMax;
    // Together the two calls demand that shortest is at least 0.3, longest at most 11.5, and
    // shortest not above longest.
    ExpectBetween(shortest, 0.3, longest);
    ExpectBetween(longest, shortest, 11.5);

    // A zoom loses light at its long end; the longer the zoom, the more.
    const double lost = relation.LuminosityLossT - relation.LuminosityLossW;
    if (relation.LuminosityLossW >= 0) {
      ExpectBetween(relation.LuminosityLossW, 0, 15);
      // A fixed lens may lose nothing more, a zoom at least 2 points; the upper limit is 14
      // points, or 20 when the range reaches 2.5 or more.
      ExpectBetween(lost, shortest == longest ? 0 : 2, longest < 2.5 ? 14 : 20);
    }

    // The window evaluated for an sw_m of 6 has to come out as the published range, whether or not
    // it has formulas.
    const LensThrowWindow window = EvaluateLensThrowWindow(
        relation, {.matrix_h = projector.MatrixH, .matrix_v = projector.MatrixV, .sw_m = 6});
    EXPECT_NEAR(window.tr_min, shortest, 0.02);
    EXPECT_NEAR(window.tr_max, longest, 0.02);
    EXPECT_EQ(window.has_formulas, window.formula_min > 0 && window.formula_max > 0);

    if (relation.ImageCirclePolygon.empty()) continue;
    const double aspect = static_cast<double>(projector.MatrixV) / projector.MatrixH;
    // The picture width is the unit here, so the picture is aspect high.
    const ShiftRegion region = {relation.ImageCirclePoints, 1, aspect};
    const Footprint picture = PictureFootprint(region);
    ASSERT_TRUE(FootprintFitsRegion(region, picture, {0, 0}));
    ++(RegionIsConvex(region) ? convex : hollow);
    // The shift range, in per cent of the picture's height and width.
    const double up = FitFootprintOnSegment(region, picture, {0, 0}, {0, 2}).y / aspect * 100;
    // The shift is how far the picture still fits on the way to 2 widths. In x it is already a
    // share of the width, so 0.25 is 25 %; in y it is divided by the aspect first, so 0.28125 at
    // 0.5625 is 50 %.
    const double aside = FitFootprintOnSegment(region, picture, {0, 0}, {2, 0}).x * 100;
    const bool built_in = catalogue.LensesOfProjector(relation.IdProjector).size() == 1;
    // The shorter the throw, the less shift is allowed: up to 16 % below 0.5, 45 % below 1 and 65
    // % otherwise, with 16 % for a built-in lens whatever its throw.
    ExpectBetween(up, 0, built_in ? 16 : shortest < 0.5 ? 16 : shortest < 1 ? 45 : 65);
    ExpectBetween(aside, 0, 40);
    // -1 lets a built-in lens have no shift at all; the others need more than 8 %.
    EXPECT_GT(up, built_in ? -1 : 8);
    const std::vector<double> stated =
        SourceOfLens(catalogue.FindLens(relation.IdLens)->Ref).Numbers("shift", 2);
    EXPECT_NEAR(up, stated[0], 0.1);
    EXPECT_NEAR(aside, stated[1], 0.1);
    // Only a built-in lens throws the whole picture above its axis.
    EXPECT_EQ(relation.CenterLensY > aspect / 2 - 1e-6, built_in);
  }
  // Both shapes must be common, so that fitting is tried on hollow outlines too.
  EXPECT_GT(convex, 100);
  EXPECT_GT(hollow, 50);
}

TEST(SampleCatalogue, HasTheGapsAndQuirksOfRealDataSheets) {
  const ProjectorDatabase& catalogue = Catalogue();
  const auto model = std::ranges::find(catalogue.Projectors(), "ZY-U14", &ProjectorRow::Ref);
  ASSERT_NE(model, catalogue.Projectors().end());
  EXPECT_EQ(std::pair(model->MatrixH, model->MatrixV), std::pair(3840, 2160));
  for (const double unknown : {model->Weight, model->PowerNormal220, model->PowerEco220}) {
    EXPECT_EQ(unknown, -1);
  }
  std::map<std::string, RelationRow> with;
  for (const RelationRow* relation : catalogue.RelationsOfProjector(model->IdProjector)) {
    // The calls of at() below throw for a lens that is missing here, so a lost relation fails the
    // test.
    with[catalogue.FindLens(relation->IdLens)->Ref] = *relation;
  }
  // Decimal commas and RACINE, the square root of a French spreadsheet, stay in the text as they
  // are.
  EXPECT_EQ(with.at("ZU-14").FormulaRatioLWSW, "1,2202*RACINE(RMH*MH+RMV*MV)/3840-0,04/SW");
  EXPECT_EQ(with.at("ZU-19").PriorityLensesRange, with.at("ZU-26").PriorityLensesRange);
  EXPECT_EQ(with.at("ZU-10").LuminosityLossT, -1);
  EXPECT_EQ(with.at("ZU-07").CenterLensX, 0.12);
  EXPECT_TRUE(with.at("ZU-45").ImageCirclePoints.empty());
}

TEST(SampleCatalogue, LensesOverlapAndLeaveGaps) {
  const ProjectorDatabase& catalogue = Catalogue();
  std::set<bool> formulas;
  int overlaps = 0, gaps = 0;
  double shortest = 100, longest = 0;
  for (const ProjectorRow& projector : catalogue.Projectors()) {
    auto windows = CollectProjectorLensWindows(catalogue, projector.IdProjector, {});
    // Sorted by their lower end, so that a window can be compared with the one before it: 1 to
    // 1.5, 1.4 to 2 and 2.5 to 3 make one overlap and one gap.
    std::sort(windows.begin(), windows.end(),
              [](const auto& a, const auto& b) { return a.tr_min < b.tr_min; });
    for (std::size_t i = 0; i < windows.size(); ++i) {
      formulas.insert(windows[i].has_formulas);
      shortest = std::min(shortest, windows[i].tr_min);
      longest = std::max(longest, windows[i].tr_max);
      if (i == 0) continue;
      ++(windows[i].tr_min <= windows[i - 1].tr_max ? overlaps : gaps);
    }
  }
  EXPECT_EQ(formulas.size(), 2);
  EXPECT_GT(overlaps, 100);
  EXPECT_GT(gaps, 100);
  EXPECT_LE(shortest, 0.4);
  EXPECT_GE(longest, 11);
}

TEST(SampleCatalogue, FramesStandAsHighAsTheirBodiesNeed) {
  const ProjectorDatabase& catalogue = Catalogue();
  std::set<std::string> types;
  std::set<std::int32_t> conflicts;
  bool for_tables_only = false, for_trusses_only = false;
  for (const ProjectorRow& projector : catalogue.Projectors()) {
    for (const LensRow* lens : catalogue.LensesOfProjector(projector.IdProjector)) {
      for (const AccessoryEntry& entry :
           ListModelAccessories(catalogue, projector.IdProjector, lens->IdLens)) {
        SCOPED_TRACE(projector.Ref + " with " + entry.Label);
        conflicts.insert(entry.ConflictType);
        // The labels are joined without a separator, hence "Stacking frameFull frame" below; for a
        // cap the second one is empty.
        types.insert(entry.TypeLabel + entry.FrameTypeLabel);
        if (!entry.IsFrame) continue;
        const AccessoryFrameRow& frame = *catalogue.AccessoryFrameOf(entry.IdAccessory);
        ExpectBetween(frame.StackHeight - projector.Height, 0.06, 0.2);
        EXPECT_TRUE(frame.StackMaxTableMount > 0 || frame.StackMaxCeilingMount > 0);
        // A negative maximum means that the frame cannot be used that way; the check above demands
        // at least one way.
        for_tables_only |= frame.StackMaxCeilingMount < 0;
        for_trusses_only |= frame.StackMaxTableMount < 0;
      }
    }
  }
  EXPECT_EQ(conflicts, (std::set<std::int32_t>{kNoConflict, kShadowed, kCollides}));
  EXPECT_TRUE(for_tables_only && for_trusses_only);
  for (const char* type : {"Cap", "Stacking frameFull frame", "Stacking frameHalf frame"}) {
    EXPECT_TRUE(types.contains(type)) << type;
  }
}

TEST(SampleCatalogue, WrongTextIsFoundByItsPlace) {
  const ScratchFolder folder;
  std::filesystem::create_directory(folder.Path() / "catalogue");
  const auto build = [&folder](const std::string& text) -> std::string {
    folder.Write("catalogue/a.txt", "version 1\n" + text);
    try {
      BuildSampleCatalogue(folder.Path(), folder.Path() / "projectors.db");
    } catch (const std::exception& error) {
      return error.what();
    }
    return "";
  };
  EXPECT_EQ(build("brand B  # empty\n"), "");
  EXPECT_EQ(build("brand B\n  colur White\n"), "a.txt:3: nothing reads \"colur\" here");
  EXPECT_EQ(build("brand B\n  series S\n    model M: lumens 1\n"), "a.txt:3: series S has no year");
  EXPECT_EQ(build("material M: colour FFFFFF; roughness high\n"),
            "a.txt:2: not a number in \"high\"");
  EXPECT_EQ(build("chip C: pixels 4 3; diagonal 1; ratio 4 3\n"
                  "body B: size 1 1 1; mount 0\n"
                  "brand B\n  series S\n    year 2020; chip C; body B; eco 80; tilt 0\n"
                  "    model M: lumens 1; watts 1; measured iso\n"),
            "a.txt:7: measured cannot be \"iso\"");
  // The failed builds went to the same path, yet the database of the first, successful one with
  // its single brand is still there.
  ProjectorDatabase earlier(folder.Path() / "projectors.db");
  ASSERT_TRUE(earlier.Open());
  EXPECT_EQ(earlier.Brands().size(), 1);
}

}  // namespace
}  // namespace kavel
