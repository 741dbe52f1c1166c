#pragma once

#include "afx/display.h"
#include "platform/machine/call_log.h"
#include "platform/machine/certificates.h"
#include "platform/machine/clipboard.h"
#include "platform/machine/clock.h"
#include "platform/machine/extensions.h"
#include "platform/machine/faults.h"
#include "platform/machine/files.h"
#include "platform/machine/internet.h"
#include "platform/machine/ledger.h"
#include "platform/machine/memory.h"
#include "platform/machine/menus.h"
#include "platform/machine/modules.h"
#include "platform/machine/pump.h"
#include "platform/machine/registry.h"
#include "platform/machine/timers.h"
#include "platform/machine/transcript.h"
#include "platform/machine/user_settings.h"
#include "platform/machine/windows.h"
#include "platform/machine/workers.h"
#include "platform/user/input.h"
#include "platform/user/input_method.h"
#include "platform/user/user.h"

// All state below the host application: one machine lives at a time, and a new one is as good as new.
class Machine {
 public:
  Machine();
  ~Machine();
  Machine(const Machine&) = delete;
  Machine& operator=(const Machine&) = delete;

  static Machine& current();
  // None while libraries are still being loaded.
  static Machine* find();

  Clock clock;
  User user;
  Transcript transcript;
  CallLog calls;
  Ledger ledger;
  Faults faults;
  Files files;
  Registry registry;
  Modules modules;
  Windows windows;
  GlobalMemory memory;
  Clipboard clipboard;
  Certificates certificates;
  Menus menus;
  Timers timers;
  Input input{*this};
  InputMethod inputMethod;
  Extensions extensions;
  CDisplayData display;
  UserSettings settings;
  std::wstring program = L"C:\\Program Files\\Kestrix\\kstx.exe";  // whose process this is
  std::string ansiCodePage = "windows-1252";
  Pump pump{*this};
  Internet internet;
  Workers workers{pump.messages, clock};
};
