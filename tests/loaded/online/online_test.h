/*
 * Gives tests a host whose settings file points at a local web server, with answers for a
 * promotion and an advertisement ready. The constructor sets limits, date, language and a drawing,
 * then writes the settings. A test may change the answers or the settings, but has to do so before
 * it calls started(), which loads the module and tells it about the host. After that seen() plays
 * steps of the user and returns what came of them.
 */
#pragma once

#include "host/kxcore/documents.h"
#include "host/kxcore/system.h"
#include "platform/machine/call_log.h"
#include "platform/machine/clock.h"
#include "platform/machine/files.h"
#include "platform/machine/internet.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/machine/transcript.h"
#include "tests/support/host_test.h"
#include "tests/support/maker_server.h"
#include "tests/support/module.h"
#include "tests/support/patience.h"

// A host whose settings name the maker's servers of the test.
class OnlineTest : public HostTest {
 protected:
  static constexpr std::int64_t kDay = 86400;

  OnlineTest() {
    host.machine.internet.authorities = WebServer::authority();
    host.machine.internet.patience = std::chrono::hours(1);  // a silent server gives up first
    host.machine.pump.messages.patience = kPatience;
    // In seconds, as kDay is, while the clock is advanced in milliseconds.
    host.machine.clock.startDate = 20'000 * kDay;
    host.system.appInfo.language = L"zh-CN";
    host.documents.create();
    const std::string address = text::toUtf8(maker.web.address());
    maker.promotion = R"([{"adName": "77#Title#Text#Follow", "targetUrl": "https://there.example/p",
                           "icons": [{"imgUrl": ")" +
                      address + R"(/icon.png"}]}])";
    advertise("https://there.example/a");
    use(maker);
  }

  // Names one server for both the promotion and the advertisement. IgnoreTime is in seconds: once
  // closed, the promotion keeps away for 1000 of them.
  void use(const MakerServer& server) {
    const std::string address = text::toUtf8(server.web.address());
    settings("[FeedbackInfo]\nQuestionSurveyEnable=1\nIgnoreTime=1000\nQuestionSurveyBaseUrl=" + address +
             "\n[linkurl]\nGLOBALSERVER=" + address + "\n");
  }

  // Both texts go into the JSON as they are, so a backslash in a page has to be passed already
  // escaped.
  void advertise(const std::string& page, const std::string& picture = "/may/banner.png") {
    maker.advertisement = R"({"code": "0", "rs": [{"targetUrl": ")" + page +
                          R"(", "icons": [{"height": "170", "width": "360", "imgUrl": ")" +
                          text::toUtf8(maker.web.address()) + picture + "\"}]}]}";
  }

  // Replaces the whole file, so a test has to give each section it still needs.
  void settings(const std::string& text) {
    host.machine.files.makeFolder(host.folder);
    host.machine.files.replace(host.folder + L"\\kstx.ini", text);
  }

  // The module as it is when the application has started.
  std::unique_ptr<LoadedModule> started() {
    auto module = std::make_unique<LoadedModule>(host, kModulePath);
    // Comes after the loading, as the module must be there to get the information. It stays for as
    // long as the caller holds the pointer.
    host.system.frameServices.pushInformation();
    return module;
  }

  // What the user sees, and what the shell opens, of some steps.
  std::wstring seen(std::initializer_list<const wchar_t*> steps) {
    // Emptied first, so that the answer holds just what these steps brought: the text of the
    // dialogs, then the calls that opened something.
    host.machine.transcript.clear();
    host.machine.calls.clear();
    type(steps);
    std::wstring all = host.machine.transcript.text(Channel::Dialog);
    for (const std::wstring& call : host.machine.calls.calls())
      if (call.starts_with(L"ShellExecuteW")) all += call;
    return all;
  }

  MakerServer maker;
};
