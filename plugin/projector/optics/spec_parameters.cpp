/*
 * Writes the data sheet of a projector's model into its text parameters and remembers the last
 * sheet per thread, so that updates with the same choices and catalogue merge the stored texts
 * instead of building them again.
 */
#include "plugin/projector/optics/spec_parameters.h"

#include <tuple>

#include "plugin/projector/parameters/values.h"

namespace kavel {

void WriteSpecSheetParameters(host::BaseContainer& data, const ProjectorDatabase* database) {
  const std::int32_t model = Get(data, PROJECTOR_MODEL);
  // The default texts are written when the condition below fails, which clears the sheet of an
  // earlier model.
  SpecSheetTexts texts;
  if (database != nullptr && !IsCustom(data) && model > 0) {
    texts = MakeSpecSheetTexts(BuildProjectorSpec(*database, model, Get(data, PROJECTOR_LENS),
                                                  Get(data, PROJECTOR_QUAD_PIXEL)));
  }
  for (const SpecParameter& row : kSpecParameters) Set(data, row.param, texts.*row.text);
}

void UpdateSpecSheetParameters(host::BaseContainer& data,
                               const std::shared_ptr<const ProjectorDatabase>& database) {
  if (database == nullptr || IsCustom(data)) return WriteSpecSheetParameters(data, nullptr);
  struct Sheet {
    std::weak_ptr<const ProjectorDatabase> database;
    std::tuple<std::int32_t, std::int32_t, bool> choices;
    host::BaseContainer texts;
  };
  thread_local Sheet last;
  const std::tuple choices(Get(data, PROJECTOR_MODEL), Get(data, PROJECTOR_LENS),
                           Get(data, PROJECTOR_QUAD_PIXEL));
  if (last.choices == choices && last.database.lock() == database) return data.Merge(last.texts);

  WriteSpecSheetParameters(data, database.get());
  // Copied back from the container after the write, and limited to the sheet's own parameters, so
  // a later Merge changes nothing else in the target.
  for (const SpecParameter& row : kSpecParameters) Set(last.texts, row.param, Get(data, row.param));
  last.choices = choices;
  last.database = database;
}

}  // namespace kavel
