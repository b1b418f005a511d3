// Messages from a user area to its dialog and the host. Main thread.
#pragma once

#include <cstdint>
#include <optional>

#include "host/dialogs/user_area.h"

namespace kavel {

struct AreaAction {
  std::int32_t action = 0;
  std::int32_t value = 0;
  std::int32_t value2 = 0;
  std::int32_t value3 = 0;
  bool double_click = false;
  bool right_button = false;

  friend bool operator==(const AreaAction&, const AreaAction&) = default;
};

// The entries of the message that carry an action's members. A member without a key is not sent.
struct ActionKeys {
  std::int32_t action = 0;
  std::int32_t value = 0;
  std::int32_t value2 = 0;
  std::int32_t value3 = 0;
  std::int32_t double_click = 0;
  std::int32_t right_button = 0;
};

inline constexpr ActionKeys kListActionKeys = {host::FourCC("psac"), host::FourCC("psvl"),
                                               host::FourCC("psv2"), host::FourCC("psv3"),
                                               host::FourCC("psdb"), host::FourCC("psrg")};
inline constexpr ActionKeys kSearchActionKeys = {.action = host::FourCC("sact"),
                                                 .value = host::FourCC("sval"),
                                                 .value2 = host::FourCC("sva2"),
                                                 .double_click = host::FourCC("sdbl"),
                                                 .right_button = host::FourCC("srgt")};

// Calls the dialog's Command with the area's gadget id. The area may be gone afterwards.
void SendAreaAction(host::GeUserArea& area, const AreaAction& action,
                    const ActionKeys& keys = kListActionKeys);
// For that Command.
AreaAction ReadAreaAction(const host::BaseContainer& message,
                          const ActionKeys& keys = kListActionKeys);

// For an area's Message: where the host asks for the cursor; nullopt for any other message.
std::optional<host::PixelPoint> CursorRequest(const host::GeUserArea& area,
                                              const host::BaseContainer& message);
// Fills in the answer and returns true.
bool AnswerCursor(host::BaseContainer& result, std::int32_t cursor);

}  // namespace kavel
