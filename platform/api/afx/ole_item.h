#pragma once

#include <memory>

#include "afx/archive.h"
#include "afx/dc.h"
#include "afx/document.h"
#include "afx/ole_data.h"

// Objects of other applications inside of documents. What can fail answers FALSE or throws a COleException.

constexpr DWORD DVASPECT_CONTENT = 1;
constexpr DWORD DVASPECT_ICON = 4;

constexpr LONG OLEIVERB_OPEN = -2;
constexpr LONG OLEIVERB_HIDE = -3;

enum OLE_OBJTYPE { OT_UNKNOWN = 0, OT_LINK = 1, OT_EMBEDDED = 2, OT_STATIC = 3 };

constexpr DWORD OLEUPDATE_ALWAYS = 1;
constexpr DWORD OLEUPDATE_ONCALL = 3;

class COleDocument : public CDocument {};

struct OleItemRecord;

class COleClientItem : public CObject {
 public:
  explicit COleClientItem(COleDocument* container = nullptr);
  ~COleClientItem() override;

  static BOOL CanPaste();
  BOOL CreateFromFile(LPCWSTR file);
  BOOL CreateLinkFromFile(LPCWSTR file);
  // An empty one of a class that this computer has.
  BOOL CreateNewItem(LPCWSTR className);
  // The clipboard's, with a picture of that format when one is named.
  BOOL CreateFromClipboard(UINT pictureFormat = 0);
  // Only the clipboard's picture.
  BOOL CreateStaticFromClipboard();
  // To the file from which the clipboard's contents come.
  BOOL CreateLinkFromClipboard();
  // A picture in the format of enhanced ones.
  BOOL CreateStaticFromData(const COleDataObject& data, UINT format);
  BOOL CreateCloneFrom(const COleClientItem* source);

  OLE_OBJTYPE GetType() const;
  const std::wstring& GetUserType() const;
  const std::wstring& GetLinkSource() const;
  BOOL SetLinkSource(LPCWSTR file);
  DWORD GetLinkUpdateOptions() const;
  void SetLinkUpdateOptions(DWORD options);
  DWORD GetDrawAspect() const;
  void SetDrawAspect(DWORD aspect);
  // Shows the icon of its program from now on.
  BOOL SetIconicMetafile();
  // In hundredths of a millimetre: as the object has it now, or had it when its picture was made.
  BOOL GetExtent(SIZE* size) const;
  BOOL GetCachedExtent(SIZE* size) const;
  void SetHostNames(LPCWSTR application, LPCWSTR document);
  BOOL Draw(CDC* context, const RECT& place);
  void DoVerb(LONG verb, CWnd* view);

  // Reads the object anew as its document keeps it, or a link as its file has it.
  BOOL Reload();
  BOOL UpdateLink();
  // The link becomes a picture.
  BOOL FreezeLink();
  BOOL ConvertTo(LPCWSTR className);

  void CopyToClipboard();
  void Serialize(CArchive& archive);

 protected:
  // The object is another one now, or looks different.
  virtual void OnChange() {}

 private:
  BOOL take(OleItemRecord record);

  std::unique_ptr<OleItemRecord> record_;
};
