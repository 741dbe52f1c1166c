#pragma once

#include <memory>

#include "kxdb/mtext.h"

// What a new multiline text is going to be: the present settings, changed by the options of the command.
// Prompts answer false when the user cancels, which cancels the whole command.
struct CMtextCmd {
  CMtextCmd();
  // Remembers the height for the next text.
  ~CMtextCmd();
  CMtextCmd(const CMtextCmd&) = delete;
  CMtextCmd& operator=(const CMtextCmd&) = delete;

  // Where the text stands and how wide it is, with all options.
  bool promptFrame();
  bool promptContents();

  bool promptJustify();
  bool promptLineSpacingType();
  bool promptLineSpacing();
  bool promptColumns();

  // Takes the opposite corner, given as if nothing were rotated, and moves the location to the attachment.
  void applyCorner(const KxGePoint3d& opposite);
  // A text that is typed without its frame gets as high as its lines.
  std::unique_ptr<KxDbMText> createMText(bool keepFrameHeight) const;
  // To be called once the text is in the drawing.
  void storeDefaults() const;

  // The height that the text has in the drawing.
  double drawnHeight() const;

  KxGePoint3d location;  // the first corner, then the insertion point
  double height = 0;     // on paper when the style is annotative
  bool styleChanged = false;
  KxString styleName;
  double rotation = 0;
  double width = 0;
  double frameHeight = 0;
  KxGeVector3d normal = KxGeVector3d::kZAxis;
  double lineSpacingFactor = 1;
  int lineSpacingStyle = 1;
  int attachment = 1;
  int columnType = KxDbMText::kNoColumns;
  bool columnAutoHeight = false;
  double columnWidth = 0;
  double gutterWidth = 0;
  double columnHeight = 0;
  double totalWidth = 0;
  int columnCount = 0;
  KxString contents;
  double lastHeight = 0;  // of the text when the user had finished it

 private:
  bool promptLength(int rules, const KxString& question, double factor, double& length) const;
  bool promptDynamicColumns();
  bool promptStaticColumns();
  bool promptColumnCount();
  void setColumns(KxDbMText& text, bool keepFrameHeight) const;
};
