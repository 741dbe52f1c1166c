/*
 * Gives tests a file that changes under an open drawing at a chosen second, the text that a run of
 * steps prints, and the tray items of the application status bar by key.
 */
#pragma once

#include <utime.h>

#include "host/frame/status_bar.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "platform/machine/clock.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/support/command_test.h"

// A user who works on drawings behind which files change.
class TrayTest : public CommandTest {
 protected:
  TrayTest() { host.machine.clock.startDate = 1'700'000'000; }

  // Somebody else saves the file, so many seconds after the start.
  void save(const std::wstring& file, std::string_view contents, int seconds) {
    ASSERT_EQ(host.machine.files.replace(file, contents), FileStatus::Ok);
    const std::time_t at = host.machine.clock.startDate + seconds;
    // utime has to come after replace, because writing the file would stamp it anew. With seconds
    // at 5, access and modification time both become 1'700'000'005.
    const utimbuf times{at, at};
    ASSERT_EQ(utime(host.machine.files.real(file).c_str(), &times), 0);
  }

  std::wstring seen(std::initializer_list<const wchar_t*> steps) {
    host.machine.transcript.clear();
    type(steps);
    return shown();
  }

  const KxTrayItem* item(const wchar_t* key) const {
    for (const KxTrayItem* known : host.applicationStatusBar.tray())
      if (known->key() == key) return known;
    return nullptr;
  }
  // An unknown key gives an empty text instead of a null dereference.
  std::wstring pictureOf(const wchar_t* key) const {
    const KxTrayItem* found = item(key);
    return found ? std::wstring(found->imageState().view()) : L"";
  }
};

inline bool has(const std::wstring& text, const wchar_t* part) { return text.find(part) != text.npos; }
