#pragma once

class KxDbDataLink;
class KxDbTable;
struct KxDbLinkedFile;
struct KxDbTableLink;

// For cells that came with a link, and only the texts that the spreadsheet program showed. Answers what the
// link has to know of its file from now on.
KxDbLinkedFile completePastedLink(const KxDbDataLink& link, const KxDbTableLink& range, KxDbTable& table);
