/*
 * Implements two kinds of leader: a curve through a list of vertices, and a set of lines that all
 * end at one text. The first changes a copy of its vertices and hands it to setVertices as a
 * whole. The second edits its lines in place, and asks beginChange or a setter before it does. Its
 * lines are found by their stored index, which needn't be their position in the list.
 */
#include "kxdb/leader.h"

#include "host/host.h"
#include "host/kxdb/dimensions/following.h"
#include "host/kxdb/entities/listing.h"
#include "host/kxdb/file/member_walk.h"
#include "host/text/metrics.h"
#include "kxcore/print.h"
#include "kxdb/dimension_association.h"
#include "kxdb/mtext.h"
#include "kxgi/draw.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

static auto membersOf(const KxDbMLeaderLine*) {
  return std::tuple(&KxDbMLeaderLine::leader, &KxDbMLeaderLine::index, &KxDbMLeaderLine::vertices);
}

KXDB_DEFINE(KxDbLeader, KxDbCurve, L"LEADER", KXDB_LEADER_MEMBERS)
KXDB_DEFINE(KxDbMLeader, KxDbEntity, L"MULTILEADER", KXDB_MLEADER_MEMBERS)

Kstx::ErrorStatus KxDbLeader::setVertexAt(int index, const KxGePoint3d& point) {
  if (index < 0 || index >= numVertices()) return Kstx::eOutOfRange;
  KxArray<KxGePoint3d> all = vertices();
  all[index] = point;
  return setVertices(all);
}

// Each piece covers one unit of the parameter whatever its length, so three vertices give pieces
// from 0 to 1 and from 1 to 2. Fewer than two vertices give none.
KxArray<KxDbCurvePiece> KxDbLeader::pieces() const {
  KxArray<KxDbCurvePiece> lines;
  for (int i = 0; i + 1 < numVertices(); ++i)
    lines.append({.start = i + 0.0,
                  .end = i + 1.0,
                  .base = i + 0.0,
                  .origin = vertices_[i],
                  .u = vertices_[i + 1] - vertices_[i]});
  return lines;
}

Kstx::ErrorStatus KxDbLeader::transformBy(const KxGeMatrix3d& transform) {
  if (!transform.isUniScaledOrtho()) return Kstx::eCannotScaleNonUniformly;
  KxArray<KxGePoint3d> all = vertices();
  // Only the copy is changed here, and setVertices at the end decides whether the points are
  // taken.
  for (KxGePoint3d& point : all) point = transform * point;
  setNormal((transform * normal()).normal());
  return setVertices(all);
}

Kstx::ErrorStatus KxDbLeader::moveStretchPointsAt(const KxArray<int>& indices, const KxGeVector3d& offset) {
  if (indices.isEmpty()) return Kstx::eOk;
  KxArray<KxGePoint3d> all = vertices();
  // The indices must be those of existing vertices. All moves are collected in the copy and stored
  // as one change.
  for (const int i : indices) all[i] = all[i] + offset;
  return setVertices(all);
}

// Keeps the last vertex at the location of the text: with three vertices, number 2 moves. A leader
// without vertices asks for -1, which setVertexAt refuses.
void KxDbLeaderWatcherPE::modified(KxDbObject* watching, const KxDbObject* annotation) {
  auto* leader = KxDbLeader::cast(watching);
  // One in another space has coordinates of its own.
  if (leader && annotation && annotation->isKindOf(KxDbMText::desc()) &&
      annotation->ownerId() == leader->ownerId())
    leader->setVertexAt(leader->numVertices() - 1, static_cast<const KxDbMText*>(annotation)->location());
}

void KxDbLeader::list() const {
  KxDbCurve::list();
  for (const KxGePoint3d& point : vertices()) listPoint(L"at point", point);
  listFollowing(*this);
}

Kstx::ErrorStatus KxDbMLeader::addLeader(int& leader) {
  leader = 0;
  // One more than the highest number in use: lines of leaders 0 and 2 give 3, and no lines give 0.
  // Nothing is stored, so a leader exists only from its first line on.
  for (const KxDbMLeaderLine& line : lines_) leader = std::max(leader, line.leader + 1);
  return Kstx::eOk;
}

Kstx::ErrorStatus KxDbMLeader::addLeaderLine(int leader, const KxArray<KxGePoint3d>& vertices, int& line) {
  if (vertices.isEmpty()) return Kstx::eInvalidInput;
  const Kstx::ErrorStatus status = beginChange();
  if (status != Kstx::eOk) return status;
  // Lines are appended with rising indices, so the last one has the highest: after 4 comes 5.
  line = lines_.isEmpty() ? 0 : lines_.last().index + 1;
  lines_.append({leader, line, vertices});
  return status;
}

