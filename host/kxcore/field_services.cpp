/*
 * Notes in the call log that a field is being prepared for preview, under its evaluator's id; a
 * null field leaves no entry.
 */
#include "host/kxcore/field_services.h"

#include "kxdb/field.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

KXRX_DEFINE_ABSTRACT(KxEdFieldServices, KxRxObject)

void FieldServices::prepareForPreview(KxDbField* field) {
  if (field) Machine::current().calls.add(L"prepare field preview", L"%s", field->evaluatorId());
}
