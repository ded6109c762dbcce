/*
 * Declares the run of error names, texts that start out empty.
 */
#include "WP_SetoutErrorData.h"

namespace WP {

SetoutErrorDataC::SetoutErrorDataC() : SetoutItemsC(SDT_Error, {{MVI_ErrNam, MVI_ErrNamRht, StringC()}}) {}

}  // namespace WP
