/*
 * Plays a random user in two drawings for up to 60 actions and checks both drawings after each
 * one. act() draws an action, which types its commands through run(), and where that makes a new
 * reference, addTexts() puts a loose text behind it for each of its attributes. unitsOf() reads
 * these groups back from the order of the entities, so that actions pick whole units and check()
 * can compare attribute with text. Commands and added texts are separate steps of the journal,
 * which goBackOrOn() undoes and redoes together.
 */
#include <algorithm>
#include <cmath>
#include <set>

#include "host/kxcore/selection.h"
#include "host/kxcore/system.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/references/reference_edit.h"
#include "kxcore/selection_sets.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "kxdb/entity_name.h"
#include "kxdb/field.h"
#include "kxdb/mtext.h"
#include "kxdb/summary_info.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/loaded/clipboard/clipboard_test.h"
#include "tests/support/random_numbers.h"
#include "win/files.h"

namespace {

constexpr double kNear = 1e-6;

// A user who makes blocks with attributes, in blocks and in other drawings. Each new attribute gets a loose
// text of the same letters in its place, which lies behind its reference. Whatever is done to both, they stay
// there, and stay alike.
class RandomBlocksTest : public ClipboardTest {
 protected:
  using Unit = std::vector<KxDbObjectId>;

  int below(int limit) { return static_cast<int>(random_() % static_cast<unsigned>(limit)); }
  // Seventeen digits bring a double back unchanged, so a computed point is typed without loss.
  static std::wstring typed(const KxGePoint3d& at) { return text::format(L"%.17g,%.17g", at.x, at.y); }
  std::wstring place() { return typed({below(4000) / 10.0, below(2900) / 10.0, 0}); }

  void run(const std::vector<std::wstring>& steps) {
    // The steps are handed to the user first, and type() with none of its own lets them run. The
    // log keeps one line for each call, to be printed when a check fails.
    for (const std::wstring& step : steps) {
      log_ += step + L"|";
      host.machine.user.does(step);
    }
    log_ += L"\n";
    type({});
  }

  static KxArray<KxDbObjectId> entitiesOf(KxDbObjectId block) {
    return KxDbObjectPointer<KxDbBlockTableRecord>(block)->entityIds();
  }
  static KxArray<KxDbObjectId> attributesOf(KxDbObjectId id) {
    const auto* reference = liveObject<KxDbBlockReference>(id);
    return reference ? reference->attributeIds() : KxArray<KxDbObjectId>();
  }

  // References with the texts behind them, and other objects.
  static std::vector<Unit> unitsOf(KxDbObjectId block) {
    std::vector<Unit> units;
    int texts = 0;
    // "texts" counts the loose texts still to come for the last reference. A reference with two
    // attributes, its two texts and a circle give the units {reference, text, text} and {circle}.
    // An object that came between them would be taken for a text, and check() would find that it
    // isn't alike.
    for (const KxDbObjectId& id : entitiesOf(block)) {
      if (texts-- > 0) {
        units.back().push_back(id);
        continue;
      }
      units.push_back({id});
      texts = attributesOf(id).length();
    }
    return units;
  }

  static void expectAlike(const KxDbText& line, const KxDbText& loose) {
    EXPECT_EQ(line.textString(), loose.textString());
    EXPECT_LE(line.position().distanceTo(loose.position()), kNear);
    EXPECT_NEAR(line.height(), loose.height(), kNear);
    // The cosine takes angles that differ by a full turn as equal.
    EXPECT_NEAR(std::cos(line.rotation() - loose.rotation()), 1, kNear);
    EXPECT_NEAR(line.normal().dotProduct(loose.normal()), 1, kNear);
  }
  static void expectAlike(const KxDbMText& lines, const KxDbMText& loose) {
    EXPECT_EQ(lines.contents(), loose.contents());
    EXPECT_LE(lines.location().distanceTo(loose.location()), kNear);
    EXPECT_NEAR(lines.textHeight(), loose.textHeight(), kNear);
    EXPECT_NEAR(lines.width(), loose.width(), kNear);
    EXPECT_EQ(lines.attachment(), loose.attachment());
    EXPECT_NEAR(lines.direction().dotProduct(loose.direction()), 1, kNear);
    EXPECT_NEAR(lines.normal().dotProduct(loose.normal()), 1, kNear);
  }
  static void expectAlike(const KxDbAttribute& attribute, KxDbObjectId loose) {
    const auto* lines = liveObject<KxDbMText>(loose);
    const auto* line = liveObject<KxDbText>(loose);
    ASSERT_EQ(attribute.isMTextAttribute(), lines != nullptr);
    if (lines) return expectAlike(*attribute.getMTextAttribute(), *lines);
    ASSERT_TRUE(line);
    expectAlike(static_cast<const KxDbText&>(attribute), *line);
  }

