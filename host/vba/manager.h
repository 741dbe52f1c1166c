#pragma once

#include <memory>
#include <vector>

#include "host/vba/project.h"
#include "kxcore/documents.h"

// All macros that are loaded, with those of the open drawings. Nothing here runs them.
class MacroManager : public CVrApp, public CVrVBAPrjMgr, private KxApDocManagerReactor {
 public:
  void initVba() override;
  void showVbaEditor() override;
  HRESULT vbaStatus() override { return isInstalled ? S_OK : E_FAIL; }
  HRESULT runMacro(LPCWSTR name) override;
  HRESULT vbaEditor(IVbaEditor** editor) override;
  void enableMacroProtection() override { warnsOfMacros = true; }
  void disableMacroProtection() override { warnsOfMacros = false; }

  HRESULT newProject(CVrVBAProject** project) override;
  HRESULT loadProject(LPCWSTR path, CVrVBAProject** project) override;
  // Both fail too when the user wants to keep changes that aren't saved.
  HRESULT unloadProjectFile(LPCWSTR path) override;
  HRESULT unloadProject(CVrVBAProject* project) override;
  HRESULT findProject(LPCWSTR path, CVrVBAProject** project) override;
  HRESULT projectCount(LONG* count) override;
  HRESULT projectAt(LONG index, CVrVBAProject** project) override;
  HRESULT embedProject(KxApDocument* document, CVrVBAProject* project, CVrVBAProject** embedded) override;
  HRESULT attachProject(KxApDocument* document, CVrVBAProject* project) override;
  HRESULT extractProject(KxApDocument* document, CVrVBAProject* project) override;
  HRESULT documentProject(KxApDocument* document, CVrVBAProject** project) override;

  // Hears of the drawings from now on.
  void start();
  // Asks about the macros outside of drawings; answers whether the session may end.
  bool mayEnd() const;
  MacroProject* findFile(std::wstring_view path) const;
  // By its file or, for one without a file, by what stands in its place.
  MacroProject* findAt(std::wstring_view location) const;
  const std::vector<std::unique_ptr<MacroProject>>& all() const { return projects_; }

  bool isInstalled = true;
  bool warnsOfMacros = true;

 private:
  void documentCreated(KxApDocument* document) override;
  void documentToBeDestroyed(KxApDocument* document) override;

  MacroProject& add(std::wstring name, std::shared_ptr<MacroCode> code);
  MacroProject* find(const CVrVBAProject* project) const;
  MacroProject* embeddedIn(const KxApDocument* document) const;
  void remove(const MacroProject& project);

  std::vector<std::unique_ptr<MacroProject>> projects_;
  int made_ = 0;
};
