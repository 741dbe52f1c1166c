/*
 * Tests the service through which a host's ribbon drives the text editor: it gives orders, such as
 * bold or columns, and asks for the state to show. The same list of orders is given without an
 * edit, where nothing may change, and then in each kind of edit, where each must return and leave
 * the editor able to close. Further tests check the effects of single orders on the finished text,
 * the choice of fonts and who gets the keys. Orders within an edit are given from the steps that
 * feed it, since the call that starts an edit returns only at its end.
 */
#include "text/commands/service/editor_service.h"
#include "host/frame/host_window.h"
#include "host/kxcore/documents.h"
#include "kxdb/dimension.h"
#include "kxdb/layer.h"
#include "kxdb/text.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/kxmd/text/editor/inplace_test.h"

namespace {

using Service = IKxTextEditorService;

class EditorService : public InplaceTest {
 protected:
  // Deletes the service after each test, so that the state given to it isn't carried into the next
  // one. The reference below must not be used after that.
  ~EditorService() override { deleteTextEditorService(); }

  Service& service = KxTextEditorService::instance();
};

// All orders, with the answers that end whatever they open.
const std::vector<std::function<void(Service&)>>& orders() {
  // Static, so that the lambdas below can use it without a capture and after this function has
  // returned.
  static const KxCmColor red = [] {
    KxCmColor color;
    color.setColorIndex(1);
    return color;
  }();
  // The order matters in places. Match format is turned on and off again, automatic capitals are
  // toggled twice, and undo follows changes so that redo has something to work on. Upper case
  // comes before lower case, which leaves a text of small letters as it was.
  static const std::vector<std::function<void(Service&)>> all{
      [](Service& s) { s.setInterfaceActive(true, true); },
      [](Service& s) { s.setInterfaceActive(false, true); },
      [](Service& s) { s.setTextStyle(KxDbObjectId()); },
      [](Service& s) { s.setAnnotative(true); },
      [](Service& s) { s.setTextHeight(7); },
      [](Service& s) { s.setMatchFormat(true); },
      [](Service& s) { s.setMatchFormat(false); },
      [](Service& s) { s.setBold(true); },
      [](Service& s) { s.setItalic(true); },
      [](Service& s) { s.toggleStack(); },
      [](Service& s) { s.toggleSuperscript(); },
      [](Service& s) { s.toggleSubscript(); },
      [](Service& s) { s.setFont(L"Kestrel Sans"); },
      [](Service& s) { s.setColor(red); },
      [](Service& s) { s.setLayer(L"0"); },
      [](Service& s) { s.setObliqueAngle(10); },
      [](Service& s) { s.setTracking(2); },
      [](Service& s) { s.setWidthFactor(2); },
      [](Service& s) { s.setParagraphAlignment(2); },
      [](Service& s) { s.toggleSpellCheck(); },
      [](Service& s) { s.toggleAutoCaps(); },
      [](Service& s) { s.toggleAutoCaps(); },
      [](Service& s) { s.toggleRuler(); },
      [](Service& s) { s.redo(); },
      [](Service& s) { s.editBackgroundMask(); },
      [](Service& s) { s.setAttachment(5); },
      [](Service& s) { s.setAttachment(10); },
      [](Service& s) { s.setListKind(2); },
      [](Service& s) { s.setListKind(0); },
      [](Service& s) { s.setLineSpacingPreset(1); },
      [](Service& s) { s.setLineSpacingPreset(6); },
      [](Service& s) { s.showParagraphDialog(); },
      [](Service& s) { s.clearLineSpacing(); },
      [](Service& s) { s.showParagraphDialogDirect(); },
      [](Service& s) { s.insertField(); },
      [](Service& s) { s.insertSymbol(25); },
      [](Service& s) { s.setCharsetIndex(3); },
      [](Service& s) { s.setCharsetIndex(14); },
      [](Service& s) { s.setUnderline(true); },
      [](Service& s) { s.setOverline(true); },
      [](Service& s) { s.setStrikethrough(true); },
      [](Service& s) { s.runCommand(4); },
      [](Service& s) { s.runCommand(15); },
      [](Service& s) { s.runCommand(16); },
      [](Service& s) { s.runCommand(17); },
      [](Service& s) { s.runCommand(18); },
      [](Service& s) { s.runCommand(20); },
      [](Service& s) { s.runCommand(26); },
      [](Service& s) { s.runCommand(27); },
      [](Service& s) { s.setColumns(1, 2); },
      [](Service& s) { s.setColumns(2, 0); },
      [](Service& s) { s.setColumns(3, 0); },
      [](Service& s) { s.setColumns(4, 0); },
      [](Service& s) { s.setColumns(5, 0); },
      [](Service& s) { s.insertSymbol(3); },
      [](Service& s) { s.undo(); },
      [](Service& s) { s.redo(); },
      [](Service& s) { s.runCommand(21); },
      [](Service& s) { s.runCommand(29); },
      [](Service& s) { s.runCommand(99); },
      [](Service& s) { s.toUpperCase(); },
      [](Service& s) { s.toLowerCase(); },
  };
  return all;
}

// Asks for the answers that don't compare as numbers. The results are dropped; what counts is that
// each question can be asked in whatever state the orders have left.
void ask(const Service& s) {
  KxDbObjectId style;
  s.getTextStyle(style);
  int count = 0;
  s.getRecentTextHeights(count);
  KxString layer;
  s.getLayer(layer);
  s.getTextHeightText();
  s.getFont();
  s.getFontNames();
  s.getColor();
  s.getListInfo();
  s.getLineSpacingFactor();
  s.getCharsetIndex();
}

// The answers that are no more than a number.
std::vector<double> answers(const Service& s) {
  // Thus a single call puts every question of both functions.
  ask(s);
  return {double(s.isTextAnnotative()),
          double(s.isMatchFormatOn()),
          double(s.isBold()),
          double(s.canBold()),
          double(s.isItalic()),
          double(s.canItalic()),
          double(s.isStrikethrough()),
          double(s.isUnderline()),
          double(s.isOverline()),
          double(s.canStack()),
          double(s.isStackSelected()),
          double(s.canSuperSubscript()),
          double(s.isSuperscript()),
          double(s.isSubscript()),
          double(s.isNumberingAllowed()),
          double(s.isAutoListOn()),
          double(s.canFormatParagraphs()),
          double(s.canAlignParagraphs()),
          double(s.getParagraphAlignment()),
          double(s.getColumnType()),
          double(s.getStaticColumnCount()),
          double(s.hasColumns()),
          double(s.isSpellCheckOn()),
          double(s.isEditorSizeFree()),
          double(s.isToolbarShown()),
          double(s.isAutoCapsOn()),
          double(s.isRulerShown()),
          double(s.isNotTableCell()),
          double(s.canUndo()),
          double(s.canRedo()),
          double(s.hasSelection()),
          s.getObliqueAngle()};
}

TEST_F(EditorService, HasFixedAnswersWithoutAnEdit) {
  // The first call serves only to find the length, so the list of zeros keeps up when an answer is
  // added.
  const std::vector<double> nothing(answers(service).size(), 0);
  EXPECT_EQ(answers(service), nothing);
  for (const auto& order : orders()) order(service);
  service.closeEditor();
  service.setColumns(1, 3);
  service.undo();
  // Asked again after all orders, to show that none of them left a trace for a ribbon to display.
  EXPECT_EQ(answers(service), nothing);
  // These aren't zero without an edit, which is why they are missing from answers and are checked
  // one by one.
  EXPECT_TRUE(service.canUnderline() && service.canOverline() && service.canStrikethrough());
  EXPECT_EQ(service.getTracking() + service.getWidthFactor(), 2);
  EXPECT_EQ(service.getAttachment(), 1);
  EXPECT_EQ(service.getDynamicColumnHeightMode(), -1);
  EXPECT_EQ(service.getTextHeightText(), L"");
  // The list toggles the ruler once, and that reaches the option even without an edit. The toggle
  // below puts it back.
  EXPECT_TRUE(editor.options.hideRuler) << "an option of the editor's";
  service.toggleRuler();
  service.setChanged(true);
  EXPECT_TRUE(service.isChanged());
}

// In each kind of edit, where some of them have nothing to do.
TEST_F(EditorService, AllOrdersCanBeGivenInEveryEdit) {
  // Runs one edit and gives it all orders. The variable next is 0 until everything has been
  // selected, then one more than the index of the order to come: at 1 the first order is given,
  // and after the last it is the number of orders plus 1, which is also what the check at the end
  // expects.
  const auto editAll = [&](const std::function<int()>& edits) {
    std::size_t next = 0;
    int escapes = 0;
    host.machine.user.more = [&]() -> std::optional<std::wstring> {
      // The limit keeps a dialog that won't close from holding up the test for ever. The feed then
      // stops early, and next falls short of its expected value.
      if (!editor.session() || escapes > 200) return std::nullopt;
      // An order may have opened a dialog, so this is looked at before the next order. Each Esc
      // closes what is open, and the following order waits until no dialog is left.
      if (editor.session()->openDialogs > 0 || next == 0) {
        ++escapes;
        if (next == 0) next = 1;
        return editor.session()->openDialogs > 0 ? L"!esc" : L"!key ctrl+a";
      }
      // The comma operator closes the editor first and then yields nullopt, which ends the feed.
      if (next > orders().size()) return service.closeEditor(), std::nullopt;
      orders()[next++ - 1](service);
      ask(service);
      // A step without input, so that the edit goes on and asks for the next one.
      return L"!wait 0";
    };
    edits();
    EXPECT_EQ(next, orders().size() + 1);
    EXPECT_EQ(editor.session(), nullptr);
    host.machine.user.more = nullptr;
  };
  const KxDbObjectId id = addMText(L"one 1/2");
  editAll([&] {
    // The text stays open for writing as long as the edit runs, since the editor works on the
    // object itself.
    const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
    return editor.editMText(text.get(), true, false, false);
  });
  // This text is never added to the drawing, so the orders also meet one that has no place in a
  // database.
  KxDbMText cell;
  cell.setContents(L"one 1/2");
  editAll([&] { return editor.editMText(&cell, true, true, false); });
  // A line of text has no more than its characters.
  KxDbText line;
  line.setTextString(L"one 1/2");
  line.setHeight(3);
  editAll([&] { return editor.editText(&line, nullptr, true, 0); });
  // The orders have asked for a height of 7, fonts, colors and symbols, and yet the line must come
  // out as it went in.
  EXPECT_EQ(line.textString(), L"one 1/2");
  EXPECT_EQ(line.height(), 3);
  type({L"dimaligned", L"10,10", L"110,10", L"60,40"});
  // The command line has just made this dimension. It is fetched open for writing, as the text
  // above was.
  const auto dimension = newest<KxDbDimension>(KxDb::kForWrite);
  editAll([&] { return editor.editDimensionText(dimension.get(), false); });
}

TEST_F(EditorService, DrivesTheEdit) {
  const KxDbObjectId id = addMText(L"{\\fKestrel Sans|b0|i0|c0|p34;one two}");
  KxDbObjectPointer<KxDbMText>(id, KxDb::kForWrite)->setWidth(200);
  {
    // In a block of its own, so that the layer table is closed again before the edit looks for the
    // layer.
    const KxDbObjectPointer<KxDbLayerTable> layers(drawing.database->symbolTableId(KxDbLayerTable::desc()),
                                                   KxDb::kForWrite);
    const KxDbObjectPointer<KxDbLayerTableRecord> layer(new KxDbLayerTableRecord);
    layer->setName(L"Notes");
    layers->add(layer.get());
  }
  // Wraps a plain function as a step of an edit. The inner lambda copies use, because the
  // parameter refers to a temporary that is gone when the step runs.
  const auto step = [&](const std::function<void()>& use) { return [=](InplaceSession&) { use(); }; };
  edit(id, {step([&] {
              EXPECT_TRUE(service.isChanged());
              service.setColumns(1, 3);
              EXPECT_EQ(service.getStaticColumnCount(), 3);
              service.setColumns(1, 0);
              EXPECT_EQ(service.getColumnType(), KxDbMText::kStaticColumns) << "none of the dynamic ones";
              service.setColumns(2, 1);
              EXPECT_EQ(service.getDynamicColumnHeightMode(), 1);
              // Takes the columns away again, so that the contents compared at the end are free of
              // them.
              service.setColumns(0, 0);
              // An unknown layer must be passed over without disturbing the edit. The next order
              // names one that exists, and that one ends up on the text.
              service.setLayer(L"none such");
              service.setLayer(L"Notes");
              service.setAttachment(9);
              service.setLineSpacingPreset(3);
              // Attachments run from 1 to 9, so 10 must leave the 9 in place.
              service.setAttachment(10);
              EXPECT_EQ(service.getAttachment(), 9);
              EXPECT_EQ(service.getLineSpacingFactor(), 2.5);
              // Preset 3 has given a factor of 2.5. This one must leave it alone, as the sm2.5 in
              // the final contents shows.
              service.setLineSpacingPreset(6);
              EXPECT_FALSE(service.hasSelection());
              EXPECT_EQ(service.getFont().name, L"Kestrel Sans");
              EXPECT_TRUE(service.getFont().isTypeface && service.canBold());
              // Set to false here so that the next step can see it turn true again, for which
              // selecting the text is enough.
              service.setChanged(false);
            }),
            L"!key ctrl+a", step([&] {
              EXPECT_TRUE(service.isChanged());
              service.setBold(true);
              service.setUnderline(true);
              // Takes back the underline alone. Bold was a step of its own and stays, which is the
              // b1 in the final contents.
              service.undo();
              EXPECT_TRUE(service.isBold() && !service.isUnderline() && service.canRedo());
              service.setCharsetIndex(1);
              EXPECT_EQ(service.getCharsetIndex(), 1);
              // Undoes the character set, so the contents end with c0 as they began.
              service.undo();
              service.closeEditor();
            })});
  const KxDbObjectPointer<KxDbMText> text(id);
  EXPECT_EQ(text->attachment(), 9);
  EXPECT_EQ(text->contents(), L"\\pxsm2.5;{\\fKestrel Sans|b1|i0|c0|p34;one two}");
  EXPECT_EQ(KxDbObjectPointer<KxDbLayerTableRecord>(text->layerId())->getName(), L"Notes");
}

TEST_F(EditorService, TellsAFontFromThoseThatBeginWithItsName) {
  const auto step = [&](const std::function<void()>& use) { return [=](InplaceSession&) { use(); }; };
  // The keys select a, move on and select b, so the font is given to b alone. The font of a has
  // the same beginning but a second file after the comma. The result must be plain txt.shx for b,
  // not a copy of its neighbor's pair.
  EXPECT_EQ(after(L"{\\Ftxt.shx,hztxt.shx;a}{\\fISOCPEUR|b0|i0|c0|p34;b}",
                  {L"!key shift+right", L"!key right", L"!key shift+right", step([&] {
                     service.setFont(L"txt");
                     EXPECT_EQ(service.getFont().name, L"txt");
                   })}),
            L"{\\Ftxt.shx,hztxt.shx|c0;a\\Ftxt.shx|c0;b}");
}

// Keys are for a box of the ribbon's while that says so.
TEST_F(EditorService, ClaimsKeysForTheHost) {
  // The status bar's window stands in for a box of the ribbon; all that matters is that it isn't
  // the editor's.
  const HWND box = host.statusBar.handle();
  const auto claim = [&](bool on, bool both) {
    // Captures by value, as the step runs after claim has returned.
    return [=, this](InplaceSession&) {
      service.setInterfaceActive(on, both);
      SetFocus(box);
    };
  };
  // While claimed, x goes to the box. Releasing with both false isn't enough, so y is lost to the
  // text too. Only the last call gives the keys back, and a lands at the start, before b.
  EXPECT_EQ(after(L"b", {claim(true, false), L"!type x", claim(false, false), L"!type y", claim(false, true),
                         L"!type a"}),
            L"ab");
}

}  // namespace
