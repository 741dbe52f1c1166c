/*
 * Two reactors on the host's editor answer changes of system variables. The one for UCSNAME
 * belongs to the host's named objects, and the other to a pointer in this file, so each is
 * withdrawn in its own way.
 */
#include "frame/reactors.h"

#include "access/editor.h"
#include "access/last_text.h"
#include "access/variables.h"
#include "kxcore/fonts.h"
#include "strings/characters.h"
#include "text/editor/inplace_editor.h"

namespace {
CSysVarReactor* systemVariableReactor = nullptr;
}

// Leaves the editor by itself, so whoever deletes the monitor needs no other step.
CUcsMonitor::~CUcsMonitor() {
  if (KxEditor* editor = hostEditor()) editor->removeReactor(this);
}

void CUcsMonitor::systemVariableChanged(const wchar_t* name, bool success) {
  // A change that failed leaves the coordinate system as it was, and the last text stays
  // remembered.
  if (success && text::equalNoCase(name, L"UCSNAME")) rememberLastText({});
}

void installUcsMonitor() {
  auto* monitor = new CUcsMonitor;
  if (KxEditor* editor = hostEditor()) editor->addReactor(monitor);
  CVrSystem::instance()->vrNamedObjects()->add(L"CUcsMonitor", monitor);
}

static void keepAutoStackVariable() {
  // An editor that exists saves its own options; without one, a temporary InplaceOptions does it.
  if (KxEdInplaceTextEditor* editor = KxEdInplaceTextEditor::existing())
    editor->options.saveAutoStackVariable();
  else
    InplaceOptions().saveAutoStackVariable();
}

void CSysVarReactor::systemVariableChanged(const wchar_t* name, bool) {
  if (text::equalNoCase(name, L"MTEXTAUTOSTACK")) keepAutoStackVariable();
  if (!text::equalNoCase(name, L"FONTALT")) return;
  // An unreadable FONTALT counts as an empty font name.
  const KxString alternateFont = textVariable(name).value_or(KxString());
  KxString fontFile;
  kxrxGetFontFilename(alternateFont, fontFile);
  kxdbSetFontTableData(alternateFont, fontFile);
}

void installSystemVariableReactor() {
  systemVariableReactor = new CSysVarReactor;
  if (KxEditor* editor = hostEditor()) editor->addReactor(systemVariableReactor);
}

void withdrawSystemVariableReactor() {
  if (!systemVariableReactor) return;
  // The editor must let go of the reactor before it is deleted, or it would call a dead object.
  if (KxEditor* editor = hostEditor()) editor->removeReactor(systemVariableReactor);
  delete systemVariableReactor;
  systemVariableReactor = nullptr;
}
