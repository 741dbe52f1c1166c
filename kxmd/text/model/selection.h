#pragma once

#include "text/model/selection_base.h"

class TextEditorCharAttributes;

// The selected text. Its changes, like those of the cursor, need a commit.
class TextEditorSelection final : public TextEditorSelectionBase {
 public:
  explicit TextEditorSelection(TextEditor& owner) : owner_(owner) {}

  const TextEditorLocation& start() const;
  const TextEditorLocation& end() const;

  // Whether the text can become a stack, or is one.
  bool canStack() const;
  bool isSingleStack() const;

  void resetCharFormat();
  // Also takes the paragraphs out of their lists.
  void resetParagraphFormat();
  void toUpper();
  void toLower();

  TextEditorLocation location() const override { return start(); }
  bool isShxFont() const override;
  bool hasShxFont() const override;
  // A character that the font lacks keeps its old one.
  void setFont(const KxString& name, bool shxFont) override;
  std::optional<KxString> getFont() const override;
  void setCharset(int charset, const KxString& ofFont) override;
  std::optional<int> getCharset() const override;
  void setPitchAndFamily(int pitchAndFamily, const KxString& ofFont) override;
  std::optional<int> getPitchAndFamily() const override;
  void setBigFont(const KxString& name) override;
  std::optional<KxString> getBigFont() const override;
  void setHeight(double height) override;
  // The first one of the last line.
  std::optional<double> getHeight() const override;
  void setBold(bool on) override;
  TextEditorStyleState getBold() const override;
  void setItalic(bool on) override;
  TextEditorStyleState getItalic() const override;
  void setStrikethrough(bool on) override;
  std::optional<bool> getStrikethrough() const override;
  void setUnderline(bool on) override;
  std::optional<bool> getUnderline() const override;
  void setOverline(bool on) override;
  std::optional<bool> getOverline() const override;
  void setColor(const KxCmEntityColor& color) override;
  std::optional<KxCmEntityColor> getColor() const override;  // the first one
  void setAlignment(int alignment) override;
  std::optional<int> getAlignment() const override;
  void setLineSpacing(const TextEditorLineSpacing& spacing) override;
  std::optional<TextEditorLineSpacing> getLineSpacing() const override;
  void setOblique(double degrees) override;
  std::optional<double> getOblique() const override;
  void setTracking(double factor) override;
  std::optional<double> getTracking() const override;
  void setWidthFactor(double factor) override;
  std::optional<double> getWidthFactor() const override;

 private:
  TextEditor& owner_;
};
