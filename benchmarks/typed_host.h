/*
 * Gives benchmarks a host that takes steps as from a user, with a new drawing and the module
 * loaded. Steps go through does, which hands over all of them before the command line runs, so
 * that a command finds its answers waiting.
 */
#pragma once

#include <filesystem>
#include <vector>

#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawing_state.h"
#include "host/loaded_module.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"

// A host of its own with all commands and an open drawing.
struct TypedHost {
  void does(const std::vector<const wchar_t*>& steps) {
    for (const wchar_t* step : steps) host.machine.user.does(step);
    host.commandLine.run();
  }
  // Files with a small drawing each.
  std::vector<std::wstring> saveParts(std::int64_t count) {
    // Without file dialogs SAVEAS takes the name from the steps.
    host.variables.set(L"FILEDIA", short{0});
    does({L"circle 0,0 5", L"saveas", L"C:\\part.dwg", L"erase all", L""});
    std::string part;
    // Saved once and copied as bytes: a count of 2 gives "part 0.dwg" and "part 1.dwg" with the
    // same contents.
    host.machine.files.read(L"C:\\part.dwg", part);
    host.machine.files.makeFolder(L"C:\\parts");
    std::vector<std::wstring> files;
    for (int i = 0; i < count; ++i) {
      files.push_back(text::format(L"C:\\parts\\part %d.dwg", i));
      host.machine.files.replace(files.back(), part);
    }
    return files;
  }
  void undo() { document.database->state().journal.undo(); }
  KxDbDatabase& drawing() { return *document.database; }

  // The order matters: document and module are made from the host, and they go before it.
  Host host;
  Document& document = host.documents.create();
  // It lies beside the program.
  const LoadedModule module{host,
                            std::filesystem::read_symlink("/proc/self/exe").replace_filename("kxmd.so")};
};
