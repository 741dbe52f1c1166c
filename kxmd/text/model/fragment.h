#pragma once

#include <memory>

#include "kxdb/field.h"
#include "text/model/char_attributes.h"
#include "text/model/stack.h"

// One character of the edited text, or one thing that the caret passes in one step.
class TextEditorFragment : public KxDbTextEditorFragment {
 public:
  TextEditorFragment() = default;
  TextEditorFragment(const KxString& text, const TextEditorCharAttributes* attributes)
      : text_(text), attributes_(attributes) {}
  ~TextEditorFragment() override;

  int kind() const { return kind_; }
  // Forgets a field, which then belongs to whoever holds it.
  void setKind(int kind) override;
  bool isField() const { return kind_ == kField || kind_ == kFieldHead; }
  bool isPartOfField() const { return isField() || kind_ == kFieldContinuation; }

  void setText(const KxString& text) override;
  KxString text() const;
  bool isCharacter(const wchar_t* text) const { return kind_ == kCharacter && text_ == text; }
  bool endsParagraph() const;

  TextEditorStack* makeStack() override;
  TextEditorStack* stack() const { return stack_.get(); }

  // The fragment closes its field, or deletes one that is in no drawing. Its text is what the field shows.
  void setField(KxDbField* field);
  KxDbField* field() const { return field_.get(); }
  KxDbField* releaseField() { return field_.release(); }

  void setAttributes(KxDbTextEditorCharAttributes* interned) override;
  void setAttributes(const TextEditorCharAttributes* interned) { attributes_ = interned; }
  const TextEditorCharAttributes* attributes() const { return attributes_; }

  // Where a step by words ends.
  void setCaretStop(bool stop) override { caretStop_ = stop; }
  bool isCaretStop() const { return caretStop_; }

  void setExtents(double x, double advance, double height) override;
  double x() const override { return x_; }
  double advance() const override { return advance_; }
  double height() const override { return height_; }

  void writeToStream(TextStreamWriter& stream) const;
  void readFromStream(TextStreamReader& stream);

  // What a dimension's measured value reads as.
  KxString measurementCopy;
  bool measurementStacked = false;

 private:
  int kind_ = kCharacter;
  KxString text_;
  std::unique_ptr<TextEditorStack> stack_;
  KxDbObjectPointer<KxDbField> field_;
  const TextEditorCharAttributes* attributes_ = nullptr;
  bool caretStop_ = false;
  double x_ = 0;
  double advance_ = 0;
  double height_ = 0;
};

// What a fragment reads as in plain text: fields and stacks as U+FFFF.
KxString fragmentPlainText(const TextEditorFragment* fragment, bool percentAsSingle);
