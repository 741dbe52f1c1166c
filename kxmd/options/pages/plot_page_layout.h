#pragma once

class CWnd;

// Hides what this application has no use for, and closes the gaps.
void layOutPlotPage(CWnd& page);
