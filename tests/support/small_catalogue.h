// A running module with a catalogue of round figures in place of the sample one.
#pragma once

#include "engine/catalogue/database_service.h"
#include "engine/catalogue/storage/schema.h"
#include "tests/engine/catalogue/scratch_catalogue.h"
#include "tests/support/projector_scene.h"

namespace kavel {

class SmallCatalogue : public ProjectorScene {
 protected:
  // 2000 x 1000 pixels, 10000 lm, 25 kg, 800 W; piles up 0.4 m apart.
  static constexpr std::int32_t kModel = 1;
  static constexpr std::int32_t kModelWithoutLenses = 2;
  // 1 to 1.5, losing 0 to 10 %; shifts half an image width every way.
  static constexpr std::int32_t kWideLens = 1;
  // 2 to 3; the default lens, off-centre and without a usable image circle.
  static constexpr std::int32_t kLongLens = 2;
  // Takes four machines on a table.
  static constexpr std::int32_t kFrame = 7;

  SmallCatalogue() {
    EXPECT_TRUE(CreateEmptyCatalogue(file_.Path()));
    file_.Run(R"(
        INSERT INTO Brands (IdBrand, Label) VALUES (1, 'Maker');
        INSERT INTO Projectors (IdProjector, IdBrand, Label, Ref, MatrixH, MatrixV, ImageRatioH,
            ImageRatioV, HasQuadPixelDrive, LumensNormalISO, LumensNormalANSI, Weight,
            PowerNormal220, Width, Height, Depth, StackMaxWNF, StackHeightWNF)
          VALUES (1, 1, 'Ten', 'T-10', 2000, 1000, 2, 1, 1, 10000, -1, 25, 800, 0.48, 0.17, 0.56,
                  3, 0.4),
                 (2, 1, 'Bare', '', 0, 0, 0, 0, 0, 0, -1, -1, -1, 0, 0, 0, 0, -1);
        INSERT INTO Lenses (IdLens, Ref, Label) VALUES (1, 'W-1', 'Wide'), (2, '', 'Long');
        INSERT INTO Relations (IdProjector, IdLens, CommercialRatioMin, CommercialRatioMax,
            LuminosityLossW, LuminosityLossT, IsDefault, CenterLensY, ImageCirclePolygon)
          VALUES (1, 1, 1, 1.5, 0, 10, 0, 0, '[{"x": -1, "y": -0.75}, {"x": 1, "y": -0.75},
                                               {"x": 1, "y": 0.75}, {"x": -1, "y": 0.75}]'),
                 (1, 2, 3, 2, -1, -1, 1, 0.25, '[{"x": 0, "y": 0}, {"x": 1, "y": 1}]');
        INSERT INTO Accessories (IdAccessory, Label, Ref) VALUES (7, 'Frame', 'F-7');
        INSERT INTO ProjectorAccessories (IdProjector, IdAccessory) VALUES (1, 7);
        INSERT INTO AccessoryFrame (IdAccessory, StackMaxTableMount, StackMaxCeilingMount,
            StackHeight) VALUES (7, 4, -1, 0.5))");
    DatabaseService::Instance().SetCandidatePaths({file_.Path()});
  }

  // Changes the file under the running module.
  void UpdateCatalogue(const std::string& sql) const {
    const auto before = std::filesystem::last_write_time(file_.Path());
    file_.Run(sql);
    std::filesystem::last_write_time(file_.Path(), before + std::chrono::seconds(1));
  }

  static void CloseCatalogue() { DatabaseService::Instance().SetCandidatePaths({}); }

 private:
  ScratchCatalogue file_;
};

}  // namespace kavel
