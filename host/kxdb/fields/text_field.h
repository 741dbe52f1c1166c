#pragma once

#include <string>
#include <vector>

#include "kxdb/field.h"

// Whether the object belongs to a text that stands in no drawing.
bool isScratch(const KxDbObjectId& id);

// The text field of an object, which may be open; null when it has none.
const KxDbField* textFieldOf(const KxDbObject& object);
// What the fields of an object's text show, by their numbers.
std::vector<std::wstring> fieldValuesOf(const KxDbObject& object);

// Fields can name one another many times over. No value is longer than this, and all values in a text or a
// code together aren't either: what grows beyond is no text that anybody wants.
constexpr std::size_t kLongestFieldValue = 32'767, kMostFieldValues = 100'000;

// A text as it reads, with the values of its fields in their places.
KxString withFieldValues(const KxDbField& field, std::wstring (*spelling)(std::wstring_view) = nullptr);

// The same as it stands in the drawing, where a field without a value shows ----.
constexpr const wchar_t* kEmptyField = L"----";
KxString shownText(const KxDbField& field);
// The same for a value in contents with format codes.
std::wstring fieldValueInContents(std::wstring_view value);

// The one that holds the field, through others or not, or itself; null when there is none.
const KxDbField* outermostField(const KxDbField& field);
// The object in whose text or cell the field stands, inside others or not; null when there is none.
KxDbObjectId objectWithField(const KxDbField& field);

// Sets the text with placeholders and the fields that these name, which are closed. Answers the fields that
// the text doesn't need any more: whoever still has one open must let go of it before they are dropped.
KxArray<KxDbObjectId> setTextFields(KxDbObject& object, const KxString& text,
                                    const KxArray<KxDbField*>& fields);
// Gives a text, which is open for writing, the fields of another one with all that stands around them. Does
// nothing when that has none.
void copyTextFields(const KxDbObject& from, KxDbObject& to);
void closeFields(const KxArray<KxDbField*>& fields);

// The fields as children of another one, which stands in a drawing and has others so far. Each is itself, or
// a copy when it belongs elsewhere; where nothing has changed at the beginning and the end of the list, it is
// the present child, so that an edit of a long text touches only what it changes.
KxArray<KxDbObjectId> asChildrenOf(const KxDbField& parent, const KxArray<KxDbField*>& fields);

// A copy of a field and all it holds, open for writing.
KxDbObjectPointer<KxDbField> copyField(const KxDbField& source, KxDbDatabase* database, KxDbObjectId owner);

// Gives an object a text field, or none, and answers the one it had.
KxDbObjectId exchangeTextField(KxDbObject& object, KxDbObjectId field);

// Fields that no other field holds and that nobody has open go, with all they hold.
void dropFields(const KxArray<KxDbObjectId>& ids);
// The same for the text field of an object that goes, having stood in no drawing.
void dropOwnFields(KxDbObjectId textField);

// An object that comes into a drawing brings its text field there.
void bringTextField(KxDbObject& object);
