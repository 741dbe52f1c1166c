/*
 * Keeps the fonts in two sorted tables, by font name and by list name, which share their entries.
 * The constructor fills them before there is a window, and OnCreate then copies the list names
 * into the box. Lookups go to the tables, not to the window.
 */
#include "text/view/font_box.h"

#include "text/model/text_style_list.h"

BEGIN_MESSAGE_MAP(CFontComboBox, CComboBox)
ON_MESSAGE(WM_CREATE, &CFontComboBox::OnCreate)
END_MESSAGE_MAP()

CFontComboBox::CFontComboBox() {
  const KxGiFontTable& fonts = *hostFontTable();
  for (int i = 0; i < fonts.count(); ++i)
    if (const KxGiFont& font = *fonts.at(i); !font.isHidden)
      addFontEntry({font.listName, font.fontName, font.charset, font.pitchAndFamily(), font.isShapeFile});
  // The styles come after the font table, so a typeface that is listed already is refused as a
  // duplicate. Family and pitch are packed into one number as Windows does it: family 2 and pitch
  // 2 give 34.
  for (const OpenTextStyle& style : collectMatchingTextStyles(L"*"))
    addFontEntry({style->typeface(), style->typeface(), style->charset(),
                  style->family() * 16 + style->pitch(), false});
}

LRESULT CFontComboBox::OnCreate(WPARAM, LPARAM) {
  // The combo box must have handled its creation itself before strings can be added.
  const LRESULT result = Default();
  for (const auto& [name, entry] : byListName_) AddString(name.c_str());
  SetCurSel(0);
  return result;
}

bool CFontComboBox::addFontEntry(KxFontEntry entry) {
  const std::wstring listName(entry.listName.view()), fontName(entry.fontName.view());
  // A name that is empty or taken in either table refuses the entry before anything is changed, so
  // both tables always hold the same fonts.
  if (listName.empty() || fontName.empty() || byFontName_.contains(fontName) ||
      byListName_.contains(listName))
    return false;
  const auto added = std::make_shared<const KxFontEntry>(std::move(entry));
  byFontName_[fontName] = byListName_[listName] = added;
  return true;
}

const KxFontEntry* CFontComboBox::findFontEntry(const Table& table, const KxString& name) {
  // In a sorted table the names that begin with the given one follow directly from here, so
  // looking at one is enough: "Ari" finds "Arial" before "Arial Black". Case counts. An empty name
  // would fit the first font and is refused.
  const auto found = table.lower_bound(name.view());
  return !name.isEmpty() && found != table.end() && found->first.starts_with(name.view())
             ? found->second.get()
             : nullptr;
}

const KxFontEntry* CFontComboBox::findByFontName(const KxString& name) const {
  return findFontEntry(byFontName_, name);
}
const KxFontEntry* CFontComboBox::findByListName(const KxString& name) const {
  return findFontEntry(byListName_, name);
}

const KxFontEntry* CFontComboBox::findExactly(const KxString& name) const {
  for (const Table* table : {&byFontName_, &byListName_})
    if (const auto found = table->find(name.view()); found != table->end()) return found->second.get();
  return nullptr;
}

bool CFontComboBox::hasFont(const KxString& name) const { return findExactly(name) != nullptr; }

void CFontComboBox::selectFontByName(const KxString& name) {
  const KxFontEntry* entry = findExactly(name);
  // The box shows list names, but the caller may have given a font name, so the entry translates
  // it. -1 clears the selection.
  SetCurSel(entry ? FindStringExact(-1, entry->listName) : -1);
}
