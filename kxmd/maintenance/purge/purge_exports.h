#pragma once

#include <cstdint>

class KxDbDatabase;

// What the host calls by name to purge a drawing without asking. Both answer whether it could be told what is
// in use.
extern "C" bool batPurgeAll(KxDbDatabase* database, std::uint32_t flags);
extern "C" bool purgeAll(KxDbDatabase* database);
