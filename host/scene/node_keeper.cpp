/*
 * Creates, copies, writes and reads nodes, keeping the host's part of a node and its plug-in's
 * part in step. Creation finds the class, makes the plug-in instance, fills in the class defaults
 * and then runs the plug-in's Init. Loading has two stages: Read restores the host's part and
 * hands back the class record, which ReadClassRecord later passes to the plug-in. A node without a
 * plug-in keeps a non-empty record and writes it back unchanged.
 */
#include "host/scene/node_keeper.h"

#include "host/plugins/guard.h"
#include "host/system/faults.h"

namespace host {

const NodeClass* NodeKeeper::FindFor(NodeKind kind, std::int32_t type) {
  return FailsNow(Fault::kAllocation, type) ? nullptr : FindNodeClass(kind, type);
}

bool NodeKeeper::MakeInstance(const NodeClass& node_class, std::unique_ptr<NodeData>& plugin) {
  // A class without an allocator is built in: it succeeds with a null plug-in, whereas a null
  // result from an allocator is a failure.
  if (node_class.allocate == nullptr) return true;
  plugin = CallModule("the allocator of a node", node_class.allocate);
  return plugin != nullptr;
}

bool NodeKeeper::Initialise(BaseList2D& node, const NodeClass& node_class) {
  node.name_ = node_class.name;
  node.data_ = node_class.defaults;
  node.disk_level_ = node_class.disk_level;
  if (node_class.kind == NodeKind::kObject) {
    static_cast<BaseObject&>(node).info_ = node_class.info;
  }
  if (node.plugin_ == nullptr) return true;
  // The defaults and the back pointer are set before Init, so the plug-in can use its node and
  // override the defaults there.
  node.plugin_->node_ = &node;
  return CallModule("NodeData::Init", [&] { return node.plugin_->Init(node); });
}

// Leaves the target's GUID, document, dirty marks and change counters alone. The plug-in copies
// last, when the host's part of the target is complete.
bool NodeKeeper::CopyState(const BaseList2D& from, BaseList2D& to) {
  to.name_ = from.name_;
  to.data_ = from.data_;
  to.unread_ = from.unread_;
  to.bits_ = from.bits_;
  to.nbits_ = from.nbits_;
  to.CopyOwnState(from);
  if (from.plugin_ == nullptr || to.plugin_ == nullptr) return true;
  return CallModule("NodeData::CopyTo",
                    [&] { return from.plugin_->CopyTo(*to.plugin_, from, to); });
}

Owned<BaseList2D> NodeKeeper::CopyOfState(const BaseList2D& node) {
  Owned<BaseList2D> copy = node.MakeAlike();
  // If the plug-in refuses, the half-copied node is freed here and the caller gets null.
  return copy != nullptr && CopyState(node, *copy) ? std::move(copy) : nullptr;
}

Owned<BaseList2D> NodeKeeper::CopyWithContent(const BaseList2D& node) {
  Owned<BaseList2D> copy = CopyOfState(node);
  if (copy != nullptr) copy->CopyContent(node);
  return copy;
}

bool NodeKeeper::Write(const BaseList2D& node, HyperFile& file) {
  ClassRecord record;
  if (node.unread_ != nullptr) {
    // A kept record takes precedence, so saving a placeholder does not lose its class's data.
    record = *node.unread_;
  } else if (node.plugin_ != nullptr) {
    // The plug-in writes to a file of its own, whose bytes are then stored as one block. The block
    // can be read back without knowing the class.
    HyperFile own;
    if (!CallModule("NodeData::Write", [&] { return node.plugin_->Write(node, own); })) {
      return false;
    }
    record = {node.disk_level_, own.Bytes()};
  }
  // Read expects exactly this order, so a change here needs the same change there. A built-in node
  // ends with level 0 and no bytes.
  return file.WriteInt64(static_cast<std::int64_t>(node.GetGUID())) &&
         file.WriteString(node.name_) && file.WriteInt32(node.bits_) &&
         file.WriteInt64(node.nbits_[0]) && file.WriteInt64(node.nbits_[1]) &&
         file.WriteContainer(node.data_) && node.WriteOwn(file) && file.WriteInt32(record.level) &&
         file.WriteBytes(record.bytes);
}

bool NodeKeeper::Read(BaseList2D& node, HyperFile& file, ClassRecord& record) {
  std::int64_t guid = 0;
  // Reading stops at the first failure and leaves the node partly filled, so the caller should
  // discard it.
  if (!file.ReadInt64(guid) || !file.ReadString(node.name_) || !file.ReadInt32(node.bits_) ||
      !file.ReadInt64(node.nbits_[0]) || !file.ReadInt64(node.nbits_[1]) ||
      !file.ReadContainer(node.data_) || !node.ReadOwn(file) || !file.ReadInt32(record.level) ||
      !file.ReadBytes(record.bytes)) {
    return false;
  }
  // A stored zero keeps the GUID that the constructor gave the node.
  if (guid != 0) SetGuid(node, static_cast<std::uint64_t>(guid));
  return true;
}

void NodeKeeper::ReadClassRecord(BaseList2D& node, const ClassRecord& record) {
  if (node.plugin_ == nullptr) {
    // Level 0 with no bytes is what Write stores for a built-in node, so there is nothing to keep.
    const bool of_a_class = record.level != 0 || !record.bytes.empty();
    if (of_a_class) node.unread_ = std::make_shared<const ClassRecord>(record);
    return;
  }
  // If the class cannot read its record, the node is kept in whatever state that left.
  HyperFile own(record.bytes);
  CallModule("NodeData::Read", [&] { return node.plugin_->Read(node, own, record.level); });
}

void NodeKeeper::ReplaceCache(BaseObject& object, NodeList<BaseObject>& built) {
  // Replacing nothing with nothing is not a change and leaves the counter alone.
  if (object.GetCache() == nullptr && built.First() == nullptr) return;
  object.FillCache(object.cache_, built);
  // Adds to the counter directly instead of calling SetDirty, which would also mark the object for
  // another build.
  object.counts_.Add(DIRTYFLAGS_CACHE);
}

void NodeKeeper::FinishBuild(BaseObject& object) {
  object.built_ = true;
  object.marks_ = 0;
}

}  // namespace host
