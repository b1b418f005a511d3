// A wall 1000 cm in front of a camera that sees 2000 x 1000 cm of it in 200 x 100 pixels, and
// nothing nearer than 600 cm. Colours are not encoded. Each test ends with no host object left.
#pragma once

#include <gtest/gtest.h>

#include <functional>

#include "host/driver/session.h"
#include "host/loop/parallel.h"
#include "host/plugins/registration.h"
#include "host/render/render.h"
#include "host/scene/light.h"
#include "host/system/faults.h"
#include "host/viewport/view.h"

namespace host {

// GoogleTest finds these printers by the namespace of the type. The conversion to int matters
// because bytes would be printed as characters.
inline void PrintTo(const Rgb8& colour, std::ostream* out) {
  *out << int{colour.r} << ' ' << int{colour.g} << ' ' << int{colour.b};
}
inline void PrintTo(const PixelRegion& region, std::ostream* out) {
  *out << region.left << ',' << region.top << " to " << region.right << ',' << region.bottom;
}

// Red in the top left quarter, green in the top right one, blue in the bottom half.
class Flag : public ShaderData {
 public:
  static constexpr std::int32_t kType = 1900201;

  // Notes its call even when it is set to fail, so tests can check that init and free come in
  // pairs.
  InitRenderResult InitRender(BaseShader&, const InitRenderStruct&) override {
    calls += "init ";
    return init_result;
  }
  void FreeRender(BaseShader&) override { calls += "free "; }
  // The coordinate y runs downwards, so values above 0.5 are the bottom half.
  Vector Output(const BaseShader&, const ChannelData& sample) const override {
    if (watch) watch(sample);
    return sample.p.y > 0.5   ? Vector(0, 0, 1)
           : sample.p.x < 0.5 ? Vector(1, 0, 0)
                              : Vector(0, 1, 0);
  }
  std::optional<ImageSize> GetGLImageSize(const BaseShader&, BaseDocument*, std::int32_t,
                                          bool) const override {
    return ImageSize{128, 64};
  }

  InitRenderResult init_result = InitRenderResult::kOk;
  std::function<void(const ChannelData&)> watch;
  std::string calls;
};

// The bounding box of the pixels that pass the test, which must fill it.
inline PixelRegion RectangleOf(const BaseBitmap& picture, const std::function<bool(Rgb8)>& test) {
  // Starts turned inside out, so that the first matching pixel sets all four sides.
  PixelRegion box = {picture.GetWidth(), picture.GetHeight(), -1, -1};
  int count = 0;
  for (int y = 0; y < picture.GetHeight(); ++y) {
    for (int x = 0; x < picture.GetWidth(); ++x) {
      if (!test(picture.GetPixel(x, y))) continue;
      // Rows are visited from top to bottom, so the latest matching row is the bottom and needs no
      // maximum.
      box = {std::min(box.left, x), std::min(box.top, y), std::max(box.right, x), y};
      ++count;
    }
  }
  // Without a match the box would still be inside out; callers compare with an empty region
  // instead.
  if (count == 0) return {};
  // The sides are inclusive. A box from 50 to 149 and from 25 to 74 has to hold 100 * 50 = 5000
  // matches; a hole or a stray pixel breaks the equality.
  EXPECT_EQ(count, box.Width() * (box.bottom - box.top + 1)) << "not a full rectangle";
  return box;
}

inline bool IsLit(Rgb8 pixel) {
  return pixel != Rgb8{};
}
inline bool IsDark(Rgb8 pixel) {
  return pixel == Rgb8{};
}

class RenderTest : public ::testing::Test {
 protected:
  // What a spot of 1 x 0.5 cm at 1 cm lights.
  static constexpr PixelRegion kPicture = {50, 25, 149, 74};

  RenderTest() {
    RegisterShaderPlugin({.id = Flag::kType, .allocate = [] { return std::make_unique<Flag>(); }});
    document_->Data().SetData(DOCUMENT_COLOR_MANAGEMENT, 0);
    // Camera, wall and everything the helpers add hang below this one object, so a test can move
    // or turn the whole scene without changing the picture.
    root_ = document_->InsertObject(BaseObject::Alloc(Onull));
    camera_ = root_->InsertLast(BaseObject::Alloc(Ocamera));
    camera_->SetParameter(CAMERA_FOCUS, 18.0);
    // Hides slides and plates close to the camera, while they still filter or block the light.
    camera_->SetParameter(CAMERA_NEAR_CLIPPING, true);
    camera_->SetParameter(CAMERA_NEAR_DISTANCE, 600.0);
    document_->GetRenderBaseDraw()->SetSceneCamera(camera_);
    document_->GetActiveRenderData()->SetParameter(RDATA_XRES, 200);
    document_->GetActiveRenderData()->SetParameter(RDATA_YRES, 100);
    // Larger than the 2000 x 1000 cm in view, so its edges never show.
    wall_ = AddPlate({0, 0, 1000}, 3000, 3000);
    wall_->SetParameter(ID_BASEOBJECT_USECOLOR, kColourAlways);
    // On a white surface a pixel shows the light that arrives there.
    wall_->SetParameter(ID_BASEOBJECT_COLOR, Vector(1));
  }
  ~RenderTest() override {
    SetWorkerCount(0);
    // The document and the picture have to go before the session ends, because End returns what is
    // still alive and the map must be empty.
    document_.reset();
    picture_.reset();
    EXPECT_EQ(session_.End(), (std::map<std::string, int>{}));
  }

