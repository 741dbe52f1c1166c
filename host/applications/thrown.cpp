/*
 * Turns the exception being handled into words for the user by throwing it again and catching it
 * by type.
 */
#include "host/applications/thrown.h"

#include <exception>

#include "host/kxbase/rx.h"
#include "strings/characters.h"

std::string describeThrown() {
  try {
    // With no current exception nothing is thrown, and the general answer below holds.
    if (const auto thrown = std::current_exception()) std::rethrow_exception(thrown);
  } catch (const std::exception& error) {
    return std::string("it throws an exception: ") + error.what();
  } catch (const HostAborted& aborted) {
    return "it gives up: " + text::toUtf8(aborted.text);
  } catch (...) {
  }
  return "it throws an exception";
}
