#pragma once

#include "kxbase/array.h"
#include "kxbase/string.h"
#include "kxdb/object_id.h"

class KxApDocument;
class KxDbEntity;
class KxDbTable;
class KxValue;
struct KxCellRange;

// What other hosts don't have. Whoever uses it does without where it is missing.

// A text on the command line that says why a command hasn't done what it was told: jobs end with an error
// then.
int kxedComplain(const wchar_t* text);

// Where a new file goes for which the user types this name.
KxString kxutNewFilePath(const wchar_t* typed);

// The name of the group that a customisation file holds, loaded or not; empty when it can't be read.
KxString kxedMenuGroupIn(const wchar_t* file);

// Before several documents are closed, or the application ends: asks about the changes of all but one, which
// may be null, and saves what the user wants. Answers whether they may be closed; as long as the state word
// says that several are, nothing more is asked about them.
bool kxedAgreeToCloseAll(const KxApDocument* kept, bool endsApplication);

// Before a drawing closes, also one that is saved: asks when another one that is edited in it loses its
// changes. Answers whether it may close.
bool kxedGivesUpReferenceEdit(const KxApDocument* document);

// Before the user is asked whether to save a drawing: whether that isn't needed, since a job has only looked
// at it and has no answer.
bool kxedGivesUpView(const KxApDocument* document);

// To be called when cells have moved so many rows and columns away, in their own table or into another one.
// All formulas go on naming what they did: those that name these cells, and the fields that have come with
// them. None can name cells of another drawing: when they have gone there, those that did show ####.
void kxdbFollowMovedCells(KxDbObjectId from, const KxCellRange& cells, const KxDbTable& to, int rows,
                          int columns, const KxArray<KxDbObjectId>& fields);

// The formulas of a field that was copied into a cell so many rows and columns away name cells that are as
// far from it as before; those with a $ stay.
void kxdbShiftCopiedFormulas(KxDbObjectId field, int rows, int columns);

// How a cell shows a number: contents with format codes, in which <> stands for the number in its format.
// Empty where that is all.
void kxdbSetLook(KxValue& number, const KxString& look);

// Says which of some cells formulas can't count, as after typing.
void kxdbTellLeftOut(const KxDbTable& table, const KxCellRange& cells);

// For objects that were drawn at another scale: lengths and areas that fields tell of them are those of what
// they stand for, which is a factor times as long.
void kxdbKeepMeasuredValues(const KxArray<KxDbObjectId>& scaled, double factor);

// Whether texts are typed in whole lines, as at a terminal: each has the mark that it is to have in a list.
bool kxedTypesWholeLines();

// Also implemented by the text editor: what was typed so far, for copies of the drawing that are made while
// an edit runs.
class KxTypedText {
 public:
  virtual bool hasTypedText() const = 0;
  // Writes it into the edited object, as the end of the edit would; the edit goes on. What is in no drawing
  // yet goes to the caller. Belongs inside a change that is taken back.
  virtual void writeTypedText(KxArray<KxDbEntity*>& newTexts) = 0;
  virtual ~KxTypedText();
};

// Also implemented by the stacks of a text under edit.
class KxStackFields {
 public:
  // Says which part of the two texts, which have been set, is a field's value. They come in their order.
  virtual void markField(bool isInLower, int begin, int end) = 0;
  virtual ~KxStackFields();
};
