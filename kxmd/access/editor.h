#pragma once

#include <functional>

#include "kxcore/editor.h"

// The host's editor as the system registry has it, or null.
KxEditor* hostEditor();

// Tells each of the editor's reactors on the main thread, except those that another one removes meanwhile.
void notifyEditorReactors(const std::function<void(KxEditorReactor&)>& notify);
