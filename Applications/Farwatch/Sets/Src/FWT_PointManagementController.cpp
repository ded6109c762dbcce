/*
 * Lets the user confirm marked points as positions of a set. Confirming first checks each marked
 * point and then copies those from another job into the measurement job, so nothing is copied
 * while one of them is unfit. A refusal at either step keeps the selection from being confirmed.
 */
#include "FWT_PointManagementController.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_DBCommonFunctions.h"
#include "ABL_PointListIterator.h"
#include "API_HostTexts.h"
#include "CVT_Converter.h"
#include "FWT_Texts.h"
#include "GUI_Message.h"
#include "ODM_StoreWhole.h"
#include "TPI_InstrumentSetup.h"

namespace FWT {
namespace {

/// The host message about why a point cannot be a position; 0 when it can.
int FindFault(const ODM::DbTechnicalPointRefC& point, const StringC& stationId)
{
    // Two dimensions are enough, so a point without a height passes.
    constexpr int twoDimensions = 2;
    SDI::PositionC position = point->GetPosition();
    if (position.GetNumOfDimensions() < twoDimensions) {
        return HT_NoPlanCoordinates;
    }
    if (point->GetName() == stationId) {
        return HT_StationChosen;
    }
    try {
        // Only whether the conversion throws matters here; the converted local position is
        // discarded.
        CVT::ConverterC().Convert(position);
        return 0;
    } catch (const CVT::ErrorC&) {
        return HT_CheckCoordinateSystem;
    }
}

}  // namespace

void PointManagementController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_FWT_POINT_SELECTION));
    PointListController::OnInitController();
}

bool PointManagementController::ConfirmClose(bool leaving)
{
    if (!PointListController::ConfirmClose(leaving)) {
        return false;
    }
    // Leaving without confirming needs no checks and copies nothing.
    if (leaving) {
        return true;
    }
    const auto marked = GetMarkedPoints();
    // The order counts: evaluation stops at the first false, so copying starts only after each
    // marked point has passed.
    return !GetIterator()->IsEmpty() && CanBePositions(*marked) && CopyToMeasurementJob(*marked);
}

/// The cursor goes to the first one that can't.
bool PointManagementController::CanBePositions(ABL::PointListIteratorC& points)
{
    TPI::InstrumentSetupC setup;
    setup.Get();
    points.Reset();
    // The empty test guards the first pass, since Advance is called only after a point has been
    // handled.
    for (bool isMore = !points.IsEmpty(); isMore; isMore = points.Advance()) {
        if (const int fault = FindFault(points.GetPointRef(), setup.GetStationId()); fault != 0) {
            GUI::ShowHostMessage(fault);
            // The fault was found in the iterator of marked points, so the same point is looked up
            // by its unique string in the displayed list to move the cursor there.
            GetIterator()->SearchUnique(points.GetUniqueStr());
            Update();
            return false;
        }
    }
    return true;
}

bool PointManagementController::CopyToMeasurementJob(ABL::PointListIteratorC& points)
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    // Points already in the measurement job need no copy and keep their coordinate class.
    if (points.GetDatabase() == job) {
        return true;
    }
    return ODM::StoreWhole(job, [&] {
        points.Reset();
        for (bool isMore = !points.IsEmpty(); isMore; isMore = points.Advance()) {
            const ODM::DbTechnicalPointRefC point = points.GetPointRef();
            // A name the job already has is skipped, and the point there stays as it is,
            // coordinate class included.
            if (!ODM::DbTechnicalPointC::Find(job, point->GetName()).IsNull()) {
                continue;
            }
            const auto copy = ABL::DBCommonFunctionsC::CopyPoint(points.GetDatabase(), job, point);
            if (copy.IsNull()) {
                // One failed copy ends the loop and reports failure for the whole block, not just
                // for this point.
                return false;
            }
            copy->SetCoordinateClass(SDI::PositionC::CC_Control);
        }
        return true;
    });
}

}  // namespace FWT
