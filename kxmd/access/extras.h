#pragma once

#include <memory>

#include "kxbase/array.h"
#include "kxbase/string.h"
#include "kxdb/object_id.h"
#include "kxdb/value.h"

class KxApDocument;
class KxDbTable;
class KxEdInplaceTextEditor;
class TextEditorStack;
struct KxCellRange;

// What only some hosts have. host_extras.cpp asks the host for it, and is the only file that does;
// plain_extras.cpp takes its place for all others.

// A text that says why a command hasn't done what it was told.
void tellFailure(const wchar_t* text);

// Where a new file goes for which the user types this name.
KxString newFilePath(const KxString& typed);

// The name of the group that a customisation file holds; empty where only loading it tells.
KxString menuGroupIn(const KxString& file);

// Before several documents are closed. Answers whether they may be; those that were asked about now aren't
// asked about again.
bool agreeToCloseAll(const KxApDocument* kept, bool endsApplication);

// Whether a drawing may close although another one is edited in it, if so.
bool givesUpReferenceEdit(const KxApDocument* document);

// Whether a drawing that isn't saved may close without a question.
bool givesUpView(const KxApDocument* document);

// Cells have moved so many rows and columns away, with these fields: formulas go on naming what they did.
void followMovedCells(KxDbObjectId from, const KxCellRange& cells, const KxDbTable& to, int rows, int columns,
                      const KxArray<KxDbObjectId>& fields);
// A field was copied so many rows and columns away: its formulas name cells that are as far from it.
void shiftCopiedFormula(KxDbObjectId field, int rows, int columns);

// A number that a cell shows as these contents say.
KxValue numberInContents(double number, const KxString& contents);

// Says which of some cells formulas can't count.
void tellLeftOutCells(const KxDbTable& table, const KxCellRange& cells);

// Objects were drawn at another scale: fields go on telling how long they are in truth.
void keepMeasuredValues(const KxArray<KxDbObjectId>& scaled, double factor);

// Whether texts are typed in whole lines: these have the marks of their lists.
bool typesWholeLines();

// With what the host can ask them for beyond the usual.
std::unique_ptr<KxEdInplaceTextEditor> newTextEditor();
std::unique_ptr<TextEditorStack> newTextStack();
