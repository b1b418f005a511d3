/*
 * Implements the base behaviour that scene nodes share: identity, bits, parameters, messages and
 * change tracking. A parameter request goes to the plug-in first, then to the fields a subclass
 * exposes, then to the container. SetDirty records a change in the node's own marks and counters
 * and then calls the virtual CountAbove, which carries it to the carrier. A carried node copies
 * its carrier's document pointer, so Carry has to run again whenever the carrier changes document.
 */
#include "host/scene/node.h"

#include <random>

#include "host/plugins/guard.h"
#include "host/plugins/node_data.h"
#include "host/scene/node_keeper.h"
#include "host/system/faults.h"

namespace host {
namespace {

// Random between runs and unique within one: the mixing below is a bijection.
std::uint64_t NewGuid() {
  // Seeded once per process from two 32-bit random values; the atomic step below gives concurrent
  // callers different inputs.
  static std::atomic<std::uint64_t> next = [] {
    std::random_device random;
    return std::uint64_t(random()) << 32 | random();
  }();
  std::uint64_t guid = next += 0x9E3779B97F4A7C15u;
  guid = (guid ^ guid >> 30) * 0xBF58476D1CE4E5B9u;
  guid = (guid ^ guid >> 27) * 0x94D049BB133111EBu;
  guid ^= guid >> 31;
  // Zero stands for "no GUID" in GetMarker and when a node is read, so it is skipped. The next
  // counter value mixes to something else.
  return guid != 0 ? guid : NewGuid();
}

}  // namespace

BaseList2D::BaseList2D(std::int32_t type, std::unique_ptr<NodeData> plugin)
    : type_(type),
      plugin_(std::move(plugin)),
      identity_(std::make_shared<NodeIdentity>(this, NewGuid())) {}

BaseList2D::~BaseList2D() {
  LeaveLinks();
}

bool BaseList2D::HasContainer() const {
  return !FailsNow(Fault::kContainer, type_);
}

void BaseList2D::SetName(const String& name) {
  name_ = name;
  SetDirty(DIRTYFLAGS_DATA);
}

// The span points into the node's identity and copies nothing, so it must not outlive that
// identity. The bytes are in the machine's own order.
std::span<const std::uint8_t> BaseList2D::GetMarker() const {
  const std::uint64_t& guid = identity_->guid;
  return {reinterpret_cast<const std::uint8_t*>(&guid), guid == 0 ? 0 : sizeof guid};
}

bool BaseList2D::GetNBit(std::int32_t bit) const {
  // Bit 70, for example, is bit 6 of the second word. An index outside 0 to 127 reads as off.
  return bit >= 0 && bit < 128 && (nbits_[bit / 64] >> (bit % 64) & 1) != 0;
}

void BaseList2D::ChangeNBit(std::int32_t bit, bool on) {
  if (bit < 0 || bit >= 128) return;
  const std::int64_t mask = std::int64_t(1) << (bit % 64);
  std::int64_t& bits = nbits_[bit / 64];
  bits = on ? bits | mask : bits & ~mask;
}

bool BaseList2D::GetParameter(const DescId& id, GeData& value) const {
  if (FailsNow(Fault::kParameter, id.id)) return false;
  if (plugin_ != nullptr) {
    std::optional<GeData> answer =
        CallModule("NodeData::GetDParameter", [&] { return plugin_->GetDParameter(*this, id); });
    if (answer.has_value()) {
      value = std::move(*answer);
      return true;
    }
  }
  // A node's own parameters have no components here, so a request with a sub-id goes straight to
  // the container.
  if (id.sub == 0 && GetOwnParameter(id.id, value)) return true;
  const GeData* stored = data_.Find(id.id);
  // For id 1000 with sub-id 2, entry 1000 must itself be a container, and its entry 2 is the
  // answer.
  if (stored != nullptr && id.sub != 0) {
    const BaseContainer* parts = stored->GetContainer();
    stored = parts == nullptr ? nullptr : parts->Find(id.sub);
  }
  if (stored == nullptr) return false;
  value = *stored;
  return true;
}

bool BaseList2D::SetParameter(const DescId& id, const GeData& value) {
  const bool handled = plugin_ != nullptr && CallModule("NodeData::SetDParameter", [&] {
                         return plugin_->SetDParameter(*this, id, value);
                       });
  if (!handled && id.sub != 0) {
    if (!StorePart(id, value)) return false;
  } else if (!handled && !SetOwnParameter(id.id, value)) {
    data_.SetData(id.id, value);
  }
  // Reached even when the plug-in stored the value itself, so its handler need not mark the node.
  SetDirty(DIRTYFLAGS_DATA);
  return true;
}

// Only containers have sub-values; any other value is left unchanged.
bool BaseList2D::StorePart(const DescId& id, const GeData& value) {
  GeData whole = data_.GetData(id.id);
  // A parameter kept outside the container cannot be stored in parts. A nil value passes the next
  // check, so the first part creates the container.
  if (GetOwnParameter(id.id, whole)) return false;
  if (!whole.IsNil() && whole.GetContainer() == nullptr) return false;
  BaseContainer parts = data_.GetContainer(id.id);
  parts.SetData(id.sub, value);
  data_.SetData(id.id, parts);
  return true;
}

bool BaseList2D::GetOwnParameter(std::int32_t id, GeData& value) const {
  if (id != ID_BASELIST_NAME) return false;
  value = name_;
  return true;
}

bool BaseList2D::SetOwnParameter(std::int32_t id, const GeData& value) {
  if (id != ID_BASELIST_NAME) return false;
  name_ = value.GetString(name_);
  return true;
}

bool BaseList2D::Message(std::int32_t type, void* data) {
  if (type == MSG_UPDATE) {
    // Derived data is refreshed before the plug-in sees the message.
    Refresh();
    SetDirty(DIRTYFLAGS_DATA);
  }
  if (plugin_ == nullptr) return true;
  return CallModule("NodeData::Message", [&] { return plugin_->Message(*this, type, data); });
}

void BaseList2D::Carry(BaseList2D& part) {
  part.carrier_ = this;
  part.document_ = document_;
}

void BaseList2D::Detach(BaseList2D& part) {
  part.carrier_ = nullptr;
  part.document_ = nullptr;
}

void BaseList2D::CountAbove(std::int32_t flags) {
  // Only the data flag goes up to the carrier: matrix and data together, 2 | 4 = 6, arrive as 4.
  if (carrier_ != nullptr) carrier_->CountAbove(flags & DIRTYFLAGS_DATA);
}

void BaseList2D::SetDirty(std::int32_t flags) {
  // The marks last until a build finishes and clears them, while the counters keep growing. The
  // carrier gets only a count; its own marks stay as they are.
  marks_ |= flags;
  counts_.Add(flags);
  CountAbove(flags);
}

}  // namespace host
