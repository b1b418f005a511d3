// Turns a document's shaders and image files into textures, each once. The textures live as long
// as their source. One thread.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "host/render/texture.h"
#include "host/scene/document.h"

namespace host {

class TextureSource {
 public:
  explicit TextureSource(BaseDocument& document) : document_(document) {}
  virtual ~TextureSource() = default;
  TextureSource(const TextureSource&) = delete;
  TextureSource& operator=(const TextureSource&) = delete;

  // Null for an unreadable image and for a shader whose class is not loaded.
  const Texture* OfShader(BaseShader& shader);
  const Texture* OfFile(const Filename& file);

  // Colour parameters are sRGB, as the user picked them; this returns the value to shade with.
  Vector OfColour(const Vector& picked) const;

 protected:
  BaseDocument& Document() const { return document_; }
  virtual std::shared_ptr<const Texture> OfPluginShader(BaseShader& shader) = 0;

 private:
  BaseDocument& document_;
  std::map<const BaseShader*, std::shared_ptr<const Texture>> by_shader_;
  std::map<Filename, std::unique_ptr<const Texture>> by_file_;
};

// For renders: calls a shader's InitRender on first use and its FreeRender on destruction.
class RenderTextures final : public TextureSource {
 public:
  using TextureSource::TextureSource;
  ~RenderTextures() override;

 private:
  std::shared_ptr<const Texture> OfPluginShader(BaseShader& shader) override;

  std::vector<BaseShader*> initialised_;
};

// The shader images that a view keeps from one picture to the next.
struct ShaderImages {
  // Everything that the image depends on.
  struct Inputs {
    BaseLink shader;
    BaseContainer parameters;
    std::uint32_t change_count = 0;
    ImageSize size;
    bool linear_workflow = false;

    friend bool operator==(const Inputs&, const Inputs&) = default;
  };
  struct Image {
    Inputs inputs;
    std::shared_ptr<const Texture> texture;
  };

  std::vector<Image> images;
};

// For views: shaders go through InitGLImage. Leaves exactly the images that it used in `kept`.
class ViewTextures final : public TextureSource {
 public:
  ViewTextures(BaseDocument& document, ShaderImages& kept);

 private:
  std::shared_ptr<const Texture> OfPluginShader(BaseShader& shader) override;
  std::shared_ptr<const Texture> Paint(BaseShader& shader, const ShaderImages::Inputs& inputs);

  ShaderImages& kept_;
  ShaderImages earlier_;
};

}  // namespace host
