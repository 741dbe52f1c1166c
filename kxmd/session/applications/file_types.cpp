#include "session/applications/file_types.h"

#include <algorithm>

#include "kxcore/paths.h"
#include "strings/one_of.h"

bool hasExtension(const KxString& path, std::initializer_list<const wchar_t*> extensions) {
  return text::isOneOf(kxutPathFindExtension(path).view(), extensions);
}

bool isLispFile(const KxString& path) { return hasExtension(path, {L".lsp", L".vlx", L".mnl", L".fas"}); }
