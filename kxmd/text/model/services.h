#pragma once

#include "kxdb/text_editor.h"

class TextEditor;

// Through this the host's text engine fills the model, each time it lays out the model's copy of the text.
class TextEditorServices : public KxDbTextEditorServices {
 public:
  explicit TextEditorServices(TextEditor& owner) : owner_(owner) {}
  ~TextEditorServices() override;

  void beginLayout() override;
  void endLayout() override;
  void updateBackground(KxGiWorldDraw* draw, KxGiContext* context) override;
  KxDbTextEditorCharAttributes* defaultAttributes() override;
  KxDbTextEditorCharAttributes* internAttributes(KxDbTextEditorCharAttributes* attributes) override;
  TextEditorParagraphInternal* appendParagraph() override;
  TextEditorColumnInternal* appendColumn() override;
  bool isMultilineKind() override;
  bool consumePendingKey() override;

 private:
  TextEditor& owner_;
};
