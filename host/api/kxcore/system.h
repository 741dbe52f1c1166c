#pragma once

class CVrApplications;
class CVrEnvironmentColors;
class CVrFrameServices;
class CVrHostUi;
class CVrInputState;
class CVrLispEngine;
class CVrMainWindow;
class CVrMessageFilters;
class CVrProfileManager;
class CVrProfileValues;
class CVrStartupLoaders;
class CVrTableEditor;
class CVrTextEditor;
class CVrUiManager;
class KxGiFontTable;
class KxApDocManager;
class KxDbLayoutManager;

// The base of every object that is registered by name.
class CVrUnknown {
 public:
  CVrUnknown() = default;
  CVrUnknown(const CVrUnknown&) = delete;
  CVrUnknown& operator=(const CVrUnknown&) = delete;
  virtual ~CVrUnknown();
};

class CVrAppInfo {
 public:
  virtual ~CVrAppInfo();
  // A code such as "zh-CN", or null.
  virtual const wchar_t* uiLanguage() const = 0;
  virtual const wchar_t* clientVersion() const = 0;
  virtual int releaseNumber() const = 0;
  virtual const wchar_t* editionName() const = 0;
  virtual const wchar_t* currentProfileName() const = 0;
  virtual const wchar_t* appName() const = 0;      // of this application
  virtual const wchar_t* productName() const = 0;  // as it is sold
  virtual const wchar_t* companyName() const = 0;
  virtual const wchar_t* versionText() const = 0;
  // Keywords such as "LSP" for the kinds of programs that can't be loaded; empty when all can.
  virtual const wchar_t* excludedAppTypes() const = 0;
  // Whether the user wants to see what the maker has to offer.
  virtual bool allowsAdvertisements() const = 0;
};

class CVrNamedObjects {
 public:
  virtual ~CVrNamedObjects();
  virtual void add(const wchar_t* name, CVrUnknown* object) = 0;
  virtual CVrUnknown* get(const wchar_t* name) const = 0;
  virtual void remove(const wchar_t* name) = 0;
};

// Integers, objects and functions by name, through which parts find each other that don't know each other.
class CVrNamedCallbacks {
 public:
  using Function = void (*)();

  virtual ~CVrNamedCallbacks();
  virtual void setInteger(const wchar_t* name, int value) = 0;
  // Objects and functions belong to whoever gave them; the caller knows what type a function of that name
  // has.
  virtual void setObject(const wchar_t* name, CVrUnknown* object) = 0;
  virtual void setFunction(const wchar_t* name, Function callback) = 0;

  virtual bool contains(const wchar_t* name) const = 0;
  // 0 or null when there is nothing of that kind under the name.
  virtual int integer(const wchar_t* name) const = 0;
  virtual CVrUnknown* object(const wchar_t* name) const = 0;
  virtual Function function(const wchar_t* name) const = 0;
  virtual void remove(const wchar_t* name) = 0;
};

class CVrFontServices {
 public:
  virtual ~CVrFontServices();
  virtual KxGiFontTable* fontTable() = 0;
};

// The host application. Every part of it may be missing.
class CVrSystem {
 public:
  static CVrSystem* instance();

  virtual ~CVrSystem();
  virtual CVrAppInfo* vrAppInfo() = 0;
  virtual KxApDocManager* vrDocumentServices() = 0;
  virtual CVrHostUi* hostUi() = 0;
  virtual CVrMainWindow* vrMainWindow() = 0;
  virtual CVrMessageFilters* vrMessageFilters() = 0;
  virtual CVrNamedObjects* vrNamedObjects() = 0;
  virtual CVrNamedCallbacks* vrNamedCallbacks() = 0;
  virtual CVrFrameServices* vrFrameServices() = 0;
  virtual CVrTextEditor* textEditor() = 0;
  virtual void setTextEditor(CVrTextEditor* editor) = 0;
  // The editor for tables in place, which a module gives the host.
  virtual CVrTableEditor* tableEditor() = 0;
  virtual void setTableEditor(CVrTableEditor* editor) = 0;
  virtual CVrFontServices* vrFontServices() = 0;
  virtual CVrInputState* inputState() = 0;
  virtual CVrEnvironmentColors* vrEnvironmentColors() = 0;
  virtual CVrProfileValues* vrProfileValues() = 0;
  virtual CVrProfileManager* vrProfileManager() = 0;
  virtual CVrUiManager* vrUiManager() = 0;
  virtual KxDbLayoutManager* vrLayoutManager() = 0;
  virtual CVrApplications* vrApplications() = 0;
  virtual CVrLispEngine* vrLispEngine() = 0;
  virtual CVrStartupLoaders* vrStartupLoaders() = 0;
};
