/*
 * Declares the tool tip service, which remembers the last text it was given.
 */
#pragma once

#include <string>

#include "kxcore/tool_tip_service.h"

class ToolTipService : public KxEdToolTipService {
 public:
  void show(const wchar_t* text, const KxGePoint3d& at, int options) override;

  std::wstring shown;
};
