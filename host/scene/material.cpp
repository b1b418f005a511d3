/*
 * Keeps materials and their shaders consistent with the document that holds them. Inserting or
 * removing a shader marks the material dirty, and a data change in a material that is in a
 * document also raises that document's material count. Shaders are owned by their material's list
 * and are attached to it again whenever the material enters or leaves a document.
 */
#include "host/scene/material.h"

#include "host/scene/document.h"
#include "host/scene/node_keeper.h"
#include "host/values/hyper_file.h"

namespace host {

BaseShader::BaseShader(std::int32_t type, std::unique_ptr<NodeData> plugin)
    : BaseList2D(type, std::move(plugin)) {}

Owned<BaseShader> BaseShader::Alloc(std::int32_t type) {
  return NodeKeeper::Make<BaseShader>(type);
}

Owned<BaseList2D> BaseShader::MakeAlike() const {
  return NodeKeeper::MakeOrKeep<BaseShader>(GetType());
}

BaseMaterial* BaseShader::GetMaterial() const {
  return static_cast<BaseMaterial*>(Carrier());
}

BaseMaterial::BaseMaterial(std::int32_t type, std::unique_ptr<NodeData> plugin)
    : BaseList2D(type, std::move(plugin)) {}

Owned<BaseMaterial> BaseMaterial::Alloc(std::int32_t type) {
  return NodeKeeper::Make<BaseMaterial>(type);
}

bool BaseMaterial::IsInstanceOf(std::int32_t type) const {
  return type == Mbase || BaseList2D::IsInstanceOf(type);
}

// The dirty mark must come before EnterDocument(nullptr), because CountAbove reaches the
// document's count only while the material still belongs to it. Ownership passes to the caller.
Owned<BaseMaterial> BaseMaterial::Remove() {
  if (!IsListed()) return nullptr;
  SetDirty(DIRTYFLAGS_DATA);
  Owned<BaseMaterial> self = List()->Take(this);
  EnterDocument(nullptr);
  return self;
}

void BaseMaterial::EnterDocument(BaseDocument* document) {
  BaseDocument::CheckThread();
  SetDocument(document);
  for (BaseShader* shader = GetFirstShader(); shader != nullptr; shader = shader->GetNext()) {
    Carry(*shader);
  }
}

BaseShader* BaseMaterial::InsertShader(Owned<BaseShader> shader, BaseShader* pred) {
  BaseShader* placed = shaders_.Insert(std::move(shader), pred);
  if (placed == nullptr) return nullptr;
  // A material outside any document may be edited on any thread, so the check applies only to one
  // inside.
  if (GetDocument() != nullptr) BaseDocument::CheckThread();
  Carry(*placed);
  SetDirty(DIRTYFLAGS_DATA);
  return placed;
}

Owned<BaseShader> BaseMaterial::RemoveShader(BaseShader* shader) {
  // A shader of another material is refused here, before the list is asked to give it up.
  if (shader == nullptr || shader->GetMaterial() != this) return nullptr;
  if (GetDocument() != nullptr) BaseDocument::CheckThread();
  Owned<BaseShader> removed = shaders_.Take(shader);
  Detach(*removed);
  SetDirty(DIRTYFLAGS_DATA);
  return removed;
}

bool BaseMaterial::GetChannelState(std::int32_t channel) const {
  // Channels 0 to 30 fit the 32-bit field without touching its sign bit; any other number reads as
  // off.
  return channel >= 0 && channel < 31 && (channels_ >> channel & 1) != 0;
}

void BaseMaterial::SetChannelState(std::int32_t channel, bool on) {
  if (channel < 0 || channel >= 31) return;
  const std::int32_t bit = 1 << channel;
  // With channels 0 and 2 on, the field is 5; switching channel 2 off clears bit 4 and leaves 1.
  channels_ = on ? channels_ | bit : channels_ & ~bit;
  SetDirty(DIRTYFLAGS_DATA);
}

void BaseMaterial::Update(bool preview, bool data) {
  if (preview || data) SetDirty(DIRTYFLAGS_DATA);
}

Owned<BaseList2D> BaseMaterial::MakeAlike() const {
  return NodeKeeper::MakeOrKeep<BaseMaterial>(GetType());
}

void BaseMaterial::CountAbove(std::int32_t flags) {
  if (GetDocument() != nullptr && (flags & DIRTYFLAGS_DATA) != 0) {
    GetDocument()->Count(HDIRTYFLAGS_MATERIAL);
  }
}

void BaseMaterial::CopyOwnState(const BaseList2D& source) {
  channels_ = static_cast<const BaseMaterial&>(source).channels_;
}

bool BaseMaterial::WriteOwn(HyperFile& file) const {
  return file.WriteInt32(channels_);
}
bool BaseMaterial::ReadOwn(HyperFile& file) {
  return file.ReadInt32(channels_);
}

}  // namespace host
