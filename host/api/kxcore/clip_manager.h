#pragma once

#include <optional>

#include "kxbase/array.h"
#include "kxbase/string.h"
#include "kxcore/system.h"
#include "win/types.h"

class CWnd;

// Among the host's named callbacks.
constexpr const wchar_t* kClipManagerName = L"key_ClipMgr";

// Objects that were copied from a drawing.
struct ClipDrawing {
  static constexpr int kLayouts = 3;  // a kind of contents

  KxString path;
  CWnd* sourceView = nullptr;  // in which they were copied, only good for comparing
  int contentKind = 0;
};

// What the clipboard has for drawings.
class ClipManager : public CVrUnknown {
 public:
  virtual std::optional<ClipDrawing> drawing() const = 0;
  virtual std::optional<KxString> text() const = 0;
  // All that the clipboard has, in its order.
  virtual KxArray<UINT> offeredFormats() const = 0;
  // Of a file for what is copied next; empty when there can't be any.
  virtual KxString newDrawingPath() = 0;
};
