/*
 * Creates tags and implements the kinds that hold more than a container: texture coordinates per
 * polygon and polygon selections. Both copy and store their arrays through the CopyContent,
 * WriteOwn and ReadOwn overrides, while a texture tag keeps its material as a link in its
 * container.
 */
#include "host/scene/tag.h"

#include <algorithm>
#include <bit>

#include "host/scene/material.h"
#include "host/scene/node_keeper.h"
#include "host/scene/object.h"
#include "host/values/hyper_file.h"

namespace host {

BaseTag::BaseTag(std::int32_t type, std::unique_ptr<NodeData> plugin)
    : BaseList2D(type, std::move(plugin)) {}

// Types with a class of their own must be created as that class, because their data and overrides
// live there. A UVW tag made here starts with no polygons.
Owned<BaseTag> BaseTag::Alloc(std::int32_t type) {
  switch (type) {
    case Ttexture:
      return TextureTag::Alloc();
    case Tuvw:
      return UVWTag::Alloc(0);
    case Tpolygonselection:
      return SelectionTag::Alloc();
    default:
      return NodeKeeper::Make<BaseTag>(type);
  }
}

Owned<BaseList2D> BaseTag::MakeAlike() const {
  return NodeKeeper::MakeOrKeep<BaseTag>(GetType());
}

BaseObject* BaseTag::GetObject() const {
  return static_cast<BaseObject*>(Carrier());
}

Owned<TextureTag> TextureTag::Alloc() {
  return NodeKeeper::Make<TextureTag>(Ttexture);
}

BaseMaterial* TextureTag::GetMaterial() const {
  BaseList2D* target = Data().GetData(TEXTURETAG_MATERIAL).GetLink().Target();
  // The link can lead to a node of another kind or to none, so the type is checked before the
  // cast.
  const bool is_material = target != nullptr && target->IsInstanceOf(Mbase);
  return is_material ? static_cast<BaseMaterial*>(target) : nullptr;
}

void TextureTag::SetMaterial(const BaseMaterial* material) {
  SetParameter(TEXTURETAG_MATERIAL, BaseLink(material));
}

Owned<UVWTag> UVWTag::Alloc(std::int32_t polygons) {
  if (polygons < 0) return nullptr;
  auto tag = NodeKeeper::Make<UVWTag>(Tuvw);
  if (tag != nullptr) tag->coordinates_.resize(polygons);
  return tag;
}

void UVWTag::CopyContent(const BaseList2D& source) {
  coordinates_ = static_cast<const UVWTag&>(source).coordinates_;
}

bool UVWTag::WriteOwn(HyperFile& file) const {
  return file.WriteArray(coordinates_);
}
bool UVWTag::ReadOwn(HyperFile& file) {
  return file.ReadArray(coordinates_);
}

Owned<SelectionTag> SelectionTag::Alloc() {
  return NodeKeeper::Make<SelectionTag>(Tpolygonselection);
}

// Polygon 70 is bit 6 of word 1. The array grows just far enough for the highest selected index,
// so its size says nothing about the mesh's polygon count.
void SelectionTag::Select(std::int32_t polygon) {
  if (polygon < 0) return;
  const std::size_t word = polygon / 64;
  if (word >= selected_.size()) selected_.resize(word + 1);
  // The one must be 64 bits wide before the shift, since the bit number goes up to 63.
  selected_[word] |= std::uint64_t(1) << (polygon % 64);
}

bool SelectionTag::IsSelected(std::int32_t polygon) const {
  const std::size_t word = polygon / 64;
  // The order of the tests matters: the sign and the word are checked before the array is read and
  // shifted. Indices beyond the array count as unselected.
  return polygon >= 0 && word < selected_.size() && (selected_[word] >> (polygon % 64) & 1) != 0;
}

std::int32_t SelectionTag::GetCount() const {
  std::int32_t count = 0;
  for (const std::uint64_t word : selected_) count += std::popcount(word);
  return count;
}

// The source must be a SelectionTag, as the cast does not check it.
void SelectionTag::CopyContent(const BaseList2D& source) {
  selected_ = static_cast<const SelectionTag&>(source).selected_;
}

bool SelectionTag::WriteOwn(HyperFile& file) const {
  return file.WriteArray(selected_);
}
bool SelectionTag::ReadOwn(HyperFile& file) {
  return file.ReadArray(selected_);
}

}  // namespace host
