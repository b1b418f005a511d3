// Shows and stores the settings of the preferences page, and handles its two buttons.
#include "host/plugins/preferences_page.h"

#include <cmath>

#include "engine/update/diagnosis.h"
#include "host/loop/events.h"
#include "host/plugins/description.h"
#include "host/scene/document.h"
#include "host/scene/open_documents.h"
#include "host/system/prompts.h"
#include "plugin/base/preference_gradient.h"
#include "plugin/base/preference_store.h"
#include "plugin/base/preferences.h"
#include "plugin/materials/materials.h"
#include "plugin/preferences/preferences.h"
#include "plugin/projector/projector.h"
#include "plugin/update/update.h"

namespace kavel {
namespace {

using host::GeData;

// Both the description and the page are registered under this name, so the two have to match.
constexpr char kResource[] = "projectorprefs";

// What has to be brought up to date in the active document when a setting changes.
struct Effect {
  PreferenceId setting;
  void (*apply)(host::BaseDocument*);
};
// Settings without a row need no work on materials; AnnounceChange still signals them and redraws.
// To give a setting an effect, add a row.
constexpr Effect kEffects[] = {
    {PREFS_BODY_GLOW, ApplyPrefsToPluginMaterials},
    {PREFS_PART_GLOW, ApplyPrefsToPluginMaterials},
    {PREFS_SLIDE_IMAGE, RefreshAllSlideMaterials},
    {PREFS_SLIDE_IMAGE_WIDTH, RefreshAllSlideMaterials},
    {PREFS_SLIDE_TITLE_SIZE, RefreshAllSlideMaterials},
};

bool IsFile(std::int32_t id) {
  return id == PREFS_SLIDE_IMAGE || id == PREFS_CERTIFICATE_BUNDLE;
}

// The value in the type of a text or file setting; nullopt for any other setting.
std::optional<GeData> AsText(std::int32_t id, const GeData& value) {
  if (id == PREFS_PROXY) return value.GetString("");
  if (IsFile(id)) return value.GetFilename();
  return {};
}

GeData ShownNumber(const PrefsDefaultRow& row) {
  const double number = PrefsNumber(row.id);
  switch (row.kind) {
    case PrefsKind::kInteger:
      return static_cast<std::int32_t>(std::floor(number + 0.5));
    case PrefsKind::kFlag:
      return std::int32_t{number >= 0.5};
    case PrefsKind::kReal:
      break;
  }
  return number;
}

// An empty value stands for a gradient that could not be loaded.
GeData ShownGradient() {
  const std::unique_ptr<host::Gradient> gradient = LoadPrefsGradient();
  return gradient == nullptr ? GeData() : gradient->ToData();
}

// Returns false for an id that is no setting.
bool StoreSetting(std::int32_t id, const GeData& value) {
  if (id == PREFS_BEAM_GRADIENT) {
    // A value that is not a gradient leaves the stored one as it was. The result is still true,
    // because the id is a known setting.
    if (const auto gradient = host::Gradient::FromData(value)) StorePrefsGradient(*gradient);
    return true;
  }
  if (const std::optional<GeData> text = AsText(id, value)) {
    EditPreferences([&](host::BaseContainer& data) { data.SetData(id, *text); });
    return true;
  }
  // Whatever is neither the gradient nor a text or file is treated as a number, and
  // StoreTypedPreference decides whether the id exists.
  return StoreTypedPreference(id, value.GetFloat());
}

// Call this after the new value is stored, since what it triggers reads the preferences again.
void AnnounceChange(std::int32_t id) {
  SignalPrefsChanged();
  // Network settings are passed on and change nothing in a scene, so the materials, the generators
  // and the redraw are skipped.
  if (id == PREFS_PROXY || id == PREFS_CERTIFICATE_BUNDLE) return PushNetworkPreferences();
  for (const Effect& effect : kEffects) {
    if (effect.setting == id) effect.apply(host::GetActiveDocument());
  }
  // This one changes figures, which must not be stale in any document.
  if (id == PREFS_LENS_LOSS) {
    for (host::BaseDocument* document : host::OpenDocuments()) MarkAllGeneratorsDirty(document);
  }
  host::EventAdd();
}

// With the source "none" or no source, the line reads "Proxy: direct". With a source but no usable
// address it reads "Proxy: not usable", followed by the source in brackets. The certificate and
// the notes appear only if there are any.
std::string DiagnosisText(const ConnectionDiagnosis& diagnosis) {
  std::string text = diagnosis.message;
  const bool direct = diagnosis.proxy_source.empty() || diagnosis.proxy_source == "none";
  const std::string address = diagnosis.proxy.empty() ? "not usable" : diagnosis.proxy;
  text += "\n\nProxy: " + (direct ? "direct" : address + " (" + diagnosis.proxy_source + ")");
  if (!diagnosis.certificate_bundle.empty()) {
    text += "\nCompany certificate: " + diagnosis.certificate_bundle;
  }
  if (!diagnosis.notes.empty()) text += "\n" + diagnosis.notes;
  return text;
}

class ProjectorPrefsPage final : public host::PrefsDialogObject {
 public:
  bool InitValues(host::BaseContainer& initial) override {
    // Missing defaults are stored first; if that fails, the page gets no values at all.
    if (!EnsurePrefsDefaults()) return false;
    for (const PrefsDefaultRow& row : PrefsDefaultRows()) {
      initial.SetData(row.id, row.default_value);
    }
    initial.SetData(PREFS_BEAM_GRADIENT, ShownGradient());
    // These are exactly the ids for which AsText returns a value, which is why its result can be
    // dereferenced. A new text or file setting has to be added in both places.
    for (const PreferenceId id : {PREFS_SLIDE_IMAGE, PREFS_PROXY, PREFS_CERTIFICATE_BUNDLE}) {
      initial.SetData(id, *AsText(id, {}));
    }
    return true;
  }

