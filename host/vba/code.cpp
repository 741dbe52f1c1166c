/*
 * Splits macro source into procedures and stores a project as lines of text that can be read back.
 * MacroModule::append reads what a user wrote and keeps lines it can't place as stray ones. toText
 * writes a kind, a blank and an escaped value on each line between a first and a last mark, and
 * macroCodeFrom rebuilds the same tree through take. There the order of lines matters, as a line
 * belongs to the module or procedure that came last before it.
 */
#include "host/vba/code.h"

#include <algorithm>

#include "strings/characters.h"

namespace {

constexpr std::wstring_view kStart = L"KSTX macros 1", kEnd = L"end";

bool isName(std::wstring_view name) {
  const auto isPart = [](wchar_t c) {
    // Letters are known by having two cases, and characters above 127 pass without that test.
    return c == L'_' || c > 127 || text::isDigit(c) || text::toUpper(c) != text::toLower(c);
  };
  return !name.empty() && name[0] != L'_' && !text::isDigit(name[0]) &&
         std::all_of(name.begin(), name.end(), isPart);
}

// The name in "Sub name()"; empty for any other line.
std::wstring subName(std::wstring_view line) {
  constexpr std::wstring_view kSub = L"sub ";
  line = text::trim(line);
  if (!text::equalNoCase(line.substr(0, kSub.size()), kSub) || !line.ends_with(L"()")) return {};
  // The start and the brackets can't overlap, so the length doesn't go below 0. "Sub Draw()" has
  // 10 characters, and 10 - 4 - 2 leaves the 4 of "Draw".
  const std::wstring_view name = text::trim(line.substr(kSub.size(), line.size() - kSub.size() - 2));
  return isName(name) ? std::wstring(name) : std::wstring();
}

std::wstring_view takeLine(std::wstring_view& text) {
  const std::wstring_view line = text.substr(0, text.find(L'\n'));
  // Goes past the line end too, or to the end of the text when there is none. The "\r" is still
  // counted here: "A\r\nB" moves on by 3 and gives "A".
  text.remove_prefix(std::min(text.size(), line.size() + 1));
  return line.ends_with(L'\r') ? line.substr(0, line.size() - 1) : line;
}

// Line ends inside a text go as "\n" and "\r".
std::wstring escaped(std::wstring_view text) {
  std::wstring result;
  for (const wchar_t c : text) {
    // Doubled so that a backslash followed by "n" in the source doesn't come back as a line end.
    if (c == L'\\')
      result += L"\\\\";
    else if (c == L'\n')
      result += L"\\n";
    else if (c == L'\r')
      result += L"\\r";
    else
      result += c;
  }
  return result;
}

std::wstring unescaped(std::wstring_view text) {
  std::wstring result;
  for (std::size_t i = 0; i < text.size(); ++i) {
    // A lone backslash at the very end stands for itself.
    if (text[i] != L'\\' || i + 1 == text.size()) {
      result += text[i];
      continue;
    }
    const wchar_t c = text[++i];
    result += c == L'n' ? L'\n' : c == L'r' ? L'\r' : c;
  }
  return result;
}

// Takes one line of a stored project; false when it has no place there.
bool take(MacroCode& code, std::wstring_view kind, const std::wstring& value) {
  // The last ones are open for more. A new module has no procedures, so a description or line
  // right after it is refused.
  MacroModule* module = code.modules.empty() ? nullptr : code.modules.back().get();
  MacroProcedure* procedure =
      !module || module->procedures.empty() ? nullptr : module->procedures.back().get();
  if (kind == L"module") {
    // Two modules of one name are refused here, while two such procedures are accepted and left to
    // isBroken.
    if (!isName(value) || code.find(value)) return false;
    code.modules.push_back(std::make_shared<MacroModule>());
    code.modules.back()->name = value;
  } else if (kind == L"sub" && module && isName(value)) {
    module->procedures.push_back(std::make_shared<MacroProcedure>());
    module->procedures.back()->name = value;
  } else if (kind == L"stray" && module) {
    module->strayLines.push_back(value);
  } else if (kind == L"description" && procedure) {
    procedure->description = value;
  } else if (kind == L"line" && procedure) {
    procedure->lines.push_back(value);
  } else {
    return false;
  }
  return true;
}

}  // namespace

void MacroModule::append(std::wstring_view source) {
  // A procedure without "End Sub" takes the rest of this source, but doesn't stay open for the
  // next call.
  MacroProcedure* open = nullptr;
  while (!source.empty()) {
    const std::wstring_view line = takeLine(source);
    if (open && text::equalNoCase(text::trim(line), L"end sub")) {
      open = nullptr;
    } else if (open) {
      // Kept with its indentation. Another "Sub" line in here is also just a line of the open
      // procedure.
      open->lines.emplace_back(line);
    } else if (const std::wstring started = subName(line); !started.empty()) {
      procedures.push_back(std::make_shared<MacroProcedure>());
      open = procedures.back().get();
      open->name = started;
    } else if (!text::trim(line).empty()) {
      strayLines.emplace_back(line);
    }
  }
}

bool MacroModule::isBroken() const {
  return !strayLines.empty() || std::any_of(procedures.begin(), procedures.end(), [&](const auto& procedure) {
    // find gives the first of that name, so a second one, even in other case, doesn't find itself.
    return find(procedure->name) != procedure.get();
  });
}

MacroProcedure* MacroModule::find(std::wstring_view procedure) const {
  for (const auto& own : procedures)
    if (text::equalNoCase(own->name, procedure)) return own.get();
  return nullptr;
}

MacroModule* MacroCode::find(std::wstring_view module) const {
  for (const auto& own : modules)
    if (text::equalNoCase(own->name, module)) return own.get();
  return nullptr;
}

std::wstring toText(const MacroCode& code) {
  std::wstring all(kStart);
  const auto line = [&](const wchar_t* kind, std::wstring_view value) {
    all += L'\n' + std::wstring(kind) + L' ' + escaped(value);
  };
  for (const auto& module : code.modules) {
    line(L"module", module->name);
    for (const std::wstring& stray : module->strayLines) line(L"stray", stray);
    for (const auto& procedure : module->procedures) {
      line(L"sub", procedure->name);
      if (!procedure->description.empty()) line(L"description", procedure->description);
      for (const std::wstring& own : procedure->lines) line(L"line", own);
    }
  }
  return all + L'\n' + std::wstring(kEnd) + L'\n';
}

std::shared_ptr<MacroCode> macroCodeFrom(std::wstring_view text) {
  if (takeLine(text) != kStart) return nullptr;
  auto code = std::make_shared<MacroCode>();
  while (!text.empty()) {
    const std::wstring_view line = takeLine(text);
    // The end mark has to be the last line; anything after it makes the whole text invalid.
    if (line == kEnd) return text.empty() ? code : nullptr;
    const std::size_t blank = std::min(line.find(L' '), line.size());
    // Cuts at the first blank alone, so "line  x" keeps the value " x", and "line " gives an empty
    // one.
    if (!take(*code, line.substr(0, blank), unescaped(line.substr(std::min(blank + 1, line.size())))))
      return nullptr;
  }
  // The text ran out before its end mark, so it was cut.
  return nullptr;
}
