#pragma once

#include "kxbase/resbuf.h"
#include "kxbase/string.h"
#include "kxdb/object_id.h"

class KxDbDatabase;

// The type of an angle that counts from ANGBASE.
constexpr int RTORINT = 5008;

// System variables by name, in any case. Both answer 5100 when the variable exists and took part.
int kxedGetVar(const wchar_t* name, KxResBuf* result);
int kxedSetVar(const wchar_t* name, const KxResBuf* value);

// The same as one drawing has them. A refusal tells the range of a variable that has one, as "0_1".
int kxedGetVarEx(const wchar_t* name, KxResBuf* result, KxDbDatabase* database);
int kxedGetVarEx(KxDbDatabase* database, const wchar_t* name, KxResBuf* result);
int kxedSetVarEx(const wchar_t* name, const KxResBuf* value, KxString* refusal, int options);
int kxedSetVarEx(KxDbDatabase* database, const wchar_t* name, const KxResBuf* value, KxString* refusal,
                 bool options);

bool kxedHasVar(const wchar_t* name);
// The variable that SETVAR was about last. The host names one when the user types its name as a command; that
// holds for the next look only.
bool kxedGetLastVar(KxString& name, bool& isNamedByHost);
void kxedSetLastVar(const wchar_t* name, bool isNamedByHost);
void kxDbSetLASTPOINT(KxDbDatabase* drawing, const KxGePoint3d& point);

// Commands can't set it.
bool vrdbIsReadOnlySysvar(const wchar_t* name);

// The object that a drawing's variable names, for example the current layer of CLAYER.
int kxedGetVarObjectID(const wchar_t* name, KxDbObjectId& id, const KxDbDatabase* database);
