/*
 * Turns pointer movement into new position and size preferences for the gauge. Both factories
 * return a drag that takes its starting values when it is made, so a step computes its result from
 * the whole movement since the press and not from the step before. The base class stores at each
 * step but signals the change only at the end, and only if a step came.
 */
#include "plugin/projector/view/gauge_drags.h"

#include <algorithm>

#include "engine/display/gauge_picking.h"
#include "engine/math/unit_range.h"
#include "plugin/base/preferences.h"

namespace kavel {
namespace {

// Both sizes serve as divisors, so an empty frame counts as one pixel instead of dividing by zero.
Point2 SizeOrOnePixel(const ScreenFrame& frame) {
  return {std::max(frame.Size().x, 1.0), std::max(frame.Size().y, 1.0)};
}

// Tells the preferences page once, when the drag is over.
class PreferenceDrag : public Drag {
 public:
  void Move(const DragStep& step) final {
    Store(step.moved);
    stored_ = true;
  }
  void End() final {
    if (stored_) SignalPrefsChanged();
  }

 private:
  virtual void Store(Point2 moved) const = 0;

  bool stored_ = false;
};

class GaugeDrag final : public PreferenceDrag {
 public:
  GaugeDrag(const TrGaugeCache& gauge, const ScreenFrame& frame)
      : corner_{gauge.panel.x0 - frame.left, gauge.panel.y0 - frame.top},
        room_(SizeOrOnePixel(frame)) {}

 private:
  // The stored position is a fraction of the frame: a panel 100 pixels from the left of a
  // 1000-pixel frame, moved by 50, is stored as 0.15.
  void Store(Point2 moved) const override {
    StoreGaugePosition(ClampToUnit((corner_.x + moved.x) / room_.x),
                       ClampToUnit((corner_.y + moved.y) / room_.y));
  }

  Point2 corner_;
  Point2 room_;
};

class GaugeResize final : public PreferenceDrag {
 public:
  GaugeResize(const TrGaugeCache& gauge, const ScreenFrame& frame)
      : gauge_(gauge), room_(InGaugeAxes(gauge, SizeOrOnePixel(frame)).x) {}

 private:
  // The preferences hold both values within their limits.
  void Store(Point2 moved) const override {
    const Point2 delta = InGaugeAxes(gauge_, moved);
    // The thickness is that of a single bar, so with three bars a movement of 30 pixels across the
    // axis adds 10.
    const auto bars = static_cast<double>(std::max<std::size_t>(gauge_.slots.size(), 1));
    StoreGaugeSize(length_ + delta.x / room_, thickness_ + delta.y / bars);
  }

  // A copy, so the axis and the number of bars stay those of the press if the gauge is laid out
  // again meanwhile.
  TrGaugeCache gauge_;
  double room_;  // along the axis
  double length_ = PrefsGaugeLength();
  double thickness_ = PrefsGaugeThickness();
};

}  // namespace

std::unique_ptr<Drag> BeginGaugeDrag(const TrGaugeCache& gauge, const ScreenFrame& frame) {
  return std::make_unique<GaugeDrag>(gauge, frame);
}

std::unique_ptr<Drag> BeginGaugeResize(const TrGaugeCache& gauge, const ScreenFrame& frame) {
  return std::make_unique<GaugeResize>(gauge, frame);
}

}  // namespace kavel
