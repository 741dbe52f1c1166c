#include "host/kxcore/choice.h"
#include "host/kxcore/document_context.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/edit_services.h"
#include "kxcore/selection_sets.h"
#include "kxdb/database.h"
#include "kxdb/table.h"
#include "platform/machine/call_log.h"
#include "platform/machine/clipboard.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/registry.h"
#include "platform/machine/transcript.h"
#include "tests/support/command_test.h"

namespace {

class ObjectMenus : public CommandTest {
 protected:
  void chooseNewest() {
    KxArray<KxDbObjectId> ids;
    ids.append(newest());
    drawing.context.choice.select(ids);
  }
  // Chooses an entry by its text in the menu of the newest object, and goes on with other steps.
  std::wstring choose(const wchar_t* entry, std::initializer_list<const wchar_t*> steps = {}) {
    chooseNewest();
    host.machine.transcript.clear();
    type({L"!rpress 5 5", L"!rrelease 5 5", L"!esc"});
    const std::wstring menu = shown();
    const std::size_t text = menu.find(entry);
    if (text == menu.npos) return menu;
    const std::size_t line = menu.rfind(L'\n', text) + 1;
    const std::wstring click = L"!click " + std::to_wstring(std::wcstol(menu.c_str() + line, nullptr, 10));
    chooseNewest();
    host.machine.transcript.clear();
    user({L"!rpress 5 5", L"!rrelease 5 5", click.c_str()});
    type(steps);
    return shown();
  }
  std::string read(const wchar_t* file) {
    std::string contents;
    host.machine.files.read(file, contents);
    return contents;
  }
  std::size_t clipboardFormats() const { return host.machine.clipboard.contents.size(); }
};

TEST_F(ObjectMenus, FollowCopyAndKeepALink) {
  type({L"circle 50,50 5", L"hyperlink last", L"", L"http://a/b?c#d", L"Plan: a\\b"});
  EXPECT_NE(choose(L"打开 \"Plan: a\\b\"").find(L"Opens http://a/b?c#d"), std::wstring::npos);
  choose(L"复制超链接");
  EXPECT_EQ(clipboardFormats(), 1u);

  choose(L"添加到收藏夹", {L"!set 1152 C:\\User\\Favorites\\Plan- a-b.URL", L"!click ok"});
  EXPECT_EQ(read(L"C:\\User\\Favorites\\Plan- a-b.url"), "[InternetShortcut]\r\nURL=http://a/b?c\r\n");
  choose(L"添加到收藏夹", {L"!set 1152 C:\\plan.txt", L"!click ok"});
  EXPECT_NE(read(L"C:\\plan.txt.lnk").find("Path=http://a/b?c"), std::string::npos);
  choose(L"编辑超链接", {L"."});
  EXPECT_EQ(choose(L"超链接").find(L"超链接"), std::wstring::npos) << "it has none any more";
}

TEST_F(ObjectMenus, LeaveTheClipboardEmptyWhenALinkCantBeCopied) {
  type({L"circle 50,50 5", L"hyperlink last", L"", L"plan.dwg", L""});
  for (const wchar_t* step :
       {L"HlinkCreateFromString", L"CreateStreamOnHGlobal", L"OleSaveToStream", L"GetHGlobalFromStream"}) {
    host.machine.calls.setAnswer(step, -1);
    choose(L"复制超链接");
    EXPECT_EQ(clipboardFormats(), 0u) << step;
    EXPECT_FALSE(host.machine.clipboard.isOpen);
    host.machine.calls.setAnswer(step, 0);
    host.machine.calls.answer(step, 0);  // the last failure
  }
  choose(L"复制超链接");
  EXPECT_EQ(clipboardFormats(), 1u);
}

TEST_F(ObjectMenus, TakeAnyFolderOfFavourites) {
  type({L"circle 50,50 5", L"hyperlink last", L"", L"http://a", L"a/b:c*d?e\"f<g>h|i"});
  RegistryValue& folder = host.machine
                              .registry
                                  [L"HKEY_CURRENT_USER\\Software\\Microsoft\\Windows\\CurrentVersion\\"
                                   L"Explorer\\User Shell Folders"]
                              .values[L"Favorites"];
  const auto proposed = [&](const std::wstring& value, bool isTerminated) {
    folder = RegistryValue::ofText(value);
    if (!isTerminated) folder.bytes.resize(value.size() * sizeof(wchar_t));
    return choose(L"添加到收藏夹", {L"!click cancel"});
  };
  const std::wstring name = L"a-b-c-d-e-f-g-h-i";
  EXPECT_NE(proposed(L"C:\\", false).find(name), std::wstring::npos);
  EXPECT_NE(proposed(L"C:\\" + std::wstring(256, L'x'), false).find(L"\"" + name), std::wstring::npos);
  EXPECT_NE(proposed(std::wstring(1000, L'x'), true).find(L"\"" + name), std::wstring::npos);
  folder = RegistryValue::ofText(L"C:\\");
  choose(L"添加到收藏夹", {L"!click ok"});
  EXPECT_TRUE(host.machine.files.exists(L"C:\\" + name + L".url")) << "a page is no program's file";
}

TEST_F(ObjectMenus, ChangeATableInStepsOfU) {
  type({L"table 0,0", L"3", L"2"});
  const KxDbObjectId id = newest();
  const auto width = [&](int column) { return KxDbObjectPointer<KxDbTable>(id)->columnWidth(column); };
  KxDbObjectPointer<KxDbTable>(id, KxDb::kForWrite)->setColumnWidth(0, 100);
  KxDbObjectPointer<KxDbTable>(id, KxDb::kForWrite)->setAlignment(0, 0, 9);
  const std::wstring menu = choose(L"---");
  EXPECT_NE(menu.find(L"标准 (checked)"), std::wstring::npos) << text::toUtf8(menu);
  EXPECT_NE(menu.find(L"更新表格数据链接 (disabled)"), std::wstring::npos);

  choose(L"均匀调整列大小");
  EXPECT_DOUBLE_EQ(width(0), width(1));
  choose(L"删除所有特性替代");
  EXPECT_NE(KxDbObjectPointer<KxDbTable>(id)->alignment(0, 0), 9);
  type({L"u"});
  EXPECT_EQ(KxDbObjectPointer<KxDbTable>(id)->alignment(0, 0), 9);
  EXPECT_DOUBLE_EQ(width(0), width(1));
  type({L"u"});
  EXPECT_DOUBLE_EQ(width(0), 100);

  choose(L"保存为新表格样式");
  choose(L"Standard (1)");
  EXPECT_NE(KxDbObjectPointer<KxDbTable>(id)->tableStyle(), drawing.database->tablestyle());
  choose(L"设置为当前表格样式的表格");
  EXPECT_EQ(KxDbObjectPointer<KxDbTable>(id)->tableStyle(), drawing.database->tablestyle());
  choose(L"输出...", {L"C:\\out.csv", L""});
  EXPECT_EQ(read(L"C:\\out.csv"), ",\n,\n,\n");
}

TEST_F(ObjectMenus, KeepTheColourOfATablesIndicators) {
  type({L"table 0,0", L"3", L"2"});
  const auto kept = [&](const wchar_t* typed) {
    choose(L"表指示器颜色", {(std::wstring(L"!set 100 ") + typed).c_str(), L"!click ok"});
    const std::string& bytes =
        host.machine
            .registry[L"HKEY_CURRENT_USER\\Software\\Kestrix\\Profiles\\Default\\Dialogs\\AcTable:Table"]
            .values[L"IndicatorColor"]
            .bytes;
    std::vector<int> parts;
    for (const char part : bytes) parts.push_back(static_cast<unsigned char>(part));
    return parts;
  };
  EXPECT_EQ(kept(L"10,20,30"), (std::vector{10, 20, 30, 0}));
  EXPECT_EQ(kept(L"1"), (std::vector{255, 0, 0, 0})) << "an index stands for what it looks like";
}

}  // namespace
