/*
 * Draws lines, circles, an arc, a hatch, block references and the dimensions and leaders that hang
 * on them, then moves, stretches, copies, edits in place and reopens them at random. now_ has one
 * thing for each entity, in drawing order, with its points, text and hooks. A step changes now_ as
 * it foretells, lists in a Known what it is sure of and calls check(), which compares that, puts
 * what the drawing shows into now_ and tests it against the geometry. Undo and redo are held
 * against whole copies of now_. At the end everything goes to a layout and to another drawing.
 */
#include "host/kxcore/choice.h"
#include "host/kxcore/document_context.h"
#include "host/kxcore/selection.h"
#include "host/kxcore/variables.h"
#include "host/kxgi/entity_boxes.h"
#include "host/view/pick_window.h"
#include "kxdb/arc.h"
#include "kxdb/hatch.h"
#include "kxdb/mtext.h"
#include "tests/loaded/associativity/dimension_test.h"
#include "tests/loaded/associativity/measuring_things.h"
#include "tests/loaded/associativity/shown_parts.h"
#include "tests/loaded/associativity/typed_angles.h"
#include "tests/support/random_numbers.h"

namespace {

using namespace measuring_things;

class RandomKinds : public DimensionTest {
 protected:
  int below(int limit) { return static_cast<int>(random_() % static_cast<unsigned>(limit)); }
  double between(double from, double to) { return from + (to - from) * below(1000000) / 1000000; }
  KxGePoint3d place() { return {between(-50, 450), between(-50, 350), 0}; }
  // Seventeen digits give back the same double when read, so a point typed on an end lies exactly
  // on it.
  static std::wstring at(double x, double y) { return text::format(L"%.17g,%.17g", x, y); }

  void run(const std::wstring& steps) {
    log_ += steps + L"\n";
    typeSteps(steps);
  }

  const KxDbEntity& entity(int thing) const { return *liveObject<KxDbEntity>(entities()[first_ + thing]); }
  static bool isHatch(const KxDbEntity& entity) { return entity.isKindOf(KxDbHatch::desc()); }
  static bool isReference(const KxDbEntity& entity) { return entity.isKindOf(KxDbBlockReference::desc()); }
  static bool isNote(const KxDbEntity& entity) { return entity.isKindOf(KxDbMText::desc()); }

  static std::vector<ShownPart> partsOf(const KxDbEntity& entity, const MovedParts* moved = nullptr) {
    std::vector<ShownPart> parts;
    if (isReference(entity)) addShownParts(entity.objectId(), {}, moved, parts);
    return parts;
  }

  // What a hook's point counts: for a reference the places of its parts, for a hatch the two
  // corners of its box, for the rest the stretch points.
  static Points pointsOf(const KxDbEntity& entity, const MovedParts* moved = nullptr) {
    Points shown;
    for (const ShownPart& part : partsOf(entity, moved)) shown.push_back(part.at);
    if (!shown.empty()) return shown;
    if (isHatch(entity)) {
      const Box box = EntityBoxes::of(entity.objectId());
      return {box.least, box.most};
    }
    const KxArray<KxGePoint3d> points = entity.getStretchPoints();
    return {points.begin(), points.end()};
  }
  static std::optional<KxGePoint3d> textOf(const KxDbEntity& entity) {
    const auto* dimension = liveObject<KxDbDimension>(entity.objectId());
    if (!dimension || dimension->isUsingDefaultTextPosition()) return std::nullopt;
    return dimension->textPosition();
  }
  KxGePoint3d placeOf(const Hook& hook) const {
    const KxDbEntity& thing = entity(hook.thing);
    // The centre is -1 and has to be set apart before the index is used. An arc gives its own
    // centre; for anything else it is the first point.
    if (hook.point != kCentre) return pointsOf(thing)[static_cast<std::size_t>(hook.point)];
    const auto* arc = liveObject<KxDbArc>(thing.objectId());
    return arc ? arc->center() : pointsOf(thing)[0];
  }

  // What is hooked has to be a reference or a circle. In a reference the point is the index of a
  // part, whose radius is taken.
  double radiusOf(const Hook& hook) const {
    const KxDbEntity& thing = entity(hook.thing);
    if (isReference(thing)) return partsOf(thing)[static_cast<std::size_t>(hook.point)].radius;
    return liveObject<KxDbCircle>(thing.objectId())->radius();
  }

