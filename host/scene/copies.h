// Deep copies: objects with their tags and children, materials with their shaders, and whole
// documents.
#pragma once

#include <unordered_map>

#include "host/scene/material.h"
#include "host/scene/object.h"

namespace host {

// Maps original nodes to their copies.
class CopiedNodes {
 public:
  void Add(const BaseList2D& original, BaseList2D& copy) { copies_[&original] = &copy; }

  // Redirects links that point at originals to their copies.
  void Redirect(BaseContainer& data) const;
  void RedirectAll() const;
  // Gives the copies the GUIDs of their originals.
  void KeepGuids() const;

 private:
  std::unordered_map<const BaseList2D*, BaseList2D*> copies_;
};

// Returns null if any node of the tree cannot be copied.
Owned<BaseObject> CopyTree(const BaseObject& root, CopiedNodes& copies);
Owned<BaseMaterial> CopyMaterial(const BaseMaterial& material, CopiedNodes& copies);

}  // namespace host
