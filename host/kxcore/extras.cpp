#include "kxcore/extras.h"

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "kxdb/value.h"

KxTypedText::~KxTypedText() = default;
KxStackFields::~KxStackFields() = default;

bool kxedAgreeToCloseAll(const KxApDocument* kept, bool endsApplication) {
  return Host::current().documents.agreeToCloseAll(kept, endsApplication);
}

void kxdbSetLook(KxValue& number, const KxString& look) { number.look_ = look; }
