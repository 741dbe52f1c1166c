#pragma once

#include <functional>
#include <string_view>

// How a program names the files through which its sessions hand on what is copied.
struct FileNames {
  std::wstring_view start;
  std::size_t digits;  // hexadecimal ones, which nobody gives twice
  std::wstring_view end;

  bool contain(std::wstring_view name) const;
};

// Removes such files from the folder for temporary files when nothing names them any more, whichever session
// has left them. Those of the last hour stay, since another session may be about to name them.
void removeLeftFiles(const FileNames& names, const std::function<bool(std::wstring_view path)>& isNamed);
