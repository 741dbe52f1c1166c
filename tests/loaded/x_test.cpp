/*
 * An empty test, which passes once the HostTest fixture can be built.
 */
#include "tests/support/host_test.h"
TEST_F(HostTest, X) {}
