#include "host/kxcore/commands.h"

#include <algorithm>
#include <set>

#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "kxcore/undefined_commands.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "strings/characters.h"

namespace {
constexpr const wchar_t* kCommand = L"command";
}

KXRX_DEFINE_ABSTRACT(KxEdCommand, KxRxObject)
KXRX_DEFINE_ABSTRACT(KxEdCommandStack, KxRxObject)

KxEdCommand* Commands::addCommand(const wchar_t* group, const wchar_t* globalName, const wchar_t* localName,
                                  int flags, KxCommandHandler handler, HINSTANCE resources) {
  const auto earlier = std::find_if(commands_.begin(), commands_.end(), [&](const auto& command) {
    return command->group == group && command->global == globalName;
  });
  HostCommand* command = nullptr;
  if (earlier != commands_.end()) {
    command = earlier->get();
  } else {
    command = commands_.emplace_back(std::make_unique<HostCommand>()).get();
    Machine::current().ledger.take(kCommand);
  }
  command->group = group;
  command->global = globalName;
  command->local = localName;
  command->flags = flags;
  command->handler = handler;
  command->resources = resources;
  return command;
}

Kstx::ErrorStatus Commands::removeCommand(const wchar_t* group, const wchar_t* globalName) {
  const auto removed = std::erase_if(commands_, [&](const auto& command) {
    return command->group == group && command->global == globalName;
  });
  if (!removed) return Kstx::eKeyNotFound;
  Machine::current().ledger.give(kCommand);
  return Kstx::eOk;
}

std::vector<KxEdCommand*> Commands::commands() const {
  std::vector<KxEdCommand*> all;
  for (const auto& command : commands_) all.push_back(command.get());
  return all;
}

const HostCommand* Commands::findDefined(std::wstring_view typed) const {
  const auto search = [&](std::wstring_view name, bool localToo) -> const HostCommand* {
    for (const auto& command : commands_)
      if ((localToo && text::equalNoCase(command->local, name)) || text::equalNoCase(command->global, name))
        return command.get();
    return nullptr;
  };
  if (const HostCommand* command = search(typed, true)) return command;
  const std::size_t name = typed.find_first_not_of(L"_.");
  return name == 0 || name == std::wstring_view::npos ? nullptr : search(typed.substr(name), false);
}

const HostCommand* Commands::find(std::wstring_view typed) const {
  const HostCommand* command = findDefined(typed);
  if (!command || !undefined_.contains(command->global)) return command;
  return typed.substr(0, typed.find_first_not_of(L"_.")).find(L'.') == typed.npos ? nullptr : command;
}

bool Commands::undefine(std::wstring_view name, bool undefined) {
  const HostCommand* command = findDefined(name);
  if (!command) return false;
  if (undefined)
    undefined_.insert(command->global);
  else
    undefined_.erase(command->global);
  return true;
}

int kxedCmdUndefine(const wchar_t* name, int undefined) {
  return name && Host::current().commands.undefine(name, undefined != 0);
}

std::vector<std::wstring> Commands::beginning(std::wstring_view typed) const {
  const bool isTransparent = typed.starts_with(L'\'');
  const std::wstring_view begun = typed.substr(isTransparent);
  const bool isLower = !begun.empty() && text::lower(begun) == begun;
  std::set<std::wstring> names;
  for (const auto& command : commands_) {
    if (undefined_.contains(command->global) ||
        !text::equalNoCase(command->global.substr(0, begun.size()), begun))
      continue;
    names.insert((isTransparent ? L"'" : L"") +
                 (isLower ? text::lower(command->global) : text::upper(command->global)));
  }
  return {names.begin(), names.end()};
}

void Commands::executeCommand(KxEdCommand* command) {
  Host::current().commandLine.runInside(static_cast<const HostCommand&>(*command));
}

KxEdCommand* kxedCmdLookup2(const wchar_t* name, bool, int) {
  return const_cast<HostCommand*>(Host::current().commands.find(name));
}
