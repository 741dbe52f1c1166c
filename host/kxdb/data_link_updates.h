#pragma once

// The host's own switch for the updates of data links.
void addDataLinkUpdates();

class KxDbTable;

// A table that was linked before it had a place comes into its drawing, filled. A link that was never updated
// counts as updated then.
void startLinksOf(const KxDbTable& table);
