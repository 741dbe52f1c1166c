#pragma once

#include <vector>

#include "kxcore/documents.h"
#include "kxcore/editor.h"
#include "maintenance/associativity/break_watcher.h"
#include "maintenance/associativity/dimension_watcher.h"
#include "maintenance/associativity/leader_watcher.h"

// Lets the watchers note changes while commands run, and has dimension breaks, dimensions and leaders brought
// up to date at their ends.
class KstxAssocWatchers : public KxEditorReactor, public KxApDocManagerReactor {
 public:
  void onCommandStart(const wchar_t* command) override;
  void onCommandEnd(const wchar_t* command) override;
  void onCommandCancel(const wchar_t* command) override;
  void onCommandFail(const wchar_t* command) override;
  void onLispStart() override { onCommandStart(L"LispStarted"); }
  void onLispEnd() override { onCommandEnd(L"LispEnded"); }
  void onLispCancel() override { onCommandCancel(L"lispCancelled"); }
  void onFunctionStart(const wchar_t* function) override { onCommandStart(function); }
  void onFunctionEnd(const wchar_t* function) override { onCommandEnd(function); }

  void documentToBeDestroyed(KxApDocument* document) override { onDocumentEvent(document); }
  void onDocumentEvent(KxApDocument* document);

  void install();
  void withdraw();

  KstxDimBreakWatcherPE breaks;
  KstxDimAssocWatcherPE dimensions;
  KstxLeaderWatcherPE leaders;

 private:
  // What an outer command goes on with after one inside it.
  struct Outer {
    bool breaksActive, dimensionsActive, leadersActive;
    int commandFlags;
    bool watching, evaluateAtEnd;
  };
  void keepOuter();
  void goOnWithOuter();
  void discard();

  std::vector<Outer> outer_;
};

KstxAssocWatchers& assocWatchers();

void classifyAssocCommand(KstxDimAssocWatcherPE& watcher, const wchar_t* command);
void evaluateAssocNetwork(KxDbObjectId networkOrGroup);
