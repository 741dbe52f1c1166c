/*
 * Runs text edits through an external program named by a system variable instead of the in-place
 * editor. Each program is a small shell script that gets the path of a file as its first argument
 * and reads, changes or deletes that file. A test installs a script, edits a text without any
 * steps and compares the contents of the text, and in one case the field codes, with what the
 * script did.
 */
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "tests/kxmd/text/editor/inplace_test.h"

#include <filesystem>

namespace {

namespace fs = std::filesystem;

// The user's editor is a script that does its work on the file at once.
class ExternalEdit : public InplaceTest {
 protected:
  ExternalEdit() {
    host.fieldEvaluators.byName[L"Say"] = [](std::wstring_view request, const KxDbField&) {
      return std::wstring(request);
    };
  }

  // The script must be executable before the variable names it. A second call with the same name
  // replaces the script, so a test can go through several programs one after the other.
  void useEditor(const wchar_t* name, const std::string& does) {
    host.machine.files.replace(name, "#!/bin/sh\n" + does + "\n");
    fs::permissions(host.machine.files.real(name), fs::perms::owner_all);
    host.variables.set(L"MTEXTED", std::wstring(name));
  }

  // The script does all the work, so the edit gets no steps. The folder for temporary files has to
  // be empty afterwards, also when the program failed, was missing or had deleted the file itself.
  std::wstring after(const wchar_t* before) {
    const KxDbObjectId id = addMText(before);
    edit(id, {});
    EXPECT_TRUE(host.machine.files.list(L"C:\\Temp").empty());
    return contentsOf(id);
  }
};

TEST_F(ExternalEdit, ChangesWhatTheProgramChanges) {
  host.variables.set(L"MTEXTEDENCODINGTYPE", short{1});
  const wchar_t* text = L"one \u5B57 \u00C4\\Ptwo \\{";
  useEditor(L"C:\\edit", "cat \"$1\" > /dev/null");
  EXPECT_EQ(after(text), text);
  useEditor(L"C:\\edit", "sed -i 's/one/1/' \"$1\"");
  EXPECT_EQ(after(text), L"1 \u5B57 \u00C4\\Ptwo \\{");
  // Both kinds of line end separate paragraphs, and the one at the very end adds none: a, CR LF,
  // b, LF becomes a\Pb.
  useEditor(L"C:\\edit", "printf 'a\\r\\nb\\n' > \"$1\"");
  EXPECT_EQ(after(text), L"a\\Pb");
  // Without a file to read back, the text keeps its contents, just as with a program that can't be
  // started.
  useEditor(L"C:\\edit", "rm \"$1\"");
  EXPECT_EQ(after(text), text);
  host.variables.set(L"MTEXTED", std::wstring(L"C:\\missing"));
  EXPECT_EQ(after(text), text);

  host.variables.set(L"MTEXTEDENCODINGTYPE", short{7});  // none that there is
  // The script appends an x and a zero character, and the zero must not get into the contents.
  useEditor(L"C:\\edit", "printf 'x\\000' >> \"$1\"");
  EXPECT_EQ(after(L"\u5B57"), L"\u5B57x");
}

TEST_F(ExternalEdit, LeavesATextThatWasEmptiedAsItWasAndSaysSo) {
  host.variables.set(L"MTEXTEDENCODINGTYPE", short{1});
  // A file that holds nothing but line ends, or a paragraph code without any text, counts as
  // emptied too. The shell's printf turns the doubled backslash of the last one into a single one.
  for (const char* written : {"", "\\n", "\\r\\n\\r\\n", "\\\\pxqc;"}) {
    useEditor(L"C:\\edit", std::string("printf '") + written + "' > \"$1\"");
    // The messages of all rounds pile up in one text, so the search starts behind those of earlier
    // rounds.
    const std::size_t before = shown().size();
    EXPECT_EQ(after(L"kept"), L"kept") << written;
    EXPECT_NE(shown().find(L"将保留原来的内容", before), std::wstring::npos) << written;
  }
}

// A program by the name of the first part would be another one.
TEST_F(ExternalEdit, StartsProgramsWithBlanksInTheirPath) {
  host.machine.files.makeFolder(L"C:\\Program Files");
  // This is the program that would start if the path were cut at its blank, and it would leave
  // "wrong" in the text.
  useEditor(L"C:\\Program", "printf wrong > \"$1\"");
  useEditor(L"C:\\Program Files\\edit", "printf right > \"$1\"");
  EXPECT_EQ(after(L""), L"right");
}

TEST_F(ExternalEdit, HasNothingToDoWithWhatIsPastedIntoACell) {
  edit(addMText(L"copied"), {L"!key ctrl+a", L"!key ctrl+c"});
  // Set after the copying, because that edit is done with keys in the in-place editor. If pasting
  // ran the program as well, the cell would hold "wrong".
  useEditor(L"C:\\edit", "printf wrong > \"$1\"");
  KxDbMText cell;
  cell.setTextStyle(drawing.database->textstyle());
  cell.setTextHeight(10);
  EXPECT_EQ(editor.pasteIntoMText(&cell), kTextEdited);
  EXPECT_EQ(cell.contents(), L"copied");
}

TEST_F(ExternalEdit, KeepsTheFieldsThatAreStillNamed) {
  const KxDbObjectId id = addMText(L"");
  {
    const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
    KxArray<KxDbField*> fields;
    for (const wchar_t* code : {L"\\Say one", L"\\Say two"}) {
      fields.append(new KxDbField);
      fields.last()->setFieldCode(code);
      fields.last()->evaluate();
    }
    text->setContents(L"%<\\_FldIdx 0>% or %<\\_FldIdx 1>%", fields);
  }
  host.variables.set(L"MTEXTEDENCODINGTYPE", short{1});
  // Each call goes on with the text that the call before has left, so the order of the three calls
  // matters. The shown text and the raw code are both compared, since a wrong field could hide
  // behind a right index.
  const auto expectAfter = [&](const char* program, const wchar_t* shown, const wchar_t* code) {
    useEditor(L"C:\\edit", program);
    edit(id, {});
    EXPECT_EQ(contentsOf(id), shown);
    KxDbObjectId field;
    KxDbObjectPointer<KxDbMText>(id)->getField(L"TEXT", field);
    EXPECT_EQ(kxdbGetTextFieldRawCode(KxDbObjectPointer<KxDbField>(field).get()), code);
  };
  expectAfter("cat \"$1\"> /dev/null", L"one or two", L"%<\\_FldIdx 0>% or %<\\_FldIdx 1>%");
  expectAfter("sed -i 's/ or / and /' \"$1\"", L"one and two", L"%<\\_FldIdx 0>% and %<\\_FldIdx 1>%");
  // Deletes the first field together with the blank behind it. The second field is the only one
  // left and moves from index 1 to 0, but still shows "two".
  expectAfter("sed -i 's/^%<.*0>% //' \"$1\"", L"and two", L"and %<\\_FldIdx 0>%");
}

}  // namespace
