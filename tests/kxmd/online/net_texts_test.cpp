#include <gtest/gtest.h>
#include <openssl/evp.h>

#include "online/net/md5.h"
#include "online/net/net_util.h"
#include "online/net/reply_text.h"
#include "online/signed_request.h"
#include "platform/machine/files.h"
#include "platform/machine/internet.h"
#include "tests/kxmd/online/worker_test.h"
#include "tests/support/random_numbers.h"

namespace {

TEST(Md5, IsThatOfTheStandardHoweverTheMessageComes) {
  RandomNumbers random;
  for (std::size_t length = 0; length < 300; ++length) {
    std::string message(length, ' ');
    for (char& c : message) c = static_cast<char>(random());
    unsigned char expected[16];
    EVP_Digest(message.data(), length, expected, nullptr, EVP_md5(), nullptr);
    std::string hex;
    for (const int byte : expected) hex += text::toUtf8(text::format(L"%02x", byte));
    Md5Context context;
    for (std::size_t at = 0; at < length;) {
      const std::size_t piece = std::min<std::size_t>(length - at, random() % 130);
      context.update(message.data() + at, static_cast<std::uint32_t>(piece));
      at += piece;
    }
    EXPECT_EQ(context.hexDigest(), "");
    context.finalize();
    context.finalize();
    EXPECT_EQ(context.hexDigest(), hex) << length;
  }
}

TEST(ReplyText, EscapesBecomeCharactersButForThoseOfJson) {
  const struct {
    const wchar_t *text, *expected;
  } cases[] = {{LR"(\u4e2d\u6587)", L"\u4e2d\u6587"},
               {LR"(\u0022\u005c\u005C\u000a)", LR"(\u0022\u005c\u005C\u000a)"},
               {LR"(\\u4e2d\\\u4e2d)", L"\\\\u4e2d\\\\\u4e2d"},
               {LR"(\ud83d\ude00)", L"\U0001F600"},
               {LR"(\ud83d \ude00\ud83d)", LR"(\ud83d \ude00\ud83d)"},
               {LR"(\u4e2\u4e2g\u41)", LR"(\u4e2\u4e2g\u41)"},
               {LR"(\n\)", LR"(\n\)"}};
  for (const auto& c : cases) {
    std::wstring text = c.text;
    unescapeUnicode(text);
    EXPECT_EQ(text, c.expected);
  }
}

TEST(WebPage, IsNothingElseThatAShellWouldOpen) {
  for (const wchar_t* page : {L"https://a", L"HTTP://a.example/x?y=1#z", L"http://[::1]:80/"})
    EXPECT_TRUE(isWebPage(page)) << text::toUtf8(page);
  for (const wchar_t* other :
       {L"", L"https://", L"http:///x", L"https://?x", L"C:\\x.exe", L"/e,C:\\", L"file:///c:/x",
        L" https://a", L"https://a b", L"https://a\"b", L"https://a\nb", L"httpss://a"})
    EXPECT_FALSE(isWebPage(other)) << text::toUtf8(other);
}

class NetUtil : public WorkerTest {
 protected:
  CNetUtilImpl client;
};

TEST_F(NetUtil, EncodesForAddressesAndFindsExpressions) {
  std::wstring text = L"a b_c~*\u4e2d";
  client.urlEncode(text);
  EXPECT_EQ(text, L"a+b%5fc~%2a%e4%b8%ad");
  EXPECT_EQ(urlDecode("a%2Bb+c%zz%4"), "a+b c%zz%4");

  CStringArray groups;
  EXPECT_EQ(client.matchRegex(L"x KEY=5", L"(key)=5(;)?", true, groups), 2);
  EXPECT_EQ(client.matchRegex(L"x KEY=5", L"(key)=5(;)?", false, groups), 0);
  EXPECT_EQ(client.matchRegex(L"x", L"(", false, groups), 0);
  ASSERT_EQ(groups.GetSize(), 2);
  EXPECT_EQ(groups.GetData()[0], L"KEY");
  EXPECT_EQ(groups.GetData()[1], L"");
}

TEST_F(NetUtil, UploadsAFileAsItIsOrAsPartOfAForm) {
  machine.internet.authorities = WebServer::authority();
  WebServer server([](const WebRequestSeen&) { return WebReply::ok(""); }, trusted());
  machine.files.makeFolder(L"C:\\files");
  for (const std::size_t size : {std::size_t{0}, std::size_t{200'000}})
    for (const bool isForm : {false, true}) {
      const std::string contents(size, 'z');
      machine.files.replace(L"C:\\files\\x", contents);
      CFile file;
      ASSERT_TRUE(file.Open(L"C:\\files\\x", CFile::modeRead));
      ASSERT_TRUE(client.uploadFile(server.address(), {}, isForm, file, nullptr));
      const WebRequestSeen seen = server.seen().back();
      const std::string type = seen.header("content-type"), boundary = type.substr(type.find('=') + 1);
      EXPECT_EQ(seen.body, isForm
                               ? "--" + boundary +
                                     "\r\nContent-Disposition: form-data; name=\"file\"; filename=\"XXX\"\r\n"
                                     "Content-Type: multipart/form-data\r\n\r\n" +
                                     contents + "\r\n--" + boundary + "--\r\n"
                               : contents);
    }
}

}  // namespace