  // The variables and angles_ have to agree, because turn() and direction() write angles by
  // angles_ and the commands read them by the variables.
  void setAngles(const TypedAngles& angles) {
    angles_ = angles;
    log_ +=
        text::format(L"units %d, from %g, clockwise %d\n", angles_.units, angles_.base, angles_.isClockwise);
    host.variables.set(L"AUNITS", angles_.units);
    host.variables.set(L"ANGBASE", angles_.base);
    host.variables.set(L"ANGDIR", static_cast<short>(angles_.isClockwise));
  }
  // As somebody types it who has just given another point.
  std::wstring next(const KxGePoint3d& from, const KxGePoint3d& to) {
    // Half the time the point as it is, else distance and angle: from 0,0 to 3,4 the distance is 5
    // and the angle 0.927 radians, which is then written in one of two ways.
    if (below(2)) return written(to);
    const KxGeVector3d way = to - from;
    const double angle = std::atan2(way.y, way.x);
    return text::format(L"@%.17g<%s", way.length(),
                        below(2) ? TypedAngles::bearing(angle) : angles_.direction(angle));
  }

  void add(const std::wstring& steps, std::map<int, Hook> hooks) {
    run(steps);
    take(std::move(hooks));
  }
  // The first entity without a thing is taken, so this must be called once for each entity made,
  // in order. Hooks promise an association, save for a hatch, for which associationOf() has to
  // find none.
  void take(std::map<int, Hook> hooks) {
    const KxDbEntity& made = entity(static_cast<int>(now_.size()));
    now_.push_back({pointsOf(made), textOf(made), std::move(hooks), KxGeVector3d::kXAxis, isHatch(made)});
    const KxDbDimAssoc* association = associationOf(made);
    ASSERT_EQ(association != nullptr, !now_.back().hooks.empty() && !isHatch(made)) << text::toUtf8(log_);
  }

  // Blocks within each other and another drawing, with what hangs on them.
  void drawReferences() {
    const int bolt = static_cast<int>(now_.size()), part = bolt + 1, attached = bolt + 2;
    add(L"circle 400,280 5|block|bolt|400,280|last|", {});
    run(L"line 340,250 390,262||circle 350,300 7|dimaligned 340,250 390,262 360,240|insert|bolt|380,300");
    // Line, circle, dimension and inserted bolt have no things of their own. All entities from
    // index "part" on go into the block, and its one reference then takes that index.
    const KxArray<KxDbObjectId> all = entities();
    host.selection.previous.assign(all.begin() + part, all.end());
    add(L"block|part|340,250|previous|", {});
    add(L"xattach|attached||300,100", {});
    // Points 1 and 2 of "part" are the ends of its line, 3 is the centre of its circle and 5 that
    // of the bolt within it. "attached" stands at 300,100, so its line from 0,0 to 60,10 ends at
    // 360,110, which is its point 2.
    add(L"dimaligned 340,250 380,300 330,280", {{0, {part, 1}}, {1, {part, 5}}});
    add(L"dimlinear 360,110 390,262 h 380,220", {{0, {attached, 2}}, {1, {part, 2}}});
    add(L"dimradius 357,300 370,330", {{1, {part, 3}}});
    add(L"dimdiameter 385,300 410,320", {{1, {part, 5}}});
    add(L"dimradius 330,138 350,150", {{1, {attached, 3}}});
    add(L"dimangular||400,280 340,250 360,110 380,200", {{0, {part, 1}}, {1, {attached, 2}}, {2, {bolt, 1}}});
    add(L"mleader 300,100 400,280||420,200 note", {{0, {attached, 1}}, {1, {bolt, 1}}});
    // One command makes two entities, first the text and then the leader, so take() comes twice;
    // the note is the last but one.
    run(L"leader 360,110 420,120 430,120||Weld");
    take({});
    take({{0, {attached, 2}}});
    now_.back().note = static_cast<int>(now_.size()) - 2;
  }

