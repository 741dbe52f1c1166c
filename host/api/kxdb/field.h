#pragma once

#include <optional>

#include "kxbase/array.h"
#include "kxdb/open.h"
#include "kxdb/value.h"

struct KxDbFieldData {
  KxString name;
  KxValue value;
};

// An object that a code names. A copy that came into another drawing without it remembers it there.
struct KxDbFieldReference {
  KxDbSoftPointerId id;
  std::int64_t remembered = 0;
};

#define KXDB_FIELD_MEMBERS(F, OWN)                                            \
  OWN(KxString, code, {})                                                     \
  OWN(KxString, value, {})                                                    \
  OWN(bool, isText, false)                                                    \
  OWN(KxArray<KxDbFieldData>, data, KxArray<KxDbFieldData>())                 \
  OWN(KxArray<KxDbHardOwnerId>, children, KxArray<KxDbHardOwnerId>())         \
  F(int, evaluationOption, setEvaluationOption, 63)                           \
  OWN(KxValue, result, {})                                                    \
  OWN(KxArray<KxDbFieldReference>, references, KxArray<KxDbFieldReference>()) \
  OWN(int, state, 0)                                                          \
  OWN(KxArray<KxDbFieldReference>, objectIds, KxArray<KxDbFieldReference>())

// Text that is worked out from a code: a backslash, the name of an evaluator, a blank and what it is asked
// for. The code of a text that holds fields is that text, with %<\_FldIdx n>% where its child n stands. A
// field can still be read while it is open for writing. The evaluation option has a bit for each occasion on
// which the host works the field out by itself.
//
// In a code, %<\_ObjId n>% means the object whose id has the number n. These numbers change with each
// session, and a copy may mean other objects: asked for its code, a field gives the present ones, 0 for an
// object that is gone. While fields are edited outside of any drawing, %<\_FldPtr n>% means the one that
// lives at that place in memory, and shows what that one does.
class KxDbField : public KxDbObject {
  KXRX_DECLARE(KxDbField)
  KXDB_MEMBERS(KXDB_FIELD_MEMBERS)

 public:
  enum FieldCodeFlag { kFieldCode = 1, kEvaluatedText = 2, kTextField = 256 };
  // Bits.
  enum State { kEvaluated = 8 };  // since the code was set

  KxDbField();
  ~KxDbField() override;

  // A copy in no drawing, without the children.
  KxDbField* clone() const override;

  KxString getFieldCode(int flags = kFieldCode) const;
  // Until it is worked out anew, the field shows what it did. The children replace the present ones. Those
  // that belong to another field, or stand in another drawing, are copied; all of them stay open, for the
  // caller to close.
  Kstx::ErrorStatus setFieldCode(const KxString& code, int flags = kFieldCode,
                                 const KxArray<KxDbField*>* children = nullptr);

  // The format at the end of the code, as it is written there between its quotes.
  KxString getFormat() const;
  Kstx::ErrorStatus setFormat(const KxString& format);
  // Without its version; empty for a text.
  KxString evaluatorId() const;
  int state() const { return state_; }
  // What the last evaluation found out; an empty value when it failed.
  const KxValue& value() const { return result_; }

  // Works out the children first. A field that can't be worked out shows nothing, or ####. One that stands in
  // no drawing speaks of the given one, or of the one that the user works in.
  Kstx::ErrorStatus evaluate(int context = 32, KxDbDatabase* database = nullptr);

  // The field stays open for writing.
  Kstx::ErrorStatus postInDatabase(KxDbDatabase* database);
  // Makes it the text field of an object, in place of an earlier one; it stays open for writing.
  Kstx::ErrorStatus setInObject(KxDbObject* object, const KxString& key);

  // Also what the code itself says: "Variable", "ObjectPropertyName", "SheetSetCompName" and
  // "SheetSetPropertyName".
  std::optional<KxValue> getData(const KxString& name) const;
  Kstx::ErrorStatus setData(const KxString& name, const KxValue& value);

  int childCount() const { return children_.length(); }
  KxArray<KxDbObjectId> childIds() const;
  Kstx::ErrorStatus getChild(int index, KxDbField*& child, KxDb::OpenMode mode = KxDb::kForRead) const;
  // The new field stays open for writing, and belongs to the caller when it isn't taken.
  Kstx::ErrorStatus addChild(KxDbField* child);

  // --- the host's own part
  // A code that asks for the same in other words. The field goes on showing what it does.
  Kstx::ErrorStatus rewriteCode(const KxString& code);
  // What an evaluation has found out. Answers whether that is new.
  bool takeResult(const KxValue& value);
  // Lets a copy from another drawing go on asking for the same objects: at once, when it came back to theirs.
  void meanSameObjects(const KxDbField& source);
  // Asks for another object from now on. The field goes on showing what it does.
  Kstx::ErrorStatus nameInstead(KxDbObjectId before, KxDbObjectId now);

 private:
  friend Kstx::ErrorStatus kxdbSetFieldState(KxDbField* field, int state);
  friend Kstx::ErrorStatus kxdbClearFieldData(KxDbField* field);
  friend Kstx::ErrorStatus kxdbSetFieldObjectIds(KxDbField* field, const KxArray<KxDbObjectId>& ids);
  friend KxArray<KxDbObjectId> kxdbGetFieldObjectIds(const KxDbField* field);
};

Kstx::ErrorStatus kxdbSetFieldState(KxDbField* field, int state);
// Also the ids of objects.
Kstx::ErrorStatus kxdbClearFieldData(KxDbField* field);
// The objects that a formula refers to, and those that its code names.
Kstx::ErrorStatus kxdbSetFieldObjectIds(KxDbField* field, const KxArray<KxDbObjectId>& ids);
KxArray<KxDbObjectId> kxdbGetFieldObjectIds(const KxDbField* field);

// Finds the first field code in a text, with no other code inside it, from %< to >%. Placeholders aren't
// codes. Start and end are its first and its last character.
bool getPairIndexInCode(const KxString& text, int& start, int& end, int from = 0);

// The code of a text field: the text with its placeholders.
KxString kxdbGetTextFieldRawCode(const KxDbField* textField);

// A copy that belongs to no text yet, open for writing.
KxDbField* kxdbConvertField(const KxDbField* field);

// Gives a text its contents together with the fields that these name. The fields are closed.
Kstx::ErrorStatus kxdbSetContentsWithFields(KxDbObject* text, const KxString& contents,
                                            const KxArray<KxDbField*>& fields);

// Works out the fields of all texts in a drawing; 16 is the occasion of a regeneration.
Kstx::ErrorStatus vrdbEvaluateFields(KxDbDatabase* database, int occasion, bool all);
