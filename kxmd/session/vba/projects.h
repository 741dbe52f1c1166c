#pragma once

#include "kxbase/array.h"
#include "kxcore/documents.h"
#include "session/vba/code_object.h"

// Whether macros can be used; the user is told when they can't.
bool vbaAvailable();

// Null when macros can't be used.
CVrVBAPrjMgr* availableProjectManager();

// The projects belong to the host, those of drawings too. Null when none could be made.
KxArray<CVrVBAProject*> loadedProjects();
CVrVBAProject* makeVbaProject();

CodeObject<IVbaProject> codeOf(CVrVBAProject& project);
bool isEmbedded(const CVrVBAProject& project);
bool isEmbeddedIn(const CVrVBAProject& project, const KxApDocument* document);
KxString locationOf(const CVrVBAProject& project);

KxArray<KxApDocument*> openDocuments();
// Its file's name; what its window shows while it has none.
KxString shownName(const KxApDocument& document);
