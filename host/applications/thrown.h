#pragma once

#include <string>

// What a program has done wrong, while the exception that it threw is handled.
std::string describeThrown();
