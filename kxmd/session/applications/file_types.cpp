#include "session/applications/file_types.h"

#include <algorithm>

KxString fileName(const KxString& path) {
  const std::wstring_view all = path.view();
  return all.substr(all.find_last_of(L"\\/") + 1);
}

std::wstring fileExtension(const KxString& path) {
  const KxString name = fileName(path);
  const std::size_t dot = name.view().find_last_of(L'.');
  return dot == std::wstring_view::npos ? L"" : text::lower(name.view().substr(dot));
}

bool hasExtension(const KxString& path, std::initializer_list<const wchar_t*> extensions) {
  const std::wstring own = fileExtension(path);
  return std::any_of(extensions.begin(), extensions.end(),
                     [&](const wchar_t* known) { return own == known; });
}

bool isLispFile(const KxString& path) { return hasExtension(path, {L".lsp", L".vlx", L".mnl", L".fas"}); }
