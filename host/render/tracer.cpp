#include "host/render/tracer.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace host {
namespace {

constexpr double kEndless = std::numeric_limits<double>::infinity();
// Surfaces closer to each other than this, in cm, are one surface to a shadow ray.
constexpr double kSameSurface = 1e-6;
// The camera's light is dimmed to these where it would burn out projected pictures.
constexpr double kDimmed = 0.2;
constexpr double kDimmedInViews = 0.1;

// Views are lit from over the viewer's left shoulder (camera space). The light wraps around, so
// that faces turned away from it keep their shape.
constexpr Vector kToModellingLight = {-0.35, 0.55, -1};
constexpr double kAmbient = 0.3;
constexpr double kWrap = 0.45;

// A point on a triangle, with the piece of the triangle that one pixel covers.
struct Patch {
  const Triangle& triangle;
  Vector position;
  Vector across;  // to the same point of the next pixel in x
  Vector down;    // and in y
};

// The patch that rays along `direction` cut from the triangle, when the rays of the neighbouring
// pixels pass `position` at these two offsets.
Patch PatchOn(const Triangle& triangle, const Vector& position, const Vector& direction,
              const Vector& across, const Vector& down) {
  const Vector slide = direction * (1 / Dot(direction, triangle.normal));
  return {triangle, position, across - slide * Dot(across, triangle.normal),
          down - slide * Dot(down, triangle.normal)};
}

// The extent in u and v of a pixel with these two UV steps.
Vector Extent(const Vector& across, const Vector& down) {
  return {std::sqrt(across.x * across.x + down.x * down.x),
          std::sqrt(across.y * across.y + down.y * down.y), 0};
}

// Interpolates values given at a triangle's corners.
class Interpolator {
 public:
  Interpolator(const Patch& patch, const TriangleSoup& soup) {
    const auto [a, b, c] = patch.triangle.points;
    const Vector to_b = soup.points[b] - soup.points[a];
    const Vector to_c = soup.points[c] - soup.points[a];
    const Vector& normal = patch.triangle.normal;
    const Vector scaled_normal = normal * (1 / Dot(Cross(to_b, to_c), normal));
    towards_b_ = Cross(to_c, scaled_normal);
    towards_c_ = Cross(scaled_normal, to_b);
    // Single precision chose the triangle, so the exact point may lie just outside it. Keeping it
    // inside stops a texture from wrapping around at its edge.
    constexpr double kMargin = 1e-12;
    const Vector from_a = patch.position - soup.points[a];
    of_b_ = std::clamp(Dot(from_a, towards_b_), kMargin, 1 - 2 * kMargin);
    of_c_ = std::clamp(Dot(from_a, towards_c_), kMargin / 2, 1 - kMargin - of_b_);
  }

  Vector ValueOf(const std::array<Vector, 3>& corners) const {
    return corners[0] + (corners[1] - corners[0]) * of_b_ + (corners[2] - corners[0]) * of_c_;
  }
  Vector ChangeOf(const std::array<Vector, 3>& corners, const Vector& offset) const {
    return (corners[1] - corners[0]) * Dot(offset, towards_b_) +
           (corners[2] - corners[0]) * Dot(offset, towards_c_);
  }

 private:
  Vector towards_b_;  // the gradients of the two weights
  Vector towards_c_;
  double of_b_;
  double of_c_;
};

// The light and the colours at one point that the camera sees.
class PointShader {
 public:
  PointShader(const RenderScene& scene, const Ray& ray, const Patch& patch, double pixel_size)
      : scene_(scene),
        soup_(scene.Triangles().Soup()),
        mesh_(scene.MeshOf(patch.triangle)),
        patch_(patch),
        eye_(ray.origin),
        pixel_size_(pixel_size),
        front_(patch.triangle.normal * (Dot(patch.triangle.normal, ray.direction) > 0 ? -1 : 1)),
        normal_(SoftNormal()) {}

  // Unit length, on the viewer's side.
  const Vector& Normal() const { return normal_; }

  Vector Shade(double camera_light) {
    Vector light(camera_light);
    for (const Light& each : scene_.Lights()) light += LightFrom(each);

    const SurfaceShading& surface = *mesh_.surfaces[patch_.triangle.polygon];
    const auto locate = [this] { return LocateByUvw(patch_, eye_, pixel_size_); };
    Vector colour = light == Vector() ? light : Scaled(light, surface.colour.At(locate));
    if (surface.luminance) colour += surface.luminance->At(locate);
    for (const MappedPicture& picture : mesh_.pictures) colour += LuminanceOf(picture);
    return colour;
  }

