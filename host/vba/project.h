#pragma once

#include <optional>
#include <string>

#include "host/vba/code.h"
#include "kxcore/applications.h"
#include "kxcore/vba.h"

class Document;

// Macros from a file, or those of a drawing, which are stored with it.
class MacroProject : public CVrVBAProject, public CVrApplication {
 public:
  MacroProject(std::wstring name, std::shared_ptr<MacroCode> code);
  ~MacroProject() override;

  HRESULT save(int flag) override;
  HRESULT setLocation(LPCWSTR) override;
  HRESULT location(KxString& location) const override;
  HRESULT name(KxString& name) const override;
  HRESULT codeProject(IVbaProject** project) override;
  HRESULT setDocument(KxApDocument* document) override;
  HRESULT document(KxApDocument** document) const override;
  HRESULT isEmbedded() const override { return drawing ? S_OK : E_FAIL; }

  // As a file that is loaded.
  void path(KxString& path) const override { path = file; }
  bool isLoaded() const override { return true; }
  bool isHidden() const override { return false; }
  bool isLocked() const override { return false; }

  // To its file, or where the user says when it has none.
  HRESULT saveChanges();
  bool copyTo(const std::wstring& path) const;

  // From now on what changes in the code changes the drawing.
  void embedIn(Document& document);

  // Its file, or only a name while it has none.
  const std::wstring& place() const { return file.empty() ? ownName : file; }

  const std::wstring ownName;
  const std::shared_ptr<MacroCode> code;
  std::wstring file;            // none while it was never saved
  std::size_t fileSum = 0;      // of what that held when it was read or written here
  std::string contents;         // that it was read from, for what stays the same in it
  Document* drawing = nullptr;  // that it is embedded in
  bool isChanged = false;       // since its file was written; one in a drawing changes that

 private:
  // Over contents that the user knows, or agrees to replace.
  HRESULT write(const std::wstring& path, std::optional<std::size_t> known);
  enum class Replaced { Yes, No, HoldsOthers };
  Replaced replace(const std::wstring& path, std::optional<std::size_t>& known);
};
