/*
 * Loads the module into a simulated host beside a local web server and checks when a popup with a
 * picture appears, where it stands, what a click on it opens and how long it keeps away. The
 * fixture writes the settings first; a test then changes the server's answer or the host, starts
 * the module and moves the clock to two minutes after the start. What the user sees comes back as
 * text, in which the popup is known by one phrase. The profile, the files and the count of
 * requests outlive the module, so several starts in one test build on one another. The last test
 * adds the promotion and takes the module away at random moments.
 */
#include "host/frame/host_window.h"
#include "host/frame/status_bar.h"
#include "host/kxcore/system.h"
#include "platform/machine/clock.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/machine/registry.h"
#include "platform/machine/workers.h"
#include "tests/loaded/online/online_test.h"
#include "tests/support/random_numbers.h"

namespace {

class Advertisement : public OnlineTest {
 protected:
  Advertisement() {
    // This text replaces the one the base class stored and has no section for the survey, so the
    // popup is the one thing the server is asked for here.
    settings("[linkurl]\nGLOBALSERVER=" + text::toUtf8(maker.web.address()) + "\n[CHANNEL]\nID=0042\n");
  }

  static bool isPopup(const std::wstring& text) { return text.find(L"近期不再提示") != std::wstring::npos; }
  // The module goes at the end of the call, and the popup with it. Being shown in this way doesn't
  // count as being closed, so the next start may show it again.
  bool isShownAtTheNextStart() {
    const auto module = started();
    return isPopup(seen({L"!wait 120000"}));
  }
  // The clock runs in milliseconds: 15 days are 15 * 86400 * 1000 = 1'296'000'000.
  void pass(std::int64_t days) { host.machine.clock.advance(days * kDay * 1000); }
};

TEST_F(Advertisement, OpensItsPageFromTheCornerOfTheWindow) {
  const HWND focus = GetFocus();
  const auto module = started();
  // The two waits add up to 120'000 ms, so the popup is due at that very millisecond and not
  // before.
  EXPECT_EQ(seen({L"!wait 119999"}), L"");
  EXPECT_TRUE(isPopup(seen({L"!wait 1"})));
  EXPECT_EQ(GetFocus(), focus) << "the user goes on with what he does";
  EXPECT_EQ(maker.wrong, "");
  EXPECT_NE(
      maker.adAsked.find("channelNo=0042&clientType=DF_Kestrix&clientVersion=.0.0&language=zh-CN&sign="),
      std::string::npos)
      << maker.adAsked;
  // The point lies on a child of the popup, so the window to measure is its parent.
  const HWND popup = GetParent(host.machine.windows.at({1130, 700}));
  RECT place;
  ASSERT_TRUE(GetWindowRect(popup, &place));
  EXPECT_EQ(place.right, 1280);
  EXPECT_EQ(place.bottom, 876);
  EXPECT_EQ(seen({L"!click 43402"}), L"ShellExecuteW(open, https://there.example/a, , 1)");
  // The keys belong to the host's window, as the focus stayed there. They neither close the popup
  // nor follow its link.
  EXPECT_EQ(seen({L"!key esc", L"!key enter"}), L"");
  EXPECT_TRUE(IsWindowVisible(popup));
}

TEST_F(Advertisement, ComesAgainAfterFifteenDaysOrThirtyOneWhenNotWantedSoon) {
  const struct {
    const wchar_t* step;
    int days;
  } cases[] = {{L"!close", 15}, {L"!click 43403", 31}};
  for (const auto& c : cases) {
    {
      const auto module = started();
      ASSERT_TRUE(isPopup(seen({L"!wait 120000"})));
      // Counted while the popup is up: closing it must take two top-level windows away, with
      // either way of closing.
      const auto windows = host.machine.windows.topLevel().size();
      seen({c.step});
      EXPECT_EQ(host.machine.windows.topLevel().size(), windows - 2) << c.step;
    }
    // With 15 days the start after 14 shows nothing and the one a day later does. The second case
    // can begin at once, because the popup that ended the first one was not closed by the user.
    pass(c.days - 1);
    EXPECT_FALSE(isShownAtTheNextStart()) << c.step;
    pass(1);
    EXPECT_TRUE(isShownAtTheNextStart()) << c.step;
  }
}

TEST_F(Advertisement, StaysAwayFromOthers) {
  const auto isAsked = [&] {
    // A popup that stays hidden isn't enough: the server must not have got a request either, so
    // its count before and after the start is compared.
    const auto before = maker.web.seen().size();
    const bool isShown = isShownAtTheNextStart();
    return isShown || maker.web.seen().size() > before;
  };
  host.system.appInfo.language = L"en-US";
  EXPECT_FALSE(isAsked());
  host.system.appInfo.language = L"zh-CN";
  host.system.profileValues.writeInt(L"General", L"AllowAdvertisements", 0);
  EXPECT_FALSE(isAsked());
  host.system.profileValues.writeInt(L"General", L"AllowAdvertisements", 1);
  settings("");
  EXPECT_FALSE(isAsked());
}

TEST_F(Advertisement, TakesItsOwnPictureFromTheDiskAndNoDamagedOne) {
  const auto pictures = [&] {
    int asked = 0;
    for (const WebRequestSeen& request : maker.web.seen()) asked += request.path.ends_with("banner.png");
    return asked;
  };
  // 300 characters that are no picture: nothing is shown and nothing stays on the disk, or the
  // next start would take the damaged file for a finished one.
  maker.image = std::string(300, '<');
  EXPECT_FALSE(isShownAtTheNextStart());
  EXPECT_TRUE(host.machine.files.list(L"C:\\AppData\\Kestrix\\KestrixAd").empty());
  maker.image = pngOf(360, 170);
  EXPECT_TRUE(isShownAtTheNextStart());
  // The count runs over the whole test: one request for the damaged picture and one for the good
  // one. The third start adds none, and the new path makes it three though the file name is the
  // same.
  EXPECT_EQ(pictures(), 2);
  EXPECT_TRUE(isShownAtTheNextStart());
  EXPECT_EQ(pictures(), 2) << "it was there already";
  advertise("https://there.example/a", "/june/banner.png");
  EXPECT_TRUE(isShownAtTheNextStart());
  EXPECT_EQ(pictures(), 3) << "another one of the same name";
}

TEST_F(Advertisement, RunsNothing) {
  // The popup still comes with such a target, but a click opens nothing. The backslashes are
  // doubled once for C++ and once for JSON.
  for (const char* page : {"", "C:\\\\Windows\\\\calc.exe", "/e,C:\\\\"}) {
    advertise(page);
    const auto module = started();
    ASSERT_TRUE(isPopup(seen({L"!wait 120000"})));
    EXPECT_EQ(seen({L"!click 43402 100 100"}), L"") << page;
  }
}

TEST_F(Advertisement, NeedsAWindowToStandIn) {
  host.machine.windows.find(host.frame.handle())->style |= 0x20000000;  // minimised
  EXPECT_FALSE(isShownAtTheNextStart());
}

TEST_F(OnlineTest, NothingIsLeftWheneverTheModuleGoes) {
  RandomNumbers random;
  const auto windows = host.machine.windows.topLevel().size();
  for (int i = 0; i < 30; ++i) {
    const auto silentFrom = static_cast<WebServer::Stage>(random() % 4);
    // A server of its own for each round, which stops answering at a random stage. The settings
    // are pointed at it before the module starts.
    MakerServer server(true, silentFrom);
    server.promotion = maker.promotion;
    server.advertisement = maker.advertisement;
    use(server);
    auto module = started();
    host.machine.pump.sleep(0);  // until the workers wait
    if (random() % 8) {
      host.machine.clock.advance(120'000);
      // The stage to wait for is at most the one where the server falls silent, since a later one
      // would not come. With silentFrom 2 it is 0, 1 or 2.
      server.web.await(static_cast<WebServer::Stage>(random() % (silentFrom + 1)));
      if (silentFrom == WebServer::Never && random() % 2) host.machine.pump.sleep(0);  // until both are shown
      if (random() % 2) host.machine.pump.run();
    }
    // The module goes while the server still stands and requests may be under way. That is the
    // moment the test is about.
    module.reset();
    ASSERT_FALSE(HasFailure()) << "silent from stage " << silentFrom;
    // Forgets what the module stored, so that a round can't keep the next one from asking.
    host.machine.registry[L"HKEY_CURRENT_USER\\Software\\Kestrix"] = {};
  }
  EXPECT_EQ(host.machine.windows.topLevel().size(), windows);
  EXPECT_TRUE(host.applicationStatusBar.tray().empty());
  EXPECT_FALSE(host.machine.workers.areBusy());
  for (const auto& file : host.machine.files.list(L"C:\\AppData\\Kestrix\\KestrixAd"))
    EXPECT_FALSE(file.name.ends_with(L".part"));
}

}  // namespace
