#pragma once

#include <optional>

#include "kxbase/string.h"
#include "kxdb/color.h"
#include "text/editor/undo_stack.h"

class InplaceSession;
class TextEditorSelectionBase;

// The look of the selected characters or, when nothing is selected, of those that are typed next.
class InplaceFormatting {
 public:
  explicit InplaceFormatting(InplaceSession& session) : session_(session) {}

  void setBold(bool on);
  void setItalic(bool on);
  void setStrikethrough(bool on);
  void setUnderline(bool on);
  void setOverline(bool on);
  // The other state; where some of the text has it, all of it gets it.
  void toggleBold();
  void toggleItalic();
  void toggleUnderline();
  void toggleOverline();

  // One that the panel lists. Characters that the font lacks keep theirs.
  bool setFont(const KxString& name);
  void setCharset(int charset);
  void setColor(const KxCmColor& color);
  // Each refuses values that nobody could read.
  void setObliqueAngle(double degrees);
  void setTracking(double factor);
  void setWidthFactor(double factor);
  // As the user writes a length. With the whole text selected, indents and tab stops grow along.
  void setTextHeight(const KxString& height);
  void setTextHeight(double height);
  // On paper for an annotative text.
  std::optional<double> textHeight() const;

  void toUpperCase();
  void toLowerCase();

  void removeCharacterFormatting();
  void removeParagraphFormatting();
  void removeAllFormatting();

 private:
  template <typename Change>
  void change(InplaceUndo action, unsigned changes, Change apply);
  template <typename Change>
  void changeSelection(InplaceUndo action, unsigned changes, Change apply);
  bool hasEverywhere(double height) const;
  void scaleText(double height);

  InplaceSession& session_;
};
