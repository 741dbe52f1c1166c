#pragma once

#include "text/model/line.h"
#include "text/model/lists/list_numbering_state.h"
#include "text/model/paragraph_format.h"

class TextEditor;

// A paragraph of the edited text. The label of a list paragraph stands at its start as ordinary characters.
class TextEditorParagraph : public TextEditorParagraphInternal {
 public:
  explicit TextEditorParagraph(TextEditor& owner);
  ~TextEditorParagraph() override;

  void setAlignment(int alignment) override { format.alignment = alignment; }
  void setFirstIndent(double indent) override { format.firstIndent = indent; }
  void setLeftIndent(double indent) override { format.leftIndent = indent; }
  void setRightIndent(double indent) override { format.rightIndent = indent; }
  void setLineSpacingStyle(int style) override { format.lineSpacing.style = style; }
  void setLineSpacingFactor(double factor) override { format.lineSpacing.factor = factor; }
  void setSpaceBefore(double space) override { format.spaceBefore = space; }
  void setSpaceAfter(double space) override { format.spaceAfter = space; }
  bool addTabStop(double position, unsigned type) override { return format.tabStops.add(position, type); }

  bool hasDefaultFormat() const;
  // Also takes the paragraph out of its list.
  void resetFormat();
  void copyFormat(const TextEditorParagraph& other) { format = other.format; }

  TextEditorLine* appendLine() override { return lines.append(std::make_unique<TextEditorLine>()); }
  TextEditorLine* lineAt(int index) const { return lines.at(index); }
  TextEditorLine* lastLine() const { return lines.last(); }

  // Without the lines.
  void writeToStream(TextStreamWriter& stream, bool withListState) const;
  void readFromStream(TextStreamReader& stream);

  // Writes the label characters from the list state; their number is the state's affair.
  void buildListLabel();
  void removeListLabelFragments();

  TextEditorParagraphFormat format;
  ListNumberingState listState;
  OwnedList<TextEditorLine> lines;

 private:
  const TextEditorCharAttributes* textAttributes() const;

  TextEditor& owner_;
};
