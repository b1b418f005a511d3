// Nodes: what objects, tags, materials and shaders have in common.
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

// Change marks and counts of a node, and of everything below an object or in a document.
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
  BIT_VPDISABLED = 4,         // of a video post
  BIT_CONTROLOBJECT = 0x200,  // an input that a generator consumes
};

// A parameter: its id, and an id below it where the parameter has parts.
struct DescId {
  std::int32_t id = 0;
  std::int32_t sub = 0;

  DescId(std::int32_t id_, std::int32_t sub_ = 0) : id(id_), sub(sub_) {}
  friend bool operator==(const DescId&, const DescId&) = default;
};

// The parameter of every node that is its name.
inline constexpr std::int32_t ID_BASELIST_NAME = 900;

class BaseList2D {
 public:
  virtual ~BaseList2D();
  BaseList2D(const BaseList2D&) = delete;
  BaseList2D& operator=(const BaseList2D&) = delete;

  std::int32_t GetType() const { return type_; }
  // Of that type or one derived from it.
  virtual bool IsInstanceOf(std::int32_t type) const { return type == type_; }

  const String& GetName() const { return name_; }
  void SetName(const String& name);

  // The document it stands in; null outside any.
  BaseDocument* GetDocument() const { return document_; }

  // Its live container: a write here marks nothing changed and sends nothing. Null only when a test
  // takes it away.
  BaseContainer* GetDataInstance() { return HasContainer() ? &data_ : nullptr; }
  const BaseContainer* GetDataInstance() const { return HasContainer() ? &data_ : nullptr; }
  // To read where a missing container is no case of its own.
  const BaseContainer& Data() const { return data_; }

  // The plug-in's instance behind it; null for the host's own types.
  NodeData* GetNodeData() const { return plugin_.get(); }

  // Kept through undo, evaluation, save and load and in a copy of the whole document; a copy of
  // the node alone has a new one. The marker is its eight bytes.
  std::uint64_t GetGUID() const { return identity_->guid; }
  std::span<const std::uint8_t> GetMarker() const;

  bool GetBit(std::int32_t mask) const { return (bits_ & mask) != 0; }
  void SetBit(std::int32_t mask) { bits_ |= mask; }
  void DelBit(std::int32_t mask) { bits_ &= ~mask; }
  // Bits by number, 0 to 127.
  bool GetNBit(std::int32_t bit) const;
  void ChangeNBit(std::int32_t bit, bool on);

  // Asks the plug-in first, then the node itself, then its container. False when nobody answers.
  bool GetParameter(const DescId& id, GeData& value) const;
  // The same way round; marks the node's data changed. False for a part of a value that has none.
  bool SetParameter(const DescId& id, const GeData& value);

  // Hands the message to the plug-in and answers its result. MSG_UPDATE also marks the node's data
  // changed.
  bool Message(std::int32_t type, void* data = nullptr);

  // Marks the node changed, so that it is built anew, and counts the change.
  void SetDirty(std::int32_t flags);
  // The sum of the counts that `mask` names. Counts only grow.
  std::uint32_t GetDirty(std::int32_t mask) const { return counts_.Sum(mask); }
  // Whether one of these marks was set since the last build.
  bool IsDirty(std::int32_t flags) const { return (marks_ & flags) != 0; }

 protected:
  BaseList2D(std::int32_t type, std::unique_ptr<NodeData> plugin);

  // From here on no link leads to it: the first step of every end.
  void LeaveLinks() { identity_->node = nullptr; }
  void SetDocument(BaseDocument* document) { document_ = document; }

  // A tag hangs on its object, a shader on its material: it stands in the document of that node,
  // and its changes count there. Null for a node that stands by itself.
  BaseList2D* Carrier() const { return carrier_; }
  void Carry(BaseList2D& part);
  static void LetGo(BaseList2D& part);

  // Counts a change, by its DirtyFlags, at whoever counts for everything below it.
  virtual void CountAbove(std::int32_t flags);
  // Brings what is derived from the node's content up to date, after MSG_UPDATE.
  virtual void Refresh() {}

  // Parameters that the node keeps outside its container. False: not one of them.
  virtual bool GetOwnParameter(std::int32_t id, GeData& value) const;
  virtual bool SetOwnParameter(std::int32_t id, const GeData& value);

  // A new node of the same type, after its Init.
  virtual Owned<BaseList2D> MakeAlike() const = 0;

  // What a kind of node has beside name, bits and container. `source` is of the same type. Undo
  // brings back the state and leaves the content: points, texture coordinates, selections.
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
  // What the node's class stored, while no module brings that class.
  std::shared_ptr<const ClassRecord> unread_;
  std::int32_t disk_level_ = 0;  // at which the class writes
  std::array<std::int64_t, 2> nbits_ = {};
  std::int32_t marks_ = 0;
  ChangeCounts counts_;
};

}  // namespace host
