#pragma once

#include "kxbase/string.h"
#include "win/automation.h"

class KxApDocument;

// Macros and the engine that runs them. Operations answer a status, which is below 0 when they failed.

// The objects of a project's code. Whoever is given one releases it.
class IVbaUnknown {
 public:
  virtual ~IVbaUnknown();
  virtual unsigned long AddRef() = 0;
  virtual unsigned long Release() = 0;
};

class IVbaProcedure : public IVbaUnknown {
 public:
  virtual HRESULT name(BSTR* name) = 0;
  virtual HRESULT setDescription(BSTR description) = 0;
  virtual HRESULT description(BSTR* description) = 0;
  virtual HRESULT value(LONG* value) = 0;
  virtual HRESULT flag(std::int16_t* flag) = 0;
  virtual HRESULT kind(LONG* kind) = 0;
  virtual HRESULT run(LONG argument, VARIANT* result) = 0;
  // In the editor.
  virtual HRESULT show() = 0;
  virtual HRESULT remove() = 0;
};

// Items of a collection have a name, and a number from 1 on.
class IVbaProcedures : public IVbaUnknown {
 public:
  virtual HRESULT count(LONG* count) = 0;
  // Null when there is none.
  virtual HRESULT item(const VARIANT& which, IVbaProcedure** procedure) = 0;
};

class IVbaCodeModule : public IVbaUnknown {
 public:
  virtual HRESULT addCode(BSTR source) = 0;
};

class IVbaCodeHolder : public IVbaUnknown {
 public:
  virtual HRESULT codeModule(IVbaCodeModule** module) = 0;
};

class IVbaModule : public IVbaUnknown {
 public:
  virtual HRESULT kind(LONG* kind) = 0;
  virtual HRESULT name(BSTR* name) = 0;
  virtual HRESULT procedures(IVbaProcedures** procedures) = 0;
  virtual HRESULT codeHolder(IVbaCodeHolder** holder) = 0;
  virtual HRESULT showProcedure(BSTR name) = 0;
};

class IVbaModules : public IVbaUnknown {
 public:
  virtual HRESULT count(LONG* count) = 0;
  virtual HRESULT item(const VARIANT& which, IVbaModule** module) = 0;
  virtual HRESULT add(LPCWSTR name, IVbaModule** module) = 0;
};

class IVbaProject : public IVbaUnknown {
 public:
  // 0 unless the project's code runs or is held.
  virtual HRESULT mode(LONG* mode) = 0;
  virtual HRESULT modules(IVbaModules** modules) = 0;
  virtual HRESULT executeStatement(LPCWSTR statement) = 0;
};

class IVbaControl : public IVbaUnknown {
 public:
  virtual HRESULT setText(LPCWSTR text) = 0;
  virtual HRESULT setState(LONG state) = 0;
  virtual HRESULT execute() = 0;
};

class IVbaControlSet : public IVbaUnknown {
 public:
  virtual HRESULT firstControl(IVbaControl** control) = 0;
};

class IVbaEditor : public IVbaUnknown {
 public:
  virtual HRESULT setStepMode(LONG mode) = 0;
  virtual HRESULT stepMode(LONG* mode) = 0;
  virtual HRESULT controlSet(LONG selector, IVbaControlSet** controls) = 0;
};

// Belongs to the host, until it is unloaded or taken out of its drawing.
class CVrVBAProject {
 public:
  virtual ~CVrVBAProject();
  // Asks for the file. 0 when it is saved.
  virtual HRESULT save(int flag) = 0;
  virtual HRESULT setLocation(LPCWSTR location) = 0;
  // Its file, or its drawing; the name of one that has neither.
  virtual HRESULT location(KxString& location) const = 0;
  virtual HRESULT name(KxString& name) const = 0;
  virtual HRESULT codeProject(IVbaProject** project) = 0;
  virtual HRESULT setDocument(KxApDocument* document) = 0;
  virtual HRESULT document(KxApDocument** document) const = 0;
  virtual HRESULT isEmbedded() const = 0;
};

class CVrVBAPrjMgr {
 public:
  virtual ~CVrVBAPrjMgr();
  virtual HRESULT newProject(CVrVBAProject** project) = 0;
  virtual HRESULT loadProject(LPCWSTR path, CVrVBAProject** project) = 0;
  virtual HRESULT unloadProjectFile(LPCWSTR path) = 0;
  virtual HRESULT unloadProject(CVrVBAProject* project) = 0;
  virtual HRESULT findProject(LPCWSTR path, CVrVBAProject** project) = 0;
  virtual HRESULT projectCount(LONG* count) = 0;
  // From 0 on, those in drawings too.
  virtual HRESULT projectAt(LONG index, CVrVBAProject** project) = 0;
  // Puts a copy into a drawing that has none.
  virtual HRESULT embedProject(KxApDocument* document, CVrVBAProject* project, CVrVBAProject** embedded) = 0;
  // Makes the project itself the drawing's, in place of the one that it had.
  virtual HRESULT attachProject(KxApDocument* document, CVrVBAProject* project) = 0;
  virtual HRESULT extractProject(KxApDocument* document, CVrVBAProject* project) = 0;
  // Makes one for a drawing without.
  virtual HRESULT documentProject(KxApDocument* document, CVrVBAProject** project) = 0;
};

class CVrApp {
 public:
  using ProjectHook = std::int32_t (*)(LPCWSTR path);

  virtual ~CVrApp();
  virtual void initVba() = 0;
  virtual void showVbaEditor() = 0;
  virtual HRESULT vbaStatus() = 0;
  virtual HRESULT runMacro(LPCWSTR name) = 0;
  virtual HRESULT vbaEditor(IVbaEditor** editor) = 0;
  virtual void enableMacroProtection() = 0;
  virtual void disableMacroProtection() = 0;

  // Called for each project file that is to be loaded or unloaded; they answer 1 when it is done.
  ProjectHook loadProjectHook = nullptr;
  ProjectHook unloadProjectHook = nullptr;
};

// Both may be null.
CVrApp* gVrApp();
CVrVBAPrjMgr* kxedGetVBAProjMngImpl();

// Converts a project file of an old form in its place. 0 when that is done.
int VbaCompatible(LPCWSTR path, int options);