  // A corner of two lines, a circle, an arc and a hatched outline, each measured in every way.
  void drawAll() {
    // With "open" below 1.5 the arc spans less than 3 radians. That is under half a turn, so the
    // angle between its ends as vectors, at most pi, is the arc's own.
    const double x = between(50, 100), y = between(20, 60), r = between(10, 40), open = between(0.3, 1.5);
    const auto onArc = [&](double angle) { return at(300 + 50 * std::cos(angle), 50 * std::sin(angle)); };
    const std::wstring circle = at(200, 200 + r), middle = onArc(open);
    // Hooks name things by the order of these calls: 0 and 1 are the lines, 2 the circle, 3 the
    // arc, 4 the outline and 5 the hatch.
    add(L"line 0,0 " + at(x, 10) + L"|", {});
    add(L"line 0,0 " + at(30, y) + L"|", {});
    add(L"circle 200,200 " + text::format(L"%.17g", r), {});
    add(L"arc " + onArc(0) + L" " + middle + L" " + onArc(2 * open), {});
    add(L"pline 0,200 80,200 80,260 0,260 close", {});
    add(L"-hatch||0,230|", {{0, {4, 0}}});
    add(L"dimaligned " + at(x, 10) + L" " + at(30, y) + L" 90,90", {{0, {0, 1}}, {1, {1, 1}}});
    add(L"dimlinear " + at(30, y) + L" 80,200 h 50,130|dimtedit last|60,140", {{0, {1, 1}}, {1, {4, 1}}});
    add(L"dimordinate 80,260 " + at(80, 300), {{1, {4, 2}}});
    add(L"dimradius " + circle + L" 260,260", {{1, {2, kCentre}}});
    add(L"dimdiameter " + circle + L" 140,260", {{1, {2, kCentre}}});
    add(L"dimjogged " + circle + L" 190,190 250,150 210,190", {{1, {2, kCentre}}});
    add(L"dimangular " + at(x / 2, 5) + L" " + at(15, y / 2) + L" 20,12",
        {{0, {0, 0}}, {1, {0, 1}}, {2, {1, 0}}, {3, {1, 1}}});
    // The vertex is typed first, yet it is point 2 of the association.
    add(L"dimangular||80,200 " + at(x, 10) + L" 200,200 " + at((x + 200) / 2 + 5, 120),
        {{0, {0, 1}}, {1, {2, kCentre}}, {2, {4, 1}}});
    add(L"dimangular " + middle + L" " + at(300 + 60 * std::cos(open), 60 * std::sin(open)),
        {{0, {3, 0}}, {1, {3, 1}}, {2, {3, kCentre}}});
    add(L"dimarc " + middle + L" " + at(300 + 70 * std::cos(open), 70 * std::sin(open)),
        {{0, {3, 0}}, {1, {3, 1}}, {2, {3, kCentre}}});
    add(L"leader 0,260 -20,280||", {{0, {4, 3}}});
    add(L"mleader 0,200 " + onArc(0) + L"||150,150 note", {{0, {4, 0}}, {1, {3, 0}}});
    drawReferences();
  }

  bool hangsOnlyOn(const Thing& thing, const Chosen& chosen) const {
    return std::all_of(thing.hooks.begin(), thing.hooks.end(),
                       [&](const auto& each) { return chosen.contains(each.second.thing); });
  }
  // Some geometry, and some of what hangs on nothing else.
  Chosen choose() {
    Chosen chosen;
    for (int i = 0; i < static_cast<int>(now_.size()); ++i) {
      const Thing& thing = now_[static_cast<std::size_t>(i)];
      const bool isGeometry = !kindOf(entity(i)) && thing.hooks.empty();
      // Whatever a thing hangs on comes before it in now_, so one pass is enough. A dimension is
      // taken only with all that it hangs on; a hatch is treated likewise, since it hooks onto its
      // outline.
      if (isGeometry ? below(2) : below(3) && hangsOnlyOn(thing, chosen)) chosen.insert(i);
    }
    return chosen;
  }
  std::wstring select(const Chosen& chosen) {
    host.selection.previous.clear();
    std::wstring names;
    for (const int i : chosen) {
      host.selection.previous.push_back(entity(i).objectId());
      names += text::format(L" %d", i);
    }
    log_ += L"chosen:" + names + L"\n";
    return L" previous||";
  }

