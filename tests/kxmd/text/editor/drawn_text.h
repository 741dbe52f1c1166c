/*
 * Records what a drawable draws as a list of elements and compares the points of two such lists.
 * The recording uses the view that is current at that moment, so a test sets its view first.
 */
#pragma once

#include "host/kxcore/documents.h"
#include "host/kxgi/picture.h"
#include "host/view/drawing_view.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "text/view/inplace_transient.h"

// Edits of which the test sees what is drawn.
class DrawnText : public InplaceTest {
 protected:
  using Elements = std::vector<Picture::Element>;

  Elements pictureOf(KxGiDrawable& drawable) {
    Picture picture(drawing.view.surface.views.current());
    picture.draw(drawable);
    return picture.elements();
  }
  Elements pictureOf(const InplaceSession& session, InplaceSlot slot = InplaceSlot::Text) {
    return pictureOf(*session.transient->drawable(slot));
  }

  // The sizes are compared first because one index walks both lists. A failed assertion leaves
  // this function but not the test that called it.
  static void expectSamePlaces(const Elements& drawn, const Elements& expected, double within = 1e-4) {
    ASSERT_EQ(drawn.size(), expected.size());
    for (std::size_t i = 0; i < drawn.size(); ++i)
      for (std::size_t j = 0; j < drawn[i].points.size(); ++j)
        ASSERT_LT(drawn[i].points[j].distanceTo(expected[i].points[j]), within)
            << "part " << i << " of " << drawn.size();
  }
};
