/*
 * Prepares a small drawing for tests of the camera and gives them the means to aim the view, read
 * its line of sight and list what can be seen. The constructor draws the objects and adds the LOOK
 * command, which calls whatever a test has put into the shared onLook. A test then drives the host
 * with typed steps and reads the view or the transcript.
 */
#pragma once

#include <functional>
#include <numbers>
#include <random>

#include "host/kxcore/command_line.h"
#include "host/kxcore/commands.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "kxbase/string.h"
#include "kxcore/print.h"
#include "kxdb/block.h"
#include "kxdb/entity.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/loaded/view/view_test.h"

// Looks at a line, a circle and an object that can't be seen. The command LOOK can be called while another
// one runs.
class DviewTest : public ViewTest {
 protected:
  DviewTest() {
    for (const wchar_t* name : {L"GRIDMODE", L"AUTOSNAP", L"ANGBASE", L"ANGDIR", L"PICKFIRST"})
      host.commandLine.keptVariables.push_back(name);
    host.variables.set(L"GRIDMODE", short{1});
    host.variables.set(L"ANGBASE", 0.5);
    host.variables.set(L"ANGDIR", short{1});
    host.commands.addCommand(
        L"TEST", L"LOOK", L"LOOK", KxCommandFlags::kTransparent, [] { onLook(); }, nullptr);
    // onLook is static because the command's lambda captures nothing, so it outlives a test.
    // Emptying it here keeps a callback that refers to an earlier test's locals from being called.
    onLook = [] {};
    type({L"line 0,0 60,20", L"", L"circle 30,40 5", L"circle 50,50 5"});
    // The circle at 50,50 was drawn last, so visibility() starts out as 110.
    KxDbObjectPointer<KxDbEntity>(objects().last(), KxDb::kForWrite)->setVisibility(KxDb::kInvisible);
  }

  KxArray<KxDbObjectId> objects() const {
    return KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->currentSpaceId())->entityIds();
  }
  // One digit for each object: whether it can be seen.
  std::wstring visibility() const {
    std::wstring seen;
    for (const KxDbObjectId& id : objects())
      seen += KxDbObjectPointer<KxDbEntity>(id)->visibility() == KxDb::kVisible ? L'1' : L'0';
    return seen;
  }
  std::wstring shownBy(std::initializer_list<const wchar_t*> steps) {
    host.machine.transcript.clear();
    type(steps);
    return shown();
  }

  void look(const KxGeVector3d& from, const KxGeVector3d& up, const KxGePoint3d& target = {300, 200, 0},
            KxGsView::Projection projection = KxGsView::kParallel) {
    view.setView(target + from, target, up, 600, 400, projection);
  }
  KxGeVector3d sight() const { return view.position() - view.target(); }

  static inline std::function<void()> onLook;
};

// Turned against the clock for who looks against the axis.
inline KxGeVector3d turned(const KxGeVector3d& v, double angle, const KxGeVector3d& axis) {
  // The axis may have any length but zero, by which this would divide. X turned by 90 degrees
  // about Z gives Y.
  const KxGeVector3d a = axis * (1 / axis.length());
  return v * std::cos(angle) + a.crossProduct(v) * std::sin(angle) +
         a * (a.dotProduct(v) * (1 - std::cos(angle)));
}

constexpr double kDegree = std::numbers::pi / 180;
