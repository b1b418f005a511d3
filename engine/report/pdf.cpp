/*
 * Draws the pages through Cairo's PDF surface into a string and saves that string as the last
 * step. Cairo hands its output to Append piece by piece, and Finish makes it write the rest, so
 * the string is complete only after Finish. Errors while drawing are kept by Cairo and read once,
 * at the end.
 */
#include "engine/report/pdf.h"

#include <cairo-pdf.h>

#include <cassert>
#include <cmath>
#include <new>

#include "engine/base/number_text.h"
#include "engine/base/save_file.h"

namespace kavel {
namespace {

cairo_status_t Append(void* bytes, const unsigned char* data, unsigned int length) {
  // An exception must not pass through Cairo's C code, so a lack of memory becomes a status that
  // Finish later returns.
  try {
    static_cast<std::string*>(bytes)->append(reinterpret_cast<const char*>(data), length);
    return CAIRO_STATUS_SUCCESS;
  } catch (const std::bad_alloc&) {
    return CAIRO_STATUS_NO_MEMORY;
  }
}

class PdfPainter final : public ReportPainter {
 public:
  // All pages have the size of `first`. `bytes` must outlive the painter.
  PdfPainter(const ReportFonts& fonts, const ReportPage& first, std::string& bytes)
      : ReportPainter(fonts, Medium::kPaper),
        surface_(cairo_pdf_surface_create_for_stream(Append, &bytes, first.width, first.height),
                 cairo_surface_destroy) {
    SetTarget(surface_, {0, 0, first.width, first.height});
  }

  void SetMetadata(cairo_pdf_metadata_t entry, std::string_view text) {
    if (!text.empty()) {
      cairo_pdf_surface_set_metadata(surface_.get(), entry, PrintableText(text).c_str());
    }
  }

  void AddPage(const ReportPage& page, const FrameImages& images) {
    // The items are already in points, the unit of the PDF surface, so the default placement
    // leaves them as they are.
    PaintDrawList(page.items, images, {});
    cairo_show_page(Context());
    // Counted before the bookmarks, because Cairo numbers pages from 1. A heading at y 120.4 on
    // the second page gets "page=2 pos=[0 120]".
    ++page_count_;
    for (const ReportBookmark& bookmark : page.bookmarks) {
      const std::string target = "page=" + std::to_string(page_count_) + " pos=[0 " +
                                 std::to_string(std::lround(bookmark.y)) + "]";
      cairo_pdf_surface_add_outline(surface_.get(), CAIRO_PDF_OUTLINE_ROOT,
                                    PrintableText(bookmark.title).c_str(), target.c_str(), {});
    }
  }

  // The context's status tells of failed drawing and the surface's of failed output. The first
  // error in that order is returned.
  cairo_status_t Finish() {
    const cairo_status_t drawing = cairo_status(Context());
    cairo_surface_finish(surface_.get());
    return drawing != CAIRO_STATUS_SUCCESS ? drawing : cairo_surface_status(surface_.get());
  }

 private:
  Surface surface_;
  int page_count_ = 0;
};

}  // namespace

std::string WritePdfReport(const std::filesystem::path& file, std::span<const ReportPage> pages,
                           const Report& report, const FrameImages& images,
                           const ReportFonts& fonts) {
  assert(!pages.empty());
  if (!fonts.IsLoaded()) return kFontsMissingText;

  const CLocaleScope c_locale;
  // Declared before the painter and so destroyed after it, as Cairo may write to it until the
  // surface is gone.
  std::string bytes;
  PdfPainter painter(fonts, pages.front(), bytes);
  painter.SetMetadata(CAIRO_PDF_METADATA_TITLE, report.title);
  painter.SetMetadata(CAIRO_PDF_METADATA_CREATOR, "Kavel Engine");
  for (const ReportPage& page : pages) painter.AddPage(page, images);
  if (const cairo_status_t status = painter.Finish(); status != CAIRO_STATUS_SUCCESS) {
    return cairo_status_to_string(status);
  }
  if (!SaveFile(file, bytes)) {
    return file.string() +
           " could not be written. Check that it is not open elsewhere, and check the folder, its "
           "permissions and the free space.";
  }
  return {};
}

}  // namespace kavel
