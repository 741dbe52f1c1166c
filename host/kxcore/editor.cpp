/*
 * Keeps the editor's reactors and enters each one in the machine's ledger while it is registered.
 */
#include "host/kxcore/editor.h"

#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

namespace {
constexpr const wchar_t* kEditorReactor = L"editor reactor";
}

KXRX_DEFINE(KxEditorReactor, KxRxObject, nullptr)
KXRX_DEFINE_ABSTRACT(KxEditor, KxRxObject)

void HostEditor::addReactor(KxEditorReactor* reactor) {
  // Null is ignored, and a reactor added twice is kept and taken once, so one removal settles it.
  if (!reactor || reactors.contains(reactor)) return;
  reactors.add(reactor);
  Machine::current().ledger.take(kEditorReactor, reactor);
}

void HostEditor::removeReactor(KxEditorReactor* reactor) {
  // Giving back what was never added would upset the ledger's balance.
  if (reactors.remove(reactor)) Machine::current().ledger.give(kEditorReactor, reactor);
}

KxArray<KxEditorReactor*> HostEditor::reactorList() const {
  // The caller gets a list of its own, which later additions and removals don't change.
  KxArray<KxEditorReactor*> list;
  reactors.walk([&](KxEditorReactor* reactor) { list.append(reactor); });
  return list;
}
