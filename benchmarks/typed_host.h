#pragma once

#include <filesystem>
#include <vector>

#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "host/loaded_module.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"

// A host of its own with all commands and an open drawing.
struct TypedHost {
  void does(const std::vector<const wchar_t*>& steps) {
    for (const wchar_t* step : steps) host.machine.user.does(step);
    host.commandLine.run();
  }
  void undo() { document.database->state().journal.undo(); }
  KxDbDatabase& drawing() { return *document.database; }

  Host host;
  Document& document = host.documents.create();
  // It lies beside the program.
  const LoadedModule module{host,
                            std::filesystem::read_symlink("/proc/self/exe").replace_filename("kxmd.so")};
};
