// The renderer and the ray collider beside bare Embree, on a wavy wall of 100,000 triangles.
#include <benchmark/benchmark.h>

#include <cmath>
#include <random>

#include "host/loop/parallel.h"
#include "host/plugins/registration.h"
#include "host/render/embree.h"
#include "host/render/ray_collider.h"
#include "host/render/render.h"
#include "host/scene/light.h"
#include "host/viewport/view.h"

namespace host {
namespace {

// Compares the host's rendering and ray casting with the same work done directly in Embree.
// MakeWall supplies the mesh for both sides. Render sets up four spots with slides in a document
// and renders it, while RenderYardstick traces the camera and shadow rays itself through BareScene
// and calls the Grid shader. The two nearest-hit benchmarks send the same rays through CastRays.
// Positions, throw ratio and picture size are shared constants, but the yardstick also repeats the
// camera and slide geometry in its formulas, which must follow any change to the document.
constexpr int kColumns = 250;
constexpr int kRows = 200;
constexpr int kWidth = 1280;
constexpr int kHeight = 720;
// The camera is at the origin. Each spot lights a good third of what it sees, through a square
// slide of 1 cm at 1.5 cm.
constexpr Vector kSpots[] = {{-200, 60, 0}, {-70, -60, 0}, {70, 60, 0}, {200, -60, 0}};
constexpr double kThrowRatio = 1.5;
constexpr std::int32_t kGridShader = 1900001;

class Grid : public ShaderData {
 public:
  // Gives 0.4 on a grid line and 0.1 away from it, with 20 cells across the slide. A line fades
  // out over the sample's extent: at 0.0505 with extent 0.001 the distance is 0.01 cells of 0.02,
  // so the result is 0.1 + 0.3 * 0.5 = 0.25.
  Vector Output(const BaseShader&, const ChannelData& sample) const override {
    const auto line = [](double at, double extent) {
      return std::fmax(0, 1 - std::abs(at * 20 - std::round(at * 20)) / (20 * extent));
    };
    return Vector(0.1 +
                  0.3 * std::fmax(line(sample.p.x, sample.d.x), line(sample.p.y, sample.d.y)));
  }
};

Owned<PolygonObject> MakeWall() {
  Owned<PolygonObject> wall = PolygonObject::Alloc((kColumns + 1) * (kRows + 1), kColumns * kRows);
  for (int row = 0; row <= kRows; ++row) {
    for (int column = 0; column <= kColumns; ++column) {
      const int point = row * (kColumns + 1) + column;
      wall->GetPointW()[point] = {column * 4.4 - 550, row * 3.2 - 320,
                                  1000 + 30 * std::sin(column * 0.3) * std::sin(row * 0.2)};
      // The last row and column add points but start no quad, as there is nothing beyond them to
      // join.
      if (row == kRows || column == kColumns) continue;
      wall->GetPolygonW()[row * kColumns + column] = {point, point + 1, point + kColumns + 2,
                                                      point + kColumns + 1};
    }
  }
  return wall;
}

void AddProjector(BaseDocument& document, const Vector& position, const BaseMaterial& material) {
  BaseObject* spot = document.InsertObject(BaseObject::Alloc(Olight));
  spot->SetRelPos(position);
  spot->SetParameter(LIGHT_TYPE, LIGHT_TYPE_RECTANGULAR_SPOT);
  spot->SetParameter(LIGHT_SHADOWTYPE, LIGHT_SHADOW_HARD);
  // Twice the angle whose tangent is 0.5 / 1.5, about 36.9 degrees, so the beam just spans the
  // slide's width.
  spot->SetParameter(LIGHT_OUTER_ANGLE, 2 * std::atan(0.5 / kThrowRatio));
  Owned<PolygonObject> slide = PolygonObject::Alloc(4, 1);
  Owned<UVWTag> uvw = UVWTag::Alloc(1);
  uvw->Coordinates()[0] = {{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}};
  const Vector corners[] = {{-0.5, 0.5, 0}, {0.5, 0.5, 0}, {0.5, -0.5, 0}, {-0.5, -0.5, 0}};
  std::ranges::copy(corners, slide->GetPointW());
  slide->GetPolygonW()[0] = {0, 1, 2, 3};
  // Relative to the spot, because the slide becomes its child below.
  slide->SetRelPos({0, 0, kThrowRatio});
  slide->InsertTag(std::move(uvw));
  slide->MakeTag(Ttexture)->SetParameter(TEXTURETAG_MATERIAL, BaseLink(&material));
  spot->InsertLast(std::move(slide));
}

// Embree with its default settings.
class BareScene {
 public:
  explicit BareScene(const PolygonObject& mesh) : scene_(rtcNewScene(Device())) {
    const RTCGeometry geometry = rtcNewGeometry(Device(), RTC_GEOMETRY_TYPE_TRIANGLE);
    auto* point = static_cast<float*>(rtcSetNewGeometryBuffer(
        geometry, RTC_BUFFER_TYPE_VERTEX, 0, RTC_FORMAT_FLOAT3, 12, mesh.GetPointCount()));
    for (const Vector& each : std::span(mesh.GetPointR(), mesh.GetPointCount())) {
      for (int axis = 0; axis < 3; ++axis) *point++ = static_cast<float>(each[axis]);
    }
    auto* index = static_cast<std::int32_t*>(rtcSetNewGeometryBuffer(
        geometry, RTC_BUFFER_TYPE_INDEX, 0, RTC_FORMAT_UINT3, 12, 2 * mesh.GetPolygonCount()));
    for (const auto [a, b, c, d] : std::span(mesh.GetPolygonR(), mesh.GetPolygonCount())) {
      // Splits the quad into the triangles a, b, c and a, c, d, hence twice as many triangles as
      // polygons in the buffer.
      for (const std::int32_t corner : {a, b, c, a, c, d}) *index++ = corner;
    }
    rtcCommitGeometry(geometry);
    rtcAttachGeometry(scene_, geometry);
    // The scene holds its own reference after attaching, so the geometry lives on until the scene
    // is released.
    rtcReleaseGeometry(geometry);
    rtcCommitScene(scene_);
  }
  ~BareScene() { rtcReleaseScene(scene_); }
  BareScene(const BareScene&) = delete;
  BareScene& operator=(const BareScene&) = delete;

