// Tells whether a document is still open, and not another with its address. Main thread.
#pragma once

#include "host/scene/document.h"
#include "host/values/link.h"

namespace kavel {

class DocumentLink {
 public:
  DocumentLink() = default;
  explicit DocumentLink(host::BaseDocument* document);

  // Null once the document has been closed.
  host::BaseDocument* Get() const;
  bool WasClosed() const { return document_ != nullptr && Get() == nullptr; }

 private:
  host::BaseDocument* document_ = nullptr;
  host::BaseLink hook_;  // to a node that lives as long as the document
};

}  // namespace kavel
