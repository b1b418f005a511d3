// Reads back which of the command line's tasks have failed. Main thread.
#pragma once

#include <string>
#include <vector>

namespace host {

// What modules passed to FailCommandLine since the session started, in order.
const std::vector<std::string>& CommandLineFailures();
void ForgetCommandLineFailures();

}  // namespace host
