/*
 * Makes the objects behind two kinds of shortcut files and a hyperlink. The setters of a shortcut
 * store each text as one line, and Save writes the collected fields to a file as UTF-8. A
 * hyperlink gets its fields when it is made, can't change them, and writes them to a stream
 * instead. Calls to statusOf let a step that was set to fail report that.
 */
#include "win/shortcuts.h"

#include <string>

#include "platform/machine/files.h"
#include "platform/ole/class_objects.h"
#include "platform/ole/counted.h"
#include "platform/ole/status.h"
#include "strings/characters.h"
#include "strings/format.h"

namespace {

// A field is a line of its own, and must not become several.
std::wstring inOneLine(std::wstring_view text) {
  // Characters below a space become a percent sign and two hexadecimal digits, so a line feed
  // turns into %0A. A percent sign in the text is kept as it is.
  std::wstring line;
  for (const wchar_t c : text)
    line += c < L' ' ? text::format(L"%%%02X", static_cast<unsigned>(c)) : std::wstring(1, c);
  return line;
}

HRESULT save(LPCWSTR path, const std::wstring& lines) {
  // Asked before the file is touched, so a save that was set to fail leaves the old file as it
  // was.
  if (const HRESULT status = statusOf(L"IPersistFile::Save"); FAILED(status)) return status;
  // Whatever kept the file from being replaced, the caller sees E_ACCESSDENIED.
  return Machine::current().files.replace(path, text::toUtf8(lines)) == FileStatus::Ok ? S_OK
                                                                                       : E_ACCESSDENIED;
}

class ShellLink : public Counted<IShellLinkW, IPersistFile> {
 public:
  HRESULT QueryInterface(const IID& id, void** object) override {
    // The interface is named because the object has two bases, each with a pointer of its own.
    if (id == IID_IShellLinkW) return giveInterface<IShellLinkW>(*this, object);
    return id == IID_IPersistFile ? giveInterface<IPersistFile>(*this, object) : E_NOINTERFACE;
  }
  HRESULT SetPath(LPCWSTR path) override {
    // Stored before the status is asked for, so the path is kept even if the call reports failure.
    path_ = inOneLine(path);
    return statusOf(L"IShellLinkW::SetPath");
  }
  HRESULT SetDescription(LPCWSTR text) override {
    description_ = inOneLine(text);
    return statusOf(L"IShellLinkW::SetDescription");
  }
  HRESULT Save(LPCWSTR path, BOOL) override {
    return save(path, L"[Shortcut]\r\nPath=" + path_ + L"\r\nDescription=" + description_ + L"\r\n");
  }

 private:
  std::wstring path_, description_;
};

class InternetShortcut : public Counted<IUniformResourceLocatorW, IPersistFile> {
 public:
  HRESULT QueryInterface(const IID& id, void** object) override {
    if (id == IID_IUniformResourceLocatorW) return giveInterface<IUniformResourceLocatorW>(*this, object);
    return id == IID_IPersistFile ? giveInterface<IPersistFile>(*this, object) : E_NOINTERFACE;
  }
  HRESULT SetURL(LPCWSTR address, DWORD) override {
    address_ = inOneLine(address);
    return statusOf(L"IUniformResourceLocatorW::SetURL");
  }
  HRESULT Save(LPCWSTR path, BOOL) override {
    return save(path, L"[InternetShortcut]\r\nURL=" + address_ + L"\r\n");
  }

 private:
  std::wstring address_;
};

class Hlink : public Counted<IHlink, IPersistStream> {
 public:
  explicit Hlink(std::wstring fields) : fields_(std::move(fields)) {}

  HRESULT QueryInterface(const IID& id, void** object) override {
    if (id == IID_IHlink) return giveInterface<IHlink>(*this, object);
    return id == IID_IPersistStream ? giveInterface<IPersistStream>(*this, object) : E_NOINTERFACE;
  }
  HRESULT Save(IStream* stream, BOOL) override {
    const std::string bytes = text::toUtf8(fields_);
    // The stream's own status is passed on, so a failed write reaches whoever asked for the save.
    return stream->Write(bytes.data(), static_cast<unsigned long>(bytes.size()), nullptr);
  }

 private:
  const std::wstring fields_;
};

}  // namespace

HRESULT createShortcut(const GUID& kind, const IID& id, void** object) {
  // A failure that was set wins over the check of the kind, and no object is made then.
  if (const HRESULT status = statusOf(L"CoCreateInstance"); FAILED(status)) return status;
  if (kind == CLSID_ShellLink) return giveNew(new ShellLink, id, object);
  return kind == CLSID_InternetShortcut ? giveNew(new InternetShortcut, id, object) : REGDB_E_CLASSNOTREG;
}

// The result is set to null first, so a call that was set to fail leaves no old pointer with the
// caller.
HRESULT HlinkCreateFromString(LPCWSTR target, LPCWSTR location, LPCWSTR friendlyName, void*, DWORD, IUnknown*,
                              const IID& id, void** object) {
  *object = nullptr;
  if (const HRESULT status = statusOf(L"HlinkCreateFromString"); FAILED(status)) return status;
  // Since inOneLine has replaced line feeds inside the fields, the three here can only be
  // separators.
  const std::wstring fields =
      inOneLine(target) + L"\n" + inOneLine(location) + L"\n" + inOneLine(friendlyName) + L"\n";
  return giveNew(new Hlink(fields), id, object);
}
