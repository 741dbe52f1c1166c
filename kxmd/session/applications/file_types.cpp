#include "session/applications/file_types.h"

#include <algorithm>

#include "kxcore/paths.h"

KxString fileName(const KxString& path) {
  KxString folder, name;
  kxutSplitPath(path, folder, name);
  return name;
}

bool hasExtension(const KxString& path, std::initializer_list<const wchar_t*> extensions) {
  const KxString own = kxutPathFindExtension(path);
  return std::any_of(extensions.begin(), extensions.end(),
                     [&](const wchar_t* known) { return own.compareNoCase(known) == 0; });
}

bool isLispFile(const KxString& path) { return hasExtension(path, {L".lsp", L".vlx", L".mnl", L".fas"}); }
