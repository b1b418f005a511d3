// Where a projector's handles are: in the object's space, and as icons in a view. Main thread. A
// `record` is the projector's catalogue record, or null.
#pragma once

#include <array>
#include <optional>

#include "engine/display/icon_spreading.h"
#include "host/viewport/handle_info.h"
#include "host/viewport/view.h"
#include "plugin/projector/view/bitmaps.h"
#include "plugin/projector/view/drag.h"

namespace kavel {

inline constexpr std::int32_t kProjectorHandleCount = 10;

// The handles of the dock and of the gauge are parked at the lens.
host::HandleInfo GetProjectorHandle(const Placement& placement, const ProjectorSettings* record,
                                    Handle handle);

// The circle around the target on which the bank handle runs, in the object's space.
struct BankDial {
  host::Matrix frame;  // its centre, and the unit axes of the beam without its bank
  double radius = 0;
  host::Vector handle;
};
// False while the dial is switched off or the projector is free from its target.
bool HasBankDial(const host::BaseContainer& data);
// Nullopt without a dial, or if the beam has no usable frame.
std::optional<BankDial> LensAxisFrame(const Placement& placement, const ProjectorSettings* record);

bool LooksThroughProjector(const host::BaseDraw& view, const host::BaseObject& projector);

// Serves both drawing and picking. A handle that is switched off or behind the camera has no place.
struct HandleIcons {
  HandleAnchors anchors;
  double bank_angle = 0;  // of the bank icon, clockwise; its top points out of the dial
  HudAnchor body;         // a plain point
};

// The icons in the order of drawing.
struct SceneIcon {
  Handle handle;
  HudIcon icon;
  HudAnchor HandleAnchors::* anchor;
};
inline constexpr std::array<SceneIcon, 4> kSceneIcons = {{
    {Handle::kTarget, HudIcon::kLensShift, &HandleAnchors::target},
    {Handle::kWidthDrag, HudIcon::kScreenWidth, &HandleAnchors::width},
    {Handle::kBankDrag, HudIcon::kBanking, &HandleAnchors::bank},
    {Handle::kAxisCentre, HudIcon::kAxisCentre, &HandleAnchors::axis_centre},
}};

HandleIcons HudHandleAnchors(const Placement& placement, const ProjectorSettings* record,
                             const host::BaseDraw& view);

}  // namespace kavel
