// Precompiled for the unoptimised folders of the test builds.
#pragma once

#include "libraries.h"

// As GoogleTest's CMake package defines it for the tests.
#define GTEST_HAS_PTHREAD 1
#include <gtest/gtest.h>