  // Tries the gradient, then the numeric settings, then texts and files. Any other id gives
  // nullopt.
  std::optional<GeData> GetDParameter(const host::BaseList2D&,
                                      const host::DescId& id) const override {
    if (id.id == PREFS_BEAM_GRADIENT) return ShownGradient();
    if (const PrefsDefaultRow* row = FindPrefsDefaultRow(id.id)) return ShownNumber(*row);
    return AsText(id.id, PrefsData(id.id));
  }

  bool SetDParameter(host::BaseList2D&, const host::DescId& id, const GeData& value) override {
    // An unknown id is refused before anything is announced.
    if (!StoreSetting(id.id, value)) return false;
    AnnounceChange(id.id);
    return true;
  }

  bool Message(host::BaseList2D& node, std::int32_t type, void* data) override {
    const auto* button =
        type == host::MSG_BUTTON ? static_cast<const host::DescId*>(data) : nullptr;
    if (button != nullptr && button->id == PREFS_DIAGNOSE_CONNECTION) {
      // The current settings are pushed first, so that the diagnosis tests the connection with
      // what the page shows.
      PushNetworkPreferences();
      host::MessageDialog(DiagnosisText(DiagnoseServerConnection()));
    } else if (button != nullptr && button->id == PREFS_RESET_DISPLAY) {
      ResetDisplayPreferences();
      AnnounceChange(PREFS_RESET_DISPLAY);
    }
    // The base class gets every message, including those of the two buttons handled above.
    return PrefsDialogObject::Message(node, type, data);
  }
};

}  // namespace

bool RegisterPrefsPage() {
  // Runs before the registration so that the defaults are there even if the page is never opened.
  // The result is not checked here; InitValues calls it again and does check.
  EnsurePrefsDefaults();
  // The page refers to the description, so that is registered first. If it fails, the page is not
  // registered.
  return host::RegisterDescription(kPreferencesId, kResource) &&
         host::RegisterPreferencesPage(
             {.id = kPreferencesId,
              .title = "Kavel Engine",
              .allocate = [] { return std::make_unique<ProjectorPrefsPage>(); },
              .description = kResource});
}

}  // namespace kavel
