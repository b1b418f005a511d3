// Names a catalogue projector after its model and lens, keeping what the user typed into the name.
// A custom projector loses such a name. Any thread that may use the object.
#pragma once

#include <string>

#include "engine/display/automatic_names.h"
#include "host/scene/object.h"

namespace kavel {

// All parts are empty without a model or a catalogue.
AutoName AutoNameOfContainer(const host::BaseContainer& data);

struct ProjectorLabels {
  std::string model;
  std::string lens;
};
// Empty for a custom projector and for null.
ProjectorLabels ProjectorListLabels(const host::BaseObject* object);

enum class Renaming {
  kAlways,
  kOnlyWhenRemembered,  // leaves an object alone that never had an automatic name
};
// Does nothing while model and lens are those of the last automatic name.
void AutoRenameProjector(host::BaseObject& object, Renaming renaming);

}  // namespace kavel
