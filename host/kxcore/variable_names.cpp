/*
 * Enters every name the host's variables list, each with a null object.
 */
#include "host/kxcore/variable_names.h"

#include "host/host.h"
#include "host/kxcore/variables.h"

VariableNames::VariableNames() {
  for (const std::wstring& name : Host::current().variables.names()) atPut(name.c_str(), nullptr);
}
