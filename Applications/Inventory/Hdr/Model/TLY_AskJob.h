#pragma once

#include "ABL_ReportDbError.h"
#include "ODM_DbError.h"

namespace TLY {

/// What the job answers. A failure is told, and counts as no.
template <class AskT>
auto AskJob(AskT ask) -> decltype(ask())
{
    try {
        return ask();
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        return {};
    }
}

}  // namespace TLY
