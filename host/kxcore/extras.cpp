/*
 * Connects free functions to the current host and machine. Questions about closing, reference
 * edits and views go to the host's documents, and the one about whole lines depends on the
 * machine's typist.
 */
#include "kxcore/extras.h"

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "kxdb/value.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"

KxTypedText::~KxTypedText() = default;
KxStackFields::~KxStackFields() = default;

bool kxedAgreeToCloseAll(const KxApDocument* kept, bool endsApplication) {
  return Host::current().documents.agreeToCloseAll(kept, endsApplication);
}

bool kxedGivesUpReferenceEdit(const KxApDocument* document) {
  return Host::current().documents.givesUpReferenceEdit(document);
}

bool kxedGivesUpView(const KxApDocument* document) { return Host::current().documents.givesUpView(document); }

bool kxedTypesWholeLines() { return typesWholeLines(Machine::current().user.typist); }

// Only the look changes; the number itself stays.
void kxdbSetLook(KxValue& number, const KxString& look) { number.look_ = look; }
