/*
 * Defines the runtime class support of the abstract KxMTextWordBreaker, with KxRxObject as its
 * parent.
 */
#include "kxdb/word_breaker.h"

KXRX_DEFINE_ABSTRACT(KxMTextWordBreaker, KxRxObject)
