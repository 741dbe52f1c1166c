#include <gtest/gtest.h>

#include <filesystem>

#include "tests/support/module.h"

namespace {
const std::string path = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "kxmd.so";
}

const char* const kModulePath = path.c_str();

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  return RUN_ALL_TESTS();
}
