/*
 * Asks the active setout method to recalculate; without an active method nothing is called.
 */
#include "WP_Recalculate.h"

#include "API_Assert.h"
#include "WP_ConfigContainer.h"
#include "WP_SetoutMethod.h"

namespace WP {

void Recalculate()
{
    SetoutMethodI* const method = ConfigContainerC::Instance()->GetActiveSetoutMethod();
    if (VERIFY(method != nullptr)) {
        method->OnRoadModelChanged(SetoutMethodI::RM_Recalculate, 0);
    }
}

void RecalculateHeights()
{
    SetoutMethodI* const method = ConfigContainerC::Instance()->GetActiveSetoutMethod();
    if (VERIFY(method != nullptr)) {
        // The height change is reported first, so that the recalculation that follows can take it
        // into account.
        method->OnManualHeightChanged();
        method->OnRoadModelChanged(SetoutMethodI::RM_Recalculate, 0);
    }
}

}  // namespace WP
