#pragma once

#include "kxbase/array.h"
#include "kxbase/string.h"

class KxDbField;
class KxGiContext;
class KxGiWorldDraw;

// What the text model asks and tells the editor that it belongs to.
class InplaceTextEditor {
 public:
  virtual bool isMultilineKind() = 0;  // also a dimension's text
  virtual bool isSingleLineKind() = 0;
  virtual bool isTableCellMode() = 0;
  virtual bool isNumberingDisabled() = 0;
  virtual void refreshAfterChange(bool syncAttributes) = 0;
  virtual void layoutBeforeCommit() = 0;
  // May change the contents that are about to be committed.
  virtual void expandDimensionText(KxString& contents, KxArray<KxDbField*>& fields, bool cutAtX) = 0;
  virtual void snapshotListStates() = 0;
  virtual void afterLayoutPass() = 0;
  virtual void updateBackground(KxGiWorldDraw* draw, KxGiContext* context) = 0;
  virtual void redraw(bool showCaret) = 0;
  virtual void finishEdit(unsigned exitCode, bool commit, bool respectOpenWindows) = 0;
  virtual bool consumePendingKey() = 0;
  virtual void unlinkParagraphs(int first, int last) = 0;
  virtual unsigned exitCode() = 0;

 protected:
  ~InplaceTextEditor() = default;
};
