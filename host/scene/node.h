// Nodes: what objects, tags, materials, shaders, scene hooks and render settings have in common.
#pragma once

#include <array>
#include <cstdint>
#include <memory>

#include "host/values/container.h"
#include "host/values/string.h"

namespace host {

class BaseDocument;
class NodeData;

// Who holds it frees it. A node that stands in a document is the document's.
template <class T>
using Owned = std::unique_ptr<T>;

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
  BIT_ACTIVE = 2,               // selected
  BIT_VPDISABLED = 4,           // of a video post
  BIT_CONTROLOBJECT = 0x200,    // an input that a generator consumes
};

// A parameter: its id, and an id below it where the parameter has parts.
struct DescId {
  std::int32_t id = 0;
  std::int32_t sub = 0;

  DescId(std::int32_t id_, std::int32_t sub_ = 0) : id(id_), sub(sub_) {}
  friend bool operator==(const DescId&, const DescId&) = default;
};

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

  // Its live container: a write here marks nothing changed and sends nothing.
  BaseContainer* GetDataInstance() { return &data_; }
  const BaseContainer* GetDataInstance() const { return &data_; }
  const BaseContainer& Data() const { return data_; }

  // The plug-in's instance behind it; null for the host's own types.
  NodeData* GetNodeData() const { return plugin_.get(); }

  // Kept through undo, evaluation, save and load and in a copy of the whole document; a copy of
  // the node alone has a new one. The marker is its eight bytes.
  std::uint64_t GetGUID() const;
  std::array<std::uint8_t, 8> GetMarker() const;

  bool GetBit(std::int32_t mask) const { return (bits_ & mask) != 0; }
  void SetBit(std::int32_t mask) { bits_ |= mask; }
  void DelBit(std::int32_t mask) { bits_ &= ~mask; }
  // Bits by number.
  bool GetNBit(std::int32_t bit) const { return (nbits_[bit / 64 & 1] >> (bit % 64) & 1) != 0; }
  void ChangeNBit(std::int32_t bit, bool on);

  // Asks the plug-in first, then the node itself, then its container. False when nobody answers.
  virtual bool GetParameter(const DescId& id, GeData& value) const;
  // The same way round; marks the node's data changed.
  virtual bool SetParameter(const DescId& id, const GeData& value);

  // Hands the message to the plug-in and answers its result.
  virtual bool Message(std::int32_t type, void* data = nullptr);

  // Marks the node changed, so that it is built anew, and counts the change.
  void SetDirty(std::int32_t flags);
  // The sum of the counts that `mask` names. Counts only grow.
  std::uint32_t GetDirty(std::int32_t mask) const;
  // Whether one of these marks was set since the last build.
  bool IsDirty(std::int32_t flags) const { return (marks_ & flags) != 0; }

 protected:
  BaseList2D(std::int32_t type, Owned<NodeData> plugin);

  // Counts a change here and at whoever counts for everything below it.
  void Touch(std::int32_t dirty, std::int32_t hierarchical);
  virtual void CountAbove(std::int32_t hierarchical);

 private:
  friend class NodeKeeper;  // the host's own books: files, copies, undo, evaluation

  std::int32_t type_;
  String name_;
  BaseDocument* document_ = nullptr;
  BaseContainer data_;
  Owned<NodeData> plugin_;
  std::shared_ptr<NodeIdentity> identity_;
  std::int32_t bits_ = 0;
  std::array<std::uint64_t, 2> nbits_ = {};
  std::int32_t marks_ = 0;
  std::array<std::uint32_t, 7> counts_ = {};
};

}  // namespace host
