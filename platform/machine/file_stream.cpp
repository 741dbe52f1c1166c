/*
 * Opens a C stream by a name in the machine's spelling. Folders, pipes and devices are refused,
 * but a name that doesn't exist goes on to fopen, whose mode decides whether it is made.
 */
#include "win/file_stream.h"

#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "strings/characters.h"

std::FILE* _wfopen(const wchar_t* name, const wchar_t* mode) {
  Files& files = Machine::current().files;
  const std::string file = files.real(name ? name : L"");
  if (file.empty() || (files.exists(name) && !files.isFile(name))) return nullptr;
  return std::fopen(file.c_str(), text::toUtf8(mode).c_str());
}
