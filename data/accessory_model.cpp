/*
 * Assembles accessory meshes from slabs that are placed on the sides of a box. The origin is the
 * lens mount in the body's front plane: frames and accessories shift their box by the mount
 * offset, while the ring sits on the origin itself.
 */
#include "data/accessory_model.h"

#include <algorithm>

#include "data/slabs.h"

namespace kavel {

ModelMesh BuildFrame(const BodyShape& body, double pitch, bool full) {
  // Fits a rail below and above the body within one pitch, with at least 0.004 to spare. For
  // height 0.3, pitch 0.36 gives 0.028, and pitch 0.4 gives the cap of 0.04. `rail` is positive
  // only if the pitch exceeds the height by more than 0.016.
  const double post = std::min(0.04, (pitch - body.height) / 2 - 0.002);
  const double rail = post - 0.006;
  // Three posts' thickness leaves half a post of clearance between the body and the posts on each
  // side.
  const double width = body.width + 3 * post, depth = body.depth + 3 * post;
  // The body rests on the bottom rails.
  SlabModel frame(
      {-body.mount_x, -body.mount_y + (pitch - body.height) / 2 - post, -body.depth / 2},
      {width, pitch, depth});
  const double x = (width - post) / 2, y = (pitch - post) / 2, z = (depth - post) / 2;
  // Rails end inside their posts.
  const auto bar = [&](Side side, double right, double up, double thickness, double inset,
                       double length) {
    // `length` is the frame's full size along the bar. The bar ends `inset` short of both outer
    // planes.
    frame.Add(side, {.x = right,
                     .y = up,
                     .width = thickness,
                     .height = thickness,
                     .back = inset - length,
                     .front = -inset,
                     .corner = 0.005});
  };
  for (const double a : {-1, 1}) {
    for (const double b : {-1, 1}) {
      bar(Side::kTop, a * x, b * z, post, 0, pitch);
      // Posts come before this test, so a half frame still has all four at full height and lacks
      // just the top rails.
      if (b > 0 && !full) continue;
      bar(Side::kRight, a * z, b * y, rail, post - 0.002, width);
      bar(Side::kFront, a * x, b * y, rail, post - 0.002, depth);
    }
    // Two supports, as thick as the posts, whose upper faces meet the body's underside. They end
    // on the centre lines of the bottom side rails.
    bar(Side::kRight, a * (body.depth / 2 - 0.07), -y, post, post / 2, width);
  }
  return frame.Mesh();
}

ModelMesh BuildRing(double diameter) {
  SlabModel ring({}, {});
  // A corner radius of half the width turns the square slab into a disc.
  ring.Add(Side::kFront, {.width = diameter,
                          .height = diameter,
                          .back = -0.002,
                          .front = 0.015,
                          .corner = diameter / 2,
                          .edge = 0.004,
                          .rim = 0.006,
                          .hollow = 0.008});
  return ring.Mesh();
}

ModelMesh BuildAccessory(std::string_view type, const BodyShape& body) {
  // Slabs with the same type form one accessory, so "Mount" takes three entries. The weather cover
  // is also measured from the bottom plane: -body.height is the body's top, and the cover runs
  // from 0.015 above it to 0.03 below. Its `y` of 0.06 makes the overhang 0.135 at the front and
  // 0.015 at the back.
  const struct {
    std::string_view type;
    Side side;
    Slab slab;
  } parts[] = {
      // A plate between the feet, a pole to the ceiling or wall, and the pole's base.
      {"Mount",
       Side::kBottom,
       {.width = 0.6 * body.width, .height = 0.4 * body.depth, .back = -0.03, .front = 0.004}},
      {"Mount",
       Side::kBottom,
       {.width = 0.05, .height = 0.05, .back = 0, .front = 0.16, .corner = 0.025}},
      {"Mount",
       Side::kBottom,
       {.width = 0.14, .height = 0.14, .back = 0.155, .front = 0.163, .corner = 0.07}},
      // A roof that overhangs on all sides, most at the front.
      {"Weather cover",
       Side::kBottom,
       {.y = 0.06,
        .width = body.width + 0.03,
        .height = body.depth + 0.15,
        .back = -body.height - 0.015,
        .front = -body.height + 0.03,
        .corner = 0.02,
        .rim = 0.004,
        .hollow = 0.038}},
      {"Filter",
       Side::kLeft,
       {.width = 0.45 * body.depth,
        .height = 0.6 * body.height,
        .back = -0.02,
        .front = 0.03,
        .corner = 0.01,
        .edge = 0.004,
        .rim = 0.008,
        .hollow = 0.006}},
  };
  SlabModel model({-body.mount_x, -body.mount_y, -body.depth / 2},
                  {body.width, body.height, body.depth});
  for (const auto& part : parts) {
    if (part.type == type) model.Add(part.side, part.slab);
  }
  return model.Mesh();
}

}  // namespace kavel