 private:
  Vector SoftNormal() const {
    if (mesh_.soft_normals.empty()) return front_;
    const auto& [a, b, c, d] = mesh_.soft_normals[patch_.triangle.polygon];
    const Vector soft =
        Normalized(Interpolator(patch_, soup_).ValueOf(patch_.triangle.Pick(a, b, c, d)));
    const double side = Dot(soft, front_);
    return side > 0 ? soft : side < 0 ? -soft : front_;
  }

  // The result points at `volume_`, so it is valid until the next call.
  ChannelData Locate(const Patch& patch, const Vector& ray_start, double pixel_size) {
    const SceneMesh& mesh = scene_.MeshOf(patch.triangle);
    volume_.ray_start = ray_start;
    volume_.hit = patch.position;
    volume_.object = mesh.object;
    volume_.polygon = patch.triangle.polygon;
    volume_.points = mesh.points;
    volume_.polygons = mesh.polygons;
    volume_.pixel_size = pixel_size;
    return {.n = &patch == &patch_ ? normal_ : patch.triangle.normal, .vd = &volume_};
  }

  ChannelData LocateByUvw(const Patch& patch, const Vector& ray_start, double pixel_size) {
    ChannelData sample = Locate(patch, ray_start, pixel_size);
    const std::span<const UVWStruct> uvw = scene_.MeshOf(patch.triangle).uvw;
    if (patch.triangle.polygon >= std::ssize(uvw)) return sample;
    const auto& [a, b, c, d] = uvw[patch.triangle.polygon];
    const std::array<Vector, 3> corners = patch.triangle.Pick(a, b, c, d);
    const Interpolator interpolator(patch, soup_);
    sample.p = interpolator.ValueOf(corners);
    sample.d = Extent(interpolator.ChangeOf(corners, patch.across),
                      interpolator.ChangeOf(corners, patch.down));
    return sample;
  }

  ChannelData LocateInCone(const PictureCone& cone, const Vector& uv) {
    ChannelData sample = Locate(patch_, eye_, pixel_size_);
    sample.p = uv;
    sample.d = Extent(cone.UvAt(patch_.position + patch_.across) - uv,
                      cone.UvAt(patch_.position + patch_.down) - uv);
    return sample;
  }

  Vector LuminanceOf(const MappedPicture& picture) {
    const std::optional<Vector> uv = picture.cone.Find(patch_.position);
    if (!uv || (picture.restriction && !picture.restriction->IsSelected(patch_.triangle.polygon))) {
      return {};
    }
    return picture.luminance.At([&] { return LocateInCone(picture.cone, *uv); });
  }

  Vector LightFrom(const Light& light) {
    if (light.excluded[patch_.triangle.mesh]) return {};
    Ray to_light = {patch_.position, -light.direction};
    double distance = kEndless;
    std::optional<Vector> uv;
    if (light.cone) {
      uv = light.cone->Find(patch_.position);
      if (!uv) return {};
      const Vector way = light.position - patch_.position;
      distance = Length(way);
      to_light.direction = way * (1 / distance);
    }
    const double cosine = Dot(normal_, to_light.direction);
    if (!(cosine > 0 && Dot(front_, to_light.direction) > 0)) return {};

    Vector colour = light.colour * cosine;
    if (light.casts_shadows) colour = Scaled(colour, Transmission(light, to_light, distance));
    if (light.gobo == nullptr || colour == Vector()) return colour;
    return Scaled(colour, light.gobo->Sample(LocateInCone(*light.cone, *uv)));
  }

