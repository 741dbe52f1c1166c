#pragma once

#include <functional>

class KxDbDataLink;
class KxDbTable;
struct KxDbLinkedFile;
struct KxDbTableLink;

// The host's own switch for the updates of data links.
void addDataLinkUpdates();

// Gives cells that came with their texts what these don't show, such as all digits of a number, and answers
// what the link has to know of its file. Part of the host; whoever reads the files sets it.
struct PastedLinks {
  std::function<KxDbLinkedFile(const KxDbDataLink& link, const KxDbTableLink& range, KxDbTable& table)>
      complete;
};

// A table that was linked before it had a place comes into its drawing, filled. A link that was never updated
// counts as updated then.
void startLinksOf(KxDbTable& table);
