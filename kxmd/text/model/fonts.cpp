#include "text/model/fonts.h"

bool fontHasCharacter(const TextEditorCharAttributes&, wchar_t) { return true; }
void substituteMissingFont(TextEditorCharAttributes&, wchar_t) {}

KxString fontDisplayName(const TextEditorCharAttributes& attributes) {
  if (!attributes.isShxFont()) return attributes.font();
  const auto withoutEnding = [](std::wstring_view name) {
    constexpr std::wstring_view kEnding = L".shx";
    const bool hasEnding = name.size() >= kEnding.size() &&
                           text::equalNoCase(name.substr(name.size() - kEnding.size()), kEnding);
    return name.substr(0, name.size() - (hasEnding ? kEnding.size() : 0));
  };
  KxString name = withoutEnding(attributes.font().view());
  if (attributes.hasBigFont()) name += L"," + std::wstring(withoutEnding(attributes.bigFont().view()));
  return name;
}