  // How much of the light arrives: nothing behind an opaque surface, else the product of the
  // transparent ones on the way.
  Vector Transmission(const Light& light, const Ray& to_light, double distance) {
    thread_local std::vector<TriangleHit> reused;
    std::vector<TriangleHit>& filters = reused;
    filters.clear();
    const auto blocks = [&](const Triangle& triangle) {
      const SceneMesh& mesh = scene_.MeshOf(triangle);
      if (!mesh.casts_shadows || light.excluded[triangle.mesh]) return false;
      const double away = triangle.DistanceAlong(to_light);
      // Neither the lit surface itself nor one that the light lies on, such as the floor below a
      // new projector, blocks the light.
      if (!(away > kSameSurface && distance - away > kSameSurface)) return false;
      if (!mesh.surfaces[triangle.polygon]->transparency) return true;
      // A ray through an edge meets both of its triangles.
      const bool known = std::ranges::any_of(filters, [&](const TriangleHit& filter) {
        return filter.triangle->mesh == triangle.mesh &&
               std::abs(filter.distance - away) <= kSameSurface;
      });
      if (!known) filters.push_back({&triangle, away});
      return false;
    };
    // A spot's ray starts at the spot, so that it is most precise where it passes the tiny slide.
    // It ends just short of the lit point, whose own triangle would only be rejected.
    constexpr double kJustShort = 1 - 1e-5;
    const Ray ray = light.cone ? Ray{light.position, -to_light.direction} : to_light;
    if (scene_.Triangles().FindAny(ray, {0, distance * kJustShort}, blocks)) return {};

    Vector passed(1);
    for (const TriangleHit& filter : filters) {
      passed = Scaled(passed, FilterColour(filter, to_light, 1 - filter.distance / distance, ray));
    }
    return passed;
  }

  // `shrink` is the size of the pixel's bundle of shadow rays at the filter, relative to here.
  Vector FilterColour(const TriangleHit& filter, const Ray& to_light, double shrink,
                      const Ray& ray) {
    const Triangle& triangle = *filter.triangle;
    return scene_.MeshOf(triangle).surfaces[triangle.polygon]->transparency->At([&] {
      const Patch patch = PatchOn(triangle, to_light.At(filter.distance), to_light.direction,
                                  patch_.across * shrink, patch_.down * shrink);
      return LocateByUvw(patch, ray.origin, pixel_size_ * shrink);
    });
  }

  const RenderScene& scene_;
  const TriangleSoup& soup_;
  const SceneMesh& mesh_;
  const Patch& patch_;
  Vector eye_;
  double pixel_size_;
  Vector front_;  // the triangle's unit normal on the viewer's side
  Vector normal_;
  VolumeData volume_;
};

Ray StepBetween(const Ray& from, const Ray& to) {
  return {to.origin - from.origin, to.direction - from.direction};
}

double CameraLightOf(const RenderScene& scene, Audience audience) {
  if (scene.Lights().empty() && !scene.HasMappedPictures()) return 1;
  if (audience == Audience::kEditor) return kDimmedInViews;
  return scene.Lights().empty() ? kDimmed : 0;
}

}  // namespace

Tracer::Tracer(const RenderScene& scene, const Projection& projection, double nearest,
               Audience audience)
    : scene_(scene),
      projection_(projection),
      nearest_(nearest),
      step_x_(StepBetween(projection.RayThrough(0, 0), projection.RayThrough(1, 0))),
      step_y_(StepBetween(projection.RayThrough(0, 0), projection.RayThrough(0, 1))),
      camera_light_(CameraLightOf(scene, audience)) {
  if (audience == Audience::kEditor) {
    to_modelling_light_ = Normalized(TransformDirection(projection.Camera(), kToModellingLight));
  }
}

std::optional<Sighting> Tracer::Look(double x, double y) const {
  const Ray ray = projection_.RayThrough(x, y);
  const std::optional<TriangleHit> hit = scene_.Triangles().FindNearest(ray, {nearest_, kEndless});
  if (!hit) return std::nullopt;
  return Sighting{ray, *hit};
}

Vector Tracer::Shade(const Sighting& sighting) const {
  const auto& [ray, hit] = sighting;
  const Patch patch = PatchOn(*hit.triangle, sighting.Position(), ray.direction,
                              step_x_.At(hit.distance), step_y_.At(hit.distance));
  PointShader shader(scene_, ray, patch, projection_.PixelSize(hit.distance));
  return shader.Shade(CameraLightOn(shader.Normal(), ray));
}

double Tracer::CameraLightOn(const Vector& normal, const Ray& ray) const {
  if (camera_light_ == 0) return 0;
  if (!to_modelling_light_) {
    return camera_light_ * std::max(-Dot(normal, ray.direction) / Length(ray.direction), 0.0);
  }
  const double facing = std::max((Dot(normal, *to_modelling_light_) + kWrap) / (1 + kWrap), 0.0);
  const double perceived = kAmbient + (1 - kAmbient) * facing;
  return camera_light_ * perceived * perceived;
}

}  // namespace host
