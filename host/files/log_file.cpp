/*
 * Appends what the command line shows to a log named after the current drawing, and tells the user
 * when the place or the success of that logging changes. The path is worked out afresh on each
 * call, and the file is open only during a call. The host's LogNews part links the two functions:
 * writeLogFile merely notes a failure there, and tellOfLogFile has to be called later for the user
 * to hear of it.
 */
#include "host/files/log_file.h"

#include <memory>

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "kxcore/path_parts.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "win/file_stream.h"

namespace {

// What the user knows of the log.
struct LogNews {
  std::wstring path;
  bool isWritten = false;
  bool hasFailed = false;  // the last line didn't get into it
};

using File = std::unique_ptr<std::FILE, int (*)(std::FILE*)>;

std::wstring logFolder(Host& host) {
  const auto chosen = std::get<std::wstring>(*host.variables.get(L"LOGFILEPATH"));
  return chosen.empty() ? host.documentsFolder : chosen;
}

// Empty while nothing is logged.
std::wstring logPath(Host& host) {
  const Document* document = host.documents.current();
  if (host.variables.integer(L"LOGFILEMODE") == 0 || !document) return L"";
  // With the current drawing plan.dwg this gives plan.log in the log folder.
  KxString name = fileNameOf(document->documentName()), path;
  kxutPathRenameExtension(name, L".log");
  kxutCombinePath(logFolder(host).c_str(), name, path);
  return std::wstring(path.view());
}

File openLog(Host& host, const std::wstring& path) {
  host.machine.files.makeFolder(logFolder(host));
  return {_wfopen(path.c_str(), L"ab"), std::fclose};
}

}  // namespace

void writeLogFile(Host& host, const Transcript::Entry& entry) {
  const std::wstring path = isOnCommandLine(entry.channel) ? logPath(host) : L"";
  if (path.empty()) return;
  File file = openLog(host, path);
  const bool isPut = file && std::fputs(text::toUtf8(entry.text).c_str(), file.get()) >= 0;
  // fputs may only fill a buffer, so that a full disk can show first at fclose. release() hands
  // the file over, or its deleter would close it a second time.
  const bool isClosed = file && std::fclose(file.release()) == 0;
  host.part<LogNews>().hasFailed = !isPut || !isClosed;
}

void tellOfLogFile(Host& host) {
  const std::wstring path = logPath(host);
  LogNews& known = host.part<LogNews>();
  // Opening is the test here, and makes the folder and an empty log where there are none.
  const bool isWritten = !path.empty() && !known.hasFailed && openLog(host, path) != nullptr;
  if (known.path == path && known.isWritten == isWritten) return;
  known = {path, isWritten};
  if (isWritten)
    kxutPrintf(L"The command line is logged in %s.\n", host.machine.files.shown(path));
  else if (!path.empty())
    kxedAlert(text::format(L"The log %s can't be written.", path).c_str());
}
