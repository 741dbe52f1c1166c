/*
 * Keeps a text together with a map of runs, where each format holds from its key up to the next
 * key or the end of the text. A text that isn't empty needs a run at 0, on which the lookups rely.
 * splitAt makes a run begin at a given place, so that replace and change can work on whole runs.
 * Neighbouring runs may have equal formats.
 */
#include "platform/controls/rich_text.h"

namespace {

constexpr DWORD kEffects =
    CFM_BOLD | CFM_ITALIC | CFM_UNDERLINE | CFM_STRIKEOUT | CFM_PROTECTED | CFM_SUPERSCRIPT;
constexpr DWORD kAllMembers =
    kEffects | CFM_CHARSET | CFM_FACE | CFM_COLOR | CFM_SIZE | CFM_BACKCOLOR | CFM_COOKIE;

// Leaves in the mask what both have in common.
void agree(CHARFORMAT2W& format, const CHARFORMAT2W& other) {
  // The exclusive or leaves the effects that differ; their mask bits have the same values, so they
  // can be cleared directly.
  format.dwMask &= ~((format.dwEffects ^ other.dwEffects) & kEffects);
  if (format.yHeight != other.yHeight) format.dwMask &= ~CFM_SIZE;
  if (format.crTextColor != other.crTextColor) format.dwMask &= ~CFM_COLOR;
  if (format.bCharSet != other.bCharSet) format.dwMask &= ~CFM_CHARSET;
  if (format.crBackColor != other.crBackColor) format.dwMask &= ~CFM_BACKCOLOR;
  if (format.dwCookie != other.dwCookie) format.dwMask &= ~CFM_COOKIE;
  // Compared as views up to the null, so leftovers behind it don't count.
  if (std::wstring_view(format.szFaceName) != other.szFaceName) format.dwMask &= ~CFM_FACE;
}

}  // namespace

void applyFormat(CHARFORMAT2W& to, const CHARFORMAT2W& from) {
  const DWORD effects = from.dwMask & kEffects;
  // Takes over just the effects named in the mask: a mask of bold with no effects ends bold and
  // leaves italic alone.
  to.dwEffects = (to.dwEffects & ~effects) | (from.dwEffects & effects);
  if (from.dwMask & CFM_SIZE) to.yHeight = from.yHeight;
  if (from.dwMask & CFM_COLOR) to.crTextColor = from.crTextColor;
  if (from.dwMask & CFM_CHARSET) to.bCharSet = from.bCharSet;
  if (from.dwMask & CFM_BACKCOLOR) to.crBackColor = from.crBackColor;
  if (from.dwMask & CFM_COOKIE) to.dwCookie = from.dwCookie;
  if (from.dwMask & CFM_FACE) {
    to.bPitchAndFamily = from.bPitchAndFamily;
    std::copy(std::begin(from.szFaceName), std::end(from.szFaceName), to.szFaceName);
  }
  // A format that has been applied to counts as complete, whatever the mask of the other was.
  to.dwMask = kAllMembers;
}

RichText::Runs::iterator RichText::splitAt(std::size_t place) {
  // No run begins at the end of the text, where it would cover nothing.
  if (place >= size()) return runs_.end();
  const auto next = runs_.upper_bound(place);
  const auto run = std::prev(next);
  return run->first == place ? run : runs_.emplace_hint(next, place, run->second);
}

void RichText::replace(std::size_t from, std::size_t end, std::wstring_view with,
                       const CHARFORMAT2W& format) {
  RichText added;
  added.text_ = with;
  if (!with.empty()) added.runs_.emplace(0, format);
  replace(from, end, added);
}

void RichText::replace(std::size_t from, std::size_t end, const RichText& with) {
  // Runs that cross either border are cut there, so whole runs can be dropped and moved.
  splitAt(from);
  splitAt(end);
  Runs behind;
  // Runs behind the gap shift by the difference in length: with 2 to 5 replaced by one character,
  // the run at 5 moves to 3.
  for (auto run = runs_.lower_bound(end); run != runs_.end(); ++run)
    behind.emplace_hint(behind.end(), run->first - (end - from) + with.size(), run->second);
  runs_.erase(runs_.lower_bound(from), runs_.end());
  // An added run that equals the one before it is left out, so typing on in one format adds no
  // runs.
  for (const auto& [place, format] : with.runs_)
    if (runs_.empty() || !(runs_.rbegin()->second == format))
      runs_.emplace_hint(runs_.end(), from + place, format);
  // The moved keys begin at from + with.size(), past the added ones, so merge meets no duplicates.
  runs_.merge(behind);
  text_.replace(from, end - from, with.text_);
}

RichText RichText::part(std::size_t from, std::size_t end) const {
  RichText result;
  if (from >= end) return result;
  result.text_ = text_.substr(from, end - from);
  // The run that covers the start may begin before it, so it is entered at 0: with runs at 0 and
  // 4, the part from 2 to 6 has runs at 0 and 2.
  auto run = std::prev(runs_.upper_bound(from));
  result.runs_.emplace(0, run->second);
  for (++run; run != runs_.end() && run->first < end; ++run)
    result.runs_.emplace_hint(result.runs_.end(), run->first - from, run->second);
  return result;
}

const CHARFORMAT2W* RichText::formatBefore(std::size_t place) const {
  // lower_bound passes over a run that begins at the place itself, which belongs to the next
  // character.
  return place == 0 || runs_.empty() ? nullptr : &std::prev(runs_.lower_bound(place))->second;
}

void RichText::change(std::size_t from, std::size_t end, const CHARFORMAT2W& format) {
  // Inserting into a map leaves its iterators valid, so last survives the second split.
  const auto last = splitAt(end);
  for (auto run = splitAt(from); run != last; ++run) applyFormat(run->second, format);
}

CHARFORMAT2W RichText::commonFormat(std::size_t from, std::size_t end) const {
  // Needs a run at or before from, so the text mustn't be empty. The values stay those of the
  // first run; only the mask shrinks, and the loop ends early once it is 0.
  auto run = std::prev(runs_.upper_bound(from));
  CHARFORMAT2W format = run->second;
  format.dwMask = kAllMembers;
  for (++run; run != runs_.end() && run->first < end && format.dwMask; ++run) agree(format, run->second);
  return format;
}
