#pragma once

#include "host/vba/code.h"
#include "kxcore/vba.h"

// The objects through which others see and change the code. They outlive its project.
IVbaProject* newCodeObject(std::shared_ptr<MacroCode> code);
IVbaEditor* newEditorObject();
// There is no editor here, which the user is told.
void showCode(const std::wstring& place);
