#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "afx/ole_item.h"

// All that there is to an object of another application.
struct OleItemRecord {
  OLE_OBJTYPE type = OT_UNKNOWN;
  std::wstring className;
  std::vector<BYTE> contents;  // of its file
  std::vector<BYTE> picture;
  std::optional<SIZE> extent, cachedExtent;
  DWORD aspect = DVASPECT_CONTENT;
  std::wstring source;  // the file of a link
  DWORD updateOptions = OLEUPDATE_ALWAYS;

  std::vector<BYTE> toBytes() const;
  // None when the bytes are damaged.
  static std::optional<OleItemRecord> fromBytes(std::span<const BYTE> bytes);
};

// The classes of objects that this computer can show. There is one, for plain texts.
constexpr const wchar_t* kTextClass = L"文本文件";
// None when it isn't a text.
std::optional<OleItemRecord> makeTextItem(std::vector<BYTE> contents);
// An object that is only a picture. Its size is that of the picture unless it is given.
std::optional<OleItemRecord> makeStaticItem(std::vector<BYTE> picture, std::optional<SIZE> size = {});
