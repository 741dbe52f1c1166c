#pragma once

#include <array>

#include "kxdb/text_editor.h"
#include "text/model/stack_text.h"

// Two texts one over the other, such as a fraction.
class TextEditorStack : public TextEditorStackInternal {
 public:
  ~TextEditorStack() override;

  // Fields in the texts stay as long as their values do.
  void setUpper(const KxString& text) override { upper_.set(text); }
  const KxString& upper() const override { return upper_.text(); }
  void setLower(const KxString& text) override { lower_.set(text); }
  const KxString& lower() const override { return lower_.text(); }
  void markField(bool isInLower, int begin, int end) {
    (isInLower ? lower_ : upper_).values().push_back({begin, end, {}});
  }
  std::array<StackText*, 2> texts() { return {&upper_, &lower_}; }
  void setScale(double scale) override { scale_ = scale; }
  double scale() const override { return scale_; }
  void setSeparator(wchar_t separator) override { separator_ = separator; }
  wchar_t separator() const override { return separator_; }
  void setDecimalChar(wchar_t character) override { decimalChar_ = character; }
  wchar_t decimalChar() const override { return decimalChar_; }
  void setValue1(double value) override { value1_ = value; }
  double value1() const override { return value1_; }
  void setValue2(double value) override { value2_ = value; }
  double value2() const override { return value2_; }
  void setValue3(double value) override { value3_ = value; }
  double value3() const override { return value3_; }
  void setAlignment(int alignment) override { alignment_ = alignment; }
  int alignment() const override { return alignment_; }

  // The separator as it stands between the texts, with the decimal character where there is one.
  KxString separatorText() const;

  bool holdsMeasurement = false;  // one of the texts contains a dimension's measured value

 private:
  StackText upper_;
  StackText lower_;
  double scale_ = 0.7f;  // kept in single precision by the drawings
  wchar_t separator_ = L'/';
  wchar_t decimalChar_ = L'.';
  double value1_ = 0;
  double value2_ = 0;
  double value3_ = 0;
  int alignment_ = 1;
};
