/*
 * Checks the promotion that appears half a minute after the start: what it shows, what the server
 * is asked, which page it opens with which data, and when it must keep away. The tests set the
 * answer or the settings, load the module, wait on the simulated clock and look for the title in
 * the text of the dialogs. Whether a promotion was followed or closed is remembered beyond the
 * module, so a second start within a test shows the effect of the first.
 */
#include <openssl/evp.h>

#include "host/frame/status_bar.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/system.h"
#include "kxcore/main_frame.h"
#include "platform/machine/clock.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/machine/windows.h"
#include "tests/loaded/online/online_test.h"

namespace {

class Promotion : public OnlineTest {
 protected:
  // The advertisement keeps away from a host in this language, so windows, requests and opened
  // pages here come from the promotion.
  Promotion() { host.system.appInfo.language = L"en-US"; }

  bool isShownAfter(const wchar_t* wait) {
    const auto module = started();
    return seen({wait}).find(L"Title") != std::wstring::npos;
  }
};

TEST_F(Promotion, IsShownHalfAMinuteAfterTheStartAndNotAgainOnceFollowed) {
  const auto before = host.machine.windows.topLevel().size();
  auto module = started();
  // Taken before the promotion is there, to compare with after the click: by then its window and
  // whatever it put into the tray must be gone.
  const auto items = host.applicationStatusBar.tray();
  EXPECT_EQ(seen({L"!wait 29999"}), L"");
  EXPECT_EQ(seen({L"!wait 1"}), L"Title\n  Text\n  1000: Follow\n  cancel: \u00D7\n");
  const std::wstring opened = seen({L"!click 1000"});
  const std::wstring start = L"ShellExecuteW(open, https://there.example/p?client_key=";
  // Has to hold before the key is cut out, since the cut starts behind this prefix and ends at the
  // next comma. Base64 has no comma, so none can end it early.
  ASSERT_TRUE(opened.starts_with(start)) << opened;
  const std::string key =
      text::toUtf8(opened.substr(start.size(), opened.find(L',', start.size()) - start.size()));
  // Four characters of Base64 become three bytes, so a buffer as long as the key is large enough.
  // What is left over stays zero, which is why the record is searched and not compared as a whole.
  std::string record(key.size(), '\0');
  EVP_DecodeBlock(reinterpret_cast<unsigned char*>(record.data()),
                  reinterpret_cast<const unsigned char*>(key.data()), static_cast<int>(key.size()));
  EXPECT_TRUE(
      record.starts_with("\n{\n  \"country\": \"US\",\n  \"language\": \"en\",\n  \"channelCode\": \"\",\n"))
      << record;
  EXPECT_NE(record.find("\"deviceModel\": \"Windows 11 Pro\""), record.npos);
  EXPECT_NE(record.find("\"code\": \"77\"\n}"), record.npos);
  EXPECT_EQ(host.machine.windows.topLevel().size(), before);
  EXPECT_EQ(host.applicationStatusBar.tray(), items);
  EXPECT_EQ(maker.wrong, "");
  EXPECT_NE(maker.asked.find("\n{\n  \"data\": {\n    \"channelNo\": \"0001\",\n    \"type\": \"8\"\n  },\n"
                             "  \"clientInfo\": {\n    \"country\": \"US\","),
            std::string::npos)
      << maker.asked;
  // The first module goes before the next one starts, so that what was followed must come from
  // what was stored.
  module.reset();
  EXPECT_FALSE(isShownAfter(L"!wait 30000"));
}

TEST_F(Promotion, IsAskedForWithTheSettingsAsTheyAre) {
  settings("[FeedbackInfo]\nShowType=2\nProductType=Two \"D\" \\ x\nQuestionSurveyBaseUrl=" +
           text::toUtf8(maker.web.address()) + "\n");
  EXPECT_TRUE(isShownAfter(L"!wait 30000"));
  EXPECT_NE(maker.asked.find(R"("clientType": "Two \"D\" \\ x")"), std::string::npos) << maker.asked;
}

TEST_F(Promotion, KeepsAwayForTheTimeOfTheSettingsOnceClosed) {
  {
    const auto module = started();
    seen({L"!wait 30000", L"!click cancel"});
  }
  const auto asked = maker.web.seen().size();
  // One millisecond short of the 1000 seconds of IgnoreTime. The time is up soon after this start,
  // yet 40 seconds bring nothing, as the start is what decides. By the next start 1'039'999 ms
  // have passed, and the promotion comes.
  host.machine.clock.advance(999'999);
  EXPECT_FALSE(isShownAfter(L"!wait 40000"));
  EXPECT_EQ(maker.web.seen().size(), asked) << "nobody is to be asked before";
  EXPECT_TRUE(isShownAfter(L"!wait 30000"));
}

TEST_F(Promotion, IsOnlyLookedForWhereTheSettingsSaySo) {
  const std::string server = "QuestionSurveyBaseUrl=" + text::toUtf8(maker.web.address()) + "\n";
  const struct {
    const char* settings;
    // Holds for the window and for the request: where nothing is to be shown, the server isn't
    // asked. The last case has the survey enabled, but ShowType=4 outweighs it.
    bool isShown;
  } cases[] = {{"", false},
               {"ShowType=1\n", false},
               {"ShowType=2\n", true},
               {"ShowType=4\nQuestionSurveyEnable=1\n", false}};
  for (const auto& c : cases) {
    settings("[FeedbackInfo]\n" + server + c.settings);
    const auto asked = maker.web.seen().size();
    EXPECT_EQ(isShownAfter(L"!wait 30000"), c.isShown) << c.settings;
    EXPECT_EQ(maker.web.seen().size() > asked, c.isShown) << c.settings;
  }
}

TEST_F(Promotion, ShowsTheSampleOfADeveloper) {
  // No server is named here: text and picture come without one, the picture from the file written
  // below.
  settings("[FeedbackInfo]\nShowType=3\n");
  host.machine.files.replace(L"C:\\icon.png", pngOf(16, 16));
  const auto module = started();
  EXPECT_NE(seen({L"!wait 30000"}).find(L"今年发发发\n  xxxx\n  1000: 哈哈哈"), std::wstring::npos);
}

TEST_F(Promotion, WaitsForADrawing) {
  host.documents.close(*host.documents.current());
  const auto module = started();
  // The half minute is over, but there is no drawing to show it with. Once there is one, a single
  // millisecond is enough, so the wait doesn't begin anew.
  EXPECT_EQ(seen({L"!wait 30000"}), L"");
  host.documents.create();
  EXPECT_NE(seen({L"!wait 1"}).find(L"Title"), std::wstring::npos);
}

TEST_F(Promotion, LeavesOtherWindowsTheirMessages) {
  const auto module = started();
  // Static because a window procedure can't be a lambda with captures. It is set to zero apart
  // from that, in case the test runs more than once in a process.
  static int taken;
  taken = 0;
  const HWND other =
      host.machine.windows.create({.procedure = [](HWND, UINT message, WPARAM, LPARAM) -> LRESULT {
        taken += message == 1225;
        return 0;
      }});
  PostMessageW(other, 1225, 0, 1);
  // The same message number at the main window, before there is an answer to show. It must do no
  // harm: the promotion still comes at its time.
  PostMessageW(kdsw_kstxMainWnd(), 1225, 0, 1);  // nothing has come from the server yet
  host.machine.pump.run();
  EXPECT_EQ(taken, 1);
  EXPECT_NE(seen({L"!wait 30000"}).find(L"Title"), std::wstring::npos);
  DestroyWindow(other);
}

TEST_F(Promotion, OpensNothingButAWebPage) {
  // With such a target the promotion isn't shown at all, unlike the advertisement, which appears
  // and ignores the click.
  for (const char* target : {"C:\\\\Windows\\\\calc.exe", "", "file:///c:/x"}) {
    maker.promotion = R"([{"adName": "78#Title#Text#Follow", "targetUrl": ")" + std::string(target) +
                      R"(", "icons": [{"imgUrl": ")" + text::toUtf8(maker.web.address()) +
                      R"(/icon.png"}]}])";
    EXPECT_FALSE(isShownAfter(L"!wait 30000")) << target;
  }
}

TEST_F(Promotion, ComesBackForNoIdHoweverLong) {
  for (const std::size_t length : {259u, 260u, 700u}) {
    // Replaces the id, which stands between the first quote after a colon and the first #. The
    // bounds are found anew each time, as the id is 2 characters long at first, then 259, then
    // 260.
    maker.promotion.replace(maker.promotion.find(": \"") + 3,
                            maker.promotion.find('#') - maker.promotion.find(": \"") - 3,
                            std::string(length, 'i'));
    {
      const auto module = started();
      seen({L"!wait 30000", L"!click 1000"});
    }
    // The id was followed in the block above, so it must be known again in full length. An id that
    // was cut when stored or read would not match, and the promotion would come back.
    EXPECT_FALSE(isShownAfter(L"!wait 30000")) << length;
  }
}

}  // namespace
