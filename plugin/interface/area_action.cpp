/*
 * Packs an AreaAction into a message for the dialog and unpacks it there; both sides must use the
 * same ActionKeys, or the members are looked up under the wrong entries. CursorRequest and
 * AnswerCursor are the two halves of an area's reply when the host asks for a cursor.
 */
#include "plugin/interface/area_action.h"

namespace kavel {

void SendAreaAction(host::GeUserArea& area, const AreaAction& action, const ActionKeys& keys) {
  host::BaseContainer message(host::BFM_ACTION);
  // The search keys have no value3, for example, so that member is dropped here.
  const auto put = [&message](std::int32_t key, const host::GeData& value) {
    if (key != 0) message.SetData(key, value);
  };
  put(host::BFM_ACTION_ID, area.GetId().value_or(0));
  put(keys.action, action.action);
  put(keys.value, action.value);
  put(keys.value2, action.value2);
  put(keys.value3, action.value3);
  put(keys.double_click, action.double_click);
  put(keys.right_button, action.right_button);
  // Must remain the last use of the area, which the dialog's Command may delete during this call.
  area.SendParentMessage(message);
}

AreaAction ReadAreaAction(const host::BaseContainer& message, const ActionKeys& keys) {
  return {message.GetInt32(keys.action),      message.GetInt32(keys.value),
          message.GetInt32(keys.value2),      message.GetInt32(keys.value3),
          message.GetBool(keys.double_click), message.GetBool(keys.right_button)};
}

std::optional<host::PixelPoint> CursorRequest(const host::GeUserArea& area,
                                              const host::BaseContainer& message) {
  if (message.GetId() != host::BFM_GETCURSORINFO) return {};
  return area.Global2Local(
      {message.GetInt32(host::CURSORINFO_X), message.GetInt32(host::CURSORINFO_Y)});
}

bool AnswerCursor(host::BaseContainer& result, std::int32_t cursor) {
  result.SetId(host::BFM_GETCURSORINFO);
  result.SetData(host::RESULT_CURSOR, cursor);
  return true;
}

}  // namespace kavel
