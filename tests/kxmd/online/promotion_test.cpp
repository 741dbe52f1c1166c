#include "online/promotion.h"
#include "online/net/reply_text.h"
#include "online/push_worker.h"
#include "online/trace.h"
#include "platform/machine/call_log.h"
#include "platform/machine/clock.h"
#include "platform/machine/files.h"
#include "platform/machine/ledger.h"
#include "platform/machine/pump.h"
#include "tests/kxmd/online/worker_test.h"
#include "tests/support/random_numbers.h"

namespace {

constexpr const char* kPromotion =
    R"([{"adName": "77#Title#\u4e2d\u0022+%#Go", "targetUrl": "https://there.example/p", "icons": [{"imgUrl": "%"}]}])";

class Promotions : public WorkerTest {
 protected:
  static inline HWND frame;

  void SetUp() override {
    WorkerTest::SetUp();
    frame = window;
  }

  static std::string promotionWithImage(const WebServer& server) {
    std::string text = kPromotion;
    return text.replace(text.rfind('%'), 1, text::toUtf8(server.address(L"/icon.png")));
  }
  static std::string advertisementWithImage(const WebServer& server) {
    return R"({"code": "0", "rs": [{"targetUrl": "https://there.example/a", "icons": [{"height": "170", "width": "360", "imgUrl": ")" +
           text::toUtf8(server.address(L"/banner.png")) + "\"}]}]}";
  }

  void start(Worker& worker, const MakerServer& server) {
    delivery = std::make_shared<PromotionDelivery>();
    worker.start([request = PromotionRequest{server.web.address(), L"{\"x\": \"\u4e2d\"}", L"76"},
                  to = delivery](const std::stop_token& stop) {
      runQuestionSurvey(
          getQuestionSurvey, request, to, [] { return frame; }, stop);
    });
  }
  void startAd(Worker& worker, const MakerServer& server) {
    ad = std::make_shared<AdDelivery>();
    const AdRequest request{.settings = {.channelId = L"0000",
                                         .globalServer = server.web.address(),
                                         .clientVersion = L"27.0.0",
                                         .language = L"zh-CN"},
                            .cacheFolder = L"C:\\cache"};
    worker.start([request, to = ad, at = window](const std::stop_token& stop) {
      pushInformationThread(request, *to, at, stop);
    });
  }

  std::shared_ptr<PromotionDelivery> delivery;
  std::shared_ptr<AdDelivery> ad;
};

TEST_F(Promotions, ComeEncipheredAndSignedHalfAMinuteAfterTheStart) {
  machine.clock.startDate = 1767600159 - 30 + 3600;  // in winter, an hour east
  machine.clock.secondsEast = 3600;
  traceSwitch = true;
  MakerServer server;
  server.promotion = promotionWithImage(server.web);
  server.date = "Mon, 05 Jan 2026 08:02:39 GMT";
  Worker worker;
  start(worker, server);
  machine.pump.sleep(29'999);
  EXPECT_TRUE(server.web.seen().empty());
  machine.pump.sleep(1);
  traceSwitch = false;
  EXPECT_EQ(server.wrong, "");
  EXPECT_EQ(server.asked, "{\"x\": \"\u4e2d\"}");
  ASSERT_EQ(heard, (std::vector<std::pair<UINT, LPARAM>>{{1225, 1}}));
  const Promotion& promotion = delivery->promotion;
  EXPECT_EQ(promotion.promotionId, L"77");
  EXPECT_EQ(promotion.text, L"\u4e2d\"+%");
  EXPECT_EQ(promotion.targetUrl, L"https://there.example/p");
  EXPECT_EQ(promotion.image, server.image);

  std::wstring traced;
  for (const std::wstring& call : machine.calls.calls()) traced += call;
  EXPECT_NE(traced.find(L"reqHeader=Request-Id"), traced.npos);
  EXPECT_NE(traced.find(L"getQuestionSurvey: line:"), traced.npos) << text::toUtf8(traced);
  const std::string salt = server.web.seen()[1].header("request-salt");
  EXPECT_EQ(salt.size(), 6u);
  EXPECT_EQ(traced.find(text::fromUtf8(salt)), traced.npos);
  EXPECT_EQ(traced.find(text::fromUtf8(server.secretKey)), traced.npos);
}

TEST_F(Promotions, AreNotAskedForWithoutAProperKey) {
  for (const char* key : {"", "123456789012345"}) {
    MakerServer server;
    server.secretKey = key;
    Worker worker;
    start(worker, server);
    machine.pump.sleep(30'000);
    EXPECT_EQ(server.web.seen().size(), 1u);
    EXPECT_EQ(heard.back().second, 0);
  }
}

TEST_F(Promotions, AndAdvertisementsEndQuietlyWhateverTheServerSays) {
  RandomNumbers random;
  int shown = 0;
  for (int i = 0; i < 60; ++i) {
    MakerServer server, adServer(false);
    const auto damage = [&](std::string text) {
      for (unsigned n = random() % 3; n > 0; --n) {
        const std::size_t at = random() % text.size();
        random() % 2 ? static_cast<void>(text[at] = static_cast<char>(random()))
                     : static_cast<void>(text.erase(at, random() % 8));
      }
      return text;
    };
    server.promotion = damage(promotionWithImage(server.web));
    adServer.advertisement = damage(advertisementWithImage(adServer.web));
    server.cutAt = adServer.cutAt = random() % 4 ? std::string::npos : random() % 400;
    Worker worker, adWorker;
    start(worker, server);
    startAd(adWorker, adServer);
    machine.pump.sleep(120'000);
    ASSERT_FALSE(worker.isRunning() || adWorker.isRunning());
    if (!heard.empty() && heard.front() == std::pair<UINT, LPARAM>{1225, 1}) {
      ++shown;
      EXPECT_TRUE(isWebPage(delivery->promotion.targetUrl));
    }
    heard.clear();
  }
  EXPECT_GT(shown, 5);
}

TEST_F(Promotions, LeaveNothingWhereverTheyAreStopped) {
  RandomNumbers random;
  const auto held = machine.ledger.counts();
  for (int i = 0; i < 200; ++i) {
    const auto stage = static_cast<WebServer::Stage>(random() % 4);
    MakerServer server(true, stage), adServer(random() % 2, stage);
    server.promotion = promotionWithImage(server.web);
    adServer.advertisement = advertisementWithImage(adServer.web);
    Worker worker, adWorker;
    start(worker, server);
    startAd(adWorker, adServer);
    machine.pump.sleep(0);  // until both wait
    if (random() % 8) {
      machine.clock.advance(120'000);
      if (random() % 4) server.web.await(static_cast<WebServer::Stage>(random() % (stage + 1)));
      if (random() % 4) adServer.web.await(static_cast<WebServer::Stage>(random() % (stage + 1)));
    }
    worker.stop();
    adWorker.stop();
    for (const auto& file : machine.files.list(L"C:\\cache")) EXPECT_FALSE(file.name.ends_with(L".part"));
    ASSERT_FALSE(HasFailure()) << "silent from stage " << stage;
  }
  EXPECT_EQ(machine.ledger.heldSince(held), L"");
}

}  // namespace
