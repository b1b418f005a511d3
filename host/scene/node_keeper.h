// The host's private access to node internals, shared by copying, files, undo and evaluation.
// Modules never use it.
#pragma once

#include <string>
#include <type_traits>

#include "host/plugins/registry.h"
#include "host/scene/material.h"
#include "host/scene/object.h"
#include "host/scene/render_data.h"
#include "host/scene/scene_hook.h"

namespace host {

class PreferencesPage;

// The data that a plug-in class wrote for its node. It is read once all nodes of the file exist.
struct ClassRecord {
  std::int32_t level = 0;
  std::string bytes;
};

class NodeKeeper {
 public:
  // Creates and initialises a node. Returns null if the type is unknown or creation is refused.
  template <class Node>
  static Owned<Node> Make(std::int32_t type) {
    const NodeClass* node_class = FindFor(KindOf<Node>(), type);
    if (node_class == nullptr) return nullptr;
    std::unique_ptr<NodeData> plugin;
    if (!MakeInstance(*node_class, plugin)) return nullptr;
    Owned<Node> node(new Node(type, std::move(plugin)));
    return Initialise(*node, *node_class) ? std::move(node) : nullptr;
  }

  // The same for a node that is copied or loaded. If its class is missing, the result is a
  // placeholder that preserves the class's stored data.
  template <class Node>
  static Owned<Node> MakeOrKeep(std::int32_t type) {
    if (FindNodeClass(KindOf<Node>(), type) != nullptr) return Node::Alloc(type);
    return Owned<Node>(new Node(type, nullptr));
  }

  // Copies only the state, including the plug-in's. Returns false if the plug-in class refuses.
  static bool CopyState(const BaseList2D& from, BaseList2D& to);
  static Owned<BaseList2D> CopyOfState(const BaseList2D& node);
  // Copies state and content. Returns null on failure.
  template <class Node>
  static Owned<Node> Copy(const Node& node) {
    return Owned<Node>(static_cast<Node*>(CopyWithContent(node).release()));
  }

  static const std::shared_ptr<NodeIdentity>& Identity(const BaseList2D& node) {
    return node.identity_;
  }
  static BaseContainer& Data(BaseList2D& node) { return node.data_; }
  static void SetGuid(BaseList2D& node, std::uint64_t guid) { node.identity_->guid = guid; }

  // Write and read the node itself, without attached nodes. Links are unresolved after reading.
  static bool Write(const BaseList2D& node, HyperFile& file);
  static bool Read(BaseList2D& node, HyperFile& file, ClassRecord& record);
  // Hands the record to the node's class.
  static void ReadClassRecord(BaseList2D& node, const ClassRecord& record);

  static bool WasBuilt(const BaseObject& object) { return object.built_; }
  // Takes ownership of what a generator built, then frees the old cache.
  static void ReplaceCache(BaseObject& object, NodeList<BaseObject>& built);
  // Marks the object up to date, including any dirty flags set by the build itself.
  static void FinishBuild(BaseObject& object);
  static EvaluationLog& Log(BaseObject& object) { return object.log_; }

 private:
  template <class Node>
  static constexpr NodeKind KindOf() {
    if constexpr (std::is_base_of_v<BaseTag, Node>) return NodeKind::kTag;
    if constexpr (std::is_base_of_v<BaseMaterial, Node>) return NodeKind::kMaterial;
    if constexpr (std::is_base_of_v<BaseShader, Node>) return NodeKind::kShader;
    if constexpr (std::is_base_of_v<RenderData, Node>) return NodeKind::kRenderData;
    if constexpr (std::is_base_of_v<BaseVideoPost, Node>) return NodeKind::kVideoPost;
    if constexpr (std::is_base_of_v<BaseSceneHook, Node>) return NodeKind::kSceneHook;
    if constexpr (std::is_same_v<PreferencesPage, Node>) return NodeKind::kPreferencesPage;
    return NodeKind::kObject;
  }

  static const NodeClass* FindFor(NodeKind kind, std::int32_t type);
  static bool MakeInstance(const NodeClass& node_class, std::unique_ptr<NodeData>& plugin);
  static bool Initialise(BaseList2D& node, const NodeClass& node_class);
  static Owned<BaseList2D> CopyWithContent(const BaseList2D& node);
};

}  // namespace host
