#include <set>

#include "host/host.h"
#include "host/kxcore/commands.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/named_objects.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/dimension_style.h"
#include "kxdb/layer.h"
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
  const wchar_t* word;
  KxRxClass* (*table)();
} kTables[] = {
    {L"layer", KxDbLayerTable::desc},       {L"block", KxDbBlockTable::desc},
    {L"linetype", KxDbLinetypeTable::desc}, {L"dimension style", KxDbDimStyleTable::desc},
    {L"style", KxDbTextStyleTable::desc},   {L"view", KxDbViewTable::desc},
};

bool begins(std::wstring_view name, std::wstring_view begun) {
  return text::equalNoCase(name.substr(0, begun.size()), begun);
}

Names drawingNames(std::wstring_view prompt, std::wstring_view begun) {
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  const std::wstring asked = text::lower(prompt);
  for (const auto& known : kTables) {
    if (!drawing || asked.find(known.word) == asked.npos) continue;
    Names names;
    const KxDbObjectPointer<KxDbSymbolTable> table(drawing->symbolTableId(known.table()));
    for (const KxDbObjectId id : table->recordIds()) {
      const std::wstring name(nameInDrawing(id).view());
      if (!name.starts_with(L'*') && begins(name, begun)) names.push_back(name);
    }
    return names;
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
    all.push_back(needsQuotes ? L'"' + name + L'"' : std::move(name));
  }
  if (all.empty() && question.spaces) all = filesBeginning(Machine::current().files, begun);
  const std::set<std::wstring> sorted(all.begin(), all.end());
  return {sorted.begin(), sorted.end()};
}
