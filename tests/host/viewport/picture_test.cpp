// The images painted of a view of 20 x 10 pixels, in which a centimetre at z = 0 is a fifth of a
// pixel wide.
#include "host/viewport/redraw.h"
#include "tests/host/viewport/view_fixture.h"
#include "tests/support/scratch_folder.h"

namespace host {
namespace {

const Vector kRed = {1, 0, 0};
const Vector kGreen = {0, 1, 0};
const Vector kBlue = {0, 0, 1};

// Shows each pixel as its strongest channel; grey pixels are blank.
std::string Shown(BaseDraw& view, const BaseBitmap* render = nullptr) {
  const std::unique_ptr<BaseBitmap> picture = PaintView(view, render);
  if (picture == nullptr) return "no picture";
  std::string rows;
  for (int y = 0; y < picture->GetHeight(); ++y) {
    for (int x = 0; x < picture->GetWidth(); ++x) {
      const Rgb8 pixel = picture->GetPixel(x, y);
      const int strongest = std::max({pixel.r, pixel.g, pixel.b});
      const int weakest = std::min({pixel.r, pixel.g, pixel.b});
      // A spread below 8 counts as grey, so a faint tint shows as blank.
      if (strongest - weakest < 8) {
        rows += '.';
      } else {
        rows += strongest == pixel.r ? 'R' : strongest == pixel.g ? 'G' : 'B';
      }
    }
    // With its line break a row of the 20 pixel view takes 21 characters, so pixel (x, y) is at y
    // * 21 + x; the tests cut out rows and pixels that way.
    rows += '\n';
  }
  return rows;
}

class PictureTest : public ViewTest {
 protected:
  BaseObject* AddCube(const Vector& size, const Vector& position, const Vector& colour) {
    Owned<BaseObject> cube = BaseObject::Alloc(Ocube);
    cube->SetParameter(CUBE_SIZE, size);
    cube->SetParameter(ID_BASEOBJECT_USECOLOR, kColourAlways);
    cube->SetParameter(ID_BASEOBJECT_COLOR, colour);
    cube->SetRelPos(position);
    return Add(std::move(cube));
  }
  std::string ShownScene() {
    document_->ExecutePasses();
    return Shown(*view_);
  }
};

TEST_F(PictureTest, ShowsWhatIsNearerAndInFrontOfTheCamera) {
  AddCube({20, 20, 0}, {0, 0, 0}, kRed);
  AddCube({60, 20, 0}, {0, 0, 20}, kGreen);   // farther away, and drawn later
  AddCube({10, 10, 400}, {0, 45, 0}, kBlue);  // extends behind the camera
  AddCube({10, 10, 10}, {0, 0, -150}, kBlue);
  // Red hides green though it is drawn first, so depth decides, not order. Green would be 60 / 5 =
  // 12 pixels wide at z = 0 but has 10 when 20 cm farther. The cube that reaches behind the camera
  // must be clipped, not dropped; the one at z = -150 lies wholly behind it and leaves no blue in
  // the middle.
  EXPECT_EQ(ShownScene(),
            ".........BB.........\n"
            ".........BB.........\n"
            ".........BB.........\n"
            ".....GGGRRRRGGG.....\n"
            ".....GGGRRRRGGG.....\n"
            ".....GGGRRRRGGG.....\n"
            ".....GGGRRRRGGG.....\n"
            "....................\n"
            "....................\n"
            "....................\n");
}

TEST_F(PictureTest, ShowsOnlyOverlaysOnARender) {
  AddCube({20, 20, 0}, {0, 0, 0}, kRed);
  AddSketch([](BaseObject&, DrawPass, BaseDraw& view, const BaseDrawHelp&) {
    view.SetPen(kGreen);
    // A line in the world counts as part of the scene and is left out over a render, just like the
    // cube; the 2D line is an overlay and stays.
    view.DrawLine({-40, 10, -10}, {40, 10, -10});
    view.DrawLine2D({0, 9, 0}, {3, 9, 0});
  });
  document_->ExecutePasses();
  const std::unique_ptr<BaseBitmap> render = BaseBitmap::Alloc(20, 10);
  render->SetPixel(19, 0, {0, 0, 255});
  const std::string blank = "....................\n";
  std::string expected = "...................B\n";
  for (int row = 1; row < 9; ++row) expected += blank;
  // Both ends of the line are painted: x = 0 to 3 gives 4 pixels.
  EXPECT_EQ(Shown(*view_, render.get()), expected + "GGGG................\n");
}

TEST_F(PictureTest, HidesInvisibleObjectsWithTheirDescendants) {
  BaseObject* parent = AddCube({20, 20, 0}, {-25, 0, 0}, kRed);
  // Remove hands over the cube that AddCube put in the document, and InsertLast takes it. Its
  // offset then counts from the parent: -25 + 25 = 0, the middle of the view.
  BaseObject* child = parent->InsertLast(AddCube({20, 20, 0}, {25, 0, 0}, kGreen)->Remove());
  BaseObject* consumed = AddCube({20, 20, 0}, {25, 0, 0}, kBlue);
  const auto row = [this] { return ShownScene().substr(5 * 21, 20); };
  EXPECT_EQ(row(), "...RRRR.GGGG.BBBB...");
  consumed->SetBit(BIT_CONTROLOBJECT);
  EXPECT_EQ(row(), "...RRRR.GGGG........");
  parent->SetEditorMode(MODE_OFF);
  EXPECT_EQ(row(), "....................");
  // The cache stays hidden with the parent even when its own mode is on, while a real child can
  // switch itself on again, as the last step shows.
  parent->GetCache()->SetEditorMode(MODE_ON);
  EXPECT_EQ(row(), "....................") << "a part of what the parent built";
  child->SetEditorMode(MODE_ON);
  EXPECT_EQ(row(), "........GGGG........");
}

// A plate of two polygons, of which the selection holds the right one.
TEST_F(PictureTest, ShowsTheLastMaterialThatCoversAFace) {
  Owned<PolygonObject> plate = PolygonObject::Alloc(6, 2);
  const Vector corners[] = {{-20, -20, 0}, {0, -20, 0}, {20, -20, 0},
                            {-20, 20, 0},  {0, 20, 0},  {20, 20, 0}};
  std::ranges::copy(corners, plate->GetPointW());
  // Corners 0, 3, 4, 1 span x = -20 to 0, the left half; polygon 1 shares the edge from 1 to 4 and
  // spans the right.
  plate->GetPolygonW()[0] = {0, 3, 4, 1};
  plate->GetPolygonW()[1] = {1, 4, 5, 2};
  // Points and polygons were written straight into the arrays, so the object has to be told that
  // they changed.
  plate->Message(MSG_UPDATE);
  Owned<UVWTag> coordinates = UVWTag::Alloc(2);
  // Listed in the order of the polygon's corners, lower left first. v grows downwards: 1 at the
  // lower edge leads to the bitmap's second row, the green one.
  coordinates->Coordinates()[1] = {{0, 1, 0}, {0, 0, 0}, {1, 0, 0}, {1, 1, 0}};
  plate->InsertTag(std::move(coordinates));
  Owned<SelectionTag> selection = SelectionTag::Alloc();
  selection->SetName("right");
  selection->Select(1);
  plate->InsertTag(std::move(selection));
  BaseObject* object = Add(std::move(plate));

  BaseMaterial* blue = document_->InsertMaterial(BaseMaterial::Alloc(Mmaterial));
  blue->SetParameter(MATERIAL_COLOR_COLOR, kBlue);
  const kavel::ScratchFolder folder;
  const std::unique_ptr<BaseBitmap> bitmap = BaseBitmap::Alloc(1, 2);
  bitmap->SetPixel(0, 0, {255, 0, 0});
  bitmap->SetPixel(0, 1, {0, 255, 0});
  ASSERT_TRUE(bitmap->Save(folder.Path() / "flag.png", ImageFormat::kPng));
  BaseMaterial* flag = document_->InsertMaterial(BaseMaterial::Alloc(Mmaterial));
  BaseShader* shader = flag->InsertShader(BaseShader::Alloc(Xbitmap));
  shader->SetParameter(BITMAPSHADER_FILENAME, folder.Path() / "flag.png");
  flag->SetParameter(MATERIAL_COLOR_SHADER, BaseLink(shader));

  const auto cover = [object](BaseMaterial* material, const char* with, std::int32_t projection) {
    // Tags are appended because their order decides which material wins. The loop needs a first
    // tag to start from, and the plate already has two.
    BaseTag* last = object->GetFirstTag();
    while (last->GetNext() != nullptr) last = last->GetNext();
    auto* tag = static_cast<TextureTag*>(object->MakeTag(Ttexture, last));
    tag->SetMaterial(material);
    tag->SetParameter(TEXTURETAG_RESTRICTION, with);
    tag->SetParameter(TEXTURETAG_PROJECTION, projection);
  };
  // Rows 2 and 7 lie in the upper and lower half of the plate, so together they show both pixels
  // of the flag.
  const auto rows = [this] {
    const std::string shown = ShownScene();
    return shown.substr(2 * 21, 20) + shown.substr(7 * 21, 20);
  };
  EXPECT_EQ(rows(), std::string(40, '.')) << "grey";
  cover(blue, "", PROJECTION_UVW);
  EXPECT_EQ(rows(), "......BBBBBBBB............BBBBBBBB......");
  // The flag is restricted to the selection and beats the earlier blue there. The next two tags
  // have no effect: no selection is called "left", and the camera projection is passed over;
  // otherwise blue would cover the right half again.
  cover(flag, "right", PROJECTION_UVW);
  cover(blue, "left", PROJECTION_UVW);
  cover(blue, "", PROJECTION_CAMERA);
  EXPECT_EQ(rows(), "......BBBBRRRR............BBBBGGGG......");
  shader->SetParameter(BITMAPSHADER_FILENAME, folder.Path() / "missing.png");
  flag->SetParameter(MATERIAL_COLOR_COLOR, kRed);
  EXPECT_EQ(rows(), "......BBBBRRRR............BBBBRRRR......");
  object->SetParameter(ID_BASEOBJECT_USECOLOR, kColourAlways);
  object->SetParameter(ID_BASEOBJECT_COLOR, kGreen);
  EXPECT_EQ(rows(), "......GGGGGGGG............GGGGGGGG......");
}

// A square around the middle, 8 pixels wide.
void DrawSquare(BaseDraw& view, const Vector& colour, double z = 0) {
  const Vector points[] = {{-20, -20, z}, {-20, 20, z}, {20, 20, z}, {20, -20, z}};
  const Vector colours[] = {colour, colour, colour, colour};
  view.DrawPolygon(points, colours);
}

TEST_F(PictureTest, SortsWhatClassesDrawAsTheirModesSay) {
  struct Case {
    const char* what;
    std::function<void(BaseDraw& view)> draw;
    char middle;
  };
  // Each letter is what pixel (10, 5) shows once the case has drawn over the blue cube at z = 0.
  const Case cases[] = {
      {"farther", [](BaseDraw& view) { DrawSquare(view, kRed, 1); }, 'B'},
      {"nearer", [](BaseDraw& view) { DrawSquare(view, kRed, -1); }, 'R'},
      {"equally deep",
       [](BaseDraw& view) {
         DrawSquare(view, kRed);
         DrawSquare(view, kGreen);
       },
       'G'},
      {"equally deep, under a z offset",
       [](BaseDraw& view) {
         // The offset of 6 keeps red in front of a green square at the same depth that is drawn
         // after it; without it the later one wins, as in the case above.
         view.SetMatrix_Matrix(nullptr, {}, 6);
         DrawSquare(view, kRed);
         view.SetMatrix_Matrix(nullptr, {}, 0);
         DrawSquare(view, kGreen);
       },
       'R'},
      {"without a depth test",
       [](BaseDraw& view) {
         view.SetDepth(false);
         DrawSquare(view, kRed, 50);
       },
       'R'},
      {"nearly invisible",
       [](BaseDraw& view) {
         view.SetTransparency(-250);
         DrawSquare(view, kRed, -1);
       },
       'B'},
      {"nearly invisible text",
       [](BaseDraw& view) {
         view.SetTransparency(-250);
         view.SetPen(kRed);
         view.DrawHUDText(10, 4, "e");  // an empty box, since no font is loaded
       },
       'B'},
      {"a line on the surface",
       [](BaseDraw& view) {
         view.SetPen(kRed);
         view.DrawLine({-20, 0, 0}, {20, 0, 0});
       },
       'R'},
      {"a line in front of another drawn later",
       [](BaseDraw& view) {
         // Pulls the first line towards the viewer, so the later green one does not cover it.
         view.LineZOffset(-1000);
         view.SetPen(kRed);
         view.DrawLine({-20, 0, 0}, {20, 0, 0});
         view.LineZOffset(0);
         view.SetPen(kGreen);
         view.DrawLine({-20, 0, 0}, {20, 0, 0});
       },
       'R'},
      {"a handle behind the surface",
       [](BaseDraw& view) {
         view.SetPen(kRed);
         // Handles show through surfaces, but the next case expects none for a point behind the
         // camera.
         view.DrawHandle({0, 0, 50});
       },
       'R'},
      {"a handle behind the camera",
       [](BaseDraw& view) {
         view.SetPen(kRed);
         view.DrawHandle({0, 0, -150});
       },
       'B'},
      {"in a space of its own",
       [](BaseDraw& view) {
         // The matrix moves z = 1 to 1 - 3 = -2, in front of the cube.
         view.SetMatrix_Matrix(nullptr, {{0, 0, -3}});
         DrawSquare(view, kRed, 1);
       },
       'R'},
  };
  AddCube({40, 40, 0}, {0, 0, 0}, kBlue);
  BaseObject* sketch = AddSketch(nullptr);
  // One sketch serves all cases. Some leave the depth test or transparency as they set it, so each
  // painting must start from the defaults: the opaque red line follows a case at -250.
  for (const Case& c : cases) {
    static_cast<Sketch*>(sketch->GetNodeData())->drawing =
        [&c](BaseObject&, DrawPass pass, BaseDraw& view, const BaseDrawHelp&) {
          if (pass == DrawPass::kObject) c.draw(view);
        };
    EXPECT_EQ(ShownScene()[5 * 21 + 10], c.middle) << c.what;
  }
}

TEST_F(PictureTest, EncodesWorldPolygonsLikeTheSceneAndScreenPolygonsNot) {
  AddSketch([](BaseObject&, DrawPass, BaseDraw& view, const BaseDrawHelp&) {
    view.SetMatrix_Matrix(nullptr, {});
    DrawSquare(view, Vector(0.2));
    view.SetMatrix_Screen();
    view.DrawPolygon(std::array{Vector(), Vector(4, 0, 0), Vector(0, 4, 0)},
                     std::array{Vector(0.2), Vector(0.2), Vector(0.2)});
  });
  // The world square gets the sRGB curve: 0.2 becomes about 0.4845, and times 255 that rounds to
  // 124. The screen triangle is plain 0.2 * 255 = 51, and with colour management off the square is
  // too.
  EXPECT_EQ(PaintView(*view_)->GetPixel(10, 5).r, 124);
  EXPECT_EQ(PaintView(*view_)->GetPixel(0, 0).r, 51);
  document_->Data().SetData(DOCUMENT_COLOR_MANAGEMENT, 0);
  EXPECT_EQ(PaintView(*view_)->GetPixel(10, 5).r, 51);
}

TEST_F(PictureTest, DrawsPixelsOverTheScene) {
  AddCube({200, 100, 0}, {0, 0, 0}, kBlue);
  const std::unique_ptr<BaseBitmap> bitmap = BaseBitmap::Alloc(4, 1);
  for (int x = 0; x < 4; ++x) bitmap->SetPixel(x, 0, x < 2 ? Rgb8{0, 255, 0} : Rgb8{255, 0, 0});
  ASSERT_TRUE(bitmap->AddAlpha());
  // Only the first pixel is transparent. Each bitmap pixel covers 2 screen pixels across a tile,
  // so the blended tile leaves blue at x = 1 and 2 and paints green at 3 and 4, while
  // ALPHA_IGNORED paints all four green.
  bitmap->SetAlpha(0, 0, 0);
  AddSketch([&](BaseObject&, DrawPass pass, BaseDraw& view, const BaseDrawHelp&) {
    if (pass != DrawPass::kObject) return;
    view.SetMatrix_Screen();
    view.SetPen(kRed);
    view.DrawLine({1, 1, 0}, {4, 1, 0});
    view.DrawLine2D({6, 1, 0}, {6, 3, 0});
    view.DrawHUDText(9, 0, "e");  // an empty box, since no font is loaded
    const auto tile = [&](double x, double y, AlphaMode mode) {
      // The first half of the bitmap; the red of the second half must not bleed into it.
      const TextureCorner corners[] = {{.point = {x, y, 0}},
                                       {.point = {x + 4, y, 0}, .u = 0.5},
                                       {.point = {x + 4, y + 2, 0}, .u = 0.5, .v = 1},
                                       {.point = {x, y + 2, 0}, .v = 1}};
      view.DrawTexture(*bitmap, corners, mode);
    };
    tile(1, 5, ALPHA_IGNORED);
    tile(1, 8, ALPHA_BLENDED);
  });
  EXPECT_EQ(ShownScene(),
            "BBBBBBBBBBBBBBBBBBBB\n"
            "BRRRRBRBBRRRRRRBBBBB\n"
            "BBBBBBRBBRBBBBRBBBBB\n"
            "BBBBBBRBBRBBBBRBBBBB\n"
            "BBBBBBBBBRBBBBRBBBBB\n"
            "BGGGGBBBBRBBBBRBBBBB\n"
            "BGGGGBBBBRBBBBRBBBBB\n"
            "BBBBBBBBBRBBBBRBBBBB\n"
            "BBBGGBBBBRBBBBRBBBBB\n"
            "BBBGGBBBBRRRRRRBBBBB\n");
}

TEST_F(PictureTest, DrawsBitmapsAndHandlesPixelByPixel) {
  const std::unique_ptr<BaseBitmap> board = BaseBitmap::Alloc(6, 6);
  for (int i = 0; i < 36; ++i) {
    // Adding the row number shifts every other row; with 6 columns, i % 2 alone would give
    // stripes.
    board->SetPixel(i % 6, i / 6, (i + i / 6) % 2 == 0 ? Rgb8{255, 0, 0} : Rgb8{0, 255, 0});
  }
  AddSketch([&](BaseObject&, DrawPass, BaseDraw& view, const BaseDrawHelp&) {
    view.SetMatrix_Screen();
    // 6 x 6 pixels for a 6 x 6 bitmap: a shift by even one pixel would swap the colours.
    const TextureCorner corners[] = {{.point = {1, 2, 0}},
                                     {.point = {7, 2, 0}, .u = 1},
                                     {.point = {7, 8, 0}, .u = 1, .v = 1},
                                     {.point = {1, 8, 0}, .v = 1}};
    view.DrawTexture(*board, corners, ALPHA_IGNORED);
    view.SetPen(kBlue);
    view.DrawHandle({13.2, 4.9, 0});
  });
  const std::unique_ptr<BaseBitmap> picture = PaintView(*view_);
  for (int i = 0; i < 36; ++i) {
    EXPECT_EQ(picture->GetPixel(1 + i % 6, 2 + i / 6), board->GetPixel(i % 6, i / 6)) << i;
  }
  for (int x = 8; x < 20; ++x) {
    // The point (13.2, 4.9) falls in pixel (13, 4); the handle reaches 3 pixels to each side, from
    // 10 to 16.
    const bool handle = x >= 10 && x <= 16;
    EXPECT_EQ(picture->GetPixel(x, 4) == (Rgb8{0, 0, 255}), handle) << x;
    // Red equals blue in the grey background, so this also catches a handle that tints its
    // neighbours.
    EXPECT_EQ(picture->GetPixel(x, 4).r == picture->GetPixel(x, 4).b, !handle) << x;
  }
}

TEST_F(PictureTest, NeedsAFrame) {
  view_->SetFrame({});
  EXPECT_EQ(PaintView(*view_), nullptr);
  // Left equals right, so the frame has no width.
  view_->SetFrame(ViewFrame{5, 5, 5, 8});
  EXPECT_EQ(PaintView(*view_), nullptr);
  view_->SetFrame(ViewFrame{0, 0, 20, 10});
  // The frame is valid again, so here the null comes from the bitmap that fails.
  MakeFail(Fault::kBitmap);
  EXPECT_EQ(PaintView(*view_), nullptr);
}

}  // namespace
}  // namespace host
