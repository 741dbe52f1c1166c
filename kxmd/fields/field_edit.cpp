/*
 * Keeps a rich edit control and its expression in step: fields stand in the control as their
 * values and in codeText as placeholders with their addresses. The characters of a field carry a
 * cookie that leads through marked_ to a child of rootNode, and syncCodeText reads the cookies to
 * rebuild runs_ and codeText. A change by the user passes OnProtected, which widens it to whole
 * fields, and then OnChanged, which also turns typed codes into fields. While isQuiet_ is set,
 * both handlers leave the text alone.
 */
#include "fields/field_edit.h"

#include <algorithm>
#include <limits>
#include <unordered_map>

#include "access/scoped_value.h"
#include "dialogs/rich_edit_runs.h"
#include "fields/field_code.h"
#include "fields/field_node.h"

namespace {

// Mark 0 is ordinary text; a higher one is the position in marked_, counted from 1. Ordinary text
// is protected as well, so that OnProtected hears of changes there too. The height is in twips:
// 200 are 10 points.
CHARFORMAT2W formatFor(DWORD mark) {
  CHARFORMAT2W format{.dwMask = CFM_SIZE | CFM_FACE | CFM_PROTECTED | CFM_BACKCOLOR | CFM_COOKIE,
                      .dwEffects = CFE_PROTECTED,
                      .yHeight = 200,
                      .crBackColor = mark ? 0xBEBEBEu : 0xFFFFFFu,
                      .dwCookie = mark};
  // Copies no terminator; the initialisation above has already zeroed the rest of the array.
  std::wstring_view(L"Courier New").copy(format.szFaceName, LF_FACESIZE);
  return format;
}

std::wstring_view between(std::wstring_view text, int start, int end) {
  return text.substr(static_cast<std::size_t>(start), static_cast<std::size_t>(end - start));
}

// A node without children has depth 1; one whose child has a child of its own has depth 3.
int depthOf(const FieldNode& node) {
  int deepest = 0;
  for (const auto& child : node.children) deepest = std::max(deepest, depthOf(*child));
  return deepest + 1;
}

}  // namespace

CFieldEditCtrl::~CFieldEditCtrl() = default;

CHARRANGE CFieldEditCtrl::selection() const {
  CHARRANGE selected;
  GetSel(selected);
  return selected;
}

std::wstring CFieldEditCtrl::shownText() const {
  CString text;
  // Positions in this string are used as positions in the control, so both must count a line break
  // as one character.
  GetTextRange(0, -1, text);
  return std::wstring(text);
}

KxString CFieldEditCtrl::valueOf(std::size_t child) const {
  const KxString value = rootNode->children[child]->field->getFieldCode(KxDbField::kEvaluatedText);
  // An empty value would leave no characters to carry the mark, and the next syncCodeText would
  // lose the field.
  return value.isEmpty() ? KxString(L"----") : value;
}

void CFieldEditCtrl::loadText() {
  const ScopedValue quiet(isQuiet_, true);
  CHARFORMAT2W plain = formatFor(0);
  SetDefaultCharFormat(plain);
  // A rich edit control sends EN_CHANGE and EN_PROTECTED only when they are asked for here.
  SetEventMask(ENM_CHANGE | ENM_PROTECTED);
  LimitText(std::numeric_limits<int>::max());
  SetWindowText(L"");
  marked_.clear();

  std::unordered_map<std::uint64_t, std::size_t> children;
  for (std::size_t i = 0; i < rootNode->children.size(); ++i)
    children[reinterpret_cast<std::uintptr_t>(rootNode->children[i]->field.get())] = i;
  // The view points into codeText, which must not change before the last append. isQuiet_ keeps
  // OnChanged from rebuilding it meanwhile.
  const std::wstring_view code = codeText.view();
  std::size_t done = 0;
  const auto append = [&](const KxString& text, std::optional<std::size_t> child) {
    SetSel(-1, -1);
    replaceSelected(text, child);
  };
  for (const FoundPlaceholder& found : findPlaceholders(code, CodePlaceholder::FieldAddress)) {
    const auto child = children.find(found.number);
    // done isn't moved here, so a placeholder without a matching child goes into the control as
    // ordinary text with the next piece.
    if (child == children.end()) continue;
    append(code.substr(done, found.start - done), std::nullopt);
    append(valueOf(child->second), child->second);
    done = found.end;
  }
  append(code.substr(done), std::nullopt);
  SetSel(-1, -1);
  // Otherwise the user could undo the loading itself.
  EmptyUndoBuffer();
  syncCodeText();
}

