/*
 * Builds a projector body from slabs, given its measurements and a look from the table. The
 * constructor insets the casing from the bounding box and works out the wall that carries grilles
 * and sockets; Build then adds the parts to one model and returns its mesh. Depths count from the
 * plane of a side, negative towards the inside. Parts are sunk a little into what lies behind
 * them, so they join without gaps.
 */
#include "data/body_model.h"

#include <algorithm>

#include "data/slabs.h"

namespace kavel {

// A casing is a rounded block that a seam divides into two parts.
struct BodyLook {
  std::string_view name;
  Side side;      // the side from which the rounded corners are seen: top or front
  double corner;  // corner radius
  double edge;
  // With 0.7 seen from the top, the upper part takes 70% of the casing's height and the lower one
  // the rest.
  double seam;   // the seam's distance from that side, as a fraction of the block
  Swatch outer;  // colour of the part on that side of the seam
  Swatch inner;
  bool upright_blades;
  // Handles also widen the casing's side inset from 0.003 to 0.036.
  bool grips;
};

namespace {

constexpr BodyLook kLooks[] = {
    {"soft", Side::kTop, 0.045, 0.012, 0.7, Swatch::kShell, Swatch::kTrim, false, false},
    {"sleek", Side::kFront, 0.03, 0.01, 0.1, Swatch::kFace, Swatch::kShell, true, false},
    {"rugged", Side::kFront, 0.012, 0.006, 0.08, Swatch::kTrim, Swatch::kShell, false, true},
};

// The connector tray on the back, and its contents.
constexpr Slab kTray = {.width = 0.26, .height = 0.07};
// Positions count from the tray's centre, so |x| + width / 2 must stay below 0.13 and |y| + height
// / 2 below 0.035. The first socket reaches 0.108 + 0.008 = 0.116.
constexpr struct {
  double x, y, width, height;
  Swatch swatch = Swatch::kSocket;
  double corner = 0;
} kSockets[] = {
    {-0.108, 0.014, 0.016, 0.006},
    {-0.084, 0.014, 0.016, 0.006},
    {-0.056, 0.014, 0.016, 0.014},
    {-0.034, 0.014, 0.016, 0.014},
    {-0.096, -0.014, 0.034, 0.012},
    {-0.048, -0.014, 0.034, 0.012},
    {-0.006, 0.014, 0.014, 0.014, Swatch::kMetal, 0.005},
    {0.016, 0.014, 0.014, 0.014, Swatch::kMetal, 0.005},
    {-0.006, -0.014, 0.014, 0.014, Swatch::kMetal, 0.005},
    {0.016, -0.014, 0.014, 0.014, Swatch::kMetal, 0.005},
    {0.058, 0, 0.028, 0.022},
    {0.1, 0, 0.014, 0.024, Swatch::kSign},
};

constexpr double kBladeRise = 0.003;  // how far grilles protrude from the casing

class BodyBuilder {
 public:
  // Without handles the side inset equals the blades' rise, so the blades end flush with the
  // bounding box. The wall is the part above the seam if there is a lid, else the full casing
  // height. For the soft look and a body height of 0.3, the gap below is 0.021, the casing height
  // 0.277, the wall height 0.194 and the wall's centre 0.051 above the body's centre.
  BodyBuilder(const BodyShape& body, const BodyLook& look)
      : body_(body),
        look_(look),
        has_lid_(look.side == Side::kTop),
        gaps_{.before = 0.014,
              .behind = 0.008,
              .beside = look.grips ? 0.036 : kBladeRise,
              .above = has_lid_ ? 0.002 : 0,
              .below = std::clamp(0.07 * body.height, 0.01, 0.025)},
        width_(body.width - 2 * gaps_.beside),
        height_(body.height - gaps_.above - gaps_.below),
        depth_(body.depth - gaps_.before - gaps_.behind),
        wall_height_(has_lid_ ? look.seam * height_ : height_),
        wall_y_((body.height - wall_height_) / 2 - gaps_.above),
        model_({-body.mount_x, -body.mount_y, -body.depth / 2},
               {body.width, body.height, body.depth}) {}

  ModelMesh Build() {
    AddCasing();
    if (has_lid_) AddLid();
    AddFeet();
    AddFront();
    // The grille and the handles are symmetric about the middle of the depth, so both sides take
    // the same values.
    for (const Side side : {Side::kRight, Side::kLeft}) {
      AddGrille(side, gaps_.beside, 0, 0.4 * body_.depth);
      if (look_.grips) AddGrips(side);
    }
    AddBack();
    return model_.Mesh();
  }

