#pragma once

#include <memory>
#include <set>
#include <string>
#include <vector>

#include "kxcore/command_stack.h"
#include "strings/characters.h"

// A command as the stack keeps it. Its flags are kept for those who ask.
class HostCommand : public KxEdCommand {
 public:
  const wchar_t* groupName() const override { return group.c_str(); }
  const wchar_t* globalName() const override { return global.c_str(); }
  const wchar_t* localName() const override { return local.c_str(); }
  int commandFlags() const override { return flags; }

  std::wstring group;
  std::wstring global;
  std::wstring local;
  int flags = 0;
  KxCommandHandler handler = nullptr;
  bool isBuiltIn = true;  // and not a user's program's
  HINSTANCE resources = nullptr;
};

class Commands : public KxEdCommandStack {
 public:
  // A command of the same group and global name takes the place of the earlier one.
  KxEdCommand* addCommand(const wchar_t* group, const wchar_t* globalName, const wchar_t* localName,
                          int flags, KxCommandHandler handler, HINSTANCE resources) override;
  void executeCommand(KxEdCommand* command) override;
  Kstx::ErrorStatus removeCommand(const wchar_t* group, const wchar_t* globalName) override;
  std::vector<KxEdCommand*> commands() const override;

  // By local name or, also behind "_" or ".", by global name.
  const HostCommand* find(std::wstring_view typed) const;
  // The names of those that work and begin so, in alphabetical order and in the case of what was typed.
  std::vector<std::wstring> beginning(std::wstring_view typed) const;
  // All built-in commands of the name, for the session; a program's own only where there is no such one.
  bool undefine(std::wstring_view name, bool undefined);
  const std::vector<std::unique_ptr<HostCommand>>& all() const { return commands_; }

 private:
  bool isUndefined(const HostCommand& command) const;

  std::vector<std::unique_ptr<HostCommand>> commands_;
  std::set<std::wstring, text::LessNoCase> undefined_;  // by their global names
};
