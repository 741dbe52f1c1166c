#include "host/files/settings.h"

#include <sys/wait.h>
#include <unistd.h>

#include "host/kxcore/system.h"
#include "platform/machine/clock.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/support/full_disk.h"
#include "tests/support/host_test.h"

namespace {

class UserSettings : public HostTest {
 protected:
  bool says(std::wstring_view text) {
    const bool found = shown().find(text) != std::wstring::npos;
    host.machine.transcript.clear();
    return found;
  }

  Files& files = host.machine.files;
};

TEST_F(UserSettings, StayWhenTheyAreDamagedOrCannotBeSaved) {
  loadSettings();
  EXPECT_EQ(shown(), L"") << "there are none yet";
  host.system.profileValues.writeInt(L"General", L"Own", 7);
  saveSettings();
  std::string whole, contents;
  files.read(L"C:\\settings.txt", whole);
  {
    const FullDisk full;
    saveSettings();
  }
  EXPECT_TRUE(says(L"Your settings can't be saved in C:\\settings.txt"));
  files.read(L"C:\\settings.txt", contents);
  EXPECT_EQ(contents, whole);

  std::string deep = whole + "key \"HKEY_CURRENT_USER";
  for (int i = 0; i < 20'000; ++i) deep += "\\\\a";
  for (const std::string& damaged :
       {whole.substr(0, whole.size() / 2), std::string(), whole + "value ?\n", deep + "\"\n"}) {
    files.replace(L"C:\\settings.txt", damaged);
    loadSettings();
    EXPECT_TRUE(says(L"The old ones are kept in C:\\damaged settings.txt")) << damaged.substr(0, 200);
    files.read(L"C:\\damaged settings.txt", contents);
    EXPECT_EQ(contents, damaged);
    files.remove(L"C:\\damaged settings.txt");
    EXPECT_FALSE(files.exists(L"C:\\settings.txt"));
  }
}

TEST_F(UserSettings, OfSeveralSessionsAtOnceAreAllKept) {
  constexpr int kSessions = 6, kSaves = 20;
  host.machine.clock.realSleep = [](std::int64_t milliseconds) {
    usleep(static_cast<useconds_t>(milliseconds * 1000));
  };
  loadSettings();
  std::vector<pid_t> sessions;
  for (int session = 0; session < kSessions; ++session) {
    sessions.push_back(fork());
    if (sessions.back()) continue;
    for (int i = 0; i < kSaves; ++i) {
      host.system.profileValues.writeInt(L"General", text::format(L"%d of %d", i, session).c_str(), i);
      saveSettings();
    }
    _exit(0);
  }
  for (const pid_t session : sessions) waitpid(session, nullptr, 0);
  loadSettings();
  int found = 0, value = 0;
  for (int session = 0; session < kSessions; ++session)
    for (int i = 0; i < kSaves; ++i)
      found +=
          host.system.profileValues.readInt(L"General", text::format(L"%d of %d", i, session).c_str(), value);
  EXPECT_EQ(found, kSessions * kSaves);
}

}  // namespace
