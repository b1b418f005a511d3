#include "plugin/projector/scene/gobo_images.h"

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <list>
#include <map>
#include <mutex>
#include <string>
#include <tuple>
#include <utility>

#include "host/system/startup_folder.h"
#include "plugin/projector/scene/generator_update.h"
#include "plugin/shaders/shaders.h"

namespace kavel {
namespace {

constexpr std::size_t kMostRenderImages = 128;
constexpr std::int32_t kPreviewReduction = 4;
constexpr std::int32_t kSmallestPreview = 256;
constexpr char kFilePrefix[] = "gobo_";

// Everything that an image depends on.
struct Subject {
  CardWindow window;
  std::int32_t edge = 0;  // at full size
  host::BaseContainer card;

  friend bool operator==(const Subject&, const Subject&) = default;
};

struct Image {
  Subject subject;
  std::int32_t edge = 0;  // less than the subject's for a preview
  host::String name;      // on the RAM disk
  host::String path;

  bool Shows(const Subject& wanted) const {
    return subject == wanted && RamDiskTextureExists(name);
  }
};

// Older versions kept their images on disk. A folder is cleared only once.
void DeleteLegacyImages(const std::filesystem::path& startup_folder) {
  namespace fs = std::filesystem;
  static std::mutex mutex;
  static fs::path cleared;
  if (startup_folder.empty()) return;
  {
    const std::lock_guard lock(mutex);
    if (std::exchange(cleared, startup_folder) == startup_folder) return;
  }
  std::error_code error;
  for (fs::directory_iterator entry(startup_folder / "kavel_gobo", error);
       !error && entry != fs::directory_iterator(); entry.increment(error)) {
    std::error_code ignored;
    if (!entry->is_directory(ignored) &&
        entry->path().filename().string().starts_with(kFilePrefix)) {
      fs::remove(entry->path(), ignored);
    }
  }
}

std::string NextFileName(const GoboRequest& request) {
  static std::atomic<std::uint32_t> files_written = 0;
  const std::uint32_t number = ++files_written;
  if (request.mode == GoboMode::kFinalRender) {
    return kFilePrefix + ("render_" + std::to_string(number)) + ".png";
  }
  return kFilePrefix + std::to_string(request.projector.GetGUID()) + "_" +
         std::to_string(request.unit) + "_view_" + std::to_string(number) + ".tif";
}

std::optional<Image> Render(const GoboRequest& request, Subject subject, std::int32_t edge) {
  const std::unique_ptr<host::BaseBitmap> bitmap = host::BaseBitmap::Alloc(edge, edge);
  if (!RenderTestPattern(&request.card, bitmap.get(), subject.window)) return std::nullopt;
  DeleteLegacyImages(host::GetStartupWriteFolder());
  const host::String name = NextFileName(request);
  const std::optional<host::String> path = WriteRamDiskTexture(
      bitmap.get(), name,
      request.mode == GoboMode::kFinalRender ? host::ImageFormat::kPng : host::ImageFormat::kTiff);
  if (!path) return std::nullopt;
  return Image{std::move(subject), edge, name, *path};
}

class RenderImages {
 public:
  std::optional<host::String> Provide(const GoboRequest& request, const Subject& subject) {
    if (std::optional<host::String> kept = Reuse(subject)) return kept;
    const std::optional<Image> image = Render(request, subject, subject.edge);
    if (!image) return std::nullopt;

    const std::lock_guard lock(mutex_);
    images_.push_back(*image);
    if (images_.size() > kMostRenderImages) {
      DeleteRamDiskTexture(images_.front().name);
      images_.pop_front();
    }
    return image->path;
  }

 private:
  std::optional<host::String> Reuse(const Subject& subject) {
    const std::lock_guard lock(mutex_);
    const auto found =
        std::ranges::find_if(images_, [&](const Image& image) { return image.Shows(subject); });
    if (found == images_.end()) return std::nullopt;
    images_.splice(images_.end(), images_, found);
    return found->path;
  }

  std::mutex mutex_;
  std::list<Image> images_;  // the least recently used first
};

class ViewImages {
 public:
  std::optional<host::String> Provide(const GoboRequest& request, const Subject& subject) {
    const Key key = {request.projector.GetDocument(), request.projector.GetGUID(), request.unit};
    const std::optional<Image> shown = Find(key);
    std::int32_t edge = subject.edge;
    if (shown && shown->Shows(subject)) {
      if (shown->edge == subject.edge || GeneratorUpdatesAreHeld()) return shown->path;
    } else if (shown) {
      edge = std::max(subject.edge / kPreviewReduction, kSmallestPreview);
      if (edge < subject.edge) RequestGeneratorUpdate(request.projector);
    }
    const std::optional<Image> image = Render(request, subject, edge);
    if (!image) return std::nullopt;

    const std::lock_guard lock(mutex_);
    const Image replaced = std::exchange(images_[key], *image);
    if (!replaced.name.IsEmpty()) DeleteRamDiskTexture(replaced.name);
    return image->path;
  }

 private:
  // The document is only compared, so it may have been closed.
  using Key = std::tuple<const host::BaseDocument*, std::uint64_t, std::int32_t>;

  std::optional<Image> Find(const Key& key) {
    const std::lock_guard lock(mutex_);
    const auto found = images_.find(key);
    return found != images_.end() ? std::optional(found->second) : std::nullopt;
  }

  std::mutex mutex_;
  std::map<Key, Image> images_;
};

}  // namespace

std::optional<host::String> GoboImage(const GoboRequest& request) {
  static RenderImages for_renders;
  static ViewImages for_views;
  const bool final_render = request.mode == GoboMode::kFinalRender;
  const Subject subject = {.window = GoboWindow(request.square, request.aspect),
                           .edge = GoboEdge(request.card_width, final_render, request.square.side),
                           .card = request.card.Data()};
  return final_render ? for_renders.Provide(request, subject) : for_views.Provide(request, subject);
}

}  // namespace kavel
