/*
 * Opens files as streams that close themselves; a failed opening gives a null one.
 */
#pragma once

#include <memory>

#include "win/file_stream.h"

using SlideStream = std::unique_ptr<std::FILE, int (*)(std::FILE*)>;

inline SlideStream openSlideStream(const wchar_t* path, const wchar_t* mode) {
  return {_wfopen(path, mode), std::fclose};
}
