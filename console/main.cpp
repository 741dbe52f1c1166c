#include <sys/stat.h>
#include <unistd.h>

#include <ctime>
#include <filesystem>
#include <fstream>
#include <iostream>

#include "console/console.h"
#include "host/files/recovery.h"
#include "host/files/settings.h"
#include "host/host.h"
#include "host/loaded_module.h"

namespace {

std::filesystem::path homeFolder() {
  if (const char* home = std::getenv("KSTX_HOME")) return home;
  const char* user = std::getenv("HOME");
  return std::filesystem::path(user ? user : "/tmp") / ".kstx";
}

// For drawings that don't get into the home folder; none when somebody else has taken its name.
std::wstring spareFolder() {
  std::error_code error;
  const std::filesystem::path temporary = std::filesystem::temp_directory_path(error);
  const std::filesystem::path own = temporary / ("kstx-" + std::to_string(getuid()));
  struct stat status {};
  const bool isTaken = lstat(own.c_str(), &status) == 0 && status.st_uid != getuid();
  return error || isTaken ? L"" : own.wstring();
}

std::filesystem::path programFolder() {
  return std::filesystem::read_symlink("/proc/self/exe").parent_path();
}

// As the system's own setting has it: "zh_CN.UTF-8" means "zh-CN".
std::wstring userLanguage() {
  const char* setting = std::getenv("LANG");
  std::string language = setting ? setting : "";
  language.resize(std::min(language.find_first_of(".@"), language.size()));
  const std::size_t country = language.find('_');
  if (country == std::string::npos) return L"en-US";
  language[country] = '-';
  return text::fromUtf8(language);
}

std::int64_t localDate() {
  const std::time_t now = std::time(nullptr);
  std::tm parts{};
  localtime_r(&now, &parts);
  return now + parts.tm_gmtoff;
}

// Answers whether nothing went wrong behind the user's back.
bool session(std::istream& input, bool typedByHand) {
  Host host;
  Console console(host.machine, input, std::cout, typedByHand);
  std::filesystem::create_directories(homeFolder());
  host.machine.files.setDriveC(homeFolder());
  host.spareFolder = host.machine.files.fullName(spareFolder());
  loadSettings();
  host.folder = host.machine.files.fullName(programFolder().wstring());
  host.system.appInfo.language = userLanguage();
  host.machine.clock.realDate = localDate;
  host.machine.clock.secondsEast = localDate() - std::time(nullptr);
  host.documents.create();
  {
    const LoadedModule module(host, programFolder() / "kxmd.so");
    host.applications.addOwn((programFolder() / "kxmd.so").wstring());
    host.startupLoaders.run();
    if (typedByHand) showLeftDrawings();
    try {
      host.commandLine.run();
    } catch (const std::exception& error) {
      host.machine.faults.add(text::format(L"the session can't go on: %s", text::fromUtf8(error.what())));
    }
    keepUnsavedDrawings();
  }
  saveSettings();
  return host.machine.faults.all().empty();
}

}  // namespace

int main(int argc, char** argv) {
  endInputOnSignals();
  if (argc > 2) {
    std::cerr << "usage: kstx [FILE]\n";
    return 2;
  }
  if (argc < 2) return session(std::cin, true) ? 0 : 1;
  std::ifstream file(argv[1]);
  if (!file) {
    std::cerr << argv[1] << " can't be read\n";
    return 2;
  }
  return session(file, false) ? 0 : 1;
}