  void check(const KxDbDatabase& checked) {
    const KxDbObjectPointer<KxDbBlockTable> blocks(checked.symbolTableId(KxDbBlockTable::desc()));
    for (const KxDbObjectId& block : blocks->recordIds())
      for (const Unit& unit : unitsOf(block)) {
        const KxArray<KxDbObjectId> attributes = attributesOf(unit[0]);
        // A unit is short when texts are missing at the end of a block, and the loop below would
        // read past it.
        ASSERT_EQ(unit.size(), 1U + static_cast<std::size_t>(attributes.length()));
        for (int i = 0; i < attributes.length(); ++i)
          expectAlike(*liveObject<KxDbAttribute>(attributes[i]), unit[static_cast<std::size_t>(i) + 1]);
      }
  }

  // Where the block puts the point, and how high it makes letters there.
  static void expectInPlace(const KxDbAttribute& attribute, const KxDbAttributeDefinition& definition,
                            const KxGeMatrix3d& placed) {
    const KxGeVector3d along =
        KxGeMatrix3d::planeToWorld(definition.normal()) *
        KxGeVector3d{std::cos(definition.rotation()), std::sin(definition.rotation()), 0};
    // x and y are the directions along and across the letters after placing. The area they span,
    // divided by the length of x, is the height at right angles to the base line: scaled by 2 both
    // ways that is 4 / 2 = 2, and squeezed to half along the line only it is 0.5 / 0.5 = 1.
    const KxGeVector3d x = placed * along, y = placed * definition.normal().crossProduct(along);
    EXPECT_NEAR(attribute.height(), definition.height() * x.crossProduct(y).length() / x.length(), kNear);
    // A negative z means that the letters are mirrored as seen from above, and for a single line
    // only the height is checked then.
    if (x.crossProduct(y).z < 0 && !attribute.isMTextAttribute()) return;
    EXPECT_LE(attribute.position().distanceTo(placed * definition.position()), kNear);
  }

  // The newest object may be a reference with new attributes.
  void addTexts(const std::vector<std::wstring>& values = {}) {
    const KxDbObjectId id = newest();
    const KxArray<KxDbObjectId> attributes = attributesOf(id);
    if (attributes.isEmpty()) return;
    log_ += L"(texts)\n";
    const auto* reference = liveObject<KxDbBlockReference>(id);
    // Definitions and attributes are paired by their place in the block, so there must be as many
    // of one as of the other.
    std::vector<const KxDbAttributeDefinition*> definitions;
    for (const KxDbObjectId& part : entitiesOf(reference->blockTableRecord()))
      if (const auto* definition = liveObject<KxDbAttributeDefinition>(part))
        definitions.push_back(definition);
    ASSERT_EQ(definitions.size(), static_cast<std::size_t>(attributes.length()));
    Journal& journal = open().state().journal;
    // A step of its own, known by its label, so that goBackOrOn() can tell it from commands. The
    // checks inside the loop don't return, so a failed one still lets the step end.
    journal.beginStep(kTexts);
    for (std::size_t i = 0; i < definitions.size(); ++i) {
      const auto* attribute = liveObject<KxDbAttribute>(attributes[static_cast<int>(i)]);
      const bool isTyped = i < values.size() && !values[i].empty();
      EXPECT_EQ(attribute->textString(), isTyped ? KxString(values[i]) : definitions[i]->textString());
      if (definitions[i]->isMTextAttributeDefinition() && !isTyped) {
        EXPECT_EQ(attribute->getMTextAttribute()->contents(),
                  definitions[i]->getMTextAttributeDefinition()->contents());
      }
      if (const auto lines = attribute->getMTextAttribute(); lines && isTyped) {
        KxString plain;
        lines->text(plain);
        EXPECT_EQ(plain, values[i]);
      }
      expectInPlace(*attribute, *definitions[i], reference->blockTransform());
      // Appending lays the texts right behind the newest reference, in the order of its
      // attributes, and unitsOf() depends on both.
      const KxDbObjectPointer<KxDbBlockTableRecord> space(open().currentSpaceId(), KxDb::kForWrite);
      if (auto lines = attribute->getMTextAttribute()) {
        const KxDbObjectPointer<KxDbMText> loose(lines.release());
        space->appendKxDbEntity(loose.get());
      } else {
        const KxDbObjectPointer<KxDbText> loose(new KxDbText);
        space->appendKxDbEntity(loose.get());
        loose->setTextString(attribute->textString());
        loose->setTextStyle(attribute->textStyle());
        loose->setHeight(attribute->height());
        loose->setNormal(attribute->normal());
        loose->setRotation(attribute->rotation());
        loose->setPosition(attribute->position());
        loose->setAlignmentPoint(attribute->alignmentPoint());
      }
    }
    journal.endStep();
  }