  // Infinite for a miss.
  double Distance(const Ray& ray) const {
    RayContext context;
    // Embree expects the geometry id to be invalid before the query.
    RTCRayHit traced = {ToEmbree(ray, INFINITY), {.geomID = RTC_INVALID_GEOMETRY_ID}};
    FindNearestHit(scene_, context, nullptr, traced);
    // Measured in lengths of the ray's direction; Embree leaves the infinite start value in place
    // on a miss.
    return traced.ray.tfar;
  }
  // Up to just before the end of the direction.
  bool IsBlocked(const Ray& ray) const {
    RayContext context;
    // The direction ends on the lit surface itself, at length 1. Stopping just short keeps that
    // surface from counting as its own obstacle.
    RTCRay traced = ToEmbree(ray, 0.99999f);
    FindAnyHit(scene_, context, nullptr, traced);
    // Embree marks a blocked ray by setting its far end to minus infinity.
    return traced.tfar < 0;
  }

 private:
  static RTCDevice Device() {
    static const RTCDevice device = rtcNewDevice(nullptr);
    return device;
  }
  static RTCRay ToEmbree(const Ray& ray, float length) {
    const auto& [o, d] = ray;
    return {float(o.x), float(o.y), float(o.z), 0,      float(d.x),
            float(d.y), float(d.z), 0,          length, ~0u};
  }

