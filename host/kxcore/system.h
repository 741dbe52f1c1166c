/*
 * Gathers the parts of the host that application code reaches through the CVrSystem interface.
 * HostSystem holds most parts as members and hands out their addresses, so these are good only
 * while the HostSystem object lives. The types before it each implement one part, largely by
 * keeping plain public values that host code sets directly and the interface reads back. The text
 * editor and the table editor are different: they are made elsewhere, start as null and are
 * registered with a setter.
 */
#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <variant>

#include "host/frame/frame_services.h"
#include "host/frame/main_window.h"
#include "host/kxcore/environment_colors.h"
#include "host/kxcore/input_state.h"
#include "host/kxcore/profile_values.h"
#include "kxcore/host_ui.h"
#include "kxcore/system.h"
#include "kxcore/text_editor.h"
#include "strings/characters.h"

// The texts are handed out with c_str(), so a pointer from here holds only until the string behind
// it is changed or the object ends.
struct AppInfo : CVrAppInfo {
  // No language gives null, while an empty one gives a pointer to an empty text, so callers can
  // tell the two apart.
  const wchar_t* uiLanguage() const override { return language ? language->c_str() : nullptr; }
  const wchar_t* clientVersion() const override { return version.c_str(); }
  int releaseNumber() const override { return 27; }
  const wchar_t* editionName() const override { return L"Professional"; }
  const wchar_t* currentProfileName() const override { return profile.c_str(); }
  const wchar_t* appName() const override { return L"KSTX"; }
  const wchar_t* productName() const override { return L"Kestrix"; }
  const wchar_t* companyName() const override { return L"Kestrix"; }
  const wchar_t* versionText() const override { return version.c_str(); }
  const wchar_t* excludedAppTypes() const override { return excludedTypes.c_str(); }
  bool allowsAdvertisements() const override;

  std::optional<std::wstring> language = L"en-US";
  std::wstring version = L"27.0.0";
  std::wstring profile = L"Default";
  std::wstring excludedTypes;
};

class NamedObjects : public CVrNamedObjects {
 public:
  void add(const wchar_t* name, CVrUnknown* object) override;
  CVrUnknown* get(const wchar_t* name) const override;
  void remove(const wchar_t* name) override;

 private:
  // The map holds plain pointers: dropping an entry or the whole map releases no object by itself.
  std::map<std::wstring, CVrUnknown*> objects_;
};

// One table serves all three kinds of value, so a name has one value at a time. After
// setInteger(L"A", 1) and setObject(L"A", p) only the object is left, and integer(L"A") gives 0.
class NamedCallbacks : public CVrNamedCallbacks {
 public:
  void setInteger(const wchar_t* name, int value) override { entries_[name] = value; }
  void setObject(const wchar_t* name, CVrUnknown* object) override { entries_[name] = object; }
  void setFunction(const wchar_t* name, Function callback) override { entries_[name] = callback; }

  // True for a value of whichever kind, so it doesn't promise that a particular getter will find
  // something.
  bool contains(const wchar_t* name) const override { return entries_.contains(name); }
  int integer(const wchar_t* name) const override { return get<int>(name); }
  CVrUnknown* object(const wchar_t* name) const override { return get<CVrUnknown*>(name); }
  Function function(const wchar_t* name) const override { return get<Function>(name); }
  void remove(const wchar_t* name) override { entries_.erase(name); }

 private:
  // Gives the stored value only when its kind is the one asked for. An unknown name and a value of
  // another kind both give Value(), such as 0 or a null pointer; to tell a stored 0 from an
  // unknown name, ask contains() as well.
  template <typename Value>
  Value get(const wchar_t* name) const {
    const auto found = entries_.find(name);
    const Value* value = found == entries_.end() ? nullptr : std::get_if<Value>(&found->second);
    return value ? *value : Value();
  }

  // The transparent std::less<> lets find and contains compare a plain character pointer with the
  // keys without building a std::wstring first.
  std::map<std::wstring, std::variant<int, CVrUnknown*, Function>, std::less<>> entries_;
};

struct HostUi : CVrHostUi {
  void showInterfaceBars(bool show) override { barsShown = show; }
  COLORREF interfaceColor(int number) const override;
  short pickPreview() const override { return preview; }
  void setPickPreview(short mode) override { preview = mode; }

