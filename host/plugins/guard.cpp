#include "host/plugins/guard.h"

#include <cstdlib>
#include <iostream>

namespace host {

void EndRun(const char* callback, const char* what) {
  std::cout.flush();
  std::cerr << "The run ends: " << callback << " let an exception out: " << what << std::endl;
  std::abort();
}

}  // namespace host
