#include "host/kxcore/input_state.h"

#include "platform/machine/machine.h"
#include "win/keys.h"

CVrInputState::~CVrInputState() = default;
CVrInputObject::~CVrInputObject() = default;

void InputObject::beginViewCommand() { Machine::current().calls.add(L"beginViewCommand"); }

bool vredIsPressShift() { return GetAsyncKeyState(VK_SHIFT) < 0; }
bool vredIsPressCtrl() { return GetAsyncKeyState(VK_CONTROL) < 0; }
