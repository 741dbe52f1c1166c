#pragma once

#include "afx/message_map.h"
#include "afx/string.h"

// What the class library knows of a document.
class CDocument : public CCmdTarget {
 public:
  const CString& GetTitle() const { return title_; }
  void SetTitle(LPCWSTR title) { title_ = title; }

 private:
  CString title_;
};