 private:
  // The two parts have chamfers on opposite sides and a dark core between them.
  void AddCasing() {
    constexpr double kSeam = 0.004;
    // The casing's size across the seam: its height if the seam is seen from the top, else its
    // depth.
    const double length = has_lid_ ? height_ : depth_;
    const double outer_gap = has_lid_ ? gaps_.above : gaps_.before;
    const double inner_gap = has_lid_ ? gaps_.below : gaps_.behind;
    // `y` moves the part to the middle of the casing, since the insets at its two ends differ.
    Slab part{.y = (has_lid_ ? gaps_.before - gaps_.behind : gaps_.below - gaps_.above) / 2,
              .width = width_,
              .height = has_lid_ ? depth_ : height_,
              .back = -outer_gap - look_.seam * length,
              .front = -outer_gap,
              .swatch = look_.outer,
              .corner = look_.corner,
              .edge = look_.edge};
    model_.Add(look_.side, part);

    const Side other_side = has_lid_ ? Side::kBottom : Side::kBack;
    // The `y` axes of top and bottom run in opposite directions, so the same shift changes sign.
    // Front and back share theirs.
    if (has_lid_) part.y = -part.y;
    // Stops the inner part 0.004 short of the outer one, which leaves the groove of the seam.
    part.back = kSeam - inner_gap - (1 - look_.seam) * length;
    part.front = -inner_gap;
    part.swatch = look_.inner;
    model_.Add(other_side, part);

    part.width -= 0.006;
    part.height -= 0.006;
    // Set `front` before `back` changes, as both start from the inner part's end. The core reaches
    // 0.01 into the inner part and, past the groove, 0.006 into the outer one.
    part.front = part.back + 0.01;
    part.back -= 0.01;
    part.swatch = Swatch::kHole;
    part.edge = 0;
    model_.Add(other_side, part);
  }

  void AddLid() {
    // The margin of 0.05 at the left and right keeps the panel clear of the soft look's corner
    // radius of 0.045.
    model_.Add(Side::kTop, {.width = width_ - 0.1,
                            .height = depth_ - 0.12,
                            .back = -0.01,
                            .corner = 0.02,
                            .edge = 0.001});
  }

  void AddFeet() {
    for (const double x : {0.05 - width_ / 2, width_ / 2 - 0.05}) {
      for (const double y : {0.05 - depth_ / 2, depth_ / 2 - 0.05}) {
        // The back lies 0.005 inside the casing, so the foot bridges the gap below it.
        model_.Add(Side::kBottom, {.x = x,
                                   .y = y,
                                   .width = 0.04,
                                   .height = 0.04,
                                   .back = -gaps_.below - 0.005,
                                   .swatch = Swatch::kRubber,
                                   .corner = 0.005});
      }
    }
  }

  void AddFront() {
    const double collar = body_.opening + 0.016;
    Slab disc{.x = body_.mount_x,
              .y = body_.mount_y,
              .width = collar,
              .height = collar,
              .back = -gaps_.before - 0.01,
              .swatch = look_.outer,
              .corner = collar / 2,
              .edge = 0.003,
              .rim = 0.005,
              .hollow = 0.012};
    model_.Add(Side::kFront, disc);
    // The same slab becomes the dark disc in the collar. Its radius is 0.003 less than that of the
    // hollow, which is the collar's less the rim of 0.005.
    disc.width = disc.height = body_.opening;
    disc.back = -0.015;
    disc.front = -0.008;
    disc.swatch = Swatch::kHole;
    disc.corner = body_.opening / 2;
    disc.edge = disc.hollow = 0;
    model_.Add(Side::kFront, disc);

    const double end = width_ / 2 - look_.corner - 0.02;
    for (const double side : {-1, 1}) {
      // Both ends are distances from the centre towards `side`, so an off-centre lens gives
      // unequal grilles. With `end` 0.2, mount_x 0.05 and a collar of 0.1, the right one runs from
      // 0.12 to 0.2 and the left one from 0.02 to 0.2.
      const double begin = side * body_.mount_x + collar / 2 + 0.02;
      AddGrille(Side::kFront, gaps_.before, side * (begin + end) / 2, end - begin);
    }
    // A small strip that ends where the grille on that side ends, 0.02 above the casing's lower
    // edge.
    model_.Add(Side::kFront, {.x = end - 0.025,
                              .y = gaps_.below + 0.02 - body_.height / 2,
                              .width = 0.05,
                              .height = 0.006,
                              .back = -gaps_.before - 0.004,
                              .front = -gaps_.before + 0.001,
                              .swatch = Swatch::kSign});
  }

