// The base class of objects, tags, materials and shaders.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>

#include "host/scene/change_counts.h"
#include "host/scene/messages.h"
#include "host/scene/node_list.h"
#include "host/values/container.h"
#include "host/values/string.h"

namespace host {

class BaseDocument;
class HyperFile;
class NodeData;
struct ClassRecord;

// Kinds of change, for the dirty flags and change counters of nodes, subtrees and documents.
enum DirtyFlags : std::int32_t {
  DIRTYFLAGS_MATRIX = 2,
  DIRTYFLAGS_DATA = 4,
  DIRTYFLAGS_CACHE = 16,
  DIRTYFLAGS_DESCRIPTION = 64,
};
enum HDirtyFlags : std::int32_t {
  HDIRTYFLAGS_OBJECT = 2,
  HDIRTYFLAGS_OBJECT_MATRIX = 4,
  HDIRTYFLAGS_OBJECT_HIERARCHY = 8,
  HDIRTYFLAGS_MATERIAL = 32,
};

enum NodeBits : std::int32_t {
  BIT_ACTIVE = 2,             // selected
  BIT_VPDISABLED = 4,         // disables a video post
  BIT_CONTROLOBJECT = 0x200,  // an input that a generator consumes
};

// A parameter id, with a sub-id for parameters that have components.
struct DescId {
  std::int32_t id = 0;
  std::int32_t sub = 0;

  DescId(std::int32_t id_, std::int32_t sub_ = 0) : id(id_), sub(sub_) {}
  friend bool operator==(const DescId&, const DescId&) = default;
};

// The parameter that holds a node's name.
inline constexpr std::int32_t ID_BASELIST_NAME = 900;

class BaseList2D {
 public:
  virtual ~BaseList2D();
  BaseList2D(const BaseList2D&) = delete;
  BaseList2D& operator=(const BaseList2D&) = delete;

  std::int32_t GetType() const { return type_; }
  // Whether the node is of that type or of one derived from it.
  virtual bool IsInstanceOf(std::int32_t type) const { return type == type_; }

  const String& GetName() const { return name_; }
  void SetName(const String& name);

  // Returns null if the node is not in a document.
  BaseDocument* GetDocument() const { return document_; }

  // The node's live container. Writing to it sets no dirty flag and sends no message. Null only
  // under fault injection.
  BaseContainer* GetDataInstance() { return HasContainer() ? &data_ : nullptr; }
  const BaseContainer* GetDataInstance() const { return HasContainer() ? &data_ : nullptr; }
  // Read access for callers that need not handle a missing container.
  const BaseContainer& Data() const { return data_; }

  // The plug-in instance behind the node; null for built-in types.
  NodeData* GetNodeData() const { return plugin_.get(); }

  // Preserved through undo, evaluation, save, load and a clone of the whole document; a clone of
  // the node alone gets a new one. The marker is the GUID's eight bytes.
  std::uint64_t GetGUID() const { return identity_->guid; }
  std::span<const std::uint8_t> GetMarker() const;

  bool GetBit(std::int32_t mask) const { return (bits_ & mask) != 0; }
  void SetBit(std::int32_t mask) { bits_ |= mask; }
  void DelBit(std::int32_t mask) { bits_ &= ~mask; }
  // `bit` is an index from 0 to 127.
  bool GetNBit(std::int32_t bit) const;
  void ChangeNBit(std::int32_t bit, bool on);

  // Tries the plug-in first, then the node's own parameters, then its container. Returns false if
  // none of them has the value.
  bool GetParameter(const DescId& id, GeData& value) const;
  // Uses the same order as GetParameter and marks the node's data dirty. Returns false for a sub-id
  // of a value that has no components.
  bool SetParameter(const DescId& id, const GeData& value);

  // Passes the message to the plug-in and returns its result. MSG_UPDATE also marks the node's data
  // dirty.
  bool Message(std::int32_t type, void* data = nullptr);

  // Marks the node dirty, so that it is rebuilt, and increments its change counters.
  void SetDirty(std::int32_t flags);
  // The sum of the change counters selected by `mask`. Counters only increase.
  std::uint32_t GetDirty(std::int32_t mask) const { return counts_.Sum(mask); }
  // Whether one of these flags was set since the last build.
  bool IsDirty(std::int32_t flags) const { return (marks_ & flags) != 0; }

 protected:
  BaseList2D(std::int32_t type, std::unique_ptr<NodeData> plugin);

  // Invalidates every link to this node. Destructors call this first.
  void LeaveLinks() { identity_->node.store(nullptr, std::memory_order_release); }
  void SetDocument(BaseDocument* document) { document_ = document; }

  // The node that owns this one: a tag's object or a shader's material. The node shares its
  // carrier's document and counts its changes there. Null if it has none.
  BaseList2D* Carrier() const { return carrier_; }
  void Carry(BaseList2D& part);
  static void Detach(BaseList2D& part);

  // Propagates a change, given as DirtyFlags, to the hierarchical counters above the node.
  virtual void CountAbove(std::int32_t flags);
  // Updates data derived from the node's content; called after MSG_UPDATE.
  virtual void Refresh() {}

  // Parameters that the node keeps outside its container. Returns false for any other id.
  virtual bool GetOwnParameter(std::int32_t id, GeData& value) const;
  virtual bool SetOwnParameter(std::int32_t id, const GeData& value);

  // Creates and initialises a new node of the same type.
  virtual Owned<BaseList2D> MakeAlike() const = 0;

  // Copies what a subclass holds besides name, bits and container; `source` has the same type. Undo
  // restores the state but not the content (points, texture coordinates, selections).
  virtual void CopyOwnState(const BaseList2D& /*source*/) {}
  virtual void CopyContent(const BaseList2D& /*source*/) {}
  virtual bool WriteOwn(HyperFile& /*file*/) const { return true; }
  virtual bool ReadOwn(HyperFile& /*file*/) { return true; }

 private:
  friend class NodeKeeper;
  bool HasContainer() const;
  bool StorePart(const DescId& id, const GeData& value);

  std::int32_t type_;
  std::int32_t bits_ = 0;
  String name_;
  BaseDocument* document_ = nullptr;
  BaseList2D* carrier_ = nullptr;
  BaseContainer data_;
  std::unique_ptr<NodeData> plugin_;
  std::shared_ptr<NodeIdentity> identity_;
  // The stored plug-in data, kept while no loaded module provides the node's class.
  std::shared_ptr<const ClassRecord> unread_;
  std::int32_t disk_level_ = 0;  // format version that the class writes
  std::array<std::int64_t, 2> nbits_ = {};
  std::int32_t marks_ = 0;
  ChangeCounts counts_;
};

}  // namespace host
