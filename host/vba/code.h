#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct MacroProcedure {
  std::wstring name;
  std::wstring description;
  std::vector<std::wstring> lines;
};

struct MacroModule {
  // Makes a procedure of each "Sub name()" with what follows until "End Sub".
  void append(std::wstring_view source);
  // Whether something in it is no code, or two procedures have one name. None of its macros runs then.
  bool isBroken() const;
  MacroProcedure* find(std::wstring_view procedure) const;

  std::wstring name;
  std::vector<std::shared_ptr<MacroProcedure>> procedures;
  std::vector<std::wstring> strayLines;
};

// The code of a project.
struct MacroCode {
  MacroModule* find(std::wstring_view module) const;
  void noteChange() const {
    if (changed) changed();
  }

  std::vector<std::shared_ptr<MacroModule>> modules;
  std::function<void()> changed;  // none once its project is gone
};

// As it stands in files and drawings.
std::wstring toText(const MacroCode& code);
// None for a text that was cut or is something else.
std::shared_ptr<MacroCode> macroCodeFrom(std::wstring_view text);
