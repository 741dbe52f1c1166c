#pragma once

#include <optional>

#include "text/view/frames.h"
#include "text/view/ruler.h"

// What of an edit's drawables lies under a point of the text.

// Null in an edit without one.
InplaceRuler* rulerOf(const InplaceSession& session);
std::optional<InplaceRuler::Part> rulerPartAt(const InplaceSession& session, const KxGePoint3d& at);
std::optional<FrameEdge> edgeAt(const InplaceSession& session, const KxGePoint3d& at);

bool isOnAnyMark(const InplaceSession& session, const KxGePoint3d& at);
// Answers whether a mark looks different now that the mouse is there.
bool heatMarks(const InplaceSession& session, const KxGePoint3d& at);
