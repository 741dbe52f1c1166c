#include "host/resources/texts.h"

#include <fstream>
#include <optional>
#include <stdexcept>

#include "strings/characters.h"

namespace {

// What stands in quotes at the start of the line, which loses it.
std::optional<std::wstring> takeQuoted(std::wstring_view& line) {
  if (!line.starts_with(L'"')) return std::nullopt;
  std::wstring text;
  for (std::size_t i = 1; i < line.size(); ++i) {
    if (line[i] == L'"') {
      line = text::trim(line.substr(i + 1));
      return text;
    }
    if (line[i] == L'\\' && ++i < line.size())
      text += line[i] == L'n' ? L'\n' : line[i] == L't' ? L'\t' : line[i] == L'r' ? L'\r' : line[i];
    else if (i < line.size())
      text += line[i];
  }
  return std::nullopt;
}

std::optional<UINT> takeId(std::wstring_view& line) {
  const std::size_t end = std::min(line.find_first_not_of(L"0123456789"), line.size());
  if (end == 0 || end > 5) return std::nullopt;
  const UINT id = static_cast<UINT>(std::stoul(std::wstring(line.substr(0, end))));
  line = text::trim(line.substr(end));
  return id;
}

bool addLine(Texts& texts, std::wstring_view line) {
  line = text::trim(line);
  if (line.empty() || line.starts_with(L'#')) return true;
  const auto id = takeId(line);
  const auto original = id ? std::nullopt : takeQuoted(line);
  const auto text = takeQuoted(line);
  if (!text || !line.empty()) return false;
  if (id) return texts.byId.emplace(*id, *text).second;
  return original && texts.captions.emplace(*original, *text).second;
}

}  // namespace

Texts readTexts(const std::filesystem::path& folder) {
  Texts texts;
  for (const auto& file : std::filesystem::directory_iterator(folder)) {
    std::ifstream input(file.path());
    int number = 0;
    for (std::string line; std::getline(input, line);) {
      ++number;
      if (!addLine(texts, text::fromUtf8(line)))
        throw std::runtime_error(file.path().string() + ":" + std::to_string(number) +
                                 " isn't an id and a new text: " + line);
    }
  }
  return texts;
}

void speak(Modules& modules, const Texts& texts) {
  modules.captions = texts.captions;
  for (const wchar_t* name : {L"kstxres", L"kstxkwlres"}) modules[name].strings = texts.byId;
  for (auto& [id, dialog] : modules[L"kstxres"].dialogs) modules.translate(dialog);
  for (auto& [name, dialog] : modules[L"kstxres"].namedDialogs) modules.translate(dialog);
}