  struct Effect {
    std::wstring command, answers;
    KxGeMatrix3d matrix;
  };
  Effect anyEffect() {
    const KxGePoint3d on = place(), to = place();
    switch (below(4)) {
      case 0:
        return {L"move", written(on) + L" " + next(on, to), KxGeMatrix3d::translation(to - on)};
      case 1: {
        const double turn = between(0.2, 6);
        return {L"rotate", written(on) + L" " + angles_.turn(turn),
                KxGeMatrix3d::rotation(turn, KxGeVector3d::kZAxis, on)};
      }
      case 2: {
        const double factor = between(0.6, 1.6);
        return {L"scale", written(on) + text::format(L" %.17g", factor), KxGeMatrix3d::scaling(factor, on)};
      }
      default:
        return {L"mirror",
                written(on) + L" " + written({on.x, on.y + 1, 0}) + L" y",
                {{{-1, 0, 0, 2 * on.x}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}}};
    }
  }

  static void apply(const KxGeMatrix3d& matrix, Thing& thing) {
    for (KxGePoint3d& point : thing.points) point = matrix * point;
    // A mirror swaps the corners. A box from 0,200 to 80,260 mirrored at x = 100 gives 200,200 and
    // 120,260, of which least and most are 120,200 and 200,260.
    if (thing.isBox) thing.points = {Box(thing.points).least, Box(thing.points).most};
    if (thing.text) thing.text = matrix * *thing.text;
    thing.direction = (matrix * thing.direction).normal();
  }

  // Where the points of a thing must be; the others are read.
  using Known = std::map<int, std::set<int>>;
  static constexpr int kText = -2;
  void know(int thing, Known& known) const {
    std::set<int>& points = known[thing];
    points.insert(kText);
    for (int i = 0; i < static_cast<int>(now_[static_cast<std::size_t>(thing)].points.size()); ++i)
      points.insert(i);
  }

  // Gives the number of undo steps, as do stretch(), copy() and editInPlace(); 0 tells that there
  // is nothing to take back.
  int transform() {
    const Chosen chosen = choose();
    if (chosen.empty()) return 0;
    const Effect effect = anyEffect();
    run(effect.command + select(chosen) + effect.answers);
    Known known;
    for (int i = 0; i < static_cast<int>(now_.size()); ++i) {
      Thing& thing = now_[static_cast<std::size_t>(i)];
      if (chosen.contains(i)) apply(effect.matrix, thing);
      // The box round a turned hatch is not the turned box, and a mirrored note isn't turned over,
      // so the matrix can't tell their points.
      const bool isElsewhere = (isHatch(entity(i)) && effect.command == L"rotate") ||
                               (isNote(entity(i)) && effect.command == L"mirror");  // which can still be read
      // A dimension left behind while its geometry moves changes by its own rules, and check()
      // only holds its measured points against that geometry.
      if ((chosen.contains(i) || thing.hooks.empty()) && !isElsewhere) know(i, known);
    }
    check(known);
    return 1;
  }

  // Of some together, or of one without what it hangs on.
  int copy() {
    Chosen chosen = choose();
    if (below(2) || chosen.size() > 12) chosen = {below(static_cast<int>(now_.size()))};
    if (chosen.empty() || now_.size() > 70) return 0;
    const KxGePoint3d from = place(), to = place();
    run(L"copy" + select(chosen) + written(from) + L" " + next(from, to));
    // All numbers are given out before any hook is changed. With 30 things and 3 and 7 chosen, the
    // copies will be 30 and 31.
    std::map<int, int> copies;
    for (const int i : chosen) copies.emplace(i, static_cast<int>(now_.size() + copies.size()));
    Known known;
    for (const int i : chosen) {
      Thing made = now_[static_cast<std::size_t>(i)];
      apply(KxGeMatrix3d::translation(to - from), made);
      // A hook to something not copied is dropped, so a dimension copied alone has to come out
      // unattached; the others go to the copies.
      std::erase_if(made.hooks, [&](const auto& each) { return !copies.contains(each.second.thing); });
      for (auto& [point, hook] : made.hooks) hook.thing = copies[hook.thing];
      made.note = copies.contains(made.note) ? copies[made.note] : -1;
      now_.push_back(std::move(made));
      know(copies[i], known);
    }
    check(known);
    return 1;
  }

