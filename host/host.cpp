#include "host/host.h"

#include <cstdio>
#include <cstdlib>

namespace {
Host* currentHost = nullptr;
}

Host::Host() { currentHost = this; }
Host::~Host() { currentHost = nullptr; }

Host* Host::find() { return currentHost; }

Host& Host::current() {
  if (!currentHost) {
    std::fputs("there is no host yet\n", stderr);
    std::abort();
  }
  return *currentHost;
}
