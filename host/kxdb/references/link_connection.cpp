#include "host/kxdb/references/link_connection.h"

#include <algorithm>
#include <string>

#include "host/kxdb/references/chosen_files.h"
#include "kxcore/paths.h"
#include "kxdb/data_link.h"
#include "kxdb/database.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

std::size_t lengthOfFile(std::wstring_view connection) {
  const std::size_t name = connection.find_last_of(L"\\/") + 1;
  const std::size_t first = std::min(connection.find(L'!', name), connection.size());
  for (std::size_t end = first;; end = std::min(connection.find(L'!', end + 1), connection.size())) {
    if (connection.substr(name, end - name).find(L'.') != connection.npos) return end;
    if (end == connection.size()) return first;
  }
}

KxString wholeConnection(const KxDbDataLink& link) {
  const KxString connection = link.connectionString();
  const std::size_t length = lengthOfFile(connection.view());
  if (length == 0) return connection;
  KxString whole;
  kxutCombinePath(link.database() ? folderOf(link.database()->getFilename()) : KxString(),
                  KxString(connection.view().substr(0, length)), whole);
  return KxString(Machine::current().files.fullName(whole.view())) + connection.view().substr(length);
}

KxString sourceText(const KxDbDataLink& link) {
  const KxString connection = link.connectionString(), read = link.lastFile().namesake;
  const std::wstring place = placeOfFile(link);
  KxString source = KxString(place) + connection.view().substr(lengthOfFile(connection.view()));
  if (!Machine::current().files.isFile(place)) source += L", which isn't there";
  return read.isEmpty() ? source : source + L", last read from " + read.view();
}
