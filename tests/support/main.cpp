#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>

#include "tests/support/module.h"
#include "tests/support/random_numbers.h"

namespace {
const std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
const std::string path = folder / "kxmd.so";
}  // namespace

const char* const kModulePath = path.c_str();

std::filesystem::path englishFolder() { return folder / "english"; }

std::string keptFile(const char* name) {
  std::ifstream file(folder / name, std::ios::binary);
  EXPECT_TRUE(file) << name;
  return {std::istreambuf_iterator<char>(file), {}};
}

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  giveEachRepetitionASeed();
  return RUN_ALL_TESTS();
}
