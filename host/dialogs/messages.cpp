/*
 * Converts input between its container form and InputMessage. From and ToContainer use the same
 * entries, so a new field has to be added to both.
 */
#include "host/dialogs/messages.h"

namespace host {

InputMessage InputMessage::From(const BaseContainer& message) {
  if (message.GetId() != BFM_INPUT) return {};
  return {.device = message.GetInt32(BFM_INPUT_DEVICE),
          .channel = message.GetInt32(BFM_INPUT_CHANNEL),
          .qualifier = message.GetInt32(BFM_INPUT_QUALIFIER),
          .screen = {message.GetInt32(BFM_INPUT_X), message.GetInt32(BFM_INPUT_Y)},
          .double_click = message.GetBool(BFM_INPUT_DOUBLECLICK),
          .wheel = message.GetInt32(BFM_INPUT_VALUE),
          .fine_wheel = message.GetFloat(BFM_INPUT_FINE_WHEEL),
          .text = message.GetString(BFM_INPUT_TEXT)};
}

BaseContainer InputMessage::ToContainer() const {
  BaseContainer message(BFM_INPUT);
  message.SetData(BFM_INPUT_DEVICE, device);
  message.SetData(BFM_INPUT_CHANNEL, channel);
  message.SetData(BFM_INPUT_QUALIFIER, qualifier);
  // Stored as floating point although From asks for integers, so a round trip relies on GetInt32
  // converting them.
  message.SetData(BFM_INPUT_X, double(screen.x));
  message.SetData(BFM_INPUT_Y, double(screen.y));
  message.SetData(BFM_INPUT_DOUBLECLICK, double_click);
  message.SetData(BFM_INPUT_VALUE, wheel);
  message.SetData(BFM_INPUT_FINE_WHEEL, fine_wheel);
  // Without typed text the entry is left out, not stored empty.
  if (!text.IsEmpty()) message.SetData(BFM_INPUT_TEXT, text);
  return message;
}

}  // namespace host
