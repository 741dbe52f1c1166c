#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "kxcore/clip_manager.h"

// Knows of copied objects what the clipboard itself says, so that what another program copies counts too.
class HostClipManager : public ClipManager {
 public:
  ~HostClipManager() override { removeUnnamed(); }

  std::optional<ClipDrawing> drawing() const override;
  std::optional<KxString> text() const override;
  KxArray<UINT> offeredFormats() const override;
  KxString newDrawingPath() override;

  int contentKind = 0;  // of all drawings: nothing in this host copies layouts

 private:
  struct Made {
    std::wstring path;
    HWND view = nullptr;  // in which it was copied; none of this session
  };

  // The pointer is only good for comparing while the view is there: a later one may lie in its place.
  bool isViewThere(std::wstring_view path) const;

  bool isNamed(std::wstring_view path) const;

  // Others still paste from a file that the clipboard names, also when this session has ended: whoever copies
  // next takes care of it.
  void removeUnnamed();

  std::vector<Made> made_;  // files that the clipboard may still name
};