  // Parts of what a reference shows, in its place.
  int editInPlace() {
    std::vector<int> references;
    for (int i = 0; i < static_cast<int>(now_.size()); ++i)
      if (isReference(entity(i))) references.push_back(i);
    const KxDbObjectId id =
        entity(references[static_cast<std::size_t>(below(static_cast<int>(references.size())))]).objectId();
    const KxGeMatrix3d toWorld = liveObject<KxDbBlockReference>(id)->blockTransform();
    host.documents.current()->context.choice.set({id});
    run(L"-refedit|ok|all|n");
    const KxDbReferenceEdit& edit = *referenceEditOf(open());
    MovedParts moved{.block = edit.block()};
    host.selection.previous.clear();
    const bool takesAll = below(2);
    for (const EditedCopy& pair : edit.copies()) {
      const bool isFree = takesAll || !pair.copy.objectClass()->isDerivedFrom(KxDbDimension::desc());
      if (!isFree || (!takesAll && below(2))) continue;
      host.selection.previous.push_back(pair.copy);
      moved.parts.insert(pair.original);
    }
    const Effect effect = anyEffect();
    // The parts are kept in the block's own coordinates, so the effect goes out to the world and
    // back. In a reference at 300,100, a mirror at x = 300 takes 60,10 by way of 360,110 and
    // 240,110 to -60,10.
    moved.way = toWorld.inverse() * effect.matrix * toWorld;
    const bool saves = below(3);
    Known known;
    for (int i = 0; i < static_cast<int>(now_.size()); ++i)
      if (now_[static_cast<std::size_t>(i)].hooks.empty()) know(i, known);
    // Has to be read before the block is saved, or the move would count twice. All references are
    // asked, as the edited block may also be shown inside another, like the bolt in "part".
    if (saves)
      for (const int i : references) now_[static_cast<std::size_t>(i)].points = pointsOf(entity(i), &moved);
    // Saving into another drawing writes its file, which undo doesn't take back, so the test can't
    // ask for the old points then.
    keepsFile_ = saves && edit.isOfOtherDrawing();
    if (!moved.parts.empty()) run(effect.command + L" previous||" + effect.answers);
    run(saves ? L"refclose|save|!click ok" : L"refclose|discard|!click ok");
    check(known);
    return moved.parts.empty() ? 2 : 3;
  }

  int stretch() {
    const KxGePoint3d a = below(6) ? place() : KxGePoint3d{-9999, -9999, 0},
                      b = a.x < -999 ? KxGePoint3d{9999, 9999, 0} : place();
    const KxGeVector3d way = place() - place();
    const PickWindow window(a, b);
    Known known;
    bool isAnyCaught = false;
    Chosen staying;
    for (int i = 0; i < static_cast<int>(now_.size()); ++i) {
      const Thing& thing = now_[static_cast<std::size_t>(i)];
      const KxDbObjectId id = entity(i).objectId();
      // A dimension can be caught by its points alone, even where the window touches nothing that
      // is seen.
      const bool isReached = liveObject<KxDbDimension>(id) || window.containsSomeOf(id);
      const auto isInside = [&](const KxGePoint3d& p) {
        return isReached && p.x >= std::min(a.x, b.x) && p.x <= std::max(a.x, b.x) &&
               p.y >= std::min(a.y, b.y) && p.y <= std::max(a.y, b.y);
      };
      // Built up in order, as what is hung on comes first: a reference whose insertion point is
      // outside stays, and so does whatever hangs on it.
      const bool stays = isReference(entity(i))
                             ? !isInside(thing.points[0])
                             : std::any_of(thing.hooks.begin(), thing.hooks.end(), [&](const auto& each) {
                                 return staying.contains(each.second.thing);
                               });
      if (stays) staying.insert(i);
      isAnyCaught |= predictStretched(i, stays, isInside, way, known[i]);
    }
    run(L"stretch " + written(a) + L" " + written(b) + L" 0,0 " + next({}, KxGePoint3d() + way));
    check(known);
    return isAnyCaught;
  }

