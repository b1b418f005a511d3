// Messages that nodes receive from the host, from a module or from each other.
#pragma once

#include <cstdint>

namespace host {

class BaseDocument;
class BaseObject;

enum Messages : std::int32_t {
  MSG_UPDATE = 5,               // the sender changed the node
  MSG_BUTTON = 18,              // a description button was pressed; data: DescId
  MSG_EDITED = 19,              // a user's edit has been stored; data: DescId or null
  MSG_CREATED = 22,             // the user created the object; data: BaseDocument or null
  MSG_DRAG_ENDED = 32,          // a drag in a view has ended
  MSG_DOCUMENT_INFO = 1001078,  // data: DocumentInfo
  MSG_ZOOM_STARTED = 1021543,
  MSG_REAL_CAMERA = 1028476,  // a view queries the object's real camera; data: RealCamera
};

enum DocumentInfoType : std::int32_t {
  DOCUMENT_INFO_MERGED = 1001,   // after another document was merged in; only tests send it
  DOCUMENT_INFO_ARRIVED = 1010,  // after a load, a paste or a duplication
};

struct RealCamera {
  BaseObject* camera = nullptr;  // filled in by the object
};

struct DocumentInfo {
  DocumentInfoType type = {};
  BaseDocument* document = nullptr;
  BaseObject* object = nullptr;  // the new object; null after a load
};

}  // namespace host
