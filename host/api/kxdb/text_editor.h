#pragma once

#include "kxbase/geometry.h"
#include "kxdb/text_editor_attributes.h"

class KxGiContext;
class KxGiWorldDraw;

// The model of a text under edit, as the text engine fills it: the engine asks the services for paragraphs
// and columns, paragraphs for lines and lines for fragments. Lengths are in the text's own coordinates, y
// upwards.

// Two texts one over the other.
class TextEditorStackInternal {
 public:
  virtual void setUpper(const KxString& text) = 0;
  virtual const KxString& upper() const = 0;
  virtual void setLower(const KxString& text) = 0;
  virtual const KxString& lower() const = 0;
  virtual void setScale(double scale) = 0;
  virtual double scale() const = 0;
  virtual void setSeparator(wchar_t separator) = 0;  // "/", "#", "^" or "~"
  virtual wchar_t separator() const = 0;
  virtual void setDecimalChar(wchar_t character) = 0;  // used with "~"
  virtual wchar_t decimalChar() const = 0;
  virtual void setValue1(double value) = 0;  // the height of the upper text, 0 when it is empty
  virtual double value1() const = 0;
  virtual void setValue2(double value) = 0;  // the same of the lower text
  virtual double value2() const = 0;
  virtual void setValue3(double value) = 0;  // the height of the whole stack
  virtual double value3() const = 0;
  virtual void setAlignment(int alignment) = 0;  // on the line: 0 bottom, 1 centre, 2 top
  virtual int alignment() const = 0;
  virtual ~TextEditorStackInternal();
};

class KxDbTextEditorFragment {
 public:
  enum Kind {
    kCharacter = 0,  // or a code that stands for one
    kStack = 1,
    kField = 2,              // shown as one fragment
    kFieldHead = 3,          // shown as several fragments, this is the first
    kFieldContinuation = 4,  // a further one
    kKeptCode = 5
  };

  virtual void setText(const KxString& text) = 0;  // makes it a character
  virtual TextEditorStackInternal* makeStack() = 0;
  virtual void setKind(int kind) = 0;
  virtual void setAttributes(KxDbTextEditorCharAttributes* interned) = 0;
  virtual void setCaretStop(bool stop) = 0;
  virtual void setExtents(double x, double advance, double height) = 0;
  virtual double x() const = 0;
  virtual double advance() const = 0;
  virtual double height() const = 0;
  virtual ~KxDbTextEditorFragment();
};

class KxDbTextEditorLine {
 public:
  virtual KxDbTextEditorFragment* appendFragment() = 0;
  virtual void setBounds(double left, double top, double width, double height) = 0;  // of the whole band
  virtual void setPoint1(double textTop, double textHeight) = 0;                     // what a caret spans
  virtual void setPoint2(double baseline, double rise) = 0;                          // up to the highest ink
  virtual double top() const = 0;
  virtual double height() const = 0;
  virtual ~KxDbTextEditorLine();
};

class TextEditorParagraphInternal {
 public:
  virtual void setAlignment(
      int alignment) = 0;  // 0 default, 1 left, 2 centre, 3 right, 4 justified, 5 distributed
  virtual void setFirstIndent(double indent) = 0;
  virtual void setLeftIndent(double indent) = 0;
  virtual void setRightIndent(double indent) = 0;
  virtual void setLineSpacingStyle(int style) = 0;  // 0 the text's, 1 exactly, 2 at least, 3 multiple
  virtual void setLineSpacingFactor(double factor) = 0;
  virtual void setSpaceBefore(double space) = 0;
  virtual void setSpaceAfter(double space) = 0;
  // 0 left, 1 centre, 2 right, 3 to 5 at the decimal point, comma or blank.
  virtual bool addTabStop(double position, unsigned type) = 0;
  virtual KxDbTextEditorLine* appendLine() = 0;
  virtual ~TextEditorParagraphInternal();
};

class TextEditorColumnInternal {
 public:
  virtual void addLine(KxDbTextEditorLine* line) = 0;
  virtual KxGePoint3d* origin() = 0;
  virtual double width() const = 0;
  virtual double height() const = 0;
  virtual KxGePoint3d* frameOrigin() = 0;
  virtual double frameWidth() const = 0;
  virtual double frameHeight() const = 0;
  virtual ~TextEditorColumnInternal();
};

// Where the engine delivers a text that is under edit, each time it lays it out.
class KxDbTextEditorServices {
 public:
  virtual void beginLayout() = 0;
  virtual void endLayout() = 0;
  virtual void updateBackground(KxGiWorldDraw* draw, KxGiContext* context) = 0;
  virtual KxDbTextEditorCharAttributes* defaultAttributes() = 0;
  // Takes the attributes over; the answer is what a fragment may hold.
  virtual KxDbTextEditorCharAttributes* internAttributes(KxDbTextEditorCharAttributes* attributes) = 0;
  virtual TextEditorParagraphInternal* appendParagraph() = 0;
  virtual TextEditorColumnInternal* appendColumn() = 0;
  virtual bool isMultilineKind() = 0;
  virtual bool consumePendingKey() = 0;
  virtual ~KxDbTextEditorServices();
};