// Each leader appears once, in the order of its first line.
KxArray<int> KxDbMLeader::getLeaderIndexes() const {
  KxArray<int> leaders;
  for (const KxDbMLeaderLine& line : lines_)
    if (!leaders.contains(line.leader)) leaders.append(line.leader);
  return leaders;
}

KxArray<int> KxDbMLeader::getLeaderLineIndexes(int leader) const {
  KxArray<int> lines;
  for (const KxDbMLeaderLine& line : lines_)
    if (line.leader == leader) lines.append(line.index);
  return lines;
}

Kstx::ErrorStatus KxDbMLeader::getFirstVertex(int index, KxGePoint3d& point) const {
  for (const KxDbMLeaderLine& line : lines_) {
    // A line without vertices has no first one and is passed over. If none fits, the caller's
    // point keeps its value.
    if (line.index != index || line.vertices.isEmpty()) continue;
    point = line.vertices[0];
    return Kstx::eOk;
  }
  return Kstx::eInvalidInput;
}

Kstx::ErrorStatus KxDbMLeader::setFirstVertex(int index, const KxGePoint3d& point) {
  for (int i = 0; i < lines_.length(); ++i) {
    if (lines_[i].index != index || lines_[i].vertices.isEmpty()) continue;
    // The change is begun only once the line is found, so an unknown index leaves the object
    // untouched.
    const Kstx::ErrorStatus status = beginChange();
    if (status == Kstx::eOk) lines_[i].vertices[0] = point;
    return status;
  }
  return Kstx::eInvalidInput;
}

void KxDbMLeader::recomputeBreakPoints() { Machine::current().calls.add(L"recompute breaks of multileader"); }

Kstx::ErrorStatus KxDbMLeader::transformBy(const KxGeMatrix3d& transform) {
  if (!transform.isUniScaledOrtho()) return Kstx::eCannotScaleNonUniformly;
  // The normal is set first, and if that is refused no vertex has moved yet.
  const Kstx::ErrorStatus status = setNormal((transform * normal()).normal());
  if (status != Kstx::eOk) return status;
  for (KxDbMLeaderLine& line : lines_)
    for (KxGePoint3d& point : line.vertices) point = transform * point;
  // The text grows with the drawing: height 2.5 at a scale of 2 becomes 5.
  setTextHeight(textHeight() * transform.scale());
  return setTextLocation(transform * textLocation());
}

// The first vertices of its lines, and then the text.
KxArray<KxGePoint3d> KxDbMLeader::getStretchPoints() const {
  KxArray<KxGePoint3d> points;
  // A line without vertices still takes a place, filled with the text location, so that place i
  // always belongs to line i.
  for (const KxDbMLeaderLine& line : lines_)
    points.append(line.vertices.isEmpty() ? textLocation() : line.vertices[0]);
  points.append(textLocation());
  return points;
}

Kstx::ErrorStatus KxDbMLeader::moveStretchPointsAt(const KxArray<int>& indices, const KxGeVector3d& offset) {
  for (const int i : indices) {
    // With three lines, 0 to 2 are their first vertices and 3 is the text. The points are fetched
    // anew each time, so an index given twice adds the offset twice. A failure ends the loop, and
    // earlier moves stay.
    const KxGePoint3d moved = getStretchPoints()[i] + offset;
    const Kstx::ErrorStatus status =
        i < lines_.length() ? setFirstVertex(lines_[i].index, moved) : setTextLocation(moved);
    if (status != Kstx::eOk) return status;
  }
  return Kstx::eOk;
}

bool KxDbMLeader::subWorldDraw(KxGiWorldDraw* draw) {
  for (const KxDbMLeaderLine& line : lines_) {
    std::vector<KxGePoint3d> path(line.vertices.begin(), line.vertices.end());
    // The text location isn't among the stored vertices. Adding it here makes each line reach the
    // text wherever that was moved, and gives a line with one vertex its second point.
    path.push_back(textLocation());
    draw->geometry().polyline(static_cast<int>(path.size()), path.data());
  }
  const KxGeVector3d right = KxGeMatrix3d::planeToWorld(normal()) * KxGeVector3d::kXAxis;
  draw->geometry().text(textLocation(), normal(), right, textHeight(), 1, 0, textContents());
  return true;
}

void KxDbMLeader::list() const {
  KxDbEntity::list();
  // Only the far ends are shown, as the text location that ends each line is listed once below.
  for (const KxDbMLeaderLine& line : lines_)
    if (!line.vertices.isEmpty()) listPoint(L"points at", line.vertices[0]);
  listPoint(L"text location", textLocation());
  kxutPrintf(L"  text: %s\n", lettersOf(textContents().view()));
  listFollowing(*this);
}
