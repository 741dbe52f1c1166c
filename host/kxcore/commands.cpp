/*
 * Keeps the registered commands in the order they were added and finds them by what was typed.
 * Each handler is entered in the machine's ledger when a command is added and given back when it
 * is removed or replaced. Undefining leaves a command in the list: its global name goes into a set
 * that the lookups consult, and defining it again takes the name out. The free functions pass
 * their calls on to the commands of the current host.
 */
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
  // Group and global name must match exactly here, case included, although typed names are looked
  // up without regard to case.
  const auto earlier = std::find_if(commands_.begin(), commands_.end(), [&](const auto& command) {
    return command->group == group && command->global == globalName;
  });
  HostCommand* command = nullptr;
  Ledger& ledger = Machine::current().ledger;
  if (earlier != commands_.end()) {
    command = earlier->get();
    // The old handler is given back before the new one is taken. The object itself is reused, so
    // pointers to it stay valid and show the new values.
    ledger.give(kCommand, command->handler);
  } else {
    command = commands_.emplace_back(std::make_unique<HostCommand>()).get();
  }
  command->group = group;
  command->global = globalName;
  command->local = localName;
  command->flags = flags;
  command->handler = handler;
  command->isBuiltIn = !ledger.isOfProgram(handler);
  ledger.take(kCommand, handler);
  command->resources = resources;
  return command;
}

Kstx::ErrorStatus Commands::removeCommand(const wchar_t* group, const wchar_t* globalName) {
  const auto found = std::find_if(commands_.begin(), commands_.end(), [&](const auto& command) {
    return command->group == group && command->global == globalName;
  });
  if (found == commands_.end()) return Kstx::eKeyNotFound;
  // This reads the handler out of the command, so it has to come before the erasure, which
  // destroys the command.
  Machine::current().ledger.give(kCommand, (*found)->handler);
  commands_.erase(found);
  return Kstx::eOk;
}

std::vector<KxEdCommand*> Commands::commands() const {
  std::vector<KxEdCommand*> all;
  for (const auto& command : commands_) all.push_back(command.get());
  return all;
}

namespace {

bool isCalled(const HostCommand& command, std::wstring_view typed) {
  if (text::equalNoCase(command.local, typed) || text::equalNoCase(command.global, typed)) return true;
  // For "_LINE" this is 1, and "LINE" is compared with the global name alone. At 0 there is no
  // prefix and the whole was compared already; a line of nothing but prefix characters matches no
  // command here.
  const std::size_t name = typed.find_first_not_of(L"_.");
  return name != 0 && name != typed.npos && text::equalNoCase(command.global, typed.substr(name));
}

}  // namespace

// A program's own command of the name then runs in place of the built-in one.
bool Commands::isUndefined(const HostCommand& command) const {
  const auto isBuiltInNamesake = [&](const auto& other) {
    return other->isBuiltIn && text::equalNoCase(other->global, command.global);
  };
  // With LINE undefined, a built-in LINE is hidden while a program's LINE beside it is still
  // found. If only the program has a LINE, that one is hidden.
  return undefined_.contains(command.global) &&
         (command.isBuiltIn || std::none_of(commands_.begin(), commands_.end(), isBuiltInNamesake));
}

const HostCommand* Commands::find(std::wstring_view typed) const {
  // A dot in the prefix, as in "._LINE", reaches undefined commands too.
  const bool isAny = typed.substr(0, typed.find_first_not_of(L"_.")).find(L'.') != typed.npos;
  for (const auto& command : commands_)
    if (isCalled(*command, typed) && (isAny || !isUndefined(*command))) return command.get();
  return nullptr;
}

bool Commands::undefine(std::wstring_view name, bool undefined) {
  // Undefined commands have to be found here as well, or none could be defined again.
  const auto known = std::find_if(commands_.begin(), commands_.end(),
                                  [&](const auto& command) { return isCalled(*command, name); });
  if (known == commands_.end()) return false;
  if (undefined)
    undefined_.insert((*known)->global);
  else
    undefined_.erase((*known)->global);
  return true;
}

int kxedCmdUndefine(const wchar_t* name, int undefined) {
  return name && Host::current().commands.undefine(name, undefined != 0);
}

std::vector<std::wstring> Commands::beginning(std::wstring_view typed) const {
  const bool isTransparent = typed.starts_with(L'\'');
  const std::wstring_view begun = typed.substr(isTransparent);
  // "li" leads to "line", but "Li" and an empty beginning lead to upper case.
  const bool isLower = !begun.empty() && text::lower(begun) == begun;
  std::set<std::wstring> names;
  for (const auto& command : commands_) {
    if (isUndefined(*command) || !text::equalNoCase(command->global.substr(0, begun.size()), begun)) continue;
    // The set also merges commands of the same name from different groups.
    names.insert((isTransparent ? L"'" : L"") +
                 (isLower ? text::lower(command->global) : text::upper(command->global)));
  }
  return {names.begin(), names.end()};
}

void Commands::executeCommand(KxEdCommand* command) {
  // The cast holds only for commands of this stack, which are all made as HostCommand.
  Host::current().commandLine.runInside(static_cast<const HostCommand&>(*command));
}

KxEdCommand* kxedCmdLookup2(const wchar_t* name, bool, int) {
  return const_cast<HostCommand*>(Host::current().commands.find(name));
}