  void choose(const std::vector<Unit>& units) {
    // Commands get these ids by the answer "previous", so the choice must be made before the run
    // that uses it.
    host.selection.previous.clear();
    for (const Unit& unit : units)
      host.selection.previous.insert(host.selection.previous.end(), unit.begin(), unit.end());
    // Whichever was picked first, they lie above each other as before.
    if (below(2)) std::reverse(host.selection.previous.begin(), host.selection.previous.end());
  }
  bool chooseSome() {
    std::vector<Unit> units = unitsOf(open().currentSpaceId());
    // About two thirds of the units stay, and at most the first eight of them. Units are kept or
    // dropped whole, so a reference isn't chosen without its texts.
    std::erase_if(units, [this](const Unit&) { return below(3) == 0; });
    if (units.size() > 8) units.resize(8);
    choose(units);
    return !units.empty();
  }

  std::wstring value() {
    // Backslashes, braces and semicolons can be format codes in multiline text, so these values
    // have to come through as plain letters.
    constexpr const wchar_t* kValues[] = {L"Oak",       L"D:\\Lamps {2}", L"\\Pwashable", L"a\\\\b }{",
                                          L"two words", L"\\H3x;high",    L"椅子"};
    return kValues[below(static_cast<int>(std::size(kValues)))];
  }

  // With a field, or with formats, a width and a side that an edit would give the lines.
  void editDefinition(KxDbObjectId id) {
    const KxDbObjectPointer<KxDbAttributeDefinition> definition(id, KxDb::kForWrite);
    const auto lines = definition->getMTextAttributeDefinition();
    const bool hasField = below(4) == 0;
    if (!hasField && (!lines || below(3) == 0)) return;
    Journal& journal = open().state().journal;
    journal.beginStep(L"DDEDIT");
    if (hasField) {
      auto* field = new KxDbField;
      // Title is set in both drawings before the first action, and has a backslash and braces in
      // it.
      field->setFieldCode(L"\\AcVar Title");
      field->evaluate();
      kxdbSetContentsWithFields(definition.get(), L"%<\\_FldIdx 0>%", {field});
      return journal.endStep();
    }
    lines->setContents(L"{\\H1.5x;Oak}\\Pwashable and long, {\\L0.5 m\\l}");
    lines->setWidth(below(2) * 12.0);
    lines->setAttachment(1 + below(9));
    // The edited lines are separate from the definition, which changes only when they are given
    // back.
    definition->setMTextAttributeDefinition(*lines);
    definition->updateMTextAttributeDefinition();
    journal.endStep();
  }

  void define() {
    Unit made;
    for (int i = 1 + below(2); i > 0; --i) {
      run({L"attdef", text::format(L"T%d", i), L"Which?", value(), below(2) ? L"Multiple" : L"Single",
           place(), text::format(L"%d", 2 + below(4))});
      editDefinition(newest());
      made.push_back(newest());
    }
    // The circle is what editReference() later picks the reference by.
    run({L"circle", place(), L"3"});
    made.push_back(newest());
    choose({made});
    if (below(3) == 0) run({L"rotate", L"previous", L"", place(), text::format(L"%d", below(360))});
    if (below(3) == 0) run({L"mirror", L"previous", L"", place(), place(), L"yes"});
    if (below(3) == 0) return paste(false);
    makeBlock();
  }

  void makeBlock() {
    run({L"block", text::format(L"B%d", ++blocks_), place(), L"previous", L""});
    addTexts();
  }

