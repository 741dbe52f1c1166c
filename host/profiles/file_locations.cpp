/*
 * Offers the file locations of a profile as a tree: a fixed heading for each place, with entries
 * below it for its folders or its one file. A heading's prepare() builds the entries from the
 * profile and its commit() joins them again into one value, while entries only hold and check
 * their text. The table kPlaces drives all of this, and also tells removeFileLocations() what to
 * take out of a profile. kxedUpdatePathEnv() reads the same list of support folders into the
 * host's search path.
 */
#include "host/profiles/file_locations.h"

#include <algorithm>

#include "afx/wnd.h"
#include "host/frame/menu_groups.h"
#include "host/host.h"
#include "host/kxcore/system.h"
#include "kxbase/status.h"
#include "kxcore/file_dialog.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "platform/machine/call_log.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "platform/machine/registry.h"

// A node owns its children, so one that is taken out of the array has to be deleted by whoever
// takes it.
FileLocationNode::~FileLocationNode() {
  for (FileLocationNode* child : children) delete child;
}

namespace {

constexpr wchar_t kSeparator = L';';  // between the folders of a list
constexpr const wchar_t *kGeneral = L"General", *kSupport = L"KSTX";

// What a heading is about.
struct Place {
  const wchar_t* label;
  const wchar_t* help;
  const wchar_t* section;  // of the profile; null for what nobody changes
  const wchar_t* key;
  bool isList;  // of folders; else it is one file
};

// Headings and entries keep references to these rows, which last as long as the program.
constexpr Place kPlaces[] = {
    {L"支持文件搜索路径", L"指定程序查找支持文件的文件夹。", kGeneral, kSupport, true},
    {L"快速新建的默认样板文件名", L"指定 QNEW 命令使用的样板文件。", kGeneral, L"QnewTemplate", false},
    {L"企业自定义文件", L"指定企业自定义文件的位置。", L"General Configuration", L"EnterpriseMenuFile",
     false},
    {L"应用程序文件夹", L"显示程序所在的文件夹。", nullptr, nullptr, false},
};

const wchar_t* shown(const wchar_t* text) { return Machine::current().modules.caption(text); }

// An entry below a heading.
class Entry : public FileLocationNode {
 public:
  Entry(const Place& place, KxString text) : place_(place), text_(std::move(text)) {}

  const wchar_t* label() const override { return text_; }
  void setLabel(const wchar_t* text) override { text_ = text; }
  int collapsedIcon() const override { return place_.isList ? 2 : 3; }
  int expandedIcon() const override { return collapsedIcon(); }
  // Without a section there is no value to write to, so the entry can't be edited.
  int flags() const override { return place_.section ? 0 : kReadOnly; }
  const wchar_t* helpText() const override { return nullptr; }
  // Nothing to do here, since the heading reads and writes the value for its entries.
  void prepare() override {}
  void commit() override {}
  bool isShared() const override { return false; }
  FileLocationNode* createChild() override { return nullptr; }

  // A folder must exist and be a single one: a separator in it would make two entries when the
  // list is next read. A file may also be left empty, which stands for none.
  bool validate(const wchar_t* entered) const override {
    const std::wstring path = entered;
    Files& files = Host::current().machine.files;
    const bool isThere = place_.isList ? path.find(kSeparator) == path.npos && files.isFolder(path)
                                       : path.empty() || files.isFile(path);
    if (!isThere)
      kxedAlert(
          text::format(place_.isList ? L"There is no folder \"%s\"." : L"There is no file \"%s\".", path)
              .c_str());
    return isThere;
  }

  bool browse(KxString& text, CWnd*) override {
    KxResBuf* chosen = nullptr;
    const int flags = place_.isList ? kFolderToChoose : 0;
    // On a cancelled dialog the text stays as it was, and there is no buffer to release.
    if (kxedGetFileNavDialog(shown(place_.label), text, L"*", L"FileLocation", flags, &chosen) != RTNORM)
      return false;
    text = chosen->text;
    kxutRelRb(chosen);
    return true;
  }

