/*
 * Checks the functions that join a folder and a name, split a path and find or replace an
 * extension, each against a table of cases. Backslashes, slashes and drive letters all count as
 * parts of a path.
 */
#include "kxcore/paths.h"

#include "tests/support/host_test.h"

namespace {

TEST(Paths, AreJoinedAndTakenApart) {
  // A separator is added where the folder doesn't end in one. A name that begins with a drive or a
  // slash replaces the folder.
  const struct {
    const wchar_t *folder, *name, *joined;
  } joined[] = {{L"C:\\work", L"a.ini", L"C:\\work\\a.ini"}, {L"C:\\", L"a.ini", L"C:\\a.ini"},
                {L"/work/", L"b/a.ini", L"/work/b/a.ini"},   {L"C:\\work", L"D:\\a.ini", L"D:\\a.ini"},
                {L"C:\\work", L"/a.ini", L"/a.ini"},         {L"", L"a.ini", L"a.ini"}};
  // The strings are used again from case to case, so a split without a folder has to empty what
  // the one before left.
  KxString path, folder, name;
  for (const auto& c : joined) {
    EXPECT_TRUE(kxutCombinePath(c.folder, c.name, path));
    EXPECT_STREQ(path, c.joined);
  }
  const struct {
    const wchar_t *path, *folder, *name;
  } split[] = {{L"C:\\work\\a.ini", L"C:\\work", L"a.ini"},
               {L"C:\\a.ini", L"C:\\", L"a.ini"},
               {L"/a.ini", L"/", L"a.ini"},
               {L"C:a.ini", L"C:", L"a.ini"},
               {L"a.ini", L"", L"a.ini"}};
  for (const auto& c : split) {
    kxutSplitPath(c.path, folder, name);
    EXPECT_STREQ(folder, c.folder);
    EXPECT_STREQ(name, c.name);
  }
}

TEST(Paths, HaveTheirExtensionBehindTheLastDotOfTheName) {
  // The dot in the folder v1.2 doesn't count: x has no extension, and renaming appends one.
  const struct {
    const wchar_t *path, *extension, *renamed;
  } cases[] = {{L"C:\\work\\plan.dwg", L".dwg", L"C:\\work\\plan.adt"},
               {L"plan.a", L".a", L"plan.adt"},
               {L"a.b.c", L".c", L"a.b.adt"},
               {L"C:\\v1.2\\x", L"", L"C:\\v1.2\\x.adt"}};
  for (const auto& c : cases) {
    KxString path = c.path;
    EXPECT_STREQ(kxutPathFindExtension(path), c.extension);
    kxutPathRenameExtension(path, L".adt");
    EXPECT_STREQ(path, c.renamed);
  }
}

}  // namespace