  void insert() {
    if (blocks_ == 0) return;
    const std::wstring name = text::format(L"B%d", 1 + below(blocks_));
    KxDbObjectId block;
    KxDbObjectPointer<KxDbBlockTable>(open().symbolTableId(KxDbBlockTable::desc()))->getIdAt(name, block);
    // Both drawings share one count of blocks, and an undone block keeps its number, so the name
    // may be unknown here.
    if (block.isNull()) return;
    std::vector<std::wstring> values, steps{L"insert", name, place()};
    // One answer for each definition, in the order of the block. An empty one accepts the default,
    // which addTexts() then expects.
    for (const KxDbObjectId& id : entitiesOf(block))
      if (liveObject<KxDbAttributeDefinition>(id)) values.push_back(below(2) ? value() : L"");
    steps.insert(steps.end(), values.begin(), values.end());
    run(steps);
    addTexts(values);
  }

  void change() {
    if (!chooseSome()) return;
    // All five are made up before one is chosen, so each call draws the numbers for all of them.
    // addTexts() isn't needed after these, since copied references bring their texts along.
    const std::vector<std::wstring> ways[] = {
        {L"move", L"previous", L"", place(), place()},
        {L"copy", L"previous", L"", place(), place()},
        {L"rotate", L"previous", L"", place(), text::format(L"%d", below(360))},
        {L"scale", L"previous", L"", place(), text::format(L"%g", (2 + below(5)) / 4.0)},
        {L"mirror", L"previous", L"", place(), place(), below(2) ? L"yes" : L"no"}};
    run(ways[below(static_cast<int>(std::size(ways)))]);
  }

  // Loose definitions become attributes where the paste stays a block.
  void paste(bool elsewhere) {
    run({L"copyclip", L"previous", L""});
    if (elsewhere) switchDrawing();
    std::vector<std::wstring> steps{below(2) ? L"pasteclip" : L"pasteblock"};
    if (below(2))
      steps.insert(steps.end(), {below(2) ? L"xscale" : L"scale", text::format(L"%g", (1 + below(8)) / 4.0)});
    if (below(2)) steps.insert(steps.end(), {L"rotate", text::format(L"%d", below(360))});
    steps.insert(steps.end(), {place(), L"!esc"});  // which leaves the proposed values
    run(steps);
    // Copied references have their texts behind them, so the newest object isn't a reference then,
    // and nothing is added twice.
    addTexts();
  }

  void editReference() {
    const std::vector<Unit> units = unitsOf(open().currentSpaceId());
    std::vector<const KxDbBlockReference*> references;
    for (const Unit& unit : units)
      if (const auto* reference = liveObject<KxDbBlockReference>(unit[0])) references.push_back(reference);
    if (references.empty()) return;
    const KxDbBlockReference& chosen =
        *references[static_cast<std::size_t>(below(static_cast<int>(references.size())))];
    for (const KxDbObjectId& part : entitiesOf(chosen.blockTableRecord())) {
      const auto* inside = liveObject<KxDbCircle>(part);
      if (!inside) continue;
      const KxGePoint3d on =
          chosen.blockTransform() * (inside->center() + KxGeVector3d{inside->radius(), 0, 0});
      run({L"-refedit", typed(on), L"ok", L"", below(2) ? L"yes" : L"no", L"!esc"});
      break;
    }
    if (!wasShown(L"is being edited")) return;
    if (below(2)) run({L"circle", place(), L"2"});
    if (below(2)) run({L"move", L"all", L"", place(), place()});
    if (below(2)) run({L"rotate", L"all", L"", place(), text::format(L"%d", below(360))});
    run({L"refclose", below(3) ? L"save" : L"discard", L"!click ok"});
  }
  bool wasShown(const wchar_t* text) { return shown().find(text, shownBefore_) != std::wstring::npos; }

  void switchDrawing() {
    at_ = 1 - at_;
    log_ += L"(other drawing)\n";
    host.documents.activate(documents_[at_]);
  }

  void saveAndReopen() {
    const std::wstring name = text::format(L"C:\\blocks%d.dwg", at_);
    DeleteFileW(name.c_str());
    run({L"saveas", name, L""});
    host.documents.close(*documents_[at_]);
    ASSERT_EQ(host.documents.openDocumentFile(name.c_str()), Kstx::eOk);
    // The old document is closed, so the array must hold the new one before check() goes through
    // it.
    documents_[at_] = host.documents.current();
  }

