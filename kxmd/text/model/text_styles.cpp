/*
 * Looks up text styles in the working drawing and their fonts in the host's font table. The
 * queries by name open the style afresh through openTextStyle and answer with an empty value if
 * that fails, so callers needn't test for a missing style first.
 */
#include "text/model/text_styles.h"

#include "access/working_drawing.h"
#include "kxcore/system.h"
#include "kxdb/database.h"

KxGiFontTable* hostFontTable() { return CVrSystem::instance()->vrFontServices()->fontTable(); }

OpenTextStyle openTextStyle(const KxString& name) {
  const KxDbDatabase* drawing = workingDrawing();
  if (!drawing) return OpenTextStyle();
  const KxDbObjectPointer<KxDbTextStyleTable> table(drawing->symbolTableId(KxDbTextStyleTable::desc()));
  // Stays null if the table can't be opened or lacks the name, and the pointer made from it is
  // then empty.
  KxDbObjectId id;
  if (table) table->getIdAt(name, id);
  return OpenTextStyle(id);
}

KxString textStyleNameOf(KxDbObjectId id) {
  const OpenTextStyle style(id);
  return style ? style->getName() : KxString();
}

double textStyleFixedHeight(const KxString& name) {
  const OpenTextStyle style = openTextStyle(name);
  return style ? style->textSize() : 0;
}

bool isTextStyleAnnotative(const KxString& name) {
  const OpenTextStyle style = openTextStyle(name);
  return style && style->isAnnotative();
}

const KxGiFont* findFont(const KxString& name) {
  const KxGiFont* font = hostFontTable()->find(name);
  // Second try for names given without extension: "txt" is also looked for as "txt.shx".
  return font ? font : hostFontTable()->find(name + L".shx");
}

bool areTextStyleFontsAvailable(const KxDbTextStyleTableRecord* style) {
  // An empty name asks for no font and so passes, as with a style that has no big font.
  const auto isAvailable = [](const KxString& name) { return name.isEmpty() || findFont(name); };
  return style && isAvailable(style->fileName()) && isAvailable(style->bigFontFileName());
}
