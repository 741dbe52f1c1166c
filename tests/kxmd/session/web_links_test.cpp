/*
 * Runs the commands that open web pages and compares the shell call that the simulated machine
 * logged with the expected text. A test first sets the language, version, registry or settings
 * file, then asks for a command, which loads the module anew and hands back the last call logged.
 * The feedback page carries its data as Base64 in the link, so that part is decoded before it is
 * compared.
 */
#include <openssl/evp.h>

#include "host/kxcore/system.h"
#include "platform/machine/call_log.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/registry.h"
#include "tests/support/command_test.h"
#include "tests/support/module.h"

namespace {

// In a Chinese interface, the only one with all three commands.
class WebLinks : public HostTest {
 protected:
  WebLinks() { host.system.appInfo.language = L"zh-CN"; }

  // Replaces the whole file, so keys from an earlier call are gone. It takes effect in the next
  // opened(), which loads the module again.
  void settings(std::string_view text) {
    host.machine.files.makeFolder(host.folder);
    host.machine.files.replace(host.folder + L"\\kstx.ini", text);
  }

  // What the shell was asked to open by the command.
  std::wstring opened(const wchar_t* command) {
    const LoadedModule module(host, kModulePath);
    // Cleared after the load, so that calls made while loading can't pass for the command's own.
    // An empty result then means that nothing was opened.
    host.machine.calls.clear();
    type({command});
    return host.machine.calls.calls().empty() ? L"" : host.machine.calls.calls().back();
  }
};

// The link must hold valid Base64. The decoder writes three bytes for four characters and counts
// padding as zero bytes: "QQ==" gives 'A' and two zeros, so the text is cut at the first zero.
std::string fromBase64(std::wstring_view link) {
  std::string text = text::toUtf8(link);
  for (std::size_t at; (at = text.find("%2B")) != text.npos;) text.replace(at, 3, "+");
  std::string bytes(text.size(), '\0');
  const int size =
      EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                      reinterpret_cast<const unsigned char*>(text.data()), static_cast<int>(text.size()));
  bytes.resize(static_cast<std::size_t>(size));
  return bytes.substr(0, bytes.find('\0'));
}

TEST_F(WebLinks, FeedbackTellsOfTheProgramAndItsComputer) {
  const std::wstring call = opened(L"feedback");
  const std::wstring start = L"ShellExecuteW(open, https://www.kestrix.example/feedback?client_key=";
  ASSERT_TRUE(call.starts_with(start)) << call;
  // A bare plus in a query may be read as a blank, so it has to travel as %2B.
  EXPECT_EQ(call.find(L'+'), call.npos);
  // Base64 has no comma, so the next comma ends the address.
  EXPECT_EQ(fromBase64(call.substr(start.size(), call.find(L',', start.size()) - start.size())),
            "\n    {\n"
            "      \"country\": \"CN\",\n"
            "      \"language\" : \"zh-CN\",\n"
            "      \"channelCode\" : \"\",\n"
            "      \"clientType\" : \"Kestrix2D\",\n"
            "      \"clientVersion\" : \"27.0.0\",\n"
            "      \"deviceId\" : \"\",\n"
            "      \"deviceName\" : \"\",\n"
            "      \"deviceModel\" : \"Windows 11 Pro\",\n"
            "      \"deviceVersion\" : \"\"\n"
            "    }\n    ");
}

TEST_F(WebLinks, SettingsCanNameAnotherPageButNoProgram) {
  settings(
      "[FeedbackInfo]\nFeedbackUrl=HTTP://here/x?y=1\nProductType=a\"b\\c\n[zsk]\nwebLink=https://there/\n");
  const std::wstring start = L"ShellExecuteW(open, HTTP://here/x?y=1?client_key=";
  const std::wstring call = opened(L"feedback");
  ASSERT_TRUE(call.starts_with(start)) << call;
  // A quote and a backslash from the settings are escaped, or the JSON would break.
  EXPECT_NE(fromBase64(call.substr(start.size(), call.find(L',', start.size()) - start.size()))
                .find(R"("clientType" : "a\"b\\c",)"),
            std::string::npos);
  EXPECT_EQ(opened(L"vrzsk"), L"ShellExecuteW(OPEN, https://there/, , 1)");
  // Neither value is a web address, so both commands fall back to their built-in pages.
  settings("[FeedbackInfo]\nFeedbackUrl=C:\\tools\\format.exe\n[zsk]\nwebLink=file:///C:/tools/format.exe\n");
  EXPECT_TRUE(opened(L"feedback").starts_with(L"ShellExecuteW(open, https://www.kestrix.example/feedback?"));
  EXPECT_EQ(opened(L"vrzsk"),
            L"ShellExecuteW(OPEN, http://www.kestrix.example/askOnline?utm_source=Kestrix2D, , 1)");
}

TEST_F(WebLinks, FeedbackStaysAwayWhenSomethingIsNotKnown) {
  host.system.appInfo.version.clear();
  EXPECT_EQ(opened(L"feedback"), L"");
  // Known again, so that the refused registry key alone stops the second try.
  host.system.appInfo.version = L"27";
  host.machine.registry.refuse(L"HKEY_LOCAL_MACHINE\\Software\\Microsoft");
  EXPECT_EQ(opened(L"feedback"), L"");
}

TEST_F(WebLinks, TheKnowledgeBaseIsThereForChineseInterfacesOnly) {
  host.system.appInfo.language = L"zh-tw";
  EXPECT_NE(opened(L"vrzsk"), L"");
  host.system.appInfo.language = L"en-US";
  EXPECT_EQ(opened(L"vrzsk"), L"");
  EXPECT_NE(shown().find(L"\n未知命令“VRZSK”。按 F1 查看帮助。\n"), std::wstring::npos) << shown();
}

TEST_F(WebLinks, ConsultationNamesReleaseAndEdition) {
  EXPECT_EQ(opened(L"zixun"),
            L"ShellExecuteW(OPEN, http://www.kestrix.example/askOnline?utm_source=27_Professional, , 1)");
}

}  // namespace
