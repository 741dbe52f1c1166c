#include "kxdb/text_editor.h"

KxDbTextEditorCharAttributes::~KxDbTextEditorCharAttributes() = default;
TextEditorStackInternal::~TextEditorStackInternal() = default;
KxDbTextEditorFragment::~KxDbTextEditorFragment() = default;
KxDbTextEditorLine::~KxDbTextEditorLine() = default;
TextEditorParagraphInternal::~TextEditorParagraphInternal() = default;
TextEditorColumnInternal::~TextEditorColumnInternal() = default;
KxDbTextEditorServices::~KxDbTextEditorServices() = default;
