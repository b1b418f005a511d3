/*
 * Ends the run through abort, so neither destructors nor exit handlers run after the reason is
 * printed.
 */
#include "host/plugins/guard.h"

#include <cstdlib>
#include <iostream>

namespace host {

void EndRun(const std::string& reason) {
  // abort need not flush open streams, so pending output could be lost without this.
  std::cout.flush();
  std::cerr << "The run ends: " << reason << std::endl;
  std::abort();
}

void EndRunAfter(const char* callback, const char* exception) {
  EndRun(std::string(callback) + " threw an exception: " + exception);
}

}  // namespace host
