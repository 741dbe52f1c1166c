#include <atomic>

#include "online/net/cloud_transfer.h"
#include "online/net/net_util.h"
#include "platform/machine/files.h"
#include "platform/machine/internet.h"
#include "tests/kxmd/online/worker_test.h"
#include "tests/support/random_numbers.h"

namespace {

// Both clients as their callers use them.
class WebClients : public WorkerTest, public testing::WithParamInterface<const char*> {
 protected:
  bool isCloud() const { return GetParam() == std::string_view("cloud"); }

  bool post(const std::wstring& url, const std::wstring& body, std::wstring& reply) {
    if (isCloud()) {
      CCloudTransfer client(kConnectTime, stop.get_token());
      const bool result = client.post(url, body, reply);
      status = client.statusCode();
      return result;
    }
    CNetUtilImpl client(stop.get_token());
    const bool result = client.sendRequest(url, {}, CHttpConnection::HTTP_VERB_POST, reply, headers, body);
    status = client.getStatusCode();
    return result;
  }

  bool get(const std::wstring& url, std::string& bytes) {
    if (!isCloud()) {
      CArray<BYTE> data;
      const bool result = CNetUtilImpl(stop.get_token()).downloadToMemory(url, {}, data, nullptr);
      bytes.assign(data.begin(), data.end());
      return result;
    }
    const bool result = CCloudTransfer(kConnectTime, stop.get_token()).download(url, L"C:\\cache\\picture");
    machine.files.read(L"C:\\cache\\picture", bytes);
    return result;
  }

  static constexpr std::uint32_t kConnectTime = 3'600'000;  // a silent server gives up first

