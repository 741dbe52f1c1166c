#include <sys/stat.h>
#include <unistd.h>

#include <ctime>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>

#include "console/console.h"
#include "console/signals.h"
#include "host/applications/applications.h"
#include "host/files/named_file.h"
#include "host/files/recovery.h"
#include "host/files/settings.h"
#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/system.h"
#include "host/kxcore/undo_memory.h"
#include "host/loaded_module.h"
#include "host/resources/texts.h"
#include "host/text/spell_checker.h"
#include "kxcore/print.h"
#include "platform/machine/clock.h"
#include "platform/machine/faults.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/memory.h"
#include "platform/machine/pump.h"
#include "platform/strings/code_page.h"
#include "platform/strings/file_names.h"
#include "platform/strings/text_encoding.h"

namespace {

constexpr int kFailed = 1, kCantStart = 2;  // exit codes

std::filesystem::path homeFolder() {
  if (const char* home = std::getenv("KSTX_HOME")) return std::filesystem::absolute(home);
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
  return error || isTaken ? L"" : text::fromFileName(own.native());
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

std::wstring fullName(const std::filesystem::path& path) {
  return Machine::current().files.fullName(text::fromFileName(path.native()));
}

std::int64_t localDate() {
  const std::time_t now = std::time(nullptr);
  std::tm parts{};
  localtime_r(&now, &parts);
  return now + parts.tm_gmtoff;
}

// Ctrl+C ends the wait.
void sleepReally(std::int64_t milliseconds) { usleep(static_cast<useconds_t>(milliseconds * 1000)); }

struct Session {
  std::istream& input;
  Typist typist;
  std::wstring drawing = {};  // to begin with; a new one when none is given
};

void openFirst(Host& host, const std::wstring& drawing) {
  if (!drawing.empty()) host.documents.openDocumentFile(drawing.c_str());
  if (!host.documents.current()) host.documents.create();
}

void work(Host& host) {
  const UndoMemory memory;
  try {
    host.commandLine.run();
  } catch (const std::exception& error) {
    host.machine.faults.add(text::format(L"the session can't go on: %s", text::fromUtf8(error.what())));
  }
  keepUnsavedDrawings();
}

std::string decoded(std::istream& file) {
  const std::string contents(std::istreambuf_iterator<char>(file), {});
  return text::toUtf8(decodeText(contents).text);
}

// Answers whether everything went well. Throws when there is no home folder or no module.
bool run(const Session& session) {
  const bool isFile = session.typist == Typist::File;
  std::filesystem::create_directories(homeFolder());
  Host host;
  host.machine.ansiCodePage = text::codePageOfLanguage(userLanguage());
  std::istringstream commands(isFile ? decoded(session.input) : "");
  Console console(host.machine, isFile ? commands : session.input, session.typist);
  console.useHistory(homeFolder() / "history");
  host.machine.files.setDriveC(homeFolder());
  host.machine.files.makeFolder(host.documentsFolder);
  host.machine.memory.shared.set(homeFolder() / "shared");
  host.part<StartFolder>().path = fullName(std::filesystem::current_path());
  host.spareFolder = host.machine.files.fullName(spareFolder());
  loadSettings();
  host.machine.pump.idleHandlers.add(keepSettings);
  SpellChecker::start(L"C:\\words.txt");
  host.folder = fullName(programFolder());
  host.machine.program = host.folder + L"\\kstx.exe";
  host.system.appInfo.language = userLanguage();
  if (!host.system.appInfo.language->starts_with(L"zh"))
    speak(host.machine.modules, readTexts(programFolder() / "english"));
  host.machine.clock.realDate = localDate;
  host.machine.clock.realSleep = sleepReally;
  host.machine.clock.secondsEast = localDate() - std::time(nullptr);
  openFirst(host, session.drawing);
  {
    const LoadedModule module(host, programFolder() / "kxmd.so");
    host.applications.addOwn(text::fromFileName((programFolder() / "kxmd.so").native()));
    host.startupLoaders.run();
    if (const auto start = host.system.frameServices.pushInformation) start();
    if (!isFile) showLeftDrawings();
    if (session.typist == Typist::Person)
      kxutPrintf(L"HELP lists the commands and tells how to answer them.\n");
    work(host);
  }
  saveSettings();
  return host.machine.faults.all().empty() && !(isFile && host.commandLine.hasFailed);
}

int runOrExplain(const Session& session) {
  try {
    return run(session) ? 0 : kFailed;
  } catch (const std::exception& error) {
    std::cerr << "kstx can't start: " << error.what() << "\n";
    return kCantStart;
  }
}

}  // namespace

int main(int argc, char** argv) {
  const bool isAtTerminal = isatty(STDIN_FILENO) && isatty(STDOUT_FILENO);
  const Typist typist = isAtTerminal ? Typist::Person : Typist::Pipe;
  if (argc > 2) {
    std::cerr << "usage: kstx [DRAWING.dwg | FILE OF COMMANDS]\n";
    return kCantStart;
  }
  const std::filesystem::path path = argc == 2 ? std::filesystem::absolute(argv[1]) : "";
  const bool isDrawing = text::equalNoCase(text::fromFileName(path.extension().native()), L".dwg");
  std::ifstream file(path);
  if (argc == 2 && (std::filesystem::is_directory(path) || !file)) {
    std::cerr << argv[1] << " can't be read\n";
    return kCantStart;
  }
  signals::watch(isAtTerminal && (argc < 2 || isDrawing));
  if (argc < 2) return runOrExplain({std::cin, typist});
  if (isDrawing) return runOrExplain({std::cin, typist, text::fromFileName(path.native())});
  return runOrExplain({file, Typist::File});
}
