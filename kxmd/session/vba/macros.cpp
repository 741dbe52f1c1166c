#include "session/vba/macros.h"

#include "access/prompt_buffers.h"
#include "kxbase/status.h"
#include "session/vba/projects.h"

namespace {

template <typename Value, typename Object>
Value number(Object& object, HRESULT (Object::*getter)(Value*)) {
  Value value{};
  (object.*getter)(&value);
  return value;
}

bool holdsMacros(IVbaModule& module) {
  const LONG kind = number(module, &IVbaModule::kind);
  return kind == 0 || kind == 3;
}

bool isMacro(IVbaProcedure& procedure) {
  return number(procedure, &IVbaProcedure::kind) == 4 &&
         number(procedure, &IVbaProcedure::flag) != VARIANT_TRUE &&
         number(procedure, &IVbaProcedure::value) == 0;
}

bool walkMacros(IVbaModule& module, const MacroVisitor& visit) {
  const auto procedures = fetch(module, &IVbaModule::procedures);
  const KxString prefix = ownText(module, &IVbaModule::name) + L".";
  const LONG count = procedures ? number(*procedures, &IVbaProcedures::count) : 0;
  for (LONG i = 1; i <= count; ++i) {
    const auto procedure = fetch(*procedures, &IVbaProcedures::item, itemNumber(i));
    if (procedure && isMacro(*procedure) &&
        visit(prefix + ownText(*procedure, &IVbaProcedure::name).view(), *procedure))
      return true;
  }
  return false;
}

// The short name of the macro that has this name, with or without its module's.
KxString findMacroInProject(IVbaProject& code, const KxString& wanted) {
  if (number(code, &IVbaProject::mode) != 0) return {};
  KxString found;
  walkMacros(code, [&](const KxString& shortName, IVbaProcedure& macro) {
    if (shortName.compareNoCase(wanted.view()) != 0 &&
        ownText(macro, &IVbaProcedure::name).compareNoCase(wanted.view()) != 0)
      return false;
    found = shortName;
    return true;
  });
  return found;
}

// With its location before it; empty when the project has no such macro, or is a drawing's.
KxString findGlobalMacro(CVrVBAProject& project, const KxString& wanted) {
  const auto code = isEmbedded(project) ? CodeObject<IVbaProject>() : codeOf(project);
  const KxString found = code ? findMacroInProject(*code, wanted) : KxString();
  return found.isEmpty() ? found : locationOf(project) + L"!" + found.view();
}

// Projects in drawings have no file, but a location all the same.
CVrVBAProject* projectAt(CVrVBAPrjMgr& manager, KxString file) {
  for (CVrVBAProject* project : loadedProjects())
    if (text::equalNoCase(locationOf(*project).view(), file.view())) return project;
  wchar_t path[260];
  if (findFileBuf260(file, path) == RTNORM) file = path;
  CVrVBAProject* project = nullptr;
  if (SUCCEEDED(manager.findProject(file, &project)) || SUCCEEDED(manager.loadProject(file, &project)))
    return project;
  return nullptr;
}

}  // namespace

bool walkMacros(IVbaProject& code, const MacroVisitor& visit) {
  const auto modules = fetch(code, &IVbaProject::modules);
  const LONG count = modules ? number(*modules, &IVbaModules::count) : 0;
  for (LONG i = 1; i <= count; ++i) {
    const auto module = fetch(*modules, &IVbaModules::item, itemNumber(i));
    if (module && holdsMacros(*module) && walkMacros(*module, visit)) return true;
  }
  return false;
}

KxString resolveMacroName(const KxString& typed) {
  CVrVBAPrjMgr* manager = kxedGetVBAProjMngImpl();
  if (!manager) return {};
  // Folders may have the mark in their names too, macros can't.
  const std::size_t mark = typed.view().rfind(L'!');
  if (mark != std::wstring_view::npos && mark > 0) {
    CVrVBAProject* project = projectAt(*manager, typed.view().substr(0, mark));
    if (!project) return {};
    const KxString found = findGlobalMacro(*project, typed.view().substr(mark + 1));
    return found.isEmpty() ? typed : found;
  }
  for (CVrVBAProject* project : loadedProjects())
    if (const KxString found = findGlobalMacro(*project, typed); !found.isEmpty()) return found;
  return typed;
}
