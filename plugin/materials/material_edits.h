// Helpers shared by all kinds of material. Changes are for the main thread.
#pragma once

#include <cmath>
#include <cstdint>
#include <type_traits>

#include "plugin/materials/materials.h"
#include "plugin/materials/parameters.h"

namespace kavel {

// Writes only the values that a material or shader lacks or that differ, so that repeated updates
// cause no redraw, and remembers whether it wrote any.
class NodeEdit {
 public:
  explicit NodeEdit(host::BaseList2D& node) : node_(node) {}

  template <class T>
  void Set(const Param<T>& param, const std::type_identity_t<T>& value) {
    if (Has(node_.Data(), param) && Same(Get(node_.Data(), param), value)) return;
    kavel::Set(node_, param, value);
    changed_ = true;
  }
  bool Changed() const { return changed_; }

 private:
  template <class T>
  static bool Same(const T& a, const T& b) {
    return a == b;
  }
  static bool Same(double a, double b) {
    return a == b || std::abs(a - b) <= kParamTolerance || (std::isnan(a) && std::isnan(b));
  }
  static bool Same(const host::Vector& a, const host::Vector& b) {
    return Same(a.x, b.x) && Same(a.y, b.y) && Same(a.z, b.z);
  }

  host::BaseList2D& node_;
  bool changed_ = false;
};

using ShaderSlot = Param<host::BaseLink>;

host::BaseShader* ShaderInSlot(const host::BaseMaterial& material, const ShaderSlot& slot);
host::BaseShader* FirstShaderOfType(const host::BaseMaterial& material, std::int32_t type);
// Gives the shader to the material and links it in the slot. Returns false for null.
bool AttachShader(host::BaseMaterial& material, const ShaderSlot& slot,
                  host::Owned<host::BaseShader> shader);
// Returns the test card of a new slide, or null if the host could not make it.
host::Owned<host::BaseShader> MakeSlideCard();

// Adds the texture to the glow, at the strength that the preferences give to bodies.
void SetBodyGlow(NodeEdit& edit);

// Tells the host that the material and its preview are out of date.
void AnnounceChange(host::BaseMaterial& material);
// Announces the material's contents, hides it from the host's material manager and inserts it.
host::BaseMaterial* PublishMaterial(host::BaseDocument& document,
                                    host::Owned<host::BaseMaterial> material);

host::BaseList2D* OwnerOf(const host::BaseMaterial& material, const host::BaseDocument* document);
// Links both ways, without marking either dirty.
void LinkOwner(host::BaseObject& owner, const MaterialLink& link, host::BaseMaterial& material);

}  // namespace kavel
