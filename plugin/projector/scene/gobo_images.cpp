/*
 * Renders a projector's test card into an image file and hands it out as a shared object whose
 * destructor deletes that file. MakeGoboImage gathers the inputs into a GoboSubject, and an
 * earlier image is reused when its subject compares equal and its file still exists. Final renders
 * search one list shared by the whole process, while a viewport build compares with the image it
 * showed last and may settle for a preview.
 */
#include "plugin/projector/scene/gobo_images.h"

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <list>
#include <mutex>
#include <string>
#include <utility>

#include "host/system/startup_folder.h"
#include "plugin/projector/scene/generator_update.h"

namespace kavel {
namespace {

constexpr std::size_t kMostRenderImages = 128;
constexpr std::int32_t kPreviewReduction = 4;
constexpr std::int32_t kSmallestPreview = 256;
constexpr char kFilePrefix[] = "gobo_";

// Older versions kept their images on disk. A folder is cleared only once.
void DeleteLegacyImages(const std::filesystem::path& startup_folder) {
  namespace fs = std::filesystem;
  static std::mutex mutex;
  static fs::path cleared;
  if (startup_folder.empty()) return;
  {
    const std::lock_guard lock(mutex);
    // The folder is marked before its files are removed, so a second thread returns at once
    // instead of deleting alongside the first.
    if (std::exchange(cleared, startup_folder) == startup_folder) return;
  }
  std::error_code error;
  for (fs::directory_iterator entry(startup_folder / "kavel_gobo", error);
       !error && entry != fs::directory_iterator(); entry.increment(error)) {
    // Kept apart from `error`, which ends the loop: one file that cannot be removed does not stop
    // the others from going. A missing folder sets `error`, and the loop never starts.
    std::error_code ignored;
    if (!entry->is_directory(ignored) &&
        entry->path().filename().string().starts_with(kFilePrefix)) {
      fs::remove(entry->path(), ignored);
    }
  }
}

std::string NextFileName(const GoboRequest& request) {
  static std::atomic<std::uint32_t> files_written = 0;
  // The number keeps a new image from reusing the name of one that is still held; otherwise the
  // old image's destructor would delete the new file.
  const std::uint32_t number = ++files_written;
  if (request.mode == GoboMode::kFinalRender) {
    return kFilePrefix + ("render_" + std::to_string(number)) + ".png";
  }
  return kFilePrefix + std::to_string(request.projector.GetGUID()) + "_" +
         std::to_string(request.unit) + "_view_" + std::to_string(number) + ".tif";
}

SharedGobo Render(const GoboRequest& request, const GoboSubject& subject, std::int32_t edge) {
  const std::unique_ptr<host::BaseBitmap> bitmap = host::BaseBitmap::Alloc(edge, edge);
  if (!RenderTestPattern(&request.card, bitmap.get(), subject.window)) return nullptr;
  DeleteLegacyImages(host::GetStartupWriteFolder());
  const host::String name = NextFileName(request);
  const std::optional<host::String> path = WriteRamDiskTexture(
      bitmap.get(), name,
      request.mode == GoboMode::kFinalRender ? host::ImageFormat::kPng : host::ImageFormat::kTiff);
  return path ? std::make_shared<GoboImage>(subject, edge, name, *path) : nullptr;
}

SharedGobo ViewImage(const GoboRequest& request, const GoboSubject& subject,
                     const SharedGobo& shown) {
  // The first image of a unit is rendered at full size. A changed subject gets a quarter of the
  // edge but at least 256: 2048 gives 512, and 512 gives 256. At 256 nothing is saved, so no
  // rebuild is requested. An unchanged subject keeps its preview while updates are held, and the
  // first build after that leaves `edge` at full size.
  std::int32_t edge = subject.edge;
  if (shown != nullptr && shown->Shows(subject)) {
    if (!shown->IsPreview() || GeneratorUpdatesAreHeld()) return shown;
  } else if (shown != nullptr) {
    edge = std::max(subject.edge / kPreviewReduction, kSmallestPreview);
    if (edge < subject.edge) RequestGeneratorUpdate(request.projector);
  }
  return Render(request, subject, edge);
}

// A running render holds its images itself, however many it needs.
class RenderImages {
 public:
  SharedGobo Provide(const GoboRequest& request, const GoboSubject& subject) {
    if (SharedGobo kept = Reuse(subject)) return kept;
    SharedGobo image = Render(request, subject, subject.edge);
    if (image == nullptr) return nullptr;

    // The lock is taken after rendering, so two threads that miss the same subject each render it.
    // Dropping the oldest entry gives up the list's share alone; the file stays until its last
    // holder lets go.
    const std::lock_guard lock(mutex_);
    images_.push_back(image);
    if (images_.size() > kMostRenderImages) images_.pop_front();
    return image;
  }

 private:
  SharedGobo Reuse(const GoboSubject& subject) {
    const std::lock_guard lock(mutex_);
    const auto found = std::ranges::find_if(
        images_, [&](const SharedGobo& image) { return image->Shows(subject); });
    if (found == images_.end()) return nullptr;
    // Splicing moves the node without invalidating `found`, so it can still be read afterwards.
    images_.splice(images_.end(), images_, found);
    return *found;
  }

  std::mutex mutex_;
  std::list<SharedGobo> images_;  // the least recently used first
};

}  // namespace

GoboImage::GoboImage(GoboSubject subject, std::int32_t edge, host::String name, host::String path)
    : subject_(std::move(subject)), edge_(edge), name_(std::move(name)), path_(std::move(path)) {}

GoboImage::~GoboImage() {
  DeleteRamDiskTexture(name_);
}

bool GoboImage::Shows(const GoboSubject& subject) const {
  return subject_ == subject && RamDiskTextureExists(name_);
}

SharedGobo MakeGoboImage(const GoboRequest& request, const SharedGobo& shown) {
  static RenderImages for_renders;
  const bool final_render = request.mode == GoboMode::kFinalRender;
  // Projector, unit and mode are not part of the subject, so different projectors can share one
  // final image.
  const GoboSubject subject = {
      .window = GoboWindow(request.square, request.aspect),
      .edge = GoboEdge(request.card_width, final_render, request.square.side),
      .card = request.card.Data(),
      .card_images = TestPatternImageStamps(request.card)};
  return final_render ? for_renders.Provide(request, subject) : ViewImage(request, subject, shown);
}

}  // namespace kavel
