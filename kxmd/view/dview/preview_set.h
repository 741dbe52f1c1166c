#pragma once

class CDViewImpl;

// Lets the user choose what he looks at while DVIEW runs; all else is hidden. In the place of nothing the
// block DVIEWBLOCK is shown. Answers false when the user has cancelled.
bool selectPreviewObjects(CDViewImpl& dview);