  // The step that adds texts belongs to the one before it, and all that is done to a reference is one.
  void goBackOrOn() {
    const wchar_t* way = below(2) ? L"u" : L"redo";
    const Journal& journal = open().state().journal;
    // After a step back, the next step to redo is the one just undone; after a step on, it is the
    // following one. In both cases a "(texts)" there has to go along. With an insert and its texts
    // done, "u" leaves the texts next in line, so it is typed again and takes the insert too.
    const auto isWithin = [&] {
      return referenceEditOf(open()) ||
             (journal.canRedo() && journal.steps()[journal.done()].label == kTexts);
    };
    do run({way});
    while (isWithin());
  }

  void editAttribute() {
    std::vector<Unit> units = unitsOf(open().currentSpaceId());
    std::erase_if(units, [](const Unit& unit) {
      // The size is tested first, since a unit of one object has no first attribute to look at.
      return unit.size() < 2 || !liveObject<KxDbAttribute>(attributesOf(unit[0])[0])->isMTextAttribute();
    });
    if (units.empty()) return;
    const Unit& unit = units[static_cast<std::size_t>(below(static_cast<int>(units.size())))];
    const KxDbObjectId id = attributesOf(unit[0])[0];
    const auto* attribute = liveObject<KxDbAttribute>(id);
    // The typed D:\P has to stay these four characters, though \P breaks a line in the format
    // codes of multiline text.
    const std::wstring expected = std::wstring(attribute->textString().view()) + L"D:\\P";
    KxGdsName name, set;
    kxdbGetGdsName(name, id);
    kxedSSAdd(&name, nullptr, set);
    kxedSSSetFirst(&set, nullptr);
    kxedSSFree(set);
    run({L"attipedit", L"!key ctrl+end", L"!type D:\\P", L"!key ctrl+enter"});
    EXPECT_EQ(attribute->textString(), expected);
    // The loose text follows in a step labelled like the added ones, so going back takes both
    // changes.
    Journal& journal = open().state().journal;
    journal.beginStep(kTexts);
    KxDbObjectPointer<KxDbMText>(unit[1], KxDb::kForWrite)
        ->setContents(attribute->getMTextAttribute()->contents());
    journal.endStep();
  }

  void act() {
    shownBefore_ = shown().size();
    // Above 80 objects, define(), insert(), paste() and change() are left out to stop the growth.
    // Making a block isn't, as it gathers the chosen units into one reference.
    const bool isFull = entitiesOf(open().currentSpaceId()).length() > 80;
    switch (below(16)) {
      case 0:
      case 1:
        return isFull ? void() : define();
      case 2:
      case 3:
        return isFull ? void() : insert();
      case 4:
        if (chooseSome()) makeBlock();
        return;
      case 5:
      case 6:
        if (!isFull && chooseSome()) paste(below(2));
        return;
      case 7:
        return editReference();
      case 8:
        return saveAndReopen();
      case 9:
      case 10:
        return goBackOrOn();
      case 11:
        return editAttribute();
      default:
        return isFull ? void() : change();
    }
  }

  static constexpr const wchar_t* kTexts = L"(texts)";
  RandomNumbers random_;
  std::array<Document*, 2> documents_ = {};
  std::size_t at_ = 0;
  int blocks_ = 0;
  std::size_t shownBefore_ = 0;
  std::wstring log_;
};

TEST_F(RandomBlocksTest, KeepTheirAttributesAndTheirOrder) {
  documents_ = {&drawing, &host.documents.create()};
  for (const Document* document : documents_) {
    KxDbSummaryInfo info;
    info.title = L"Oak\\Pine {2}";
    kxdbPutSummaryInfo(document->database.get(), info);
    // Without this, goBackOrOn() could take back the title that the fields show.
    document->database->state().journal.discard();
  }
  host.documents.activate(documents_[0]);
  host.system.ui.exchange.pictures = 0;  // they take most of the time
  // Stops at the first failure, so that the log ends with the action that led to it.
  for (int i = 0; i < 60 && !HasFailure(); ++i) {
    act();
    for (const Document* document : documents_) check(*document->database);
  }
  if (HasFailure()) std::cerr << text::toUtf8(log_);
}

}  // namespace
