#pragma once

#include "host/commands/exploded_dimension.h"
#include "host/commands/new_entity.h"
#include "host/commands/point_input.h"
#include "host/kxdb/dimensions/attaching.h"
#include "host/kxdb/dimensions/current_style.h"
#include "host/kxdb/dimensions/users_factor.h"
#include "kxdb/dimension.h"
#include "kxdb/leader.h"

// Whether a command has asked for a point before, from which "@" goes on.
enum class PointOrder { First, Next };

// A point in world coordinates.
bool askPoint(const wchar_t* prompt, KxGePoint3d& point, PointOrder order = PointOrder::Next);

// New dimensions go to the layer that DIMLAYER names, which the drawing gets when it hasn't any, or to the
// current one. The user hears of a layer that hides them.
void putOnDimensionLayer(KxDbEntity& dimension);

// Draws a new dimension. Answers nothing when that fails, and when only its parts are left.
template <typename Dimension, typename SetUp>
KxDbObjectId addDimension(SetUp setUp) {
  auto made = std::make_unique<Dimension>();
  made->setNormal(planeNormal());
  const KxDbDatabase& drawing = *kxdbHostApplicationServices()->workingDatabase();
  if constexpr (std::is_same_v<Dimension, KxDbMLeader>)
    made->setMLeaderStyle(drawing.mleaderstyle());
  else
    made->setDimensionStyle(drawing.dimstyle());
  if constexpr (std::is_base_of_v<KxDbDimension, Dimension>) takeCurrentValues(*made, drawing);
  if constexpr (std::is_same_v<Dimension, KxDbLeader>) made->setDimscale(drawing.dimscale());
  if constexpr (std::is_same_v<Dimension, KxDbMLeader>) made->setScale(drawing.mleaderscale());
  setUp(*made);
  auto added = draw(std::move(made));
  if constexpr (std::is_base_of_v<KxDbDimension, Dimension>)
    if (added) {
      keepUsersFactor(*added);
      putOnDimensionLayer(*added);
    }
  const KxDbObjectId id = added ? added->objectId() : KxDbObjectId();
  added.close();
  if (std::is_base_of_v<KxDbDimension, Dimension> && dimensionAssociativity(drawing) == 0) {
    explodeDimension(id);
    return {};
  }
  return id;
}

// A point that is measured, in world coordinates. One that was typed with the digits that LIST shows of an
// end, a centre and the like is that one. Of several behind each other it is the one as deep as the level, on
// which the dimension began.
bool askMeasuredPoint(const wchar_t* prompt, KxGePoint3d& point, PointOrder order,
                      const KxGePoint3d* level = nullptr);

// A place that the user gives in the plane in which he draws, raised to the level of what is measured.
KxGePoint3d levelWith(const KxGePoint3d& measured, const KxGePoint3d& place,
                      const KxGeVector3d& normal = planeNormal());

// Lets a point follow other geometry, if new dimensions are to do that.
bool follow(KxDbObjectId dimension, int point, const KxDbOsnapPointRef& reference);
// Lets the points follow what lies there, as many as can.
void attachAt(KxDbObjectId dimension, const std::vector<KxGePoint3d>& points);
// The same for what dimensions measure, from one of their points on; the user hears of those that follow
// nothing.
struct Measured {
  KxDbObjectId dimension;
  std::vector<KxGePoint3d> points;
};
void attachMeasured(const std::vector<Measured>& dimensions, int first = 0);
// The same for the place from which an ordinate counts, the user's origin. It stays where it is, unless a
// viewport shows what is measured: then it goes along with what the same one shows there, or, where the user
// hasn't set one on the sheet, at that of the model.
void attachOrigin(KxDbObjectId ordinate);
