// What a user does to the objects of a document. Each call is one step back, tells the objects what
// the application would tell them, and ends with a change event. Main thread.
#pragma once

#include <vector>

#include "host/scene/document.h"

namespace host {

// From the menu: the object stands first in the document and is selected. Null when it cannot be
// made.
BaseObject* CreateObject(BaseDocument& document, std::int32_t type);

// Whoever holds them may paste them often, also into other documents.
using CopiedObjects = std::vector<Owned<BaseObject>>;

// The selected objects with everything below them. Without those that cannot be copied.
CopiedObjects CopySelection(const BaseDocument& document);
// Puts copies first into the document, in their order, and selects them alone.
void Paste(BaseDocument& document, const CopiedObjects& copied);
// Puts a copy right after each selected object and selects the copies alone.
void DuplicateSelection(BaseDocument& document);
void DeleteSelection(BaseDocument& document);

// In the attribute manager. False when the node does not take the value.
bool EditParameter(BaseDocument& document, BaseList2D& node, const DescId& id, const GeData& value);
void PressButton(BaseList2D& node, DescId id);

}  // namespace host
