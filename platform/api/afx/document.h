#pragma once

#include "afx/object.h"
#include "afx/string.h"
#include "win/types.h"

// What the class library knows of a document.
class CDocument : public CCmdTarget {
 public:
  const CString& GetTitle() const { return title_; }
  void SetTitle(LPCWSTR title) { title_ = title; }

 private:
  CString title_;
};
