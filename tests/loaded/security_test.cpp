/*
 * Checks a dialog for trusted publishers against the certificate store of the simulated machine.
 * The tests type into the dialog, then look at the store and at the transcript. Removals must
 * reach the store with OK, not with cancel.
 */
#include "platform/machine/certificates.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/support/command_test.h"

namespace {

class Security : public CommandTest {
 protected:
  Security() {
    // The time is 365 days in seconds, counted from 1970, hence the 1971-01-01 expected below.
    for (const wchar_t* name : {L"First", L"Second", L"Kept"})
      publishers.push_back(
          std::make_shared<Certificate>(Certificate{name, L"Authority", 86400 * 365, L"", false}));
    // Kept can't be removed, so taking it out is answered with a denial.
    publishers.back()->isProtected = true;
  }
  std::vector<std::wstring> trusted() const {
    std::vector<std::wstring> names;
    for (const auto& publisher : publishers) names.push_back(publisher->subject);
    return names;
  }

  // Refers to the machine's own store, so the tests see what the dialog does there.
  std::vector<std::shared_ptr<Certificate>>& publishers =
      host.machine.certificates.stores[L"TrustedPublisher"];
  using Names = std::vector<std::wstring>;
};

TEST_F(Security, RemovesPublishersOnlyWithOk) {
  type({L"security", L"!set 42721 &TrustedPublishers", L"!set 42728 First", L"!click 42730",
        L"!click cancel"});
  EXPECT_EQ(trusted(), (Names{L"First", L"Second", L"Kept"}));
  type({L"security", L"!set 42721 &TrustedPublishers", L"!set 42728 First", L"!click 42730",
        L"!set 42728 Second", L"!click 42730", L"!click ok"});
  EXPECT_EQ(trusted(), Names{L"Kept"});
  EXPECT_NE(shown().find(L"First | Authority | 1971-01-01 | <None>"), std::wstring::npos) << shown();
}

TEST_F(Security, SaysWhenAPublisherIsStillTrusted) {
  type({L"security", L"!set 42721 &TrustedPublishers", L"!set 42728 Kept", L"!click 42730", L"!click ok",
        L"!click ok"});
  EXPECT_NE(shown().find(L"Access is denied."), std::wstring::npos);
  EXPECT_EQ(trusted().size(), 3u);
}

TEST_F(Security, KeepsTheLevel) {
  type({L"security", L"!click 42723", L"!click ok"});
  // Leaves only the second opening to show the mark.
  host.machine.transcript.clear();
  type({L"security", L"!click cancel"});
  EXPECT_NE(shown().find(L"42723: [x]"), std::wstring::npos) << shown();
}

}  // namespace
