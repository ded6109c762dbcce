/*
 * Hands out a newly allocated road points accessor on each call.
 */
#include "WP_CogoPointStorer.h"

#include "WP_ACS_DbPointsAccessor.h"

namespace WP {

ACS::DbPointsAccessorC* CogoPointStorerC::CreatePointsAccessor()
{
    return new ACS::DbPointsAccessorC;
}

}  // namespace WP
