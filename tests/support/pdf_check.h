// Reads a PDF file back with qpdf and Poppler's tools, as independent witnesses.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <sstream>
#include <string>
#include <vector>

#include "engine/base/number_text.h"
#include "engine/base/text.h"

namespace kavel {

// Runs `tool FILE tail` and returns its output. Fails the test if the tool fails.
inline std::string RunPdfTool(const std::string& tool, const std::filesystem::path& file,
                              const std::string& tail = "") {
  // The quotes allow spaces in the path, but a single quote in it would end the argument early.
  // Error output is merged in, so that the failure message can show it.
  const std::string command = tool + " '" + file.string() + "' " + tail + " 2>&1";
  std::string output;
  FILE* pipe = popen(command.c_str(), "r");
  char buffer[4096];
  while (const std::size_t count = std::fread(buffer, 1, sizeof buffer, pipe)) {
    output.append(buffer, count);
  }
  EXPECT_EQ(pclose(pipe), 0) << command << "\n" << output;
  return output;
}

struct PdfWord {
  std::string text;
  double left, top, right, bottom;  // points
};
using PdfPageWords = std::vector<PdfWord>;

inline std::vector<PdfPageWords> ReadPdfWords(const std::filesystem::path& file) {
  std::vector<PdfPageWords> pages;
  std::istringstream lines(RunPdfTool("pdftotext -bbox", file, "-"));
  for (std::string line; std::getline(lines, line);) {
    if (line.find("<page ") != std::string::npos) pages.emplace_back();
    if (line.find("<word ") == std::string::npos) continue;
    const auto number = [&](const std::string& name) {
      // Skips the name and the two characters after it: in xMin="72.5" the number starts 4 + 2 = 6
      // characters on.
      return ReadNumberPrefix(line.substr(line.find(name) + name.size() + 2)).value;
    };
    const std::size_t start = line.find('>') + 1;
    // The word is the text between the first > and the last < of its line. It belongs to the page
    // opened last, so a page line must come before its words.
    pages.back().push_back({line.substr(start, line.rfind('<') - start), number("xMin"),
                            number("yMin"), number("xMax"), number("yMax")});
  }
  return pages;
}

// The printed lines of each page, with one space between words.
inline std::vector<std::vector<std::string>> ReadPdfLines(const std::filesystem::path& file) {
  std::vector<std::vector<std::string>> pages;
  std::istringstream text(RunPdfTool("pdftotext -layout", file, "-"));
  // pdftotext ends each page with a form feed, so the last one does not add an empty page.
  for (std::string page; std::getline(text, page, '\f');) {
    pages.emplace_back();
    std::istringstream lines(page);
    // One pass may turn four spaces into two, so the replacement is repeated until no pair is
    // left.
    for (std::string line; std::getline(lines, line);) {
      while (line.find("  ") != std::string::npos) ReplaceAllInPlace(line, "  ", " ");
      pages.back().emplace_back(Trimmed(line, " "));
    }
  }
  return pages;
}

inline int CountPdfLines(const std::vector<std::vector<std::string>>& pages,
                         const std::string& wanted) {
  int count = 0;
  // Lines have to match as a whole, with the single spaces that ReadPdfLines leaves.
  for (const auto& lines : pages) count += static_cast<int>(std::ranges::count(lines, wanted));
  return count;
}

// No word overlaps another, only the footer lies in a margin, and the page has its number.
inline void ExpectCleanPage(const PdfPageWords& words, std::size_t number, std::size_t count) {
  // In points, like the word boxes, with the vertical axis running down from the top. The slack
  // absorbs rounding in the reported boxes.
  constexpr double kMargin = 46.77, kWidth = 595.276, kHeight = 841.89, kSlack = 0.1;
  std::string footer;
  for (const PdfWord& word : words) {
    const bool inside = word.left > kMargin - kSlack && word.right < kWidth - kMargin + kSlack &&
                        word.top > kMargin - kSlack;
    EXPECT_TRUE(inside) << word.text << " on page " << number;
    // The bottom margin starts at 841.89 - 46.77 = 795.12. A word that starts below this belongs
    // to the footer; one that starts above it must also end above it, so a line that runs into the
    // margin fails.
    if (word.top > kHeight - kMargin) {
      footer += word.text + " ";
    } else {
      EXPECT_LT(word.bottom, kHeight - kMargin + kSlack) << word.text << " on page " << number;
    }
    // Comparing with the earlier words alone visits each pair once.
    for (const PdfWord* other = words.data(); other != &word; ++other) {
      // Boxes overlap only if they share more than 0.1 points in both directions, so words that
      // merely touch are accepted.
      if (word.left + kSlack < other->right && other->left + kSlack < word.right &&
          word.top + kSlack < other->bottom && other->top + kSlack < word.bottom) {
        ADD_FAILURE() << word.text << " overlaps " << other->text << " on page " << number;
      }
    }
  }
  const std::string wanted = "Page " + std::to_string(number) + " of " + std::to_string(count);
  // Other text may come before the page number. A page without a footer fails, as the text is then
  // empty.
  EXPECT_TRUE(footer.ends_with(wanted + " ")) << footer;
}

// The file is well formed, its fonts are embedded Unicode subsets, and every page is clean.
inline void ExpectSoundPdf(const std::filesystem::path& file) {
  EXPECT_EQ(RunPdfTool("qpdf --check", file).find("WARNING"), std::string::npos);
  // The first two lines that pdffonts prints are its headings.
  std::istringstream fonts(RunPdfTool("pdffonts", file, "| tail -n +3"));
  int font_count = 0;
  for (std::string line; std::getline(fonts, line); ++font_count) {
    // The three columns say whether the font is embedded, is a subset and has a map to Unicode.
    EXPECT_NE(line.find(" yes yes yes "), std::string::npos) << line;
  }
  // A file without fonts would pass the loop unchecked.
  EXPECT_GT(font_count, 0);
  const std::vector<PdfPageWords> pages = ReadPdfWords(file);
  for (std::size_t i = 0; i < pages.size(); ++i) ExpectCleanPage(pages[i], i + 1, pages.size());
}

}  // namespace kavel
