// Messages that nodes get from the host, from a module or from each other.
#pragma once

#include <cstdint>

namespace host {

class BaseDocument;
class BaseObject;

enum Messages : std::int32_t {
  MSG_UPDATE = 5,       // the sender changed the node
  MSG_BUTTON = 18,      // a button of its description; data: DescId
  MSG_EDITED = 19,      // the user edited a parameter, which is stored; data: DescId or null
  MSG_CREATED = 22,     // the user made the object; data: BaseDocument or null
  MSG_DRAG_ENDED = 32,  // in a view
  MSG_DOCUMENT_INFO = 1001078,  // data: DocumentInfo
  MSG_ZOOM_STARTED = 1021543,
  MSG_REAL_CAMERA = 1028476,  // a view asks for the camera behind the object; data: RealCamera
};

enum DocumentInfoType : std::int32_t {
  DOCUMENT_INFO_ARRIVED = 1010,  // after a load, a paste or a duplication
};

struct RealCamera {
  BaseObject* camera = nullptr;  // for the object to fill in
};

struct DocumentInfo {
  std::int32_t type = 0;
  BaseDocument* document = nullptr;
  BaseObject* object = nullptr;  // the new one; null after a load
};

}  // namespace host
