/*
 * Gives neutral answers where host_extras.cpp would ask the host: paths pass unchanged, closing is
 * agreed to, and moved cells, copied formulas and measured values get no treatment. Callers need
 * no case of their own for this, since the signatures are the same.
 */
#include "access/extras.h"
#include "kxcore/print.h"
#include "text/editor/inplace_editor.h"
#include "text/model/stack.h"

void tellFailure(const wchar_t* text) { kxedPrompt(text); }

KxString newFilePath(const KxString& typed) { return typed; }

KxString menuGroupIn(const KxString&) { return {}; }

// Each is asked about as it closes.
bool agreeToCloseAll(const KxApDocument*, bool) { return true; }

bool givesUpReferenceEdit(const KxApDocument*) { return true; }

bool givesUpView(const KxApDocument*) { return false; }

void followMovedCells(KxDbObjectId, const KxCellRange&, const KxDbTable&, int, int,
                      const KxArray<KxDbObjectId>&) {}
void shiftCopiedFormula(KxDbObjectId, int, int) {}

// The number is dropped and the value is made from the contents, so 2.5 with the contents "2.50"
// gives "2.50".
KxValue numberInContents(double, const KxString& contents) { return contents; }

void tellLeftOutCells(const KxDbTable&, const KxCellRange&) {}

void keepMeasuredValues(const KxArray<KxDbObjectId>&, double) {}

bool typesWholeLines() { return false; }

// The plain editor itself, without the KxTypedText interface.
std::unique_ptr<KxEdInplaceTextEditor> newTextEditor() { return std::make_unique<KxEdInplaceTextEditor>(); }
std::unique_ptr<TextEditorStack> newTextStack() { return std::make_unique<TextEditorStack>(); }
