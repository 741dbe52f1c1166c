/*
 * Tells of changed data links in a balloon and turns the user's choice into a macro for the
 * command line. showNotice remembers whether the balloon was about one link, and which; onLink
 * picks the macro for that link or for all of them. The macros are queued with request() rather
 * than sent from the click itself.
 */
#include "utility/tray/data_link_tray_item.h"

#include <unicode/uchar.h>

#include <algorithm>

#include "access/local_message.h"
#include "kxdb/data_link.h"
#include "kxdb/open.h"

namespace {

constexpr int kManage = 50000, kUpdateAll = 50001;
constexpr const wchar_t* kUpdateAllMacro = L"_.DATALINKUPDATE _U\n_K ";

constexpr MenuRow<CDataLinkTrayItem> kMenu[] = {
    {42947, L"Data Links...", kManage},
    {42948, L"Update All Data Links...", kUpdateAll},
};

bool isDataLink(const KxDbObjectId& id) {
  return id.objectClass() && id.objectClass()->isDerivedFrom(KxDbDataLink::desc());
}

// In any script, with the vowels and accents that are signs of their own.
bool isLetterOrDigit(wchar_t c) {
  // A wchar_t holds one UTF-16 unit, so a character beyond the first 65536 comes as two
  // surrogates, which are neither letters nor digits. A name with such a character has all links
  // updated.
  const auto sign = static_cast<UChar32>(c);
  return u_isalnum(sign) || (U_GET_GC_MASK(sign) & U_GC_M_MASK) != 0;
}

// The name comes with the drawing, from whoever made it, and is typed as if the user had typed it.
bool canBeTyped(std::wstring_view name) {
  constexpr std::wstring_view kOthers = L" _-.$\u30FB\u200C\u200D";  // the last join letters, or part them
  // "Parts-2" passes; "_Parts" fails on its first character and "A;B" on the semicolon. A line
  // break fails too, as it would end the answer early.
  return !name.empty() && isLetterOrDigit(name.front()) &&
         std::all_of(name.begin(), name.end(),
                     [&](wchar_t c) { return isLetterOrDigit(c) || kOthers.find(c) != kOthers.npos; });
}

// The link may have got another name since.
KxString nameNow(const KxDbObjectId& id, const KxString& earlier) {
  // An invalid id leaves only the earlier name to go by. An id that can't be opened as a data link
  // gives an empty name, on which onLink sends nothing.
  if (!id.isValid()) return earlier;
  const KxDbObjectPointer<KxDbDataLink> link(isDataLink(id) ? id : KxDbObjectId());
  return link ? link->name() : KxString();
}

}  // namespace

KxString updateMacroFor(const KxString& linkName) {
  return canBeTyped(linkName.view()) ? KxString().format(L"_.DATALINKUPDATE _U\n_D\n%s", linkName)
                                     : KxString(kUpdateAllMacro);
}

void CDataLinkTrayItem::initToolTip() {
  const KxString text = messageText(42947, L"Data Links...");
  // Cuts the menu text at its first dot, "Data Links..." to "Data Links"; without a dot find()
  // gives npos and the whole text stays.
  SetToolTipText(KxString(text.view().substr(0, text.view().find(L'.'))));
}

void CDataLinkTrayItem::showNotice(const KxArray<KxDbObjectId>& ids) {
  if (ids.isEmpty()) return;
  KxString linkText;
  if (ids.length() > 1) {
    linkText = messageText(45402, L"Update all tables using these data links");
    isSingle_ = false;
    linkName_ = L"";
    linkId_ = {};
  } else if (isDataLink(ids[0])) {
    const KxDbObjectPointer<KxDbDataLink> link(ids[0]);
    if (!link) return;
    linkText = messageText(45401, L"Update tables using the data link") + L": " + link->name().view();
    isSingle_ = true;
    linkName_ = link->name();
    linkId_ = ids[0];
  }
  showBalloon(
      messageText(42949, L"Data Link Has Changed"),
      messageText(45400, L"A data link has changed. And tables using this data link may need to be updated."),
      linkText, ids);
}

void CDataLinkTrayItem::showMenu(const POINT& at) {
  const int chosen = chooseFrom<CDataLinkTrayItem>(kMenu, *this, at);
  if (chosen == kManage) request([] { return sendTrayMacro(L"_.DATALINK"); });
  if (chosen != kUpdateAll) return;
  request([] { return sendTrayMacro(kUpdateAllMacro); });
  // With pending_ empty, a click on a balloon that is still open does nothing more.
  pending_.removeAll();
}

void CDataLinkTrayItem::forget(const KxDbDatabase* drawing) {
  CBaseTrayItem::forget(drawing);
  // An id must not outlive the database it points into.
  if (linkId_.database() == drawing) linkId_ = {};
}

void CDataLinkTrayItem::onLink() {
  if (pending_.isEmpty() || !isDataLink(pending_[0])) return;
  // Emptied before anything is queued, so a second click on the same balloon is ignored.
  pending_.removeAll();
  if (!isSingle_) {
    request([] { return sendTrayMacro(kUpdateAllMacro); });
    return;
  }
  // Id and name are copied, since another balloon may replace the members before the request runs.
  request([id = linkId_, name = linkName_] {
    const KxString current = nameNow(id, name);
    return !current.isEmpty() && sendTrayMacro(updateMacroFor(current));
  });
}
