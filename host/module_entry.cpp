// The entry point through which the host calls a module. Compiled into each module.
#include "host/plugins/module.h"

extern "C" __attribute__((visibility("default"))) std::int32_t c4d_main(std::int32_t action,
                                                                        void* p1, void* p2, void*) {
  static host::ModuleEntry entry({PluginStart, PluginEnd, PluginMessage});
  return entry.Dispatch(action, p1, p2);
}
