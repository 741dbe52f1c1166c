/*
 * Runs the console program, from its one argument to its exit code. main tells an option, a
 * drawing and a file of commands apart and hands a Session to runOrExplain, which turns the
 * outcome of run, or what it throws, into a code. run sets up the host, the console and the
 * folders, opens the first drawing, loads the module and lets work do the steps. The objects in
 * its inner block undo themselves in reverse order, before the settings are saved.
 */
#include <malloc.h>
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
#include "host/applications/thrown.h"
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
#include "platform/machine/user_settings.h"
#include "platform/strings/code_page.h"
#include "platform/strings/file_names.h"
#include "platform/strings/line_ends.h"
#include "platform/strings/text_encoding.h"

namespace {

// The second is for wrong usage, an unreadable file and whatever run throws; the first for a
// session that ended badly or lost output.
constexpr int kFailed = 1, kCantStart = 2;  // exit codes

// KSTX_HOME wins and may be relative. Without HOME the folder is /tmp/.kstx.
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
  // lstat looks at a link itself, so a link that somebody else has put there counts as taken,
  // wherever it leads. A name that doesn't exist yet is free.
  const bool isTaken = lstat(own.c_str(), &status) == 0 && status.st_uid != getuid();
  return error || isTaken ? L"" : text::fromFileName(own.native());
}

// Found through the running program, so it doesn't depend on the current folder or on how the
// program was called.
std::filesystem::path programFolder() {
  return std::filesystem::read_symlink("/proc/self/exe").parent_path();
}

// As the system's own setting has it: "zh_CN.UTF-8" means "zh-CN".
std::wstring userLanguage() {
  const char* setting = std::getenv("LANG");
  std::string language = setting ? setting : "";
  // Without a dot or an at sign the search gives npos, and the smaller size keeps the whole
  // setting.
  language.resize(std::min(language.find_first_of(".@"), language.size()));
  const std::size_t country = language.find('_');
  // A setting without a country, such as "C", or none at all counts as American English.
  if (country == std::string::npos) return L"en-US";
  language[country] = '-';
  return text::fromUtf8(language);
}

// The offset belongs to the given date, not to today, so summer time is in it: in Berlin 3600 in
// January and 7200 in July.
std::int64_t secondsEastAt(std::int64_t universalDate) {
  const std::time_t date = universalDate;
  std::tm parts{};
  localtime_r(&date, &parts);
  return parts.tm_gmtoff;
}

std::wstring fullName(const std::filesystem::path& path) {
  return Machine::current().files.fullName(text::fromFileName(path.native()));
}

// Ctrl+C ends the wait.
void sleepReally(std::int64_t milliseconds) { usleep(static_cast<useconds_t>(milliseconds * 1000)); }

struct Session {
  std::istream& input;
  Typist typist;
  std::wstring drawing = {};  // to begin with; a new one when none is given
};

// What a program types for a drawing isn't meant for another one.
bool openFirst(Host& host, const Session& session) {
  if (!session.drawing.empty()) host.documents.openDocumentFile(session.drawing.c_str());
  // A person gets a new drawing in place of one that didn't open; for other typists the session
  // ends here.
  if (!host.documents.current() && !session.drawing.empty() && session.typist != Typist::Person) return false;
  if (!host.documents.current()) host.documents.create();
  return true;
}

// Whatever is thrown becomes a fault, so that the unsaved drawings are still kept and run answers
// false.
void work(Host& host) {
  const UndoMemory memory;
  try {
    host.commandLine.run();
  } catch (...) {
    host.machine.faults.add(text::format(L"the session can't go on: %s", text::fromUtf8(describeThrown())));
  }
  keepUnsavedDrawings();
}

// What the user loads goes before the module that came first.
class UserApplications {
 public:
  explicit UserApplications(Host& host) : host_(host) {}
  // Declared after the module in run, it is destroyed first and so unloads the user's applications
  // while the module is still there.
  ~UserApplications() { host_.applications.unloadAll(); }
  UserApplications(const UserApplications&) = delete;
  UserApplications& operator=(const UserApplications&) = delete;

 private:
  Host& host_;
};

// The callback is global and refers to run's host, so it has to be gone before the host is.
class WhileWaiting {
 public:
  explicit WhileWaiting(std::function<void()> call) { signals::whileWaiting = std::move(call); }
  ~WhileWaiting() { signals::whileWaiting = nullptr; }
  WhileWaiting(const WhileWaiting&) = delete;
  WhileWaiting& operator=(const WhileWaiting&) = delete;
};

// The file is read and judged as a whole, so one in a wrong encoding is refused before any of its
// commands is done; lines from a pipe are judged one by one. The answer is UTF-8, which the
// console decodes again.
std::string decoded(std::istream& file) {
  const std::string contents(std::istreambuf_iterator<char>(file), {});
  const DecodedText decoded = decodeText(contents);
  if (decoded.letters == Letters::Wrong)
    throw std::runtime_error("the file is in another country's encoding. Save it as UTF-8 there");
  if (decoded.letters == Letters::Doubtful)
    std::cerr << "The file may be in another country's encoding: look at its letters.\n";
  return text::toUtf8(text::withPlainLineEnds(decoded.text));
}

// A virtual machine may take longer to hand out memory than a save takes to fill it.
void keepMemory() {
  // 256 MiB. With no blocks mapped on their own, large ones come from the heap too, and freed
  // memory at its end goes back to the system only beyond this size.
  constexpr int kKept = 256 << 20;
  mallopt(M_MMAP_MAX, 0);
  mallopt(M_TRIM_THRESHOLD, kKept);
}

