#pragma once

class InplaceSession;

// The width that the text's first column needs.
double measureContentWidth(InplaceSession& session);
// Gives a text of one column that width, and the height of its lines.
void fitTextWidth(InplaceSession& session);