  // What hangs on nothing moves with the window, and so does what the user has placed. An arc only does with
  // all that it measures. A reference only moves with the point where it was inserted.
  template <typename IsInside>
  bool predictStretched(int i, bool stays, IsInside isInside, const KxGeVector3d& way, std::set<int>& known) {
    Thing& thing = now_[static_cast<std::size_t>(i)];
    const Kind* kind = kindOf(entity(i));
    const bool isWhole = !stays && std::all_of(thing.points.begin(), thing.points.end(), isInside);
    const bool isAngular = kind && kind->measured.size() > 2;
    bool isAnyCaught = false;
    for (int p = 0; p < static_cast<int>(thing.points.size()); ++p) {
      KxGePoint3d& point = thing.points[static_cast<std::size_t>(p)];
      // A box moves whole or not at all, and a reference goes by its insertion point alone;
      // elsewhere each point goes by itself.
      const bool isCaught = thing.isBox ? isWhole : isReference(entity(i)) ? !stays : isInside(point);
      if (isCaught) point = point + way;
      isAnyCaught |= isCaught;
      // A hung point goes where its geometry goes, so it is left to check().
      if (hangs(thing, kind, p)) continue;
      // The rest of a dimension may be laid out anew when it changes, so those points are known
      // only when caught, and for the angular kinds only when everything was.
      if (!kind || measures(thing, kind, p) || (isAngular ? isWhole : isCaught)) known.insert(p);
    }
    if (!thing.text || !(isWhole || isInside(*thing.text))) return isAnyCaught;
    thing.text = *thing.text + way;
    known.insert(kText);
    return true;
  }

  static bool measures(const Thing& thing, const Kind* kind, int point) {
    if (!kind) return false;
    if (kind->isRound) return thing.hooks.empty() || point < 2;
    return std::find(kind->measured.begin(), kind->measured.end(), point) != kind->measured.end();
  }
  static bool hangs(const Thing& thing, const Kind* kind, int point) {
    if (!kind) return !thing.hooks.empty();
    // Round kinds come first, since the list of a diameter is empty and can't be indexed by the
    // association.
    if (kind->isRound) return !thing.hooks.empty() && point < 2;
    return std::any_of(thing.hooks.begin(), thing.hooks.end(), [&](const auto& each) {
      return kind->measured[static_cast<std::size_t>(each.first)] == point;
    });
  }

  void check(const Known& known) {
    ASSERT_EQ(entities().length(), first_ + static_cast<int>(now_.size()));
    for (int i = 0; i < static_cast<int>(now_.size()); ++i) {
      SCOPED_TRACE(text::toUtf8(text::format(L"%d %s", i, entity(i).isA()->name())));
      Thing& thing = now_[static_cast<std::size_t>(i)];
      const Points actual = pointsOf(entity(i));
      const std::optional<KxGePoint3d> text = textOf(entity(i));
      const auto wanted = known.find(i);
      // Compares before the thing is overwritten below, or the drawing would be held against
      // itself.
      if (wanted != known.end()) comparePoints(thing, actual, text, wanted->second);
      if (thing.note >= 0) expectPoint(actual.back(), pointsOf(entity(thing.note))[0], "led");
      thing.points = actual;
      thing.text = text;
      if (const Kind* kind = kindOf(entity(i))) checkMeasured(thing, *kind, entity(i));
      if (!thing.isBox || thing.hooks.empty()) continue;
      const Box outline(pointsOf(entity(thing.hooks.at(0).thing)));
      expectPoint(actual[0], outline.least, "hatch");
      expectPoint(actual[1], outline.most, "hatch");
    }
  }

  void comparePoints(const Thing& thing, const Points& actual, const std::optional<KxGePoint3d>& text,
                     const std::set<int>& which) {
    for (const int i : which) {
      const auto at = static_cast<std::size_t>(i);
      if (thing.note >= 0 && at + 1 == actual.size()) continue;
      if (i != kText)
        expectPoint(actual[at], thing.points[at], "point");
      else if (thing.text && text)
        expectPoint(*text, *thing.text, "text");
    }
  }

  void checkMeasured(const Thing& thing, const Kind& kind, const KxDbEntity& entity) {
    int follows = 0;
    for (const auto& [point, hook] : thing.hooks) {
      follows |= 1 << point;
      const auto measured = static_cast<std::size_t>(point);
      // A radius has no point of its own for point 0 of the association, hence the -1, and a
      // diameter has no list; the radius further down covers them.
      if (measured >= kind.measured.size() || kind.measured[measured] < 0) continue;
      expectPoint(thing.points[static_cast<std::size_t>(kind.measured[measured])], placeOf(hook), "measured");
    }
    EXPECT_EQ(following(entity), follows);
    const auto* dimension = liveObject<KxDbDimension>(entity.objectId());
    if (dimension) {
      EXPECT_NEAR(dimension->measurement(), kind.value(thing.points, thing.direction), 1e-6);
    }
    if (!kind.isRound || thing.hooks.empty()) return;
    const bool isDiameter = entity.isKindOf(KxDbDiametricDimension::desc());
    // The comparison above takes both sides from the dimension itself; this one asks the geometry
    // for its radius, and doubles it for a diameter.
    EXPECT_NEAR(dimension->measurement(), radiusOf(thing.hooks.at(1)) * (isDiameter ? 2 : 1), 1e-6);
  }