  const CVrExchangeSettings& exchangeSettings() const override { return exchange; }

  bool barsShown = true;
  short preview = 1;
  CVrExchangeSettings exchange;
  KxString graphicsText(int number) const override {
    // Numbers 0 to 2 are valid. at() throws std::out_of_range for others, also for negative ones,
    // which the cast turns into very large indexes.
    return graphicsTexts.at(static_cast<std::size_t>(number));
  }
  // Worked out from obstacle rather than stored, so that this answer and the reason can't
  // contradict each other: 0 means supported.
  bool isAccelerationSupported() const override { return obstacle == 0; }
  int accelerationObstacle() const override { return obstacle; }
  bool isAccelerated() const override { return accelerated; }
  void setAccelerated(bool on) override;
  void setAccelerationAtStart(int value) override;
  bool drawsFinely() const override;
  void setDrawsFinely(bool on) override;
  // One value answers for all drawings; the argument isn't looked at.
  int keepsLayoutPlace(const KxDbDatabase*) const override { return layoutKeepsPlace; }

  std::array<std::wstring, 3> graphicsTexts = {L"Graphics card: none", L"Driver: none",
                                               L"Views are drawn by the processor."};
  int obstacle = 0;  // a reason against acceleration
  // Kept apart from obstacle: isAccelerated reads this value alone and doesn't ask whether
  // acceleration is supported.
  bool accelerated = false;
  int layoutKeepsPlace = 0;
};

struct FontServices : CVrFontServices {
  KxGiFontTable* fontTable() override;
};

// The host application with its parts. A part that is set to null is missing.
class HostSystem : public CVrSystem {
 public:
  CVrAppInfo* vrAppInfo() override { return appInfoPart; }
  KxApDocManager* vrDocumentServices() override { return documentsPart; }
  CVrHostUi* hostUi() override { return &ui; }
  CVrMainWindow* vrMainWindow() override { return &mainWindow; }
  CVrMessageFilters* vrMessageFilters() override { return &messageFilters; }
  CVrNamedObjects* vrNamedObjects() override { return &namedObjects; }
  CVrNamedCallbacks* vrNamedCallbacks() override { return &namedCallbacks; }
  CVrFrameServices* vrFrameServices() override { return frameServicesPart; }
  CVrTextEditor* textEditor() override { return textEditor_; }
  void setTextEditor(CVrTextEditor* editor) override;
  CVrTableEditor* tableEditor() override { return tableEditor_; }
  void setTableEditor(CVrTableEditor* editor) override;
  CVrFontServices* vrFontServices() override { return &fontServices; }
  CVrInputState* inputState() override { return &input; }
  CVrEnvironmentColors* vrEnvironmentColors() override { return &environmentColors; }
  CVrProfileValues* vrProfileValues() override { return &profileValues; }
  CVrProfileManager* vrProfileManager() override;
  CVrUiManager* vrUiManager() override;
  KxDbLayoutManager* vrLayoutManager() override;
  CVrApplications* vrApplications() override;
  CVrLispEngine* vrLispEngine() override;
  CVrStartupLoaders* vrStartupLoaders() override;

  AppInfo appInfo;
  NamedObjects namedObjects;
  NamedCallbacks namedCallbacks;
  FrameServices frameServices;
  FontServices fontServices;
  EnvironmentColors environmentColors;
  ProfileValues profileValues;
  InputState input;
  HostUi ui;
  MainWindow mainWindow;
  MessageFilters messageFilters;

  bool missing = false;
  // Parts that are reached by pointer can be replaced or set to null without touching the member
  // itself. A copied HostSystem would still point at the members of the one it was copied from.
  CVrAppInfo* appInfoPart = &appInfo;
  // Has no member behind it, so it stays null until a document manager is assigned.
  KxApDocManager* documentsPart = nullptr;
  CVrFrameServices* frameServicesPart = &frameServices;

 private:
  // Null until an editor is registered, so callers check before use, as the table service does.
  CVrTextEditor* textEditor_ = nullptr;
  CVrTableEditor* tableEditor_ = nullptr;
};