  // Square to Z, with v downwards.
  BaseObject* AddPlate(const Vector& middle, double width, double height) {
    Owned<PolygonObject> plate = PolygonObject::Alloc(4, 1);
    const double x = width / 2;
    const double y = height / 2;
    // The corners run from the top left to the top right and on around the plate. The texture
    // coordinates below follow the same order, which puts the top left of a picture at the top
    // left of the plate.
    const Vector corners[] = {{-x, y, 0}, {x, y, 0}, {x, -y, 0}, {-x, -y, 0}};
    std::ranges::copy(corners, plate->GetPointW());
    plate->GetPolygonW()[0] = {0, 1, 2, 3};
    Owned<UVWTag> uvw = UVWTag::Alloc(1);
    uvw->Coordinates()[0] = {{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}};
    plate->InsertTag(std::move(uvw));
    plate->SetRelPos(middle);
    return root_->InsertLast(std::move(plate));
  }

  BaseObject* AddSpot(double width = 1, double height = 0.5) {
    BaseObject* spot = root_->InsertLast(BaseObject::Alloc(Olight));
    spot->SetParameter(LIGHT_TYPE, LIGHT_TYPE_RECTANGULAR_SPOT);
    spot->SetParameter(LIGHT_SHADOWTYPE, LIGHT_SHADOW_HARD);
    // At a distance of 1 the beam is `width` wide, so half the angle has the tangent width / 2.
    // The defaults give 1000 x 500 cm on the wall, which is 100 x 50 pixels, the region kPicture;
    // a width of 3 covers more than the whole view.
    spot->SetParameter(LIGHT_OUTER_ANGLE, 2 * std::atan(width / 2));
    spot->SetParameter(LIGHT_ASPECT, height / width);
    return spot;
  }

  // Only that channel is on, fed by a Flag that becomes `flag_`.
  BaseMaterial* AddFlagMaterial(MaterialChannel channel, MaterialParameters slot) {
    BaseMaterial* material = document_->InsertMaterial(BaseMaterial::Alloc(Mmaterial));
    // A lit colour would otherwise add to the channel under test.
    material->SetChannelState(CHANNEL_COLOR, false);
    material->SetChannelState(channel, true);
    BaseShader* shader = material->InsertShader(BaseShader::Alloc(Flag::kType));
    material->SetParameter(slot, BaseLink(shader));
    // The shader's node owns the Flag, so the pointer is good only as long as the document, and a
    // second call makes it point to the newer one.
    flag_ = static_cast<Flag*>(shader->GetNodeData());
    return material;
  }

  static BaseTag* Cover(BaseObject* object, const BaseMaterial* material) {
    BaseTag* tag = object->MakeTag(Ttexture);
    tag->SetParameter(TEXTURETAG_MATERIAL, BaseLink(material));
    return tag;
  }

  // A spot behind a slide that it fills.
  BaseObject* AddProjector() {
    // The plate is as large as the beam at 1 cm, so the slide ends exactly where the light does.
    Cover(AddPlate({0, 0, 1}, 1, 0.5),
          AddFlagMaterial(CHANNEL_TRANSPARENCY, MATERIAL_TRANSPARENCY_SHADER));
    return AddSpot();
  }

  RenderResult Render(const RenderOptions& options = {}) {
    return RenderDocument(*document_, settings_, *picture_, options);
  }
  const BaseBitmap& Rendered() {
    EXPECT_EQ(Render(), RenderResult::kOk);
    return *picture_;
  }

  // The session comes first because the members after it are host objects: they are made once it
  // runs and would be destroyed before it.
  Session session_;
  Owned<BaseDocument> document_ = BaseDocument::Alloc();
  BaseContainer settings_;
  std::unique_ptr<BaseBitmap> picture_ = BaseBitmap::Alloc(200, 100);
  BaseObject* root_;
  BaseObject* camera_;
  BaseObject* wall_;
  Flag* flag_ = nullptr;
};

}  // namespace host