void CFieldEditCtrl::syncCodeText() {
  const std::wstring text = shownText();
  const int size = static_cast<int>(text.size());
  const CHARRANGE selected = selection();
  std::wstring code;
  runs_.clear();
  for (int at = 0; at < size;) {
    CHARFORMAT2W format;
    const int end = endOfRun(*this, at, size, format, CFM_COOKIE);
    // The cookie counts from 1: cookie 3 stands for marked_[2].
    if (format.dwCookie > 0) {
      runs_.push_back({at, end, marked_[format.dwCookie - 1]});
      code += placeholderOf(rootNode->children[runs_.back().child]->field.get());
    } else {
      code += between(text, at, end);
    }
    at = end;
  }
  SetSel(selected.cpMin, selected.cpMax);
  codeText = code;
}

std::size_t CFieldEditCtrl::firstRunFrom(int position) const {
  // Needs runs_ in order and without overlaps. With runs 2 to 5 and 8 to 9, position 4 gives 0,
  // position 5 gives 1 and position 9 gives 2, the size of the list.
  const auto run = std::upper_bound(runs_.begin(), runs_.end(), position,
                                    [](int at, const FieldRun& each) { return at < each.end; });
  return static_cast<std::size_t>(run - runs_.begin());
}

const CFieldEditCtrl::FieldRun* CFieldEditCtrl::findFieldRun(int position) const {
  const std::size_t run = firstRunFrom(position);
  // The run that was found may begin behind the position, which then lies in ordinary text.
  return run < runs_.size() && runs_[run].start <= position ? &runs_[run] : nullptr;
}

const CFieldEditCtrl::FieldRun* CFieldEditCtrl::selectedRun() const {
  const CHARRANGE selected = selection();
  return selected.cpMin < selected.cpMax ? findFieldRun(selected.cpMin) : nullptr;
}

// A caret within a field goes behind it.
void CFieldEditCtrl::selectWholeRuns() {
  const CHARRANGE selected = selection();
  const FieldRun *first = findFieldRun(selected.cpMin), *last = findFieldRun(selected.cpMax);
  const bool isCaret = selected.cpMin == selected.cpMax;
  // With a field from 4 to 9, a selection from 6 to 12 becomes 4 to 12, and one from 2 to 6
  // becomes 2 to 9. One from 2 to 4 stays, as it ends before the field. A caret at 6 goes to 9.
  const int end = last && last->start < selected.cpMax ? last->end : selected.cpMax;
  const int start = isCaret ? end : first ? first->start : selected.cpMin;
  if (start != selected.cpMin || end != selected.cpMax) SetSel(start, end);
}

void CFieldEditCtrl::replaceSelected(const KxString& text, std::optional<std::size_t> child) {
  const int start = selection().cpMin;
  ReplaceSel(text, TRUE);
  // ReplaceSel leaves the caret behind the new text, so the text is selected again to receive its
  // format.
  SetSel(start, selection().cpMax);
  // Each insertion gets a mark of its own, so two copies of one child side by side stay two runs.
  // Marks are kept until loadText clears them along with the undo buffer; cookies that an undo
  // brings back still find their child.
  if (child) marked_.push_back(*child);
  CHARFORMAT2W format = formatFor(child ? static_cast<DWORD>(marked_.size()) : 0);
  SetSelectionCharFormat(format);
}

void CFieldEditCtrl::showField(std::size_t child) {
  const ScopedValue quiet(isQuiet_, true);
  // Done here because OnProtected doesn't widen the selection while isQuiet_ is set.
  selectWholeRuns();
  replaceSelected(valueOf(child), child);
  syncCodeText();
}

void CFieldEditCtrl::convertSelectionToText() {
  CHARFORMAT2W plain = formatFor(0);
  // The characters of the value stay and lose just their cookie, so the sync takes them into
  // codeText as text. The child remains in the root node.
  SetSelectionCharFormat(plain);
  syncCodeText();
}