 private:
  const Place& place_;
  KxString text_;
};

class Heading : public FileLocationNode {
 public:
  explicit Heading(const Place& place) : place_(place) {}

  const wchar_t* label() const override { return shown(place_.label); }
  void setLabel(const wchar_t*) override {}
  int collapsedIcon() const override { return 0; }
  int expandedIcon() const override { return 1; }
  // Only the heading of a list can take further entries.
  int flags() const override { return kReadOnly | (place_.isList ? kContainer : 0); }
  const wchar_t* helpText() const override { return shown(place_.help); }
  bool isShared() const override { return false; }
  bool validate(const wchar_t*) const override { return false; }
  bool browse(KxString&, CWnd*) override { return false; }
  // The new entry isn't among the children yet. The caller has to add it there, or commit() won't
  // write it.
  FileLocationNode* createChild() override { return place_.isList ? new Entry(place_, L"") : nullptr; }

  // Can be called repeatedly: the former entries are deleted first, and with them edits that
  // weren't committed. A place without a section shows the folder of the host instead of a profile
  // value.
  void prepare() override {
    for (FileLocationNode* child : children) delete child;
    children.removeAll();
    KxString kept = place_.section ? L"" : Host::current().folder;
    if (place_.section) Host::current().system.profileValues.readString(place_.section, place_.key, kept);
    if (!place_.isList) {
      // A single file has its entry even when the value is empty, so that there is something to
      // edit.
      children.append(new Entry(place_, kept));
      return;
    }
    for (const KxString& folder : kxutSplitString(kept, kSeparator))
      if (!folder.isEmpty()) children.append(new Entry(place_, folder));
  }

  // Needs prepare() first, since a heading without children writes an empty value over the kept
  // one.
  void commit() override {
    if (!place_.section) return;
    std::wstring all;
    for (const FileLocationNode* child : children)
      if (*child->label()) all += (all.empty() ? L"" : std::wstring(1, kSeparator)) + child->label();
    Host::current().system.profileValues.writeString(place_.section, place_.key, all.c_str());
  }

 private:
  const Place& place_;
};

}  // namespace

// Takes the values out of the given key itself, so the caller passes a profile that it may change,
// as importProfile() does with the one it has just read.
void removeFileLocations(RegistryKey& profile) {
  for (const Place& place : kPlaces) {
    const auto section = place.section ? profile.keys.find(place.section) : profile.keys.end();
    if (section == profile.keys.end()) continue;
    // A missing value gives an empty handle, and one that isn't text gives no file name; both
    // leave the menu files alone.
    const auto removed = section->second.values.extract(place.key);
    const auto file = removed ? removed.mapped().text() : std::nullopt;
    if (file) profile.keys[kOtherMenuFiles].values.erase(*file);  // where the enterprise menus are too
  }
}

FileLocations::FileLocations() {
  for (const Place& place : kPlaces) {
    // The nodes are held by pointer, so the addresses put into the public array stay valid while
    // the vector grows.
    nodes_.push_back(std::make_unique<Heading>(place));
    all.append(nodes_.back().get());
  }
}

const KxArray<FileLocationNode*>& ProfileValues::fileLocations() {
  return Host::current().part<FileLocations>().all;
}

// Builds the search path anew from the current profile, so it has to be called again after that
// profile or its support folders change. Without a kept value the path ends up empty.
void kxedUpdatePathEnv() {
  Host& host = Host::current();
  host.machine.calls.add(L"kxedUpdatePathEnv");
  KxString kept;
  host.system.profileValues.readString(kGeneral, kSupport, kept);
  host.supportPath.clear();
  for (const KxString& folder : kxutSplitString(kept, kSeparator))
    if (!folder.isEmpty()) host.supportPath.emplace_back(folder.view());
}

void kxedRefreshFonts() { Machine::current().calls.add(L"kxedRefreshFonts"); }
