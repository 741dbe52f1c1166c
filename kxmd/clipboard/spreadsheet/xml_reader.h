#pragma once

#include "clipboard/spreadsheet/item_agent.h"

class CVrXmlElement;

// Reads the styles, the sheet and the merged cells. False when one of them is missing; the agent says whether
// the user was told why.
bool loadXmlSpreadsheet(COleItemAgentExcel& agent, const KxString& path);

void readXmlStyles(COleItemAgentExcel& agent, const CVrXmlElement& styles);
void inheritStyle(XmlStyle& style, const XmlStyle& parent);
void inheritDefaultStyle(COleItemAgentExcel& agent);
bool readXmlTableColumns(COleItemAgentExcel& agent, const CVrXmlElement& table);
bool readXmlRows(COleItemAgentExcel& agent, const CVrXmlElement& table);
bool readXmlCellData(const COleItemAgentExcel& agent, const CVrXmlElement& data, XmlCell& cell);
// Adds all that stands in the element, in its order.
void collectRichText(const CVrXmlElement& element, KxString& text);

// How many cells the file has in each direction, 0 where it doesn't say so. False when it can't be read.
bool readXmlTableExtent(const KxString& path, int& rows, int& columns);

// The number that a text begins with. Without one the value stays as it was.
bool parseDouble(const KxString& text, double& value);
// From "#FF0000".
bool parseXmlColour(const KxString& text, COLORREF& colour);
