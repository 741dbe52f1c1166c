#pragma once

#include "text/model/char_attributes.h"
#include "text/model/selection_base.h"

// The insertion point: the first location of the model's selection, with the attributes that typed text gets.
// Its edits change the model only; a commit lays the text out again.
class TextEditorCursor final : public TextEditorSelectionBase {
 public:
  explicit TextEditorCursor(TextEditor& owner) : owner_(owner) {}

  // Inserts the text, written as in contents, as one character.
  void insertText(const KxString& text);
  // The caret stays behind the break, at the end of the first paragraph.
  void insertParagraphBreak();
  // Deletes what is next to the caret. At an end of a paragraph joins it with its neighbour.
  void deleteChar(bool forward);
  // Takes over the attributes of the text at the caret.
  void syncInsertionAttributes();

  TextEditorLocation location() const override;
  bool isShxFont() const override { return insertionAttributes.isShxFont(); }
  bool hasShxFont() const override { return insertionAttributes.isShxFont(); }
  void setFont(const KxString& name, bool shxFont) override { insertionAttributes.setFont(name, shxFont); }
  std::optional<KxString> getFont() const override;
  void setCharset(int charset, const KxString& ofFont) override;
  std::optional<int> getCharset() const override { return insertionAttributes.charset(); }
  void setPitchAndFamily(int pitchAndFamily, const KxString& ofFont) override;
  std::optional<int> getPitchAndFamily() const override { return insertionAttributes.pitchAndFamily(); }
  void setBigFont(const KxString& name) override { insertionAttributes.setBigFont(name); }
  std::optional<KxString> getBigFont() const override { return insertionAttributes.bigFont(); }
  void setHeight(double height) override { insertionAttributes.setHeight(height); }
  std::optional<double> getHeight() const override { return insertionAttributes.height(); }
  void setBold(bool on) override;
  TextEditorStyleState getBold() const override;
  void setItalic(bool on) override;
  TextEditorStyleState getItalic() const override;
  void setStrikethrough(bool on) override { insertionAttributes.setStrikethrough(on); }
  std::optional<bool> getStrikethrough() const override { return insertionAttributes.isStrikethrough(); }
  void setUnderline(bool on) override { insertionAttributes.setUnderline(on); }
  std::optional<bool> getUnderline() const override { return insertionAttributes.isUnderline(); }
  void setOverline(bool on) override { insertionAttributes.setOverline(on); }
  std::optional<bool> getOverline() const override { return insertionAttributes.isOverline(); }
  void setColor(const KxCmEntityColor& color) override { insertionAttributes.setColor(color); }
  std::optional<KxCmEntityColor> getColor() const override { return insertionAttributes.color(); }
  void setOblique(double degrees) override { insertionAttributes.setOblique(degrees); }
  std::optional<double> getOblique() const override { return insertionAttributes.oblique(); }
  void setTracking(double factor) override { insertionAttributes.setTracking(factor); }
  std::optional<double> getTracking() const override { return insertionAttributes.tracking(); }
  void setWidthFactor(double factor) override { insertionAttributes.setWidthFactor(factor); }
  std::optional<double> getWidthFactor() const override { return insertionAttributes.widthFactor(); }

  // Of the paragraph itself.
  void setAlignment(int alignment) override;
  std::optional<int> getAlignment() const override;
  void setLineSpacing(const TextEditorLineSpacing& spacing) override;
  std::optional<TextEditorLineSpacing> getLineSpacing() const override;

  TextEditorCharAttributes insertionAttributes;
  unsigned syncSkipCount = 0;  // how many of the next synchronisations do nothing

 private:
  const TextEditorFragment* attributeSource() const;
  void deleteRange(const TextEditorLocation& from, const TextEditorLocation& to);
  void deleteForward();
  void deleteBackward();
  // The joined paragraph keeps the format of the first one.
  void joinParagraphs(const TextEditorLocation& endMark);

  TextEditor& owner_;
};