// --- changes by the user

BOOL CFieldEditCtrl::OnChanged() {
  if (isQuiet_) return TRUE;
  const ScopedValue quiet(isQuiet_, true);
  syncCodeText();
  // The conversion needs current runs, hence the sync before it; the new fields need their
  // placeholders in codeText, hence the one after it.
  if (convertTypedFieldCodes()) syncCodeText();
  return TRUE;
}

// Fields go as a whole, and what comes in their place or beside them is ordinary text.
BOOL CFieldEditCtrl::OnProtected(ENPROTECTED*, LRESULT* refuses) {
  *refuses = FALSE;
  if (isQuiet_) return TRUE;
  selectWholeRuns();
  CHARFORMAT2W plain = formatFor(0);
  // New characters take over the format at the selection. With the cookie of a field they would
  // count as a part of its run.
  SetSelectionCharFormat(plain);
  return TRUE;
}

std::unique_ptr<FieldNode> CFieldEditCtrl::makeTypedField(std::wstring_view text, int start, int end) const {
  auto node = std::make_unique<FieldNode>();
  std::wstring code;
  int done = start;
  for (std::size_t i = firstRunFrom(start); i < runs_.size() && runs_[i].end <= end; ++i) {
    code += between(text, done, runs_[i].start);
    // The new node gets a copy, because the root node keeps its own child. The placeholder must
    // therefore name the field of the copy.
    node->children.push_back(rootNode->children[runs_[i].child]->clone());
    code += placeholderOf(node->children.back()->field.get());
    done = runs_[i].end;
  }
  code += between(text, done, end);
  node->field->setEvaluationOption(evaluationOptionFor(code));
  node->field->setFieldCode(code);
  node->field->evaluate();
  return node;
}

// Looks for codes in ordinary text only: the value of a field may read like one. What has no value stays
// text.
bool CFieldEditCtrl::convertTypedFieldCodes() {
  constexpr wchar_t kNoText = 0xFFFC;
  constexpr int kDelimiter = 2, kDeepest = 50;
  std::wstring text = shownText();
  // Blanks the fields without changing the length, so that an index in the text still is a
  // position in the control.
  for (const FieldRun& run : runs_) std::fill(text.begin() + run.start, text.begin() + run.end, kNoText);
  bool isConverted = false;
  int start = 0, end = 0, from = 0;
  while (getPairIndexInCode(text, start, end, from)) {
    // Makes the end exclusive: a pair from 3 to 10 becomes 3 to 11, and the code within its
    // delimiters goes from 5 to 9.
    ++end;
    std::unique_ptr<FieldNode> node = makeTypedField(text, start + kDelimiter, end - kDelimiter);
    if (node->field->getFieldCode(KxDbField::kEvaluatedText).isEmpty() || depthOf(*node) > kDeepest) {
      // The search goes on behind a rejected pair, or it would find the same one again. After a
      // conversion from can stay, since the pair is blanked by then.
      from = end;
      continue;
    }
    rootNode->children.push_back(std::move(node));
    const std::size_t child = rootNode->children.size() - 1;
    SetSel(start, end);
    replaceSelected(valueOf(child), child);
    const int newEnd = selection().cpMax;
    text.replace(static_cast<std::size_t>(start), static_cast<std::size_t>(end - start),
                 static_cast<std::size_t>(newEnd - start), kNoText);
    const auto first = runs_.begin() + static_cast<std::ptrdiff_t>(firstRunFrom(start));
    const auto last = runs_.begin() + static_cast<std::ptrdiff_t>(firstRunFrom(end));
    // One run takes the place of those within the pair, and later ones move by the difference in
    // length. If a pair from 3 to 11 becomes a value that ends at 5, a run from 15 to 18 moves to
    // 9 to 12.
    auto next = runs_.insert(runs_.erase(first, last), {start, newEnd, child});
    for (++next; next != runs_.end(); ++next) {
      next->start += newEnd - end;
      next->end += newEnd - end;
    }
    isConverted = true;
  }
  if (isConverted) SetSel(-1, -1);
  return isConverted;
}
