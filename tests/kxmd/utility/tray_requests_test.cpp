#include "utility/tray/tray_requests.h"
#include "tests/support/host_test.h"

namespace {

TEST_F(DocumentTest, ATrayRequestOnlyHoldsUpTheNextWhenItHasTypedACommand) {
  TrayRequests requests;
  std::string done;
  for (const char name : {'a', 'b', 'c'})
    requests.add(nullptr, [&done, name] {
      done += name;
      return name == 'b';
    });
  requests.run();
  EXPECT_EQ(done, "ab");
  requests.run();
  EXPECT_EQ(done, "abc");
}

}  // namespace
