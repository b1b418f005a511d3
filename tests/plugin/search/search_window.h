// The search window, open on the sample catalogue, and what a user does in it.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/catalogue/database_service.h"
#include "host/driver/window_driver.h"
#include "host/plugins/command_data.h"
#include "plugin/search/search.h"
#include "tests/support/projector_scene.h"

namespace kavel {

class SearchWindow : public ProjectorScene {
 protected:
  using Texts = std::vector<std::string>;

  static host::WindowDriver Open() {
    EXPECT_TRUE(host::CallCommand(kSearchCommand));
    return host::WindowDriver(kSearchCommand);
  }

  std::string TextOf(std::int32_t gadget) const { return window_.State(gadget).text; }
  bool Shows(std::int32_t area, const std::string& text) const {
    return window_.FindText(area, text).has_value();
  }
  host::Rect Place(std::int32_t area, const std::string& text) const {
    return window_.FindText(area, text).value();
  }
  int WidthOf(std::int32_t gadget) const { return window_.State(gadget).place.width; }
  // The value on the first row of the card.
  std::string CardModel() const { return window_.DrawnTexts(SEARCH_CARD).at(1); }

  void Pin(const std::string& model) {
    window_.Click(SEARCH_RESULTS, host::PixelPoint{16, Place(SEARCH_RESULTS, model).Centre().y});
  }

  host::WindowDriver window_ = Open();
};

}  // namespace kavel
