// Materials and the shaders that they own.
#pragma once

#include "host/scene/node.h"

namespace host {

enum MaterialTypes : std::int32_t {
  Mbase = 5702,
  Mmaterial = 5703,
  Xcolor = 5832,
  Xbitmap = 5833,
};

// The channels of a standard material.
enum MaterialChannel : std::int32_t {
  CHANNEL_COLOR = 0,
  CHANNEL_LUMINANCE = 1,
  CHANNEL_TRANSPARENCY = 2,
  CHANNEL_REFLECTION = 3,
};

class BaseMaterial;

class BaseShader : public BaseList2D {
 public:
  // Null for an unknown type.
  static Owned<BaseShader> Alloc(std::int32_t type);

  // The material that it serves.
  BaseMaterial* GetMaterial() const { return material_; }
  BaseShader* GetNext() const { return next_; }
  Owned<BaseShader> GetClone() const;

 private:
  friend class NodeKeeper;
  friend class BaseMaterial;
  BaseShader(std::int32_t type, Owned<NodeData> plugin);
  void CountAbove(std::int32_t hierarchical) override;

  BaseMaterial* material_ = nullptr;
  BaseShader* next_ = nullptr;
  BaseShader* pred_ = nullptr;
};

class BaseMaterial : public BaseList2D {
 public:
  static Owned<BaseMaterial> Alloc(std::int32_t type);
  ~BaseMaterial() override;

  bool IsInstanceOf(std::int32_t type) const override;

  BaseMaterial* GetNext() const { return next_; }
  BaseMaterial* GetPred() const { return pred_; }
  Owned<BaseMaterial> Remove();

  BaseShader* GetFirstShader() const { return first_shader_; }
  BaseShader* InsertShader(Owned<BaseShader> shader);
  Owned<BaseShader> RemoveShader(BaseShader* shader);

  bool GetChannelState(std::int32_t channel) const;
  void SetChannelState(std::int32_t channel, bool on);

  // With shaders of its own; links to the old ones lead to the copies.
  Owned<BaseMaterial> GetClone() const;

 private:
  friend class NodeKeeper;
  friend class BaseDocument;
  BaseMaterial(std::int32_t type, Owned<NodeData> plugin);
  void CountAbove(std::int32_t hierarchical) override;

  BaseMaterial* next_ = nullptr;
  BaseMaterial* pred_ = nullptr;
  BaseShader* first_shader_ = nullptr;
  std::uint32_t channels_ = 1u << CHANNEL_COLOR | 1u << CHANNEL_REFLECTION;
};

}  // namespace host