// Answers whether everything went well. Throws when there is no home folder or no module.
bool run(const Session& session) {
  const bool isFile = session.typist == Typist::File;
  std::filesystem::create_directories(homeFolder());
  Host host;
  host.commandLine.tellsOfLeaks = false;
  host.machine.ansiCodePage = text::codePageOfLanguage(userLanguage());
  host.machine.settings.language = text::toUtf8(userLanguage());
  // Has to outlive the console, so it stands before it.
  std::istringstream commands(isFile ? decoded(session.input) : "");
  // For a file the constructor already takes all lines as steps, which then wait for the command
  // line.
  Console console(host.machine, isFile ? commands : session.input, session.typist);
  console.useHistory(homeFolder() / "history");
  // Names on drive C, such as that of the word list below, lead into the home folder from here on.
  host.machine.files.setDriveC(homeFolder());
  host.machine.files.makeFolder(host.documentsFolder);
  host.machine.memory.shared.set(homeFolder() / "shared");
  host.machine.files.startFolder = fullName(std::filesystem::current_path());
  host.spareFolder = host.machine.files.fullName(spareFolder());
  loadSettings();
  host.machine.pump.idleHandlers.add(keepSettings);
  host.machine.pump.wakeUp = takeStoredSettings;
  SpellChecker::start(L"C:\\words.txt");
  host.folder = fullName(programFolder());
  host.machine.program = host.folder + L"\\kstx.exe";
  host.system.appInfo.language = userLanguage();
  // Any language but Chinese gets the English texts, so "de-DE" does too.
  if (!host.system.appInfo.language->starts_with(L"zh"))
    speak(host.machine.modules, readTexts(programFolder() / "english"));
  host.machine.clock.realDate = [] { return std::int64_t{std::time(nullptr)}; };
  host.machine.clock.realSleep = sleepReally;
  host.machine.clock.zoneAt = secondsEastAt;
  // Left before the module is loaded and the settings are saved; the exit code is 1.
  if (!openFirst(host, session)) return false;
  {
    // The block ends the callback first, then the user's applications, then the module, all while
    // host and console still stand.
    const LoadedModule module(host, programFolder() / "kxmd.so");
    const UserApplications others(host);
    const WhileWaiting saving([&] { host.automaticSave.step(); });
    host.applications.addOwn(text::fromFileName((programFolder() / "kxmd.so").native()));
    host.startupLoaders.run();
    if (const auto start = host.system.frameServices.pushInformation) start();
    if (!isFile) showLeftDrawings();
    if (session.typist == Typist::Person)
      kxutPrintf(L"HELP lists the commands and tells how to answer them.\n");
    work(host);
  }
  saveSettings();
  const bool isPerson = session.typist == Typist::Person;
  // A fault spoils the result for everybody. A failed step does so only for a file or a pipe,
  // since a person has seen it and could answer again.
  return host.machine.faults.all().empty() && (isPerson || !host.machine.user.hasFailed);
}

int runOrExplain(const Session& session) {
  int code = kFailed;
  try {
    code = run(session) ? 0 : kFailed;
  } catch (const std::exception& error) {
    std::cerr << "kstx can't start: " << error.what() << "\n";
    return kCantStart;
  }
  // By now the console is gone and has written its last line, so a full disk or a closed pipe
  // shows here. It turns even a good session into a failed one.
  if (std::cout.flush()) return code;
  std::cerr << "kstx: not all of the output could be written\n";
  return kFailed;
}

constexpr const char* kUsage = "usage: kstx [DRAWING.dwg | FILE OF COMMANDS]\n";
constexpr const char* kHelp =
    "Without a file it takes commands from the keyboard or a pipe; HELP lists them.\n"
    "A drawing is opened first, any other file has its lines done one by one.\n"
    "Drawings and settings are kept in ~/.kstx, or in the folder that KSTX_HOME names.\n";

// An answer instead of a session.
bool isAnswered(std::string_view option) {
  // Any other word, even one with a dash, is taken for a file name by main.
  if (option == "--help" || option == "-h")
    std::cout << kUsage << kHelp;
  else if (option == "--version")
    std::cout << "kstx " << text::toUtf8(AppInfo().versionText()) << "\n";
  else
    return false;
  return true;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc > 2) {
    std::cerr << kUsage;
    return kCantStart;
  }
  const char* name = argc == 2 ? argv[1] : nullptr;
  if (name && isAnswered(name)) return std::cout.flush() ? 0 : kFailed;
  std::error_code error;
  std::ifstream file(name ? name : "");  // only once: a pipe would lose what stood in it
  // A folder can be opened as a stream on Linux and would fail only when read, hence the second
  // test.
  if (name && (!file || std::filesystem::is_directory(name, error))) {
    std::cerr << '"' << name << "\" can't be read\n";
    return kCantStart;
  }
  keepMemory();
  // Both ends have to be a terminal: with the output sent to a file, typed lines are taken as from
  // a pipe.
  const bool isAtTerminal = isatty(STDIN_FILENO) && isatty(STDOUT_FILENO);
  // takeLine asks in_avail before it waits, and without a buffer of its own the stream couldn't
  // tell of lines that are already there.
  if (!isAtTerminal) std::ios::sync_with_stdio(false);  // so that it is known what has been read ahead
  const Typist typist = isAtTerminal ? Typist::Person : Typist::Pipe;
  const std::filesystem::path path = name ? std::filesystem::absolute(name) : "";
  const bool isDrawing = text::equalNoCase(text::fromFileName(path.extension().native()), L".dwg");
  signals::watch(isAtTerminal && (!name || isDrawing));
  // For a drawing the opened file has only shown that it can be read; the steps come from the
  // standard input. The path is absolute by now, and "PLAN.DWG" counts as a drawing too.
  if (!name || isDrawing) return runOrExplain({std::cin, typist, text::fromFileName(path.native())});
  return runOrExplain({file, Typist::File});
}
