#pragma once

#include <chrono>
#include <string>

// What requests of all programs of this machine go by.
struct Internet {
  std::string authorities;  // certificates, as PEM text, that are trusted beside the system's
  std::chrono::milliseconds patience{30'000};  // with a server that says nothing
};
