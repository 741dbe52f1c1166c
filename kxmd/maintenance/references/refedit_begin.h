#pragma once

#include "kxcore/reference_edit.h"
#include "maintenance/references/refedit_request.h"

// The steps that both forms of REFEDIT share.

// The task when an edit may begin now; null otherwise, of which the user then knows.
CVrReferenceEditTask* taskForNewEdit();

// Reads the external reference of the path again whose file has changed, once the user confirms that. Without
// it the edit would begin with what a colleague has changed since.
bool reloadChanged(const ReferencePath& path, bool (*confirm)(const KxString& name));

// Takes out what can't be edited. False, with a message, when nothing is left.
bool checkWorkingSet(CVrReferenceEditTask& task, const ReferencePath& path,
                     KxArray<KxDbObjectId>& workingSet);

void beginEdit(CVrReferenceEditTask& task, const RefEditRequest& request,
               const KxArray<KxDbObjectId>& workingSet);
