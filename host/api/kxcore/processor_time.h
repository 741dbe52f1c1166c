#pragma once

#include <cstdint>

// A count that goes on with time, and by how much in a second.
std::uint64_t kxutRDTSC();
std::uint64_t kxutQueryCPUFrequency();
