/*
 * Offers ways to finish a half-typed answer. Prompts::completions starts with command lines or
 * with the keywords of the prompt, depending on question.mayEnd. A prompt that speaks of a
 * variable replaces these with variable names, names from the working drawing are added, and files
 * are offered only when nothing else was found. The last step sorts the answers and drops
 * duplicates.
 */
#include <algorithm>
#include <set>

#include "host/host.h"
#include "host/kxcore/commands.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/named_objects.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/dimension_style.h"
#include "kxdb/layer.h"
#include "kxdb/layout.h"
#include "kxdb/layout_manager.h"
#include "kxdb/linetype.h"
#include "kxdb/open.h"
#include "kxdb/services.h"
#include "kxdb/text_style.h"
#include "kxdb/view_records.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/user/file_names.h"

// What a person may mean who has typed the beginning of an answer.

namespace {

using Names = std::vector<std::wstring>;

// Which names a prompt asks for, by the word in it.
constexpr struct {
  // In lower case, like the prompt when it is searched. The first word found decides, so
  // "dimension style" has to stand before "style", which it contains.
  const wchar_t* word;
  KxRxClass* (*table)();
} kTables[] = {
    {L"layer", KxDbLayerTable::desc},       {L"block", KxDbBlockTable::desc},
    {L"linetype", KxDbLinetypeTable::desc}, {L"dimension style", KxDbDimStyleTable::desc},
    {L"style", KxDbTextStyleTable::desc},   {L"view", KxDbViewTable::desc},
};

bool begins(std::wstring_view name, std::wstring_view begun) {
  // A name shorter than what was typed can't match, and an empty beginning matches every name.
  return text::equalNoCase(name.substr(0, begun.size()), begun);
}

// What a drawing may hold, and terminals take for commands.
bool isForTerminal(std::wstring_view name) {
  // Turns away control characters, which are those below the space and from 0x7F to 0x9F. Letters
  // above these, such as 0xE9, pass.
  return std::none_of(name.begin(), name.end(),
                      [](wchar_t c) { return c < L' ' || (c >= 0x7F && c < 0xA0); });
}

Names recordNames(KxRxClass* kind) {
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  Names names;
  if (!drawing) return names;
  const KxDbObjectPointer<KxDbSymbolTable> table(drawing->symbolTableId(kind));
  for (const KxDbObjectId id : table->recordIds()) names.emplace_back(nameInDrawing(id).view());
  return names;
}

Names layoutNames() {
  KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  Names names;
  if (!drawing) return names;
  for (const KxDbObjectId& id : kxdbHostApplicationServices()->layoutManager()->layouts(drawing))
    names.emplace_back(liveObject<KxDbLayout>(id)->layoutName().view());
  return names;
}

Names beginningWith(std::wstring_view begun, Names names) {
  // Names with a leading asterisk are left out even when an asterisk was typed.
  std::erase_if(names, [&](const std::wstring& name) {
    return name.starts_with(L'*') || !begins(name, begun) || !isForTerminal(name);
  });
  return names;
}

Names drawingNames(std::wstring_view prompt, std::wstring_view begun) {
  const std::wstring asked = text::lower(prompt);
  // Layouts have no entry in kTables and are asked for separately, before the table words are
  // tried.
  if (asked.find(L"layout name") != asked.npos) return beginningWith(begun, layoutNames());
  for (const auto& known : kTables)
    if (asked.find(known.word) != asked.npos) return beginningWith(begun, recordNames(known.table()));
  return {};
}

// What stands behind a command or variable on its line: perhaps an option, and a name to its end.
constexpr struct {
  std::wstring_view command;
  // The spaces around each option make the search match whole words: " of " isn't found in " on
  // off ", though "of" would be.
  std::wstring_view options;  // that lead to a name; it stands there at once where there are none
  KxRxClass* (*table)();      // none for layouts
} kNamesBehind[] = {
    {L"INSERT", L"", KxDbBlockTable::desc},
    {L"LAYER", L" set on off freeze thaw lock unlock ", KxDbLayerTable::desc},
    {L"CLAYER", L"", KxDbLayerTable::desc},
    {L"TEXTSTYLE", L"", KxDbTextStyleTable::desc},
    {L"VIEW", L" restore delete ", KxDbViewTable::desc},
    {L"LAYOUT", L"", nullptr},
    {L"CTAB", L"", nullptr},
};

// The whole lines that the names make.
Names linesWithNames(std::wstring_view begun) {
  // For "insert do" this is 7, and the command is the 6 characters before the space. The caller
  // comes here only with a space in the line.
  std::size_t from = begun.find(L' ') + 1;
  std::wstring command = text::upper(begun.substr(0, from - 1));
  // "-LAYER" is looked up as LAYER, while the finished line keeps its hyphen, since it is built
  // from what was typed.
  if (command.starts_with(L'-')) command.erase(0, 1);
  for (const auto& known : kNamesBehind) {
    if (known.command != command) continue;
    if (!known.options.empty()) {
      // In "layer set wa" the option runs from 6 to the space at 9, so the name begins at 10 and
      // "wa" is completed. Until a space follows the option, nothing is offered.
      const std::size_t end = begun.find(L' ', from);
      if (end == begun.npos) return {};
      const std::wstring option = L' ' + text::lower(begun.substr(from, end - from)) + L' ';
      if (known.options.find(option) == known.options.npos) return {};
      from = end + 1;
    }
    // All that is left counts as one name, so names with spaces can be completed too.
    Names lines = beginningWith(begun.substr(from), known.table ? recordNames(known.table()) : layoutNames());
    for (std::wstring& line : lines) line.insert(0, begun.substr(0, from));
    return lines;
  }
  return {};
}

Names variablesBeginning(std::wstring_view begun) {
  const bool isLower = !begun.empty() && text::lower(begun) == begun;
  Names names;
  if (begun.empty()) return names;  // there are hundreds
  for (const std::wstring& name : Host::current().variables.names())
    if (begins(name, begun)) names.push_back(isLower ? text::lower(name) : name);
  return names;
}

// Also of the word behind HELP and SETVAR.
Names commandLines(std::wstring_view begun) {
  const Commands& commands = Host::current().commands;
  // Where the last word begins: 5 in "help li". Without a space, rfind gives npos and adding 1
  // wraps it to 0.
  const std::size_t word = begun.rfind(L' ') + 1;
  const std::wstring first = text::upper(begun.substr(0, begun.find(L' ')));
  Names names;
  if (word == 0) {
    names = commands.beginning(begun);
    for (std::wstring& name : variablesBeginning(begun)) names.push_back(std::move(name));
  } else if (first == L"HELP") {
    names = commands.beginning(begun.substr(word));
  } else if (first == L"SETVAR") {
    names = variablesBeginning(begun.substr(word));
  } else {
    // These are whole lines already; the insertion below would double their beginning.
    return linesWithNames(begun);
  }
  for (std::wstring& name : names) name.insert(0, begun.substr(0, word));
  return names;
}

}  // namespace

std::vector<std::wstring> Prompts::completions(const Question& question, std::wstring_view begun) const {
  Names all = question.mayEnd ? commandLines(begun) : keywords_.beginning(begun);
  const std::wstring_view prompt = question.prompt ? question.prompt : L"";
  if (prompt.find(L"variable") != prompt.npos) all = variablesBeginning(begun);
  for (std::wstring& name : drawingNames(prompt, begun)) {
    const bool needsQuotes = question.quotes && name.find(L' ') != name.npos;
    // A name such as Outer Wall would otherwise be split at its space where the question takes
    // quotes.
    all.push_back(needsQuotes ? L'"' + name + L'"' : std::move(name));
  }
  if (all.empty() && question.spaces) all = filesBeginning(Machine::current().files, begun);
  const std::set<std::wstring> sorted(all.begin(), all.end());
  return {sorted.begin(), sorted.end()};
}
