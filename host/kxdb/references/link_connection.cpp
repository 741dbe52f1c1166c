/*
 * Splits a data link's connection string into its leading file part and the rest, and builds texts
 * from the two for use elsewhere. The link itself isn't changed.
 */
#include "host/kxdb/references/link_connection.h"

#include <string>

#include "host/kxdb/references/chosen_files.h"
#include "kxcore/path_parts.h"
#include "kxcore/paths.h"
#include "kxdb/data_link.h"
#include "kxdb/database.h"
#include "kxdb/link_file.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

KxString wholeConnection(const KxDbDataLink& link) {
  const KxString connection = link.connectionString();
  const std::size_t length = lengthOfFile(connection.view());
  // Without a file part there is nothing to make whole, so the string comes back as it is.
  if (length == 0) return connection;
  KxString whole;
  kxutCombinePath(link.database() ? folderOf(link.database()->getFilename()) : KxString(),
                  KxString(connection.view().substr(0, length)), whole);
  // Only the file part is replaced: if it is 9 characters long, what follows from index 9 on is
  // appended unchanged.
  return KxString(Machine::current().files.fullName(whole.view())) + connection.view().substr(length);
}

KxString sourceText(const KxDbDataLink& link) {
  const KxString connection = link.connectionString(), read = link.lastFile().namesake;
  const std::wstring place = placeOfFile(link);
  // The rest of the connection follows the place directly, and the remarks on a missing file and
  // on its namesake come after it, so both can appear in one text.
  KxString source = KxString(place) + connection.view().substr(lengthOfFile(connection.view()));
  if (!Machine::current().files.isFile(place)) source += L", which isn't there";
  return read.isEmpty() ? source : source + L", last read from " + read.view();
}
