#include "frame/command_record.h"

// Ready before the first record is built, whichever file comes first.
constinit CommandList commandRecordList;

void CommandList::append(CommandRecord& record) {
  (head ? tail->next : head) = &record;
  tail = &record;
}

CommandRecord::CommandRecord(const wchar_t* groupName, const wchar_t* name, const wchar_t* initialLocalName,
                             std::uint32_t nameId, Handler run, std::int32_t commandFlags)
    : group(groupName),
      globalName(name),
      localName(initialLocalName ? initialLocalName : name),
      handler(run),
      flags(commandFlags),
      localNameId(nameId) {
  commandRecordList.append(*this);
}
