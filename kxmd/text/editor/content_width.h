#pragma once

class InplaceSession;

// The width that the text's first column needs.
double measureContentWidth(InplaceSession& session);
