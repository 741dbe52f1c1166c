#include <algorithm>

#include "host/files/file_choice.h"
#include "host/files/recovery.h"
#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/lasting_prompt.h"
#include "host/kxcore/scripts.h"
#include "host/kxcore/system.h"
#include "host/kxdb/references/reference_edit.h"
#include "host/vba/manager.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/user/user.h"
#include "platform/user/wait.h"
#include "platform/user/yes_or_no.h"
#include "strings/one_of.h"
#include "win/dialog.h"

namespace {

// What is edited of another drawing is in no file yet, and doesn't go into this drawing's.
bool givesUpReferenceEdit(const Document& document) {
  const KxDbReferenceEdit* edit = referenceEditOf(*document.database);
  return !edit || !edit->isOfOtherDrawing() ||
         confirm(
             L"An attached drawing is being edited, and closing loses its changes. REFCLOSE saves them. Do "
             L"you want to close?");
}

std::wstring questionAbout(const Document& document) {
  return text::format(L"Save changes to %s?", document.name);
}

// Nobody misses a view. In a job only an answer that was written for the question counts as one, and every
// other line is for what comes then.
class AnswerAhead : public Wait {
 public:
  explicit AnswerAhead(const std::wstring& question) {
    // A program may read before it answers.
    const User& user = Machine::current().user;
    if (user.typist == Typist::Pipe && !user.script) prompt_.emplace(question + L" [Yes/No] <No>: ");
  }

  std::optional<Step> answer;

  std::wstring name() const override { return L"the question whether to save a view"; }
  bool isOver() const override { return isOver_; }
  bool mayEnd() const override { return true; }
  Taken take(const Step& step) override {
    isOver_ = true;
    const std::wstring line = step.line();
    const std::wstring word =
        line.substr(0, step.verb == L"text" ? line.find_first_of(User::kBlanks) : line.npos);
    User& user = Machine::current().user;
    if (step.isEnter()) return Taken::Yes;  // it isn't for the next question
    if (!yesOrNo(word) && !text::isOneOf(word, {L"cancel", L"!click cancel", L"!esc"})) {
      user.giveBack(step);
      return Taken::Yes;
    }
    answer = step;
    if (step.verb == L"text") answer->argument = word;
    user.keepRest(line.substr(word.size()));
    return Taken::Yes;
  }

 private:
  std::optional<LastingPrompt> prompt_;
  bool isOver_ = false;
};

bool isViewOfJob(const Document& document) { return isAnsweredUnseen() && isOnlyLookedAt(document); }

// What a job says to the question about a view, if anything.
std::optional<Step> answerAhead(const Document& document) {
  Machine& machine = Machine::current();
  // A script that ends here leaves nothing open for the person who has started it.
  if (machine.user.typist == Typist::Person && !machine.user.script->hasWork()) return std::nullopt;
  AnswerAhead ahead(questionAbout(document));
  machine.pump.await(ahead);
  return ahead.answer;
}

int askWhetherToSave(const Document& document) {
  if (!isViewOfJob(document)) return askYesNoCancel(questionAbout(document));
  const auto answer = answerAhead(document);
  if (!answer) return IDNO;
  const auto meaning = yesOrNo(answer->line());
  return !meaning ? IDCANCEL : *meaning == YesOrNo::Yes ? IDYES : IDNO;
}

}  // namespace

Kstx::ErrorStatus Documents::agreeToClose(Document& document) {
  const bool goesOn = ::givesUpReferenceEdit(document);
  const int answer = !goesOn ? IDCANCEL : document.isModified() ? askWhetherToSave(document) : IDNO;
  if (answer == IDYES) return saveDocument(&document, KxAp::kQuickSave);
  if (answer == IDNO) return Kstx::eOk;
  stopTyping(GoesOn::WithTheCommand);
  return Kstx::eUserCancelled;
}

bool Documents::givesUpReferenceEdit(const KxApDocument* which) const {
  const Document* document = find(which);
  return !document || ::givesUpReferenceEdit(*document);
}

bool Documents::givesUpView(const KxApDocument* which) const {
  const Document* document = find(which);
  if (!document || !isViewOfJob(*document)) return false;
  const auto answer = answerAhead(*document);
  if (answer) Machine::current().user.doesNext({*answer});
  return !answer;
}

bool Documents::agreeToCloseAll(const KxApDocument* kept, bool endsApplication) {
  if (Host::current().system.frameServices.hasModalInput()) return false;
  std::vector<Document*> closing;
  if (current_ && current_ != kept) closing.push_back(current_);
  for (auto document = documents_.rbegin(); document != documents_.rend(); ++document)
    if (document->get() != current_ && document->get() != kept) closing.push_back(document->get());
  for (Document* document : closing)
    if (agreeToClose(*document) != Kstx::eOk) return false;
  if (endsApplication && !Host::current().vba.mayEnd()) {
    stopTyping(GoesOn::WithTheCommand);
    return false;
  }
  agreed_.assign(closing.begin(), closing.end());
  return true;
}

void Documents::clearStateFlags(int bits) {
  stateFlags_ &= ~bits;
  if (bits & KxAp::kClosingSeveral) agreed_.clear();
}

Kstx::ErrorStatus Documents::closeDocument(KxApDocument* which) {
  Document* document = find(which);
  if (!document) return Kstx::eNoDocument;
  if (document == current_ && Host::current().system.frameServices.hasModalInput())
    return Kstx::eNotApplicable;
  const bool isAgreed = std::find(agreed_.begin(), agreed_.end(), document) != agreed_.end();
  const Kstx::ErrorStatus status = isAgreed ? Kstx::eOk : agreeToClose(*document);
  if (status == Kstx::eOk) close(*document);
  return status;
}

Kstx::ErrorStatus Documents::endDocument(KxApDocument* document) {
  const Kstx::ErrorStatus status = closeDocument(document);
  if (status == Kstx::eOk && documents_.empty()) Host::current().system.frameServices.exitApplication();
  return status;
}
