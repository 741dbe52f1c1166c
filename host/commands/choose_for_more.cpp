/*
 * Asks for objects and decides whether a command goes on when none were chosen.
 */
#include "host/commands/choose_for_more.h"

#include "host/host.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/scripts.h"
#include "host/kxcore/selection.h"
#include "kxbase/status.h"

KxArray<KxDbObjectId> chooseObjects() {
  KxArray<KxDbObjectId> chosen;
  for (const KxDbObjectId& id : Host::current().selection.ask()) chosen.append(id);
  return chosen;
}

std::optional<KxArray<KxDbObjectId>> chooseForMore() {
  Host& host = Host::current();
  const int askedBefore = host.prompts.asked;
  KxArray<KxDbObjectId> chosen = chooseObjects();
  // More than one prompt means that something was answered before the end. A cancelled last prompt
  // doesn't count.
  const bool hasNamedSome = host.prompts.asked - askedBefore > 1 && host.prompts.lastStatus != RTCAN;
  if (chosen.isEmpty() && !(hasNamedSome && isAnsweredUnseen())) return std::nullopt;
  return chosen;
}
