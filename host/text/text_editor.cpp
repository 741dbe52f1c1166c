/*
 * Defines the defaulted destructors of the text editor's classes outside their class bodies. Code
 * that destroys such an object links to these definitions, and a new destructor that is declared
 * there without a body needs its line here.
 */
#include "kxdb/text_editor.h"

#include "kxdb/text_model.h"

KxDbTextEditorCharAttributes::~KxDbTextEditorCharAttributes() = default;
TextEditorStackInternal::~TextEditorStackInternal() = default;
TextEditorLocationInternal::~TextEditorLocationInternal() = default;
TextEditorColumnsInternal::~TextEditorColumnsInternal() = default;
TextEditorCursorInternal::~TextEditorCursorInternal() = default;
TextEditorInternal::~TextEditorInternal() = default;
TextEditorWipeoutInternal::~TextEditorWipeoutInternal() = default;
KxDbTextEditorFragment::~KxDbTextEditorFragment() = default;
KxDbTextEditorLine::~KxDbTextEditorLine() = default;
TextEditorParagraphInternal::~TextEditorParagraphInternal() = default;
TextEditorColumnInternal::~TextEditorColumnInternal() = default;
KxDbTextEditorServices::~KxDbTextEditorServices() = default;
