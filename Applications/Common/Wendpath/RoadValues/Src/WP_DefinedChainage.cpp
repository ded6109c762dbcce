/*
 * Hands out one subject for the whole program, built on the first call.
 */
#include "WP_DefinedChainage.h"

namespace WP {

OBS::SubjectC& GetDefinedChainageSubject()
{
    static OBS::SubjectC s_subject;
    return s_subject;
}

}  // namespace WP
