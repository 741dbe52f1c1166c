#pragma once

#include "kxdb/color.h"
#include "kxdb/text_editor.h"

class KxDbMText;

// A model of a text as the module gives it to the host, which can go through it, search and change it. What
// comes from a call that makes something is released by whoever has called.

// Before a fragment, or behind the last one of a line.
class TextEditorLocationInternal {
 public:
  virtual void release() = 0;
  virtual KxDbTextEditorLine* line() const = 0;          // null where there is none
  virtual KxDbTextEditorFragment* fragment() const = 0;  // null at the end of a line
  virtual TextEditorLocationInternal* nextLocation() const = 0;
  virtual bool isEqual(const TextEditorLocationInternal* other) const = 0;
  virtual ~TextEditorLocationInternal();
};

class TextEditorColumnsInternal {
 public:
  virtual int count() const = 0;
  virtual TextEditorColumnInternal* column(int index) const = 0;
  virtual ~TextEditorColumnsInternal();
};

class TextEditorCursorInternal {
 public:
  // Written as in contents. It has the attributes of the text at the caret when these were taken over before.
  virtual bool insertText(const KxString& text) = 0;
  virtual void syncInsertionAttributes() = 0;
  virtual ~TextEditorCursorInternal();
};

class TextEditorInternal {
 public:
  // Bits of the options for searching.
  enum SearchOption { kMatchCase = 1, kWholeWords = 2, kAnyWidth = 4, kWildcards = 16 };

  virtual KxDbMText* mtext() const = 0;
  virtual TextEditorLocationInternal* startLocation() const = 0;
  virtual TextEditorLocationInternal* endLocation() const = 0;  // null without a paragraph
  virtual TextEditorColumnsInternal* columns() = 0;
  // Cuts the text to what follows the hit.
  virtual bool findText(KxString& text, const wchar_t* pattern, unsigned options) const = 0;
  // Puts others in the place of both locations when there is a hit.
  virtual bool findInRange(const wchar_t* pattern, unsigned options, TextEditorLocationInternal*& start,
                           TextEditorLocationInternal*& end) const = 0;
  virtual TextEditorCursorInternal* cursor() = 0;
  virtual bool deleteSelection() = 0;
  virtual bool setSelection(const TextEditorLocationInternal* first,
                            const TextEditorLocationInternal* second) = 0;
  // Changes are in the text then, which is laid out anew. Earlier locations end with that.
  virtual void commitContents() = 0;
  virtual void release() = 0;
  virtual ~TextEditorInternal();
};

// The mask behind texts, as the user sets it.
class TextEditorWipeoutInternal {
 public:
  virtual bool useBackground() const = 0;
  virtual void setUseBackground(bool on) = 0;
  virtual KxCmColor fillColor() const = 0;
  virtual void setFillColor(KxCmColor color) = 0;
  virtual bool useDrawingBackground() const = 0;
  virtual void setUseDrawingBackground(bool on) = 0;
  virtual double scaleFactor() const = 0;
  virtual void setScaleFactor(double factor) = 0;
  virtual ~TextEditorWipeoutInternal();
};