  void expectState(const Things& state) {
    now_ = state;
    Known all;
    for (int i = 0; i < static_cast<int>(now_.size()); ++i) know(i, all);
    check(all);
  }

  void reopen() {
    const std::wstring name = text::format(L"kinds%d", ++files_);
    run(L"saveas " + name + L"||close|open " + name + L"|");
    expectState(Things(now_));
  }

  // What the dimensions show.
  std::vector<double> values() const {
    std::vector<double> all;
    for (int i = 0; i < static_cast<int>(now_.size()); ++i)
      if (const auto* dimension = liveObject<KxDbDimension>(entity(i).objectId())) {
        // Skips whatever stands before the first digit, such as the sign of a radius; the text has
        // to have a digit in it.
        const std::wstring shown(dimension->shownText().view());
        all.push_back(std::wcstod(shown.c_str() + shown.find_first_of(L"0123456789"), nullptr));
      }
    return all;
  }

  // All hangs together as it did, and shows the same.
  void expectValues(const std::vector<double>& before) {
    check({});
    const std::vector<double> now = values();
    // Allows one step in the second decimal, 12.34 against 12.35, but not two.
    for (std::size_t i = 0; i < now.size(); ++i) EXPECT_NEAR(now[i], before.at(i), 0.0101);
  }
  void takeToPaper() {
    const Things before = now_;
    const std::vector<double> shownBefore = values();
    // Nothing is foretold about the points, which the scale of the viewport changes; the shown
    // values have to stay.
    run(L"layout|mview 10,10 400,280|mspace|zoom e|chspace all|");
    first_ = 1;  // after the viewport
    expectValues(shownBefore);
    run(L"u|model");
    first_ = 0;
    expectState(before);
  }
  void takeToAnotherDrawing() {
    setAngles({});
    const std::vector<double> before = values();
    run(L"copyclip all||new|pasteclip 1000,500");
    expectValues(before);
  }

  RandomNumbers random_;
  Things now_;
  TypedAngles angles_;
  bool keepsFile_ = false;  // though the last edit in place is taken back
  int first_ = 0;
  std::wstring log_;
  int files_ = 0;
};

TEST_F(RandomKinds, MeasureWhatTheyWereDrawnTo) {
  run(L"line 0,0 60,10||circle 30,30 8|saveas|attached||close|new");
  drawAll();
  expectState(Things(now_));
  for (int i = 0; i < 25 && !HasFailure(); ++i) {
    if (below(6) == 0)
      setAngles({static_cast<short>(below(5)), below(2) ? between(-3, 3) : 0, below(2) == 1});
    const Things before = now_;
    const int kind = below(13);
    if (kind == 12) reopen();
    keepsFile_ = false;
    // Of 13 kinds, four transform, four stretch, one copies, three edit in place, and the last has
    // reopened the drawing and leaves nothing to undo.
    const int steps = kind < 4    ? transform()
                      : kind < 8  ? stretch()
                      : kind < 9  ? copy()
                      : kind < 12 ? editInPlace()
                                  : 0;
    // Without a step of its own, a "u" would take back something from before. About one in three
    // of the others goes on to undo and redo.
    if (steps == 0 || HasFailure() || below(3)) continue;
    const Things after = now_;
    for (int step = 0; step < steps; ++step) run(L"u");
    if (keepsFile_)
      check({});
    else
      expectState(before);
    for (int step = 0; step < steps; ++step) run(L"redo");
    expectState(after);
  }
  if (!HasFailure()) takeToPaper();
  if (!HasFailure()) takeToAnotherDrawing();
  if (HasFailure()) std::cerr << text::toUtf8(log_);
}

}  // namespace