  void AddBack() {
    const double end = width_ / 2 - look_.corner - 0.01;
    Slab tray = kTray;
    // Puts the tray's outer edge at -end, the limit that the corner radius leaves.
    tray.x = kTray.width / 2 - end;
    tray.y = wall_y_;
    tray.back = -gaps_.behind - 0.004;
    tray.swatch = Swatch::kTrim;
    tray.corner = 0.005;
    tray.rim = 0.004;
    tray.hollow = 0.006;
    model_.Add(Side::kBack, tray);
    for (const auto& socket : kSockets) {
      // The values are positional, so they depend on the order of Slab's members.
      model_.Add(Side::kBack, {tray.x + socket.x, tray.y + socket.y, socket.width, socket.height,
                               -0.01, -0.003, socket.swatch, socket.corner});
    }
    // The grille takes what the tray leaves. With `end` 0.21 the tray covers -0.21 to 0.05 and the
    // grille 0.07 to 0.21.
    const double begin = kTray.width - end + 0.02;
    AddGrille(Side::kBack, gaps_.behind, (begin + end) / 2, end - begin);
  }

  // Adds blades over a dark plate, on a casing wall that lies `gap` behind the side's plane.
  // Skipped if it would be too narrow.
  void AddGrille(Side side, double gap, double x, double width) {
    if (width < 0.05) return;
    Slab plate{.x = x,
               .y = wall_y_,
               .width = width,
               .height = 0.6 * wall_height_,
               .back = -gap - 0.004,
               .front = -gap + 0.0015,
               .swatch = Swatch::kHole};
    model_.Add(side, plate);
    // The extent along which the blades are spaced: the width for upright blades, the height for
    // level ones.
    const double length = (look_.upright_blades ? plate.width : plate.height) - 0.004;
    // About one blade per 0.02, so a length of 0.15 gives 7.
    const int blades = std::clamp(static_cast<int>(length / 0.02), 3, 12);
    Slab blade = plate;
    blade.width -= 0.004;
    blade.height -= 0.004;
    blade.back = -gap - 0.002;
    blade.front = -gap + kBladeRise;
    blade.swatch = side == Side::kFront ? look_.outer : Swatch::kShell;
    (look_.upright_blades ? blade.width : blade.height) = 0.55 * length / blades;
    for (int i = 0; i < blades; ++i) {
      // Centres the blades in equal shares of the length. For 7 blades on 0.15 the first and last
      // lie 0.064 either side of the middle, and each is 0.0118 thick, 55% of its share.
      const double along = ((i + 0.5) / blades - 0.5) * length;
      (look_.upright_blades ? blade.x : blade.y) = along + (look_.upright_blades ? x : wall_y_);
      model_.Add(side, blade);
    }
  }

  // Adds two handles.
  void AddGrips(Side side) {
    constexpr double kBar = 0.018;
    const double length = 0.2 * body_.depth;
    // Each handle covers 0.26 to 0.46 of the depth from the middle, clear of the grille, which
    // ends at 0.2.
    for (const double x : {-0.36 * body_.depth, 0.36 * body_.depth}) {
      Slab bar{.x = x,
               .y = wall_y_,
               .width = length,
               .height = kBar,
               .back = -kBar,
               .swatch = Swatch::kMetal,
               .corner = 0.004,
               .edge = 0.004};
      model_.Add(side, bar);
      // The slab now serves for the two struts of the handle. They run from 0.004 inside the
      // casing to the middle of the bar, across the free space of 0.018.
      bar.width = bar.height = kBar - 0.002;
      bar.back = -gaps_.beside - 0.004;
      bar.front = -kBar / 2;
      bar.corner = bar.edge = 0;
      for (const double end : {-0.5, 0.5}) {
        bar.x = x + end * (length - kBar);
        model_.Add(side, bar);
      }
    }
  }

  // The casing's inset from the body's bounding box, which leaves room for protruding parts.
  struct Gaps {
    double before, behind, beside, above, below;
  };

  // Held by reference, so both must outlive the builder. Members are initialised in the order
  // declared here, and later ones use earlier ones: `gaps_` needs `has_lid_`, and `wall_y_` needs
  // `wall_height_`.
  const BodyShape& body_;
  const BodyLook& look_;
  const bool has_lid_;
  const Gaps gaps_;
  const double width_;  // casing width
  const double height_;
  const double depth_;
  const double wall_height_;  // height of the wall section with the grilles and sockets
  const double wall_y_;
  SlabModel model_;
};

}  // namespace

// Matches the name exactly and returns null for an unknown one. The result points into the
// constant table, so it stays valid and is not to be freed.
const BodyLook* FindBodyLook(std::string_view name) {
  const auto* look = std::find_if(std::begin(kLooks), std::end(kLooks),
                                  [name](const BodyLook& each) { return each.name == name; });
  return look == std::end(kLooks) ? nullptr : look;
}

ModelMesh BuildBody(const BodyShape& body, const BodyLook& look) {
  return BodyBuilder(body, look).Build();
}

}  // namespace kavel