  std::stop_source stop;
  std::map<std::wstring, std::wstring> headers;
  int status = 0;
};
INSTANTIATE_TEST_SUITE_P(, WebClients, testing::Values("cloud", "secure"),
                         [](const auto& client) { return client.param; });

TEST_P(WebClients, CarryEveryByteHoweverItIsCutUp) {
  RandomNumbers random;
  WebReply reply;
  WebServer server([&](const WebRequestSeen&) { return reply; }, trusted());
  for (int i = 0; i < 12; ++i) {
    const std::size_t size = random() % (std::size_t{1} << random() % 22);
    std::string text(size, ' '), binary(size, ' ');
    for (char& c : text) c = static_cast<char>('A' + random() % 20);
    for (char& c : binary) c = static_cast<char>(random());
    const std::wstring body = text::fromUtf8(text) + L"\u4E2D=\U0001F600";
    std::wstring received = L"none";
    reply = WebReply::ok(text + "\u6587");
    reply.piece = reply.bytes.size() / (1 + random() % 40) + 1;
    ASSERT_TRUE(post(server.address(L"/a?b=c"), body, received)) << status;
    EXPECT_TRUE(received == text::fromUtf8(text) + L"\u6587") << size;
    const WebRequestSeen seen = server.seen().back();
    EXPECT_TRUE(seen.body == text::toUtf8(body)) << size;
    EXPECT_EQ(seen.verb + seen.path, "POST/a?b=c");
    std::string bytes;
    reply = WebReply::ok(binary);
    reply.piece = reply.bytes.size() / (1 + random() % 40) + 1;
    ASSERT_TRUE(get(server.address(L"/x.png"), bytes));
    EXPECT_TRUE(bytes == binary) << size;
  }
}

TEST_P(WebClients, TakeNothingFromAReplyThatIsCut) {
  const WebReply whole = WebReply::ok("the whole reply");
  std::atomic<std::size_t> length = 0;  // the server may still look when a client has given up
  WebServer server([&](const WebRequestSeen&) { return whole.cut(length); }, isCloud() ? nullptr : trusted());
  for (; length < whole.bytes.size(); ++length) {
    std::wstring text = L"before";
    std::string bytes;
    EXPECT_FALSE(post(server.address(), L"x", text)) << length;
    EXPECT_EQ(text, L"before") << length;
    EXPECT_FALSE(get(server.address(), bytes)) << length;
    EXPECT_TRUE(machine.files.list(L"C:\\cache").empty()) << length;
  }
}

TEST_P(WebClients, SayNothingToAServerWithoutAProperCertificate) {
  const ServerCertificate bad[] = {{.isOfAuthority = false},
                                   {.name = "DNS:other.example"},
                                   {.firstDay = -5, .lastDay = -2},
                                   {.firstDay = 2, .lastDay = 5}};
  for (const ServerCertificate& certificate : bad) {
    WebServer server([](const WebRequestSeen&) { return WebReply::ok("secret"); },
                     std::make_unique<ServerCertificate>(certificate));
    std::wstring text, address = server.address();
    std::string bytes;
    for (const wchar_t* scheme : {L"https", L"HTTPS"}) {
      EXPECT_FALSE(post(scheme + address.substr(5), L"secret", text));
      EXPECT_GE(status, 12000);
      EXPECT_FALSE(get(scheme + address.substr(5), bytes));
    }
    EXPECT_TRUE(server.seen().empty()) << certificate.name;
  }
}

TEST_P(WebClients, FollowNoRedirectOutOfASecureConnection) {
  WebServer plain([](const WebRequestSeen&) { return WebReply::ok("plain"); });
  WebServer secure(
      [&](const WebRequestSeen& request) {
        const std::string to =
            text::toUtf8(request.path == "/out" ? plain.address() : secure.address(L"/end"));
        return request.path == "/end" ? WebReply::ok("secure")
                                      : WebReply::status("302 Found", "Location: " + to + "\r\n");
      },
      trusted());
  std::wstring text;
  EXPECT_FALSE(post(secure.address(L"/out"), L"x", text));
  EXPECT_TRUE(plain.seen().empty());
  EXPECT_TRUE(post(secure.address(L"/in"), L"x", text));
  EXPECT_EQ(text, L"secure");
  // By way of a secure server neither.
  WebServer entry([&](const WebRequestSeen&) {
    return WebReply::status("302 Found", "Location: " + text::toUtf8(secure.address(L"/out")) + "\r\n");
  });
  EXPECT_FALSE(post(entry.address(), L"x", text));
  EXPECT_TRUE(plain.seen().empty());
  EXPECT_EQ(post(plain.address(), L"x", text), isCloud()) << "only the advertisement's server may be plain";
}

TEST_P(WebClients, TellTheStatusAndTheFirstOfRepeatedHeaders) {
  WebReply reply = WebReply::ok("{}", "Twice: 1: a\r\nTwice: 2\r\n");
  WebServer server([&](const WebRequestSeen&) { return reply; }, trusted());
  std::wstring text;
  EXPECT_TRUE(post(server.address(), L"", text));
  EXPECT_EQ(status, 200);
  EXPECT_EQ(headers[L"Twice"], isCloud() ? L"" : L"1: a");
  reply = WebReply::status("404 Not Found");
  text = L"before";
  EXPECT_FALSE(post(server.address(), L"x", text));
  EXPECT_EQ(status, 404);
  EXPECT_EQ(text, L"before");
}

TEST_P(WebClients, EndAtOnceWhereverTheServerFallsSilent) {
  for (const bool isLong : {false, true})
    for (const auto stage : {WebServer::Connected, WebServer::Secured, WebServer::Requested}) {
      WebServer server([](const WebRequestSeen&) { return WebReply::ok(""); }, trusted(), stage);
      bool result = true;
      Worker worker;
      worker.start([&](const std::stop_token& token) {
        const std::stop_callback pass(token, [&] { stop.request_stop(); });
        std::wstring text;
        result = post(server.address(), std::wstring(isLong ? 3'000'000 : 1, L'x'), text);
      });
      server.await(stage);
      worker.stop();
      EXPECT_FALSE(result);
      EXPECT_EQ(status, 12017);
      ASSERT_FALSE(HasFailure()) << "silent from stage " << stage;
      stop = std::stop_source();
    }
}

// What somebody on the way sends in the server's place.
TEST_P(WebClients, TakeNoReplyThatIsFarTooLong) {
  std::string body(12'000'000, 'x');
  WebServer server([&](const WebRequestSeen&) { return WebReply::ok(body); },
                   isCloud() ? nullptr : trusted());
  std::wstring text = L"before";
  std::string bytes;
  EXPECT_FALSE(post(server.address(), L"x", text));
  EXPECT_EQ(text, L"before");
  EXPECT_FALSE(get(server.address(), bytes));
  EXPECT_TRUE(machine.files.list(L"C:\\cache").empty());
}

TEST_P(WebClients, GiveUpASilentServer) {
  machine.internet.patience = std::chrono::milliseconds(50);
  WebServer server([](const WebRequestSeen&) { return WebReply::ok(""); }, trusted(), WebServer::Requested);
  std::wstring text;
  EXPECT_FALSE(post(server.address(), L"x", text));
  EXPECT_EQ(status, 12002);
}

}  // namespace
