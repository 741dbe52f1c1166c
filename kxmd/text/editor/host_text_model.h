/*
 * Wraps the editor's model and its wipeout settings in classes that serve the host's interfaces.
 * HostTextModel is the model, its columns and its cursor in one object, and hands the work on to
 * the TextEditor that it holds. HostWipeout does the same for a mask. Code of the editor can reach
 * model and mask directly, past the interfaces.
 */
#pragma once

#include "kxdb/text_model.h"
#include "text/model/text_editor.h"
#include "text/model/wipeout.h"

// Text models and settings in the form in which the host uses them.

// With the lists that the text has by its letters.
void loadWithLists(TextEditor& model, const KxDbMText& text);

class HostTextModel final : public TextEditorInternal,
                            private TextEditorColumnsInternal,
                            private TextEditorCursorInternal {
 public:
  TextEditor model;

  KxDbMText* mtext() const override { return model.mtext(); }
  TextEditorLocationInternal* startLocation() const override;
  TextEditorLocationInternal* endLocation() const override;
  // The private bases can't be reached from outside, so callers get to the columns through this
  // method. What it returns is the model itself and ends with it; the same goes for cursor().
  TextEditorColumnsInternal* columns() override { return this; }
  bool findText(KxString& text, const wchar_t* pattern, unsigned options) const override;
  bool findInRange(const wchar_t* pattern, unsigned options, TextEditorLocationInternal*& start,
                   TextEditorLocationInternal*& end) const override;
  TextEditorCursorInternal* cursor() override { return this; }
  bool deleteSelection() override;
  bool setSelection(const TextEditorLocationInternal* first,
                    const TextEditorLocationInternal* second) override;
  void commitContents() override { model.commitContents(); }
  // Needs an object that was made with new, and has to be the last call on it.
  void release() override { delete this; }

 private:
  int count() const override { return model.columns().count(); }
  TextEditorColumnInternal* column(int index) const override { return model.columns().column(index); }
  bool insertText(const KxString& text) override;
  void syncInsertionAttributes() override { model.cursor().syncInsertionAttributes(); }
};

class HostWipeout final : public TextEditorWipeoutInternal {
 public:
  // Holds the state itself: a value set through the interface shows here at once, just as it was
  // given.
  TextEditorWipeout mask;

  bool useBackground() const override { return mask.useBackground; }
  void setUseBackground(bool on) override { mask.useBackground = on; }
  KxCmColor fillColor() const override { return mask.fillColor; }
  void setFillColor(KxCmColor color) override { mask.fillColor = color; }
  bool useDrawingBackground() const override { return mask.useDrawingBackground; }
  void setUseDrawingBackground(bool on) override { mask.useDrawingBackground = on; }
  double scaleFactor() const override { return mask.scaleFactor; }
  void setScaleFactor(double factor) override { mask.scaleFactor = factor; }
};
