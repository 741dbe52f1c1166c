#include "host/kxcore/input_state.h"

#include "platform/machine/machine.h"

CVrInputState::~CVrInputState() = default;
CVrInputObject::~CVrInputObject() = default;

void InputObject::beginViewCommand() { Machine::current().calls.add(L"beginViewCommand"); }
