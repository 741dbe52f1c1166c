#include "platform/machine/file_turn.h"

#include <cerrno>
#include <filesystem>
#include <map>
#include <memory>

#include "platform/machine/clock.h"
#include "platform/machine/machine.h"
#include "platform/machine/owned_file.h"
#include "platform/strings/file_names.h"
#include "strings/characters.h"
#include "strings/composed.h"
#include "strings/hex.h"

namespace fs = std::filesystem;

namespace {

struct Held {
  std::unique_ptr<OwnedFile> sign;
  int times = 0;
};

// Also a second thread has to wait.
thread_local std::map<std::string, Held> held;

// The sign stands beside the file, where colleagues see it too, and has one name for all spellings of the
// file's.
std::string signFor(const fs::path& path) {
  std::error_code error;
  const fs::path file = fs::weakly_canonical(path, error);
  const std::wstring name = text::lower(text::composed(text::fromFileName(file.filename().native())));
  const std::size_t sum = std::hash<std::string>()(text::toUtf8(name));
  return file.parent_path() /
         ("~kstx-" + text::toHex({reinterpret_cast<const char*>(&sum), sizeof sum}) + ".tmp");
}

// None after a long time. Where no sign can be made, no file can be replaced either, and who tries is told
// why.
std::unique_ptr<OwnedFile> putUp(const std::string& sign) {
  constexpr int kMilliseconds = 5, kTries = 4000;
  for (int i = 0; i < kTries; ++i) {
    auto own = std::make_unique<OwnedFile>(sign, 0666);
    if (own->error() != EEXIST) return own;
    if (!OwnedFile::removeLeft(sign)) Machine::current().clock.sleep(kMilliseconds);
  }
  return nullptr;
}

}  // namespace

FileTurn::FileTurn(const std::string& path) : sign_(signFor(path)) {
  Held& turn = held[sign_];
  if (turn.times == 0) turn.sign = putUp(sign_);
  isOurs_ = turn.sign != nullptr;
  ++turn.times;
}

FileTurn::~FileTurn() {
  const auto turn = held.find(sign_);
  if (--turn->second.times > 0) return;
  std::error_code error;
  if (turn->second.sign && !turn->second.sign->error()) fs::remove(sign_, error);
  held.erase(turn);
}
