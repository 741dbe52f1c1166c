#pragma once

#include <memory>
#include <string>

struct CDisplayData;
class CallLog;
struct Certificates;
struct Clipboard;
class Clock;
struct Extensions;
class Faults;
class Files;
class GlobalMemory;
class Input;
class InputMethod;
struct Internet;
class Ledger;
class Menus;
class Modules;
class Pump;
class Registry;
class Timers;
class Transcript;
class User;
struct UserSettings;
class Windows;
class Workers;

// All state below the host application: one machine lives at a time, and a new one is as good as new. It only
// declares its parts: who uses one includes that part's header.
class Machine {
  struct Parts;
  std::unique_ptr<Parts> parts_;

 public:
  Machine();
  ~Machine();
  Machine(const Machine&) = delete;
  Machine& operator=(const Machine&) = delete;

  static Machine& current();
  // None while libraries are still being loaded.
  static Machine* find();

  Clock& clock;
  User& user;
  Transcript& transcript;
  CallLog& calls;
  Ledger& ledger;
  Faults& faults;
  Files& files;
  Registry& registry;
  Modules& modules;
  Windows& windows;
  GlobalMemory& memory;
  Clipboard& clipboard;
  Certificates& certificates;
  Menus& menus;
  Timers& timers;
  Input& input;
  InputMethod& inputMethod;
  Extensions& extensions;
  CDisplayData& display;
  UserSettings& settings;
  Pump& pump;
  Internet& internet;
  Workers& workers;
  std::wstring program = L"C:\\Program Files\\Kestrix\\kstx.exe";  // whose process this is
  std::string ansiCodePage = "windows-1252";
};
