/*
 * Keeps a balance for each kind of thing taken and given back, and beside it a list for each
 * program of what belongs to that program. Taking with a callee tries own() first and changes the
 * balance only when no program has that callee; giving does the same with disown(). Comparisons
 * with an earlier state look at the balances alone.
 */
#include "platform/machine/ledger.h"

#include <algorithm>

#include "strings/format.h"

void Ledger::change(std::wstring_view kind, long by) {
  const auto [entry, added] = counts_.try_emplace(std::wstring(kind), 0);
  entry->second += by;
  // Keeps the rule that counts_ has no zeros: a kind taken once and given back once leaves no
  // entry behind.
  if (entry->second == 0) counts_.erase(entry);
}

void Ledger::change(const Counts& by, int times) {
  for (const auto& [kind, number] : by) change(kind, number * times);
}

Ledger::Counts Ledger::changesSince(const Counts& before) const {
  Ledger changes;
  // Adds the present and subtracts the past in an empty ledger. With a at 3 now, and a at 1 and b
  // at 2 before, a comes out as 2 and b as -2.
  changes.change(counts_, 1);
  changes.change(before, -1);
  return changes.counts_;
}

long Ledger::count(std::wstring_view kind) const {
  const auto found = counts_.find(kind);
  return found == counts_.end() ? 0 : found->second;
}

std::wstring Ledger::heldSince(const Counts& before) const {
  std::wstring held;
  const auto compare = [&](const std::wstring& kind) {
    const auto earlier = before.find(kind);
    const long by = count(kind) - (earlier == before.end() ? 0 : earlier->second);
    if (by != 0) held += text::format(L"%s%d %s", held.empty() ? L"" : L", ", by, kind);
  };
  for (const auto& [kind, number] : counts_) compare(kind);
  // Kinds that have gone back to zero are missing from counts_, so only the earlier state still
  // names them.
  for (const auto& [kind, number] : before)
    if (!counts_.contains(kind)) compare(kind);
  return held;
}

Ledger::Program* Ledger::programOf(const Callee& callee) {
  const auto found = std::find_if(programs_.begin(), programs_.end(), [&](const Program& program) {
    // An object may lie on the heap, outside the program's range, while its table of virtual
    // functions lies within it. Either is enough.
    return program.has(callee.address) || program.has(callee.code);
  });
  return found == programs_.end() ? nullptr : &*found;
}

bool Ledger::own(std::wstring_view kind, const Callee& callee) {
  Program* program = programOf(callee);
  if (program) program->held.emplace(callee.address, kind);
  return program != nullptr;
}

// It may have lost its own functions meanwhile, as objects do in their destructors.
bool Ledger::disown(std::wstring_view kind, const Callee& callee) {
  for (Program& program : programs_) {
    const auto [begin, end] = program.held.equal_range(callee.address);
    const auto found = std::find_if(begin, end, [&](const auto& held) { return held.second == kind; });
    if (found == end) continue;
    // Takes away one entry only, so what was owned twice has to be disowned twice.
    program.held.erase(found);
    return true;
  }
  return false;
}

std::wstring Ledger::Program::look() const {
  Ledger kinds;
  for (const auto& [address, kind] : held) kinds.take(kind);
  return kinds.heldSince({});
}