  RTCScene scene_;
};

void Render(benchmark::State& state) {
  RegisterShaderPlugin({.id = kGridShader, .allocate = [] { return std::make_unique<Grid>(); }});
  {
    const Owned<BaseDocument> document = BaseDocument::Alloc();
    document->GetRenderBaseDraw()->GetEditorCamera().SetMl({});
    document->InsertObject(MakeWall());
    BaseMaterial& slide = *document->InsertMaterial(BaseMaterial::Alloc(Mmaterial));
    slide.SetChannelState(CHANNEL_TRANSPARENCY, true);
    slide.SetParameter(MATERIAL_TRANSPARENCY_SHADER,
                       BaseLink(slide.InsertShader(BaseShader::Alloc(kGridShader))));
    for (const Vector& spot : kSpots) AddProjector(*document, spot, slide);
    const auto picture = BaseBitmap::Alloc(kWidth, kHeight);
    // One worker, to match the yardstick's single-threaded loop.
    SetWorkerCount(1);
    for (auto _ : state) {
      if (RenderDocument(*document, BaseContainer(), *picture) != RenderResult::kOk) {
        state.SkipWithError("the render failed");
      }
    }
    SetWorkerCount(0);
  }
  // Comes after the inner scope, so the document and its grid shader are gone before the
  // registration is.
  ForgetRegistrations();
  state.counters["allowed"] = 2;
}
BENCHMARK(Render)->Name("host/render");

void RenderYardstick(benchmark::State& state) {
  const Owned<PolygonObject> wall = MakeWall();
  const Owned<BaseShader> node = BaseShader::Alloc(Xcolor);
  const Grid grid;
  const ShaderData* shader = &grid;
  // Hides the pointer's target from the compiler, so the shader is reached through a virtual call
  // and not inlined.
  benchmark::DoNotOptimize(shader);
  for (auto _ : state) {
    // Built inside the loop, so the yardstick also pays for Embree's search tree in every round.
    const BareScene scene(*wall);
    for (int pixel = 0; pixel < kWidth * kHeight; ++pixel) {
      // A ray through the pixel's centre, with row 0 at the top. Both axes are divided by the
      // width to keep pixels square: pixel 0 gives x = -0.4996 and y = 0.2809.
      const Ray ray = {{},
                       {(pixel % kWidth + 0.5) / kWidth - 0.5,
                        (kHeight / 2 - pixel / kWidth - 0.5) / kWidth, 1}};
      const double depth = scene.Distance(ray);
      if (std::isinf(depth)) continue;
      for (const Vector& spot : kSpots) {
        const Vector way = ray.At(depth) - spot;
        // Projects the wall point back onto the slide. At a depth of 1000, a point 200 to the left
        // of the spot gives 0.5 - 200 * 0.0015 = 0.2. Here v runs upwards and on the slide
        // downwards, which the symmetric grid does not show.
        const Vector uv = Vector(0.5) + way * (kThrowRatio / way.z);
        // The bounds come first, so a shadow ray is traced just for points inside the slide's
        // square.
        if (uv.x < 0 || uv.x > 1 || uv.y < 0 || uv.y > 1 || scene.IsBlocked({spot, way})) continue;
        benchmark::DoNotOptimize(shader->Output(*node, {.p = uv, .d = Vector(0.001)}));
      }
    }
  }
}
BENCHMARK(RenderYardstick)->Name("host/render/yardstick");

template <class Cast>
void CastRays(benchmark::State& state, const Cast& cast) {
  // A fixed seed gives the collider and the yardstick identical rays.
  std::mt19937 random(1);
  std::uniform_real_distribution<double> across(-300, 300);
  std::vector<Ray> rays;
  for (int i = 0; i < 30000; ++i) {
    rays.push_back({{across(random), across(random), 0},
                    Normalized({across(random) / 2, across(random) / 8, 1000})});
  }
  for (auto _ : state) {
    for (const Ray& ray : rays) benchmark::DoNotOptimize(cast(ray));
  }
}

void NearestHit(benchmark::State& state) {
  const auto collider = GeRayCollider::Alloc();
  if (!collider->Init(*MakeWall())) return state.SkipWithError("no collider");
  CastRays(state, [&](const Ray& ray) { return collider->FindNearest(ray, 1e20); });
  state.counters["allowed"] = 1.5;
}
BENCHMARK(NearestHit)->Name("host/nearest_hit");

void NearestHitYardstick(benchmark::State& state) {
  // The constructor copies points and indices into Embree's buffers, so the temporary wall may go
  // before the casts begin.
  const BareScene scene(*MakeWall());
  CastRays(state, [&](const Ray& ray) { return scene.Distance(ray); });
}
BENCHMARK(NearestHitYardstick)->Name("host/nearest_hit/yardstick");

}  // namespace
}  // namespace host
