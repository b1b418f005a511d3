// User edits of a document's objects. Each call is one undo step, sends the messages that the
// application would send, and ends with a change event. Main thread.
#pragma once

#include <vector>

#include "host/scene/document.h"

namespace host {

// Creates an object as the menu does: first in the document, and selected. Returns null on failure.
BaseObject* CreateObject(BaseDocument& document, std::int32_t type);

// The selected objects, without those below another selected object.
std::vector<BaseObject*> SelectedTrees(const BaseDocument& document);

// Clipboard contents; can be pasted repeatedly, also into other documents.
using CopiedObjects = std::vector<Owned<BaseObject>>;

// Copies the selected objects with their descendants. Skips those that cannot be copied.
CopiedObjects CopySelection(const BaseDocument& document);
// Inserts copies at the top of the document, in order, and selects only them.
void Paste(BaseDocument& document, const CopiedObjects& copied);
// Inserts a copy right after each selected object and selects only the copies.
void DuplicateSelection(BaseDocument& document);
void DeleteSelection(BaseDocument& document);

// Edits a parameter as the attribute manager does. Returns false if the node rejects the value.
bool EditParameter(BaseDocument& document, BaseList2D& node, const DescId& id, const GeData& value);
void PressButton(BaseList2D& node, DescId id);

}  // namespace host
