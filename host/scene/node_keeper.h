// The host's own way into nodes: what copies, files, undo and evaluations share, and modules never
// touch.
#pragma once

#include <string>
#include <type_traits>

#include "host/plugins/registry.h"
#include "host/scene/material.h"
#include "host/scene/object.h"

namespace host {

// What a class wrote about its node, to be read once every node of the file is there.
struct ClassRecord {
  std::int32_t level = 0;
  std::string bytes;
};

class NodeKeeper {
 public:
  // A node of a type that is known, after its Init. Null when the type is unknown or refused.
  template <class Node>
  static Owned<Node> Make(std::int32_t type) {
    const NodeClass* node_class = FindFor(KindOf<Node>(), type);
    if (node_class == nullptr) return nullptr;
    std::unique_ptr<NodeData> plugin;
    if (!MakeInstance(*node_class, plugin)) return nullptr;
    Owned<Node> node(new Node(type, std::move(plugin)));
    return Initialise(*node, *node_class) ? std::move(node) : nullptr;
  }

  // Likewise for a node that exists somewhere: without its class it is a shell that keeps what the
  // class once stored.
  template <class Node>
  static Owned<Node> MakeOrKeep(std::int32_t type) {
    if (FindNodeClass(KindOf<Node>(), type) != nullptr) return Node::Alloc(type);
    return Owned<Node>(new Node(type, nullptr));
  }

  // The state alone, with what the class keeps. False when the class refuses.
  static bool CopyState(const BaseList2D& from, BaseList2D& to);
  static Owned<BaseList2D> CopyOfState(const BaseList2D& node);
  // State and content. Null when the copy cannot be made.
  template <class Node>
  static Owned<Node> Copy(const Node& node) {
    return Owned<Node>(static_cast<Node*>(CopyWithContent(node).release()));
  }

  static const std::shared_ptr<NodeIdentity>& Identity(const BaseList2D& node) {
    return node.identity_;
  }
  static BaseContainer& Data(BaseList2D& node) { return node.data_; }
  static void SetGuid(BaseList2D& node, std::uint64_t guid) { node.identity_->guid = guid; }

  // Everything of the node itself, not what hangs on it. Links lead nowhere after the read.
  static bool Write(const BaseList2D& node, HyperFile& file);
  static bool Read(BaseList2D& node, HyperFile& file, ClassRecord& record);
  // Hands the record to the node's class.
  static void ReadClassRecord(BaseList2D& node, const ClassRecord& record);

  static bool WasBuilt(const BaseObject& object) { return object.built_; }
  // Takes over what a generator built, and frees the old cache then.
  static void ReplaceCache(BaseObject& object, NodeList<BaseObject>& built);
  // The object is up to date, whatever the build itself marked.
  static void FinishBuild(BaseObject& object);
  static EvaluationLog& Log(BaseObject& object) { return object.log_; }

 private:
  template <class Node>
  static constexpr NodeKind KindOf() {
    if constexpr (std::is_base_of_v<BaseTag, Node>) return NodeKind::kTag;
    if constexpr (std::is_base_of_v<BaseMaterial, Node>) return NodeKind::kMaterial;
    if constexpr (std::is_base_of_v<BaseShader, Node>) return NodeKind::kShader;
    return NodeKind::kObject;
  }

  static const NodeClass* FindFor(NodeKind kind, std::int32_t type);
  static bool MakeInstance(const NodeClass& node_class, std::unique_ptr<NodeData>& plugin);
  static bool Initialise(BaseList2D& node, const NodeClass& node_class);
  static Owned<BaseList2D> CopyWithContent(const BaseList2D& node);
};

}  // namespace host
