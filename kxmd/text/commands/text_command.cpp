#include "text/commands/text_command.h"

#include "access/annotation.h"
#include "access/editor.h"
#include "access/fuzzy_equal.h"
#include "access/host_access.h"
#include "access/last_text.h"
#include "access/local_message.h"
#include "access/reactor_scope.h"
#include "access/replace_text.h"
#include "access/user_plane.h"
#include "access/variables.h"
#include "access/working_drawing.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxcore/script_runner.h"
#include "kxdb/database.h"
#include "kxdb/open.h"
#include "text/commands/next_line.h"
#include "text/commands/text_session.h"
#include "text/editor/inplace_editor.h"
#include "text/model/contents_text.h"
#include "text/model/text_settings.h"
#include "text/model/text_styles.h"
#include "text/model/tolerance.h"

namespace {

constexpr int kByLispOrScript = 32 | 4;  // of CMDACTIVE

// The angle by which text on the user's plane has to be turned to be read from below on paper.
double paperOrientedRotation() {
  const KxGeVector3d normal = userNormal();
  const KxGeVector3d up = KxGeVector3d::kZAxis - normal * KxGeVector3d::kZAxis.dotProduct(normal);
  return up.isZeroLength() ? 0 : kxdbUcs2Wcs(KxGeVector3d::kYAxis).angleTo(up, normal);
}

bool isScriptRunning() {
  const CVrScriptRunner* runner = defaultViewChild();
  return runner && runner->activeScript();
}

}  // namespace

HighlightedText::HighlightedText(KxDbObjectId id) : id_(id) {
  if (const KxDbObjectPointer<KxDbEntity> text(id); text) text->highlight();
}

HighlightedText::~HighlightedText() {
  if (const KxDbObjectPointer<KxDbEntity> text(id_); text) text->unhighlight();
}

CTextCmd::CTextCmd()
    : styleName_(currentTextStyleName()),
      height_(textStyleFixedHeight(styleName_)),
      rotation_(currentTextRotation().value_or(0)),
      hasFixedHeight_(!isZero(height_)),
      isDriven_((integerVariable(L"CMDACTIVE").value_or(0) & kByLispOrScript) != 0) {
  if (!hasFixedHeight_) height_ = currentTextSize();
}

CTextCmd::~CTextCmd() { rememberTextHeight(height_); }

bool CTextCmd::place(std::unique_ptr<KxDbText>& next) {
  const ReactorScope hearingOfLisp(isDriven_ ? hostEditor() : nullptr, *this);
  const bool isPlaced = checkStyle() && promptPlacement(next);
  lastText_.reset();
  return isPlaced;
}

std::unique_ptr<KxDbText> CTextCmd::createText() const {
  auto line = std::make_unique<KxDbText>();
  line->setDatabaseDefaults();
  takeStyleShape(*line, styleName_);
  const bool isScaled = isModelSpaceCurrent() && isTextStyleAnnotative(styleName_);
  line->setHeight(isScaled ? height_ / currentAnnotationScale() : height_);
  line->setHorizontalMode(justification_->horizontal);
  line->setVerticalMode(justification_->vertical);
  line->setTextString(text_);
  line->setNormal(userNormal());
  line->setRotation(userRotation() + rotation_);
  line->setPosition(startPoint_);
  line->setAlignmentPoint(alignPoint_);
  if (const OpenTextStyle style = openTextStyle(styleName_); style) {
    line->setMirroredInX(style->flagBits() & KxDbTextStyleTableRecord::kBackwards);
    line->setMirroredInY(style->flagBits() & KxDbTextStyleTableRecord::kUpsideDown);
  }
  return line;
}

bool CTextCmd::add(std::unique_ptr<KxDbText> line, bool toCurrentSpace) {
  const KxDbObjectId style = line->textStyle();
  line->adjustAlignment(nullptr);
  if (isAnnotativeById(style)) setAnnotative(line.get(), true);
  if (isAnnotativeById(style) && isPaperOriented(style)) rotation_ = paperOrientedRotation();
  KxDbObjectId id;
  if (toCurrentSpace) {
    id = addText(std::move(line), style);
  } else if (workingDrawing()->addKxDbObject(line.get()) == Kstx::eOk) {
    const KxDbObjectPointer<KxDbText> added(line.release());
    id = added->objectId();
  }
  if (id.isNull()) return false;
  rememberLastText(id);
  return true;
}

CTextCmd::Line CTextCmd::promptLine() {
  kxedInitGet(RSG_NONULL, nullptr);
  KxString typed;
  const int status = kxedGetString(1, messageText(31219, L"\n输入文字: "), typed);
  if (status == RTCAN) return Line::Cancelled;
  if (status != RTNORM) return Line::Ended;
  foldUnicodeEscapesInString(typed);
  if (text::trim(typed.view()).empty()) return Line::Ended;
  text_ = replaceAllText(typed, L"\r\n", L" ");
  return Line::Read;
}

// An empty answer of a LISP expression leaves a text outside of every space, below which the next one can go
// on.
void CTextCmd::addDrivenLine(std::unique_ptr<KxDbText> line) {
  const Line read = promptLine();
  if (read == Line::Cancelled) return;
  if (!line) line = createText();
  line->setTextString(read == Line::Read ? text_ : KxString());
  if (add(std::move(line), read == Line::Read)) storeDefaults();
}

bool CTextCmd::typeInPlace(std::unique_ptr<KxDbText> line) {
  KxArray<KxDbText*> lines;
  KxEdInplaceTextEditor::instance().editText(line.release(), &lines, true, 0);
  bool isAdded = false;
  for (KxDbText* typed : lines) isAdded = add(std::unique_ptr<KxDbText>(typed)) || isAdded;
  return isAdded;
}

bool CTextCmd::typeLines(std::unique_ptr<KxDbText> line) {
  bool isAdded = false;
  for (;;) {
    const Line read = promptLine();
    if (read == Line::Cancelled && isAdded) kxutPrintf(L"\n%s", text_);
    if (read != Line::Read) return isAdded;
    if (!line) line = makeNextLineText(lastText());
    if (!line) return isAdded;
    line->setTextString(text_);
    if (!add(std::move(line))) return isAdded;
    isAdded = true;
    if (isScriptRunning()) return true;
  }
}

void CTextCmd::storeDefaults() const {
  if (!fuzzyEqual(height_, currentTextSize(), 1e-10)) setCurrentTextSize(height_);
  if (rotationChanged_) setCurrentTextRotation(rotation_);
}

void CTextCmd::runText() {
  constexpr int kOnCommandLine = 1;  // of TEXTED
  std::unique_ptr<KxDbText> line;
  if (!place(line)) return;
  if (isDriven_) return addDrivenLine(std::move(line));
  if (!line) line = createText();
  line->adjustAlignment(nullptr);
  const bool isInPlace = integerVariable(L"TEXTED") != kOnCommandLine && !isScriptRunning();
  if (isInPlace ? typeInPlace(std::move(line)) : typeLines(std::move(line))) storeDefaults();
}

void CTextCmd::runCommandLine() {
  std::unique_ptr<KxDbText> line;
  if (!place(line) || promptLine() != Line::Read) return;
  if (!line) line = createText();
  line->setTextString(text_);
  if (add(std::move(line))) storeDefaults();
}

void cmdText() { CTextCmd().runText(); }
void cmdTextCommandLine() { CTextCmd().runCommandLine(); }
