/*
 * Draws two kinds of note with arrows: a leader line through several points with optional text at
 * its end, and a multileader whose lines run from several tips to one text. Both handlers collect
 * points until a prompt fails, then read the prompts' last status to tell Enter from giving up.
 * The finished object goes through addDimension, and the id it returns is needed to attach the
 * measured points.
 */
#include "host/commands/dimension_commands.h"
#include "host/commands/dimension_input.h"
#include "host/commands/own_commands.h"
#include "host/host.h"
#include "host/kxcore/prompts.h"
#include "host/text/escaped_text.h"
#include "kxdb/leader.h"
#include "kxdb/mtext.h"

namespace {

void leader() {
  KxArray<KxGePoint3d> vertices(2);
  KxGePoint3d point;
  KxString text;
  if (!askMeasuredPoint(L"Specify leader start point: ", point, PointOrder::First)) return;
  vertices.append(point);
  while (askPoint(L"Specify next point: ", point)) vertices.append(point);
  // One point makes no line, so nothing is drawn and no text is asked for.
  if (vertices.length() < 2) return;
  // Whoever gives up keeps the arrow.
  if (Host::current().prompts.lastStatus == RTNONE) kxedGetString(1, L"Enter annotation text: ", text);
  KxDbObjectId annotation;
  if (!text.isEmpty()) {
    const auto note = draw<KxDbMText>();
    if (!note) return;
    note->setTextStyle(note->database()->textstyle());
    note->setTextHeight(note->database()->textsize());
    note->setNormal(planeNormal());
    note->setDirection(kxdbUcs2Wcs(KxGeVector3d::kXAxis));
    note->setLocation(vertices.last());
    // Typed text is escaped, since MTEXT would read some characters as formatting.
    note->setContents(escapedForContents(text.view()));
    annotation = note->objectId();
  }
  const KxDbObjectId id = addDimension<KxDbLeader>([&](KxDbLeader& made) {
    made.setVertices(vertices);
    made.setAnnotationObjId(annotation);
  });
  // The note can name the leader as its reactor only now that the leader has an id. Without text
  // the annotation is null, the note doesn't open and this step is skipped.
  if (const KxDbObjectPointer<KxDbMText> note(annotation, KxDb::kForWrite); note)
    note->addPersistentReactor(id);
  attachAt(id, {vertices.first()});
}

// Each line leads from a point to the text.
void multileader() {
  std::vector<KxGePoint3d> tips;
  KxGePoint3d point;
  KxString text;
  while (tips.empty() ? askMeasuredPoint(L"Specify arrowhead location: ", point, PointOrder::First)
                      : askMeasuredPoint(L"Specify next arrowhead location: ", point, PointOrder::Next))
    tips.push_back(point);
  if (tips.empty() || Host::current().prompts.lastStatus != RTNONE) return;
  if (!askPoint(L"Specify text location: ", point) || kxedGetString(1, L"Enter text: ", text) != RTNORM)
    return;
  const KxDbObjectId id = addDimension<KxDbMLeader>([&](KxDbMLeader& made) {
    int leaderIndex = 0, line = 0;
    made.addLeader(leaderIndex);
    for (const KxGePoint3d& tip : tips) made.addLeaderLine(leaderIndex, {tip}, line);
    made.setTextLocation(point);
    made.setTextContents(text);
  });
  attachAt(id, tips);
}

}  // namespace

void addLeaderCommands(Commands& commands) {
  addOwnCommands(commands, {{L"LEADER", leader}, {L"MLEADER", multileader}});
}
