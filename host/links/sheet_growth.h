#pragma once

#include "host/links/link_source.h"
#include "host/links/linked_files.h"

// What a file has behind the cells that show it. Lists grow; cells far away are notes of others.

KxCellRange withRoomToGrow(KxCellRange range);

// Notes at the first reading whether the range that a link names is only a part of a list.
void noteWhatFollows(const LinkSource& source, const LinkedSheet& sheet, KxDbLinkedFile& known);

// Takes away what the cells can't show, and answers what the user has to know of it; mostly nothing.
std::wstring cutTo(const KxCellRange& range, const LinkSource& source, const KxDbLinkedFile& known,
                   LinkedSheet& sheet);
