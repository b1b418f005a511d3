// The registry of node types, both built-in and registered by modules. Filled on the main thread
// before scenes are evaluated; read on any thread.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "host/pictures/bitmap.h"
#include "host/plugins/node_data.h"

namespace host {

enum class NodeKind {
  kObject,
  kTag,
  kMaterial,
  kShader,
  kRenderData,
  kVideoPost,
  kSceneHook,
  kPreferencesPage
};

struct NodeClass {
  NodeKind kind = NodeKind::kObject;
  std::int32_t type = 0;
  String name;
  std::int32_t info = 0;  // registration flags
  BaseContainer defaults = BaseContainer();
  // Set by modules only; empty for built-in types.
  std::function<std::unique_ptr<NodeData>()> allocate = nullptr;
  String description = {};
  std::shared_ptr<const BaseBitmap> icon = nullptr;
  std::int32_t disk_level = 0;
  std::int32_t priority = 0;
};

// Null for an unknown type.
const NodeClass* FindNodeClass(NodeKind kind, std::int32_t type);
// In ascending priority.
std::vector<const NodeClass*> NodeClassesOf(NodeKind kind);

// The icon registered for a plug-in id, or null.
const BaseBitmap* FindIcon(std::int32_t id);

// The check that every kind of registration goes through. Returns false, with a console warning,
// if the registration is not `valid` or a test made it fail.
bool AcceptRegistration(const String& name, std::int32_t id, bool valid);
// Returns null for a null icon.
std::shared_ptr<const BaseBitmap> CopyIcon(const BaseBitmap* icon);

}  // namespace host
