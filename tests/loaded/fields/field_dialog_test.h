#pragma once

#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/mtext.h"
#include "kxdb/services.h"
#include "kxdb/value.h"
#include "tests/support/command_test.h"

// Tests that make fields with the dialog of FIELD.
class FieldDialogTest : public CommandTest {
 protected:
  static constexpr const wchar_t* kOk = L"!click 40075";
  static constexpr const wchar_t* kCancel = L"!click 40076";

  // Opens the dialog at a category and a name, does the steps and leaves it with OK. Answers the placed text.
  std::wstring place(const wchar_t* category, const wchar_t* name,
                     std::initializer_list<const wchar_t*> steps = {}) {
    const std::wstring chosen = std::wstring(L"!set 40071 ") + category,
                       row = std::wstring(L"!set 40072 ") + name;
    user({L"field", chosen.c_str(), row.c_str()});
    user(steps);
    type({kOk, L"0,0"});
    return newestText();
  }

  // Opens the dialog for the field that the newest text shows.
  std::wstring edit(const std::vector<const wchar_t*>& steps) {
    user({L"ddedit", L"last", L"!key ctrl+a", L"!key ctrl+f"});
    for (const wchar_t* step : steps) user({step});
    type({kOk, L"!key ctrl+enter", L""});
    return newestText();
  }

  std::wstring newestText() const {
    const auto text = newest<KxDbMText>();
    return text ? std::wstring(text->contents().view()) : L"";
  }

  // A field with others inside it, which its code names by their numbers. It stays open.
  static KxDbObjectPointer<KxDbField> makeField(const std::wstring& code,
                                                std::vector<KxDbObjectPointer<KxDbField>> inner = {}) {
    KxDbObjectPointer<KxDbField> field(new KxDbField);
    field->postInDatabase(kxdbHostApplicationServices()->workingDatabase());
    KxArray<KxDbField*> children;
    for (const auto& child : inner) children.append(child.get());
    field->setFieldCode(code.c_str(), KxDbField::kFieldCode, &children);
    return field;
  }

  // Without the user.
  static KxDbObjectId addText(const std::wstring& contents, KxDbObjectPointer<KxDbField> field) {
    const KxDbDatabase& open = *kxdbHostApplicationServices()->workingDatabase();
    const KxDbObjectPointer<KxDbBlockTableRecord> space(open.currentSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbMText> text(new KxDbMText);
    space->appendKxDbEntity(text.get());
    text->setContents(contents.c_str(), {field.release()});
    return text->objectId();
  }

  static std::wstring sample(const wchar_t* picture) {
    return std::wstring(KxValue(KxDbImpDate(KxDbImpDate::kLocalTime)).format(picture).view());
  }

  // What a control showed last.
  std::wstring seen(int id) const {
    const std::wstring all = shown(), start = L"  " + std::to_wstring(id) + L": ";
    const std::size_t at = all.rfind(start);
    if (at == all.npos) return L"";
    const std::size_t from = at + start.size(), end = all.find(L'\n', from);
    std::wstring line = all.substr(from, end - from);
    if (line.size() > 1 && line.starts_with(L'"') && line.ends_with(L'"'))
      line = line.substr(1, line.size() - 2);
    return line;
  }
  std::wstring code() const { return seen(40073); }
};
