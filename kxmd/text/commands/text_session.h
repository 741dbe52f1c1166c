#pragma once

#include <memory>

#include "kxcore/editor.h"
#include "kxdb/text.h"
#include "text/commands/text_justification.h"

// Keeps the last line of text highlighted while the next one may be added below it.
class HighlightedText {
 public:
  explicit HighlightedText(KxDbObjectId id);
  ~HighlightedText();
  HighlightedText(const HighlightedText&) = delete;
  HighlightedText& operator=(const HighlightedText&) = delete;

 private:
  const KxDbObjectId id_;
};

// One run of a command for lines of text: the settings of the new text, and the questions for them.
class CTextCmd : public KxEditorReactor {
 public:
  CTextCmd();
  ~CTextCmd() override;

  void runText();
  void runCommandLine();

  // A LISP expression answers one line only.
  void onLispStart() override { isDriven_ = true; }
  void onLispEnd() override { isDriven_ = false; }

 private:
  enum class Start { Failed, Placed, Cancelled, AskAgain };
  enum class Line { Read, Ended, Cancelled };

  // All before the text itself. `next` is the line below the last one, when the user goes on there.
  bool place(std::unique_ptr<KxDbText>& next);
  bool checkStyle();
  bool promptPlacement(std::unique_ptr<KxDbText>& next);
  Start promptStartPoint(std::unique_ptr<KxDbText>& next);
  Start takeKeyword();
  Start takeStyle();
  bool takeJustification(const TextJustification& justification);
  bool takeStart(const KxGePoint3d& inUcs);
  bool promptBaselineEnd();
  // Answers false when the user cancels.
  bool promptStyle(bool isCurrentInvalid);

  Line promptLine();
  std::unique_ptr<KxDbText> createText() const;
  // Answers whether it is in the drawing.
  bool add(std::unique_ptr<KxDbText> text, bool toCurrentSpace = true);
  void addDrivenLine(std::unique_ptr<KxDbText> text);
  bool typeInPlace(std::unique_ptr<KxDbText> text);
  bool typeLines(std::unique_ptr<KxDbText> text);
  void storeDefaults() const;
  void stopDriven() const;

  KxGePoint3d startPoint_;  // in world coordinates, as the other one
  KxGePoint3d alignPoint_;
  bool styleChanged_ = false;
  KxString styleName_;
  double height_ = 0;  // on paper when the style is annotative
  bool rotationChanged_ = false;
  double rotation_ = 0;
  const TextJustification* justification_ = &currentJustification();
  KxString text_;
  bool isPlaced_ = false;
  bool hasFixedHeight_ = false;
  bool hasFixedRotation_ = false;
  bool isDriven_ = false;  // by a LISP expression or a script
  std::unique_ptr<HighlightedText> lastText_;
};
