/*
 * Moves the reading place over class names and struct marks, so that a list with more members than
 * today's classes read still fits. Values left over before a mark are skipped, and a class that is
 * absent moves the place no further than the next class name.
 */
#include "host/kxdb/file/record_filer.h"

// Passes over what a class had beyond today's members. One that isn't there leaves the place before the next.
void RecordFiler::readClass(const KxRxClass* owner) {
  while (!isAtEnd() && !std::holds_alternative<const KxRxClass*>(values_[next_])) ++next_;
  const auto start = values_.begin() + static_cast<std::ptrdiff_t>(next_);
  const auto found = findClass(start, values_.end(), owner);
  if (found != values_.end()) next_ = static_cast<std::size_t>(found - values_.begin()) + 1;
}

void RecordFiler::passOverSurplus() {
  // Structs within the surplus are skipped whole: while depth is above 0, their End marks don't
  // stop the loop, and the End of the struct being read does.
  for (int depth = 0; !isAtEnd() && (depth > 0 || hasMember()); ++next_)
    if (const auto* mark = std::get_if<KxDbStructMark>(&values_[next_]))
      depth += *mark == KxDbStructMark::Start ? 1 : -1;
}

void RecordFiler::readMark(KxDbStructMark mark) {
  if (mark == KxDbStructMark::End) passOverSurplus();
  KxDbStructMark found = mark;
  if (take(found) == Kstx::eOk && found != mark) status_ = Kstx::eFilerError;
}

bool RecordFiler::hasMember() {
  if (isAtEnd() || std::holds_alternative<const KxRxClass*>(values_[next_])) return false;
  const auto* mark = std::get_if<KxDbStructMark>(&values_[next_]);
  return !mark || *mark != KxDbStructMark::End;
}
