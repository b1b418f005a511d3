/*
 * Stores typed values under integer ids and reads them back with a fallback. A container getter
 * finds the entry, then hands the fallback on to the value, so an absent id and a value of the
 * wrong type give the same answer. Entries stay in a vector in insertion order; beyond a few of
 * them, a hash index of positions speeds up the search and must be kept in step with each change
 * to the vector. Nested containers are shared and immutable, so changing one means storing a new
 * copy.
 */
#include "host/values/container.h"

#include <algorithm>
#include <bit>
#include <limits>

#include "host/values/custom_data.h"

namespace host {
namespace {

// Up to this size, a linear search is faster than the hash index.
constexpr std::size_t kFewEntries = 8;

// Converting an out-of-range double to an integer is undefined in C++, so the value is clamped
// first. 3.9 gives 3, -3.9 gives -3, 1e10 gives 2147483647, and NaN, which clamping would let
// through, gives 0.
std::int32_t Truncated(double v) {
  constexpr double kLowest = std::numeric_limits<std::int32_t>::min();
  constexpr double kHighest = std::numeric_limits<std::int32_t>::max();
  return std::isnan(v) ? 0 : static_cast<std::int32_t>(std::clamp(v, kLowest, kHighest));
}

template <class To, class From>
To Number(From v) {
  if constexpr (std::is_same_v<To, bool>) {
    // Compares instead of truncating, so 0.5 is true although it reads as 0 when asked for as an
    // int32.
    return v != 0;
  } else if constexpr (std::is_same_v<From, double> && std::is_same_v<To, std::int32_t>) {
    return Truncated(v);
  } else {
    return static_cast<To>(v);
  }
}

// Tries the three types that convert into each other. An int64 is not among them: it is read
// through StoredOr, and asking for an int32 where an int64 is stored returns the fallback.
template <class To>
To NumberOr(const GeData::Value& value, To fallback) {
  if (const auto* v = std::get_if<bool>(&value)) return Number<To>(*v);
  if (const auto* v = std::get_if<std::int32_t>(&value)) return Number<To>(*v);
  if (const auto* v = std::get_if<double>(&value)) return Number<To>(*v);
  return fallback;
}

template <class T>
T StoredOr(const GeData::Value& value, const T& fallback) {
  const T* stored = std::get_if<T>(&value);
  return stored == nullptr ? fallback : *stored;
}

}  // namespace

// Copies the container once; copies of this value then share that one immutable object, which
// makes passing values around cheap.
GeData::GeData(const BaseContainer& v) : value_(std::make_shared<const BaseContainer>(v)) {}

GeData::GeData(std::shared_ptr<const CustomValue> v) {
  // Null leaves the value nil instead of a custom value without an object, so code that visits the
  // variant can dereference the pointer.
  if (v != nullptr) value_ = std::move(v);
}

bool GeData::GetBool(bool fallback) const {
  return NumberOr(value_, fallback);
}
std::int32_t GeData::GetInt32(std::int32_t fallback) const {
  return NumberOr(value_, fallback);
}
std::int64_t GeData::GetInt64(std::int64_t fallback) const {
  return StoredOr(value_, fallback);
}
double GeData::GetFloat(double fallback) const {
  return NumberOr(value_, fallback);
}
Vector GeData::GetVector(const Vector& fallback) const {
  return StoredOr(value_, fallback);
}
String GeData::GetString(const String& fallback) const {
  return StoredOr(value_, fallback);
}
Filename GeData::GetFilename(const Filename& fallback) const {
  return StoredOr(value_, fallback);
}
BaseLink GeData::GetLink() const {
  return StoredOr(value_, BaseLink());
}

const BaseContainer* GeData::GetContainer() const {
  const auto* stored = std::get_if<std::shared_ptr<const BaseContainer>>(&value_);
  return stored == nullptr ? nullptr : stored->get();
}

const CustomValue* GeData::GetCustomValue() const {
  const auto* stored = std::get_if<std::shared_ptr<const CustomValue>>(&value_);
  return stored == nullptr ? nullptr : stored->get();
}

// The variant alone would compare shared pointers by address. Custom values and containers are
// therefore compared by content, with the address as a shortcut. Everything else must match in
// type as well: an int32 1 and a true are different.
bool operator==(const GeData& a, const GeData& b) {
  const CustomValue* custom_a = a.GetCustomValue();
  const CustomValue* custom_b = b.GetCustomValue();
  if (custom_a != nullptr && custom_b != nullptr) {
    return custom_a == custom_b || *custom_a == *custom_b;
  }
  const BaseContainer* in_a = a.GetContainer();
  const BaseContainer* in_b = b.GetContainer();
  if (in_a != nullptr && in_b != nullptr) return in_a == in_b || *in_a == *in_b;
  return a.value_ == b.value_;
}

// Returns the slot that refers to the id, or the free slot where it belongs. The table must not be
// empty, its size must be a power of two for the mask to work, and it must have a free slot, or
// the search for an absent id would never end. Keeping it at most half full ensures that.
std::size_t BaseContainer::SlotOf(std::int32_t id) const {
  const std::size_t mask = slots_.size() - 1;
  // Ids are often consecutive; the multiplier spreads them over the high bits.
  const std::uint64_t spread = static_cast<std::uint32_t>(id) * 0x9E3779B97F4A7C15u;
  std::size_t slot = (spread >> 32) & mask;
  while (slots_[slot] != 0 && entries_[slots_[slot] - 1].id != id) slot = (slot + 1) & mask;
  return slot;
}

// Rebuilds the index from nothing. Nine entries ask for 18 slots and get 32, the next power of
// two.
void BaseContainer::IndexEntries() {
  slots_.clear();
  if (entries_.size() <= kFewEntries) return;
  slots_.resize(std::bit_ceil(entries_.size() * 2));
  for (std::size_t i = 0; i < entries_.size(); ++i) {
    // Positions are stored plus one, so that 0 can mark a free slot.
    slots_[SlotOf(entries_[i].id)] = static_cast<std::uint32_t>(i + 1);
  }
}

std::size_t BaseContainer::PlaceOf(std::int32_t id) const {
  if (!slots_.empty()) {
    const std::uint32_t place = slots_[SlotOf(id)];
    return place == 0 ? entries_.size() : place - 1;
  }
  return std::ranges::find(entries_, id, &Entry::id) - entries_.begin();
}

const GeData* BaseContainer::Find(std::int32_t id) const {
  const std::size_t place = PlaceOf(id);
  return place == entries_.size() ? nullptr : &entries_[place].value;
}

GeData BaseContainer::GetData(std::int32_t id) const {
  const GeData* value = Find(id);
  return value == nullptr ? GeData() : *value;
}

// Replacing a value keeps the entry's place in the order. Adding one may move the vector's
// storage, so pointers from Find do not survive it.
void BaseContainer::SetData(std::int32_t id, GeData value) {
  if (const std::size_t place = PlaceOf(id); place < entries_.size()) {
    entries_[place].value = std::move(value);
    return;
  }
  entries_.push_back({id, std::move(value)});
  // While there is no index, this is true for each new entry, and IndexEntries returns early until
  // the ninth. The 32 slots made then serve up to 16 entries; the 17th needs 34 and leads to a
  // rebuild with 64.
  if (entries_.size() * 2 > slots_.size()) {
    IndexEntries();
  } else {
    // The new entry is already in the vector, so its size is the new index plus one. The id is not
    // in the table yet, so SlotOf finds a free slot.
    slots_[SlotOf(id)] = static_cast<std::uint32_t>(entries_.size());
  }
}

void BaseContainer::Remove(std::int32_t id) {
  if (std::erase_if(entries_, [id](const Entry& entry) { return entry.id == id; }) != 0) {
    // Removal shifts the later entries down, so their indexed positions are all out of date.
    IndexEntries();
  }
}

// Both vectors go together, as leftover slots would point past the end of the entries. The
// container's own id stays.
void BaseContainer::Clear() {
  entries_.clear();
  slots_.clear();
}

bool BaseContainer::GetBool(std::int32_t id, bool fallback) const {
  const GeData* value = Find(id);
  return value == nullptr ? fallback : value->GetBool(fallback);
}
std::int32_t BaseContainer::GetInt32(std::int32_t id, std::int32_t fallback) const {
  const GeData* value = Find(id);
  return value == nullptr ? fallback : value->GetInt32(fallback);
}
std::int64_t BaseContainer::GetInt64(std::int32_t id, std::int64_t fallback) const {
  const GeData* value = Find(id);
  return value == nullptr ? fallback : value->GetInt64(fallback);
}
double BaseContainer::GetFloat(std::int32_t id, double fallback) const {
  const GeData* value = Find(id);
  return value == nullptr ? fallback : value->GetFloat(fallback);
}
Vector BaseContainer::GetVector(std::int32_t id, const Vector& fallback) const {
  const GeData* value = Find(id);
  return value == nullptr ? fallback : value->GetVector(fallback);
}
String BaseContainer::GetString(std::int32_t id, const String& fallback) const {
  const GeData* value = Find(id);
  return value == nullptr ? fallback : value->GetString(fallback);
}
Filename BaseContainer::GetFilename(std::int32_t id, const Filename& fallback) const {
  const GeData* value = Find(id);
  return value == nullptr ? fallback : value->GetFilename(fallback);
}

BaseList2D* BaseContainer::GetLink(std::int32_t id, const BaseDocument* document,
                                   std::int32_t type) const {
  const GeData* value = Find(id);
  return value == nullptr ? nullptr : value->GetLink().GetLink(document, type);
}

BaseContainer BaseContainer::GetContainer(std::int32_t id) const {
  const GeData* value = Find(id);
  const BaseContainer* inside = value == nullptr ? nullptr : value->GetContainer();
  return inside == nullptr ? BaseContainer() : *inside;
}

// New ids are appended in the order of the source, and a stored nil replaces a value too. The own
// id of this container does not change.
void BaseContainer::Merge(const BaseContainer& source) {
  if (&source == this) return;
  for (const Entry& entry : source.entries_) SetData(entry.id, entry.value);
}

void BaseContainer::RedirectLinks(const std::function<BaseLink(const BaseLink&)>& redirect) {
  for (Entry& entry : entries_) {
    if (const auto* link = std::get_if<BaseLink>(&entry.value.Stored())) {
      // The link points into the value being replaced, so the redirect has to return its result
      // before the assignment.
      entry.value = redirect(*link);
    } else if (const BaseContainer* inside = entry.value.GetContainer()) {
      // The nested container may be shared with other values, so a copy is redirected and stored;
      // the others keep the old links. Ids and positions stay the same, and the index remains
      // valid.
      BaseContainer redirected = *inside;
      redirected.RedirectLinks(redirect);
      entry.value = redirected;
    }
  }
}

// Ids are unique within a container, so equal sizes and a match for each entry of one side are
// enough. The containers' own ids are not compared.
bool operator==(const BaseContainer& a, const BaseContainer& b) {
  return a.entries_.size() == b.entries_.size() &&
         std::ranges::all_of(a.entries_, [&b](const BaseContainer::Entry& entry) {
           const GeData* other = b.Find(entry.id);
           return other != nullptr && *other == entry.value;
         });
}

}  // namespace host
