// Materials and the shaders that they own.
#pragma once

#include "host/scene/node.h"
#include "host/system/live.h"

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

enum MaterialParameters : std::int32_t {
  MATERIAL_PREVIEW_SIZE = 500,  // view textures: 6 to 14 is the exponent of the edge, 1 no scaling
  MATERIAL_COLOR_COLOR = 2100,
  MATERIAL_LUMINANCE_COLOR = 2300,
  MATERIAL_LUMINANCE_BRIGHTNESS = 2301,
  MATERIAL_LUMINANCE_MIX_STRENGTH = 2302,
  MATERIAL_LUMINANCE_MIX_MODE = 2303,  // a TextureMixMode
  MATERIAL_TRANSPARENCY_COLOR = 2400,
  MATERIAL_TRANSPARENCY_BRIGHTNESS = 2401,  // stored only
  MATERIAL_TRANSPARENCY_MIX_MODE = 2403,    // stored only
  MATERIAL_COLOR_SHADER = 8000,             // links to shaders of this material
  MATERIAL_LUMINANCE_SHADER = 8002,
  MATERIAL_TRANSPARENCY_SHADER = 8003,
};

// How the luminance shader meets colour x brightness. Every mode but MIXMODE_ADD multiplies.
enum TextureMixMode : std::int32_t { MIXMODE_ADD = 1, MIXMODE_MULTIPLY = 3 };

enum BitmapShaderParameters : std::int32_t { BITMAPSHADER_FILENAME = 1000 };
enum ColourShaderParameters : std::int32_t {
  COLORSHADER_COLOR = 1000,
  COLORSHADER_BRIGHTNESS = 1001
};

class BaseMaterial;

class BaseShader : public BaseList2D, public ListMember<BaseShader> {
 public:
  // Null for an unknown type.
  static Owned<BaseShader> Alloc(std::int32_t type);
  ~BaseShader() override { LeaveLinks(); }

  // The material that owns the shader.
  BaseMaterial* GetMaterial() const;
  // Returns null on failure.
  Owned<BaseShader> GetClone() const;

 private:
  friend class NodeKeeper;
  BaseShader(std::int32_t type, std::unique_ptr<NodeData> plugin);
  Owned<BaseList2D> MakeAlike() const override;

  LiveCount live_{"BaseShader"};
};

class BaseMaterial : public BaseList2D, public ListMember<BaseMaterial> {
 public:
  static Owned<BaseMaterial> Alloc(std::int32_t type);
  ~BaseMaterial() override { LeaveLinks(); }

  bool IsInstanceOf(std::int32_t type) const override;

  // Removes the material from its document. Returns null if it is not in one.
  Owned<BaseMaterial> Remove();

  BaseShader* GetFirstShader() const { return shaders_.First(); }
  // Inserts at the head of the list, or right after `pred`.
  BaseShader* InsertShader(Owned<BaseShader> shader, BaseShader* pred = nullptr);
  // Returns null if the shader does not belong to this material.
  Owned<BaseShader> RemoveShader(BaseShader* shader);

  bool GetChannelState(std::int32_t channel) const;
  void SetChannelState(std::int32_t channel, bool on);

  // Signals that the material's preview, its data or both have changed.
  void Update(bool preview, bool data);

  // Also clones the shaders and redirects links to the clones. Returns null on failure.
  Owned<BaseMaterial> GetClone() const;

 private:
  friend class NodeKeeper;
  friend class BaseDocument;
  BaseMaterial(std::int32_t type, std::unique_ptr<NodeData> plugin);
  void EnterDocument(BaseDocument* document);
  void CountAbove(std::int32_t flags) override;
  Owned<BaseList2D> MakeAlike() const override;
  void CopyOwnState(const BaseList2D& source) override;
  bool WriteOwn(HyperFile& file) const override;
  bool ReadOwn(HyperFile& file) override;

  NodeList<BaseShader> shaders_;
  std::int32_t channels_ = 1 << CHANNEL_COLOR | 1 << CHANNEL_REFLECTION;
  LiveCount live_{"BaseMaterial"};
};

}  // namespace host
