// Copies of what hangs together: objects with tags and children, materials with shaders, whole
// documents.
#pragma once

#include <unordered_map>

#include "host/scene/material.h"
#include "host/scene/object.h"

namespace host {

// Which copy was made of which node.
class CopiedNodes {
 public:
  void Add(const BaseList2D& original, BaseList2D& copy) { copies_[&original] = &copy; }

  // Leads links to the originals on to their copies.
  void Redirect(BaseContainer& data) const;
  void RedirectAll() const;
  // The copies take the ids of their originals.
  void KeepGuids() const;

 private:
  std::unordered_map<const BaseList2D*, BaseList2D*> copies_;
};

// Null when any part of it cannot be copied.
Owned<BaseObject> CopyTree(const BaseObject& root, CopiedNodes& copies);
Owned<BaseMaterial> CopyMaterial(const BaseMaterial& material, CopiedNodes& copies);

}  // namespace host
