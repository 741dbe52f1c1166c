/*
 * Implements the text editor interfaces with structs that store the values they are given, so that
 * tests can read a layout back. RecordedText hands out paragraphs and columns, a paragraph its
 * lines and a line its fragments. Each of these owners keeps its parts in unique_ptrs and returns
 * raw pointers, which stay good while the vectors grow but not beyond the next beginLayout.
 * Columns and fragments only borrow: a column points to lines that paragraphs own, a fragment to
 * attributes that RecordedText owns.
 */
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "kxcore/extras.h"
#include "kxdb/text_editor.h"

// A model of a text that only keeps what the text engine delivers.

#define RECORDED(Type, name, setter)                    \
  void setter(Type value) override { name##_ = value; } \
  Type name() const override { return name##_; }        \
  std::remove_cvref_t<Type> name##_{};

// The look of characters. RECORDED makes a setter, a getter and a field ending in an underscore;
// remove_cvref_t turns a const KxString& into a KxString, so the field is a copy and doesn't refer
// to the caller's string. Its fields start at zero or empty, so a usable height or width factor
// has to come from the defaults.
struct RecordedAttributes : KxDbTextEditorCharAttributes {
  // The copy is made with new and belongs to the caller, who can pass it on to internAttributes.
  RecordedAttributes* clone() const override { return new RecordedAttributes(*this); }
  // Written out by hand because this setter takes two values, which RECORDED can't do.
  void setFont(const KxString& name, bool shxFont) override {
    font_ = name;
    isShx = shxFont;
  }
  const KxString& font() const override { return font_; }
  bool isShxFont() const override { return isShx; }
  bool hasShxFont() const override { return isShx; }
  bool hasBigFont() const override { return !bigFont_.isEmpty(); }
  RECORDED(int, charset, setCharset)
  RECORDED(int, pitchAndFamily, setPitchAndFamily)
  RECORDED(const KxString&, bigFont, setBigFont)
  RECORDED(double, height, setHeight)
  RECORDED(bool, isBold, setBold)
  RECORDED(bool, isItalic, setItalic)
  RECORDED(bool, isStrikethrough, setStrikethrough)
  RECORDED(bool, isUnderline, setUnderline)
  RECORDED(bool, isOverline, setOverline)
  RECORDED(const KxCmEntityColor&, color, setColor)
  RECORDED(double, oblique, setOblique)
  RECORDED(double, tracking, setTracking)
  RECORDED(double, widthFactor, setWidthFactor)
  RECORDED(int, verticalAlignment, setVerticalAlignment)

  KxString font_;
  bool isShx = false;
};

// A stack as delivered, with the parts of it that came from fields gathered in values.
struct RecordedStack : TextEditorStackInternal, KxStackFields {
  RECORDED(const KxString&, upper, setUpper)
  RECORDED(const KxString&, lower, setLower)
  RECORDED(double, scale, setScale)
  RECORDED(wchar_t, separator, setSeparator)
  RECORDED(wchar_t, decimalChar, setDecimalChar)
  RECORDED(double, value1, setValue1)
  RECORDED(double, value2, setValue2)
  RECORDED(double, value3, setValue3)
  RECORDED(int, alignment, setAlignment)
  void markField(bool isInLower, int begin, int end) override {
    // Takes the characters from begin up to, but not including, end: with a1/2 as the upper text,
    // 1 and 4 give 1/2. The text must have been set before, as substr throws when begin lies
    // behind its end.
    values += (isInLower ? lower_ : upper_).view().substr(begin, end - begin);
    // The comma follows each value, also the last, so two fields read 1/2,3, here.
    values += L',';
  }
  std::wstring values;
};

struct RecordedFragment : KxDbTextEditorFragment {
  void setText(const KxString& newText) override { text = newText; }
  // Sets the kind itself and keeps the stack. A second call would free the first stack and leave
  // its pointer dangling.
  RecordedStack* makeStack() override {
    kind = kStack;
    stack = std::make_unique<RecordedStack>();
    return stack.get();
  }
  void setKind(int newKind) override { kind = newKind; }
  void setAttributes(KxDbTextEditorCharAttributes* interned) override {
    // The cast holds because the attributes handed out here are RecordedAttributes. The pointer is
    // borrowed from RecordedText.
    attributes = static_cast<RecordedAttributes*>(interned);
  }
  void setCaretStop(bool stop) override { isCaretStop = stop; }
  void setExtents(double newX, double newAdvance, double newHeight) override {
    x_ = newX;
    advance_ = newAdvance;
    height_ = newHeight;
  }
  double x() const override { return x_; }
  double advance() const override { return advance_; }
  double height() const override { return height_; }

  int kind = kCharacter;
  KxString text;
  // Null unless makeStack was called, which is how shape() tells a stack from plain text.
  std::unique_ptr<RecordedStack> stack;
  RecordedAttributes* attributes = nullptr;
  bool isCaretStop = false;
  double x_ = 0, advance_ = 0, height_ = 0;
};

// Keeps three things apart: the box of the line, the top and height of its text, and the baseline
// with the rise above it. A tall stack raises rise to 4.8, while textTop stays 2 above the
// baseline.
struct RecordedLine : KxDbTextEditorLine {
  RecordedFragment* appendFragment() override {
    return fragments.emplace_back(std::make_unique<RecordedFragment>()).get();
  }
  void setBounds(double newLeft, double newTop, double newWidth, double newHeight) override {
    left = newLeft;
    top_ = newTop;
    width = newWidth;
    height_ = newHeight;
  }
  void setPoint1(double newTop, double newHeight) override {
    textTop = newTop;
    textHeight = newHeight;
  }
  void setPoint2(double newBaseline, double newRise) override {
    baseline = newBaseline;
    rise = newRise;
  }
  double top() const override { return top_; }
  double height() const override { return height_; }

  std::vector<std::unique_ptr<RecordedFragment>> fragments;
  double left = 0, top_ = 0, width = 0, height_ = 0, textTop = 0, textHeight = 0, baseline = 0, rise = 0;
};

struct RecordedParagraph : TextEditorParagraphInternal {
  void setAlignment(int value) override { alignment = value; }
  void setFirstIndent(double value) override { firstIndent = value; }
  void setLeftIndent(double value) override { leftIndent = value; }
  void setRightIndent(double value) override { rightIndent = value; }
  void setLineSpacingStyle(int value) override { lineSpacingStyle = value; }
  void setLineSpacingFactor(double value) override { lineSpacingFactor = value; }
  void setSpaceBefore(double value) override { spaceBefore = value; }
  void setSpaceAfter(double value) override { spaceAfter = value; }
  // Accepts every stop and keeps them in the order they arrive, without sorting or dropping
  // doubles, so the order a test sees is the engine's.
  bool addTabStop(double position, unsigned type) override {
    tabStops.emplace_back(position, type);
    return true;
  }
  RecordedLine* appendLine() override { return lines.emplace_back(std::make_unique<RecordedLine>()).get(); }

  // Begin at -1, which no test expects, so a setter that was never called can't pass for a
  // delivered 0.
  int alignment = -1, lineSpacingStyle = -1;
  double firstIndent = 0, leftIndent = 0, rightIndent = 0, lineSpacingFactor = 0, spaceBefore = 0,
         spaceAfter = 0;
  std::vector<std::pair<double, unsigned>> tabStops;
  std::vector<std::unique_ptr<RecordedLine>> lines;
};

// Only collects which lines were put into the column. The sizes are fixed at 0, and both origins
// are the same point, so a write to one shows in the other.
struct RecordedColumn : TextEditorColumnInternal {
  void addLine(KxDbTextEditorLine* line) override { lines.push_back(static_cast<RecordedLine*>(line)); }
  KxGePoint3d* origin() override { return &place; }
  double width() const override { return 0; }
  double height() const override { return 0; }
  KxGePoint3d* frameOrigin() override { return &place; }
  double frameWidth() const override { return 0; }
  double frameHeight() const override { return 0; }

  KxGePoint3d place;
  std::vector<RecordedLine*> lines;
};

// The entry point for the engine. Tests set defaults and the flags before a layout and read the
// vectors after it.
struct RecordedText : KxDbTextEditorServices {
  void beginLayout() override {
    // Counts on over all layouts and is never set back, so tests compare it with an earlier value.
    ++layouts;
    paragraphs.clear();
    columns.clear();
    attributes.clear();
    isOver = false;
    // Must come right after the clearing, because defaultAttributes() returns element 0. It is a
    // copy, so changes to the look in use leave defaults as they were.
    attributes.push_back(std::make_unique<RecordedAttributes>(defaults));
  }
  void endLayout() override {
    // Set before atEnd runs, so that the callback finds the layout finished.
    isOver = true;
    // Calling an empty std::function would throw, and most tests leave it empty.
    if (atEnd) atEnd();
  }
  void updateBackground(KxGiWorldDraw*, KxGiContext*) override {}
  RecordedAttributes* defaultAttributes() override { return attributes[0].get(); }
  RecordedAttributes* internAttributes(KxDbTextEditorCharAttributes* given) override {
    // Takes ownership, so given must come from new, as clone() makes it. Equal looks are not
    // merged; each call adds an entry.
    return attributes.emplace_back(static_cast<RecordedAttributes*>(given)).get();
  }
  RecordedParagraph* appendParagraph() override {
    return paragraphs.emplace_back(std::make_unique<RecordedParagraph>()).get();
  }
  RecordedColumn* appendColumn() override {
    return columns.emplace_back(std::make_unique<RecordedColumn>()).get();
  }
  bool isMultilineKind() override { return isMultiline; }
  // Only reports the flag and doesn't clear it: the key keeps waiting until the test sets it back.
  bool consumePendingKey() override { return isKeyWaiting; }

  // Lines in reading order over all paragraphs, however they are spread over columns.
  std::vector<RecordedLine*> lines() const {
    std::vector<RecordedLine*> all;
    for (const auto& paragraph : paragraphs)
      for (const auto& line : paragraph->lines) all.push_back(line.get());
    return all;
  }
  // The index into this list is what the tests count by; a stack or a paragraph's end takes one
  // place like a letter.
  std::vector<RecordedFragment*> fragments() const {
    std::vector<RecordedFragment*> all;
    for (const RecordedLine* line : lines())
      for (const auto& fragment : line->fragments) all.push_back(fragment.get());
    return all;
  }

  RecordedAttributes defaults;
  bool isMultiline = true;
  bool isKeyWaiting = false;
  int layouts = 0;
  bool isOver = false;
  // Lets a test act at the end of each layout, for example to open fields or to try a change from
  // within.
  std::function<void()> atEnd;
  std::vector<std::unique_ptr<RecordedParagraph>> paragraphs;
  std::vector<std::unique_ptr<RecordedColumn>> columns;
  std::vector<std::unique_ptr<RecordedAttributes>> attributes;
};
