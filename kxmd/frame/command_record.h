#pragma once

#include <cstdint>

#include "kxbase/string.h"

// One command of the module. A record appends itself to the list of all commands when it is built.
struct CommandRecord {
  using Handler = void (*)();

  static constexpr std::uint32_t kNoLocalName = 0xFFFFFFFF;

  // Without an initial local name the global one serves.
  CommandRecord(const wchar_t* group, const wchar_t* globalName, const wchar_t* initialLocalName,
                std::uint32_t localNameId, Handler handler, std::int32_t flags);
  CommandRecord(const CommandRecord&) = delete;
  CommandRecord& operator=(const CommandRecord&) = delete;

  const wchar_t* group;
  const wchar_t* globalName;
  KxString localName;
  Handler handler;
  std::int32_t flags;  // KxCommandFlags
  const wchar_t* resourceModule = L"kstxres";
  CommandRecord* next = nullptr;
  std::uint32_t localNameId;  // kNoLocalName once the text has been loaded
};

struct CommandList {
  CommandRecord* head = nullptr;
  CommandRecord* tail = nullptr;

  void append(CommandRecord& record);
};

extern CommandList commandRecordList;
