/*
 * Finds the points that guidance can be oriented to and hands the place of the one in use to the
 * setout model. For each kind the point is looked up in the jobs and its name written to the
 * settings; its coordinates go into the model only when the settings orient guidance to that kind.
 * Database errors are reported, while a failed conversion ends in undefined coordinates.
 */
#include "ABL_AppSystemInfo.h"
#include "ABL_DataManagementPointCtrl.h"
#include "ABL_PointPlace.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "CVT_Converter.h"
#include "ODM_DbError.h"
#include "ODM_DbTechPointPurposeFilter.h"
#include "ODM_DbTechnicalPoint.h"
#include "WP_BaseMeasController.h"
#include "WP_ConfigContainer.h"
#include "WP_RoadConfigModel.h"
#include "WP_SetoutModel.h"

namespace WP {

namespace {

using PointT = ODM::DbTechnicalPointRefC;

/// Until the user has chosen a point, or when his has gone, the first one.
PointT FindInJobs(const std::vector<ODM::DbDatabaseC*>& jobs, const StringC& id)
{
    // The jobs are searched in their order, so when two hold a point with this id, the earlier job
    // wins. An empty id matches nothing and leads to the fallback below.
    for (ODM::DbDatabaseC* const job : jobs) {
        const PointT point = id.IsEmpty() ? PointT() : ABL::FindPlace(ODM::DbAbstractPointC::Find(job, id));
        if (!point.IsNull()) {
            return point;
        }
    }
    // The fallback looks at the first job alone. With no jobs the result is null.
    return jobs.empty() ? PointT() : ABL::DataManagementPointCtrlC(jobs.front()).GetSelectedPoint();
}

// Gives the measurement job as a list, so that FindInJobs can treat it like the control data jobs.
// The list is empty without a job.
std::vector<ODM::DbDatabaseC*> GetOwnJobs()
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    return job == nullptr ? std::vector<ODM::DbDatabaseC*>() : std::vector{job};
}

/// Where the rod was last: a station set up since doesn't count.
PointT FindLastPoint()
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    if (job == nullptr) {
        return {};
    }
    using KindT = ODM::DbTechnicalPointC;
    const ODM::DbTechPointPurposeFilterC measured({KindT::PU_Point, KindT::PU_Peg});
    const auto points = ODM::DbTechnicalPointExtentC(job).Query(&measured, ODM::NEWEST_FIRST);
    return points.IsAtEnd() ? PointT() : points.Get();
}

/// Undefined coordinates for a point that has none.
GMP::Point3DC GetGridPoint(const PointT& point)
{
    try {
        SDI::PositionC position = ABL::GetPlace(point);
        // Both are needed: a conversion that succeeds can still end in a system that is not a
        // grid, and its values must not be taken as easting and northing.
        if (CVT::ConverterC().Convert(position) && position.GetCRS().GetSystemKind() == SDI::CrsC::CS_Grid) {
            return {position.GetEasting(), position.GetNorthing(), position.GetHeight()};
        }
    } catch (const CVT::ErrorC&) {
        // Better no guidance than one to somewhere else.
    }
    return {};
}

}  // namespace

/// The settings name the point; the setout gets its place when guidance is oriented to it.
void BaseMeasControllerC::RetrieveOrientationPoint(int orientation) const
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    RoadConfigModelC* const settings = configs.GetActiveRoadConfigModel();
    SetoutModelC* const model = configs.GetActiveSetoutModel();
    if (!VERIFY(settings != nullptr && model != nullptr)) {
        return;
    }
    const int item = orientation == ORIENTATE_LastPoint     ? RoadConfigModelC::MI_strLastPoint
                     : orientation == ORIENTATE_DesignPoint ? RoadConfigModelC::MI_strDesignPoint
                     : orientation == ORIENTATE_Point       ? RoadConfigModelC::MI_strOrientatePoint
                                                            : 0;
    // Other orientations have no point of their own, so settings and model stay as they are.
    if (item == 0) {
        return;
    }
    PointT point;
    try {
        point = orientation == ORIENTATE_LastPoint ? FindLastPoint()
                : orientation == ORIENTATE_DesignPoint
                    ? FindInJobs(ABL::AppSystemInfoC::Instance()->GetControlDataJobs(), settings->GetItemWStr(item))
                    : FindInJobs(GetOwnJobs(), settings->GetItemWStr(item));
        // Written back because the search may have ended at another point than the one named.
        // Without any point the name is emptied. This comes before the check of the orientation,
        // so the settings are kept up to date for kinds not in use too.
        VERIFY(settings->SetItemVal(item, point.IsNull() ? StringC() : point->GetName()));
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error, 1, 0);
        // The model keeps the coordinates it had.
        return;
    }
    if (settings->GetOrientation() != orientation) {
        return;
    }
    // Without a point the undefined coordinates are stored as well, so that guidance does not go
    // on to the place of an earlier one.
    const GMP::Point3DC known = point.IsNull() ? GMP::Point3DC() : GetGridPoint(point);
    model->SetDouble(MVI_KnwEst, known.GetX());
    model->SetDouble(MVI_KnwNor, known.GetY());
    model->SetDouble(MVI_KnwHgt, known.GetZ());
}

// Brings the names of all three kinds up to date. At most one of them matches the orientation set,
// so the calls don't overwrite each other's coordinates in the model.
void BaseMeasControllerC::RetrieveOrientationPoints() const
{
    for (const int orientation : {ORIENTATE_LastPoint, ORIENTATE_DesignPoint, ORIENTATE_Point}) {
        RetrieveOrientationPoint(orientation);
    }
}

}  // namespace WP
