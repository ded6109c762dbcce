/*
 * Stores measured columns in the job and reads them back. A column is kept as a point result
 * beside its measured centre, and the accessor turns points and deviations into keyed values of
 * that record and back. StoreCentre writes the place of the centre and then goes through
 * StoreColumn, which finds or creates the record, deletes points that no longer count and writes
 * the values anew. LoadColumns goes the opposite way, from records to columns that still have to
 * be calculated. Key names and role tie both directions together, so they have to change together.
 */
#include "GRD_AppDbResults.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_DBCommonFunctions.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "GMAT_DateTime.h"
#include "GRD_AppId.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbPointResRolenameFilter.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbVariant.h"
#include "ODM_StoreWhole.h"

#include <algorithm>

namespace GRD {
namespace {

// ReadColumn tries no number beyond these limits, so a fifth corner in a record would be ignored.
constexpr int MAX_CORNERS = 4;
constexpr int MAX_FLANGES = 2;

// Numbers begin at 1: the third corner is kept under Corner3.
std::string MakeKey(const char* kind, int number)
{
    return kind + std::to_string(number);
}

bool IsGone(const ODM::DbTechnicalPointRefC& point)
{
    // The null test has to come first, because the other two go through the reference. A point
    // marked TS_LogDeleted may still be in the database but counts as gone.
    return point.IsNull() || !point->IsInDB() || (point->GetStatus() & ODM::DbTechnicalPointC::TS_LogDeleted) != 0;
}

/// The record that this centre got when it was stored before.
ODM::DbPointResultRefC FindRecord(const ODM::DbTechnicalPointRefC& center)
{
    // The first result with the role is taken and other roles are passed over. The null reference
    // at the end tells StoreColumn to create a record.
    for (auto result = center->GetPointResults().Query(); !result.IsAtEnd(); result.Next()) {
        if (std::string_view(result.Get()->GetRoleName()) == ODM::DbApplicationC::COMPUTED_POINT) {
            return result.Get();
        }
    }
    return {};
}

/// Those that this centre was computed from before, and no longer is.
bool DeleteFormerPoints(const ODM::DbPointResultRefC& record, const Column& column)
{
    DbColumnResultAccessor accessor;
    accessor.Attach(*record);
    Column former;
    // ReadColumn leaves out points that are already gone, so they are not deleted a second time.
    accessor.ReadColumn(former);
    const auto points = column.GetMeasuredPoints();
    // With corners A, B, C before and A, B, D now, A and B are found in the new list and C is
    // deleted. The first point that cannot be deleted ends the loop, and the false makes
    // StoreColumn give up as a whole.
    return std::ranges::all_of(former.GetMeasuredPoints(), [&points](const ODM::DbTechnicalPointRefC& point) {
        return std::ranges::count(points, point) > 0 ||
               ABL::DBCommonFunctionsC::DeletePoint(point.GetDatabase(), point) == ABL::OD_DeleteSuccess;
    });
}

}  // namespace

void DbColumnResultAccessor::WriteColumn(const Column& column)
{
    if (!VERIFY(column.GetCorners()->size() > 0 || column.GetFlanges()->size() > 0)) {
        return;
    }
    int number = 0;
    const auto writePoints = [&](const char* kind, const DbPointCollection& points) {
        for (const auto& point : points.GetDbPoints()) {
            SetValue(MakeKey(kind, ++number).c_str(), point);
        }
    };
    writePoints("Corner", *column.GetCorners());
    writePoints("Flange", *column.GetFlanges());
    const auto writeDeviation = [this](const char* key, const MeanValue& statistics) {
        // A negative deviation is left out, so its key is missing from the record; zero is stored.
        if (statistics.StdDev >= 0.0) {
            SetValue(key, ODM::DbVariantC(statistics.StdDev, ODM::DbVariantC::VU_Length));
        }
    };
    writeDeviation("StdDevX", column.GetCenterStatisticX());
    writeDeviation("StdDevY", column.GetCenterStatisticY());
    writeDeviation("StdDevZ", column.GetCenterStatisticHt());
}

void DbColumnResultAccessor::ReadColumn(Column& column) const
{
    const auto readPoints = [this](const char* kind, int count, DbPointCollection& points) {
        ODM::DbVariantC value;
        // The first missing key ends the loop, so the numbers must run without a gap. A key whose
        // point is gone does not end it: with the second corner deleted, Corner1, Corner3 and
        // Corner4 are still read.
        for (int i = 1; i <= count && GetValue(MakeKey(kind, i).c_str(), value); ++i) {
            if (const auto point = value.GetPointVal(); !IsGone(point)) {
                points.Add(point);
            }
        }
    };
    readPoints("Corner", MAX_CORNERS, *column.GetCorners());
    readPoints("Flange", MAX_FLANGES, *column.GetFlanges());
    // Corners win over flanges. Without any point the type stays as it was, which LoadColumns
    // recognises by MT_Undefined.
    if (column.GetCorners()->size() > 0) {
        column.SetType(Column::MT_Corners);
    } else if (column.GetFlanges()->size() > 0) {
        column.SetType(Column::MT_Flanges);
    }
}

bool AppDbResults::StoreColumn(const ODM::DbApplicationRefC& application, const Column& column) const
{
    API::Log(LOG, 3, "Storing column %S", column.GetName());
    const ODM::DbTechnicalPointRefC center = column.GetCenterMeasured();
    if (!VERIFY(!application.IsNull()) || !VERIFY(!center.IsNull())) {
        return false;
    }
    return ODM::StoreWhole(center.GetDatabase(), [&] {
        constexpr unsigned computedPoint = 256;
        center->SetFlags(computedPoint);
        center->SetTimeStamp(GMAT::Now());  // it may have stood elsewhere before
        // A centre that already belongs to an application stays with it; the one passed in is used
        // for a centre that has none.
        ODM::DbApplicationRefC owner = center->GetApplication();
        if (owner.IsNull()) {
            owner = application;
            center->SetApplication(*owner);
        } else {
            API::Log(LOG, 3, "Updating column: %d (%S)", owner.GetUniqueId(), owner->GetName());
        }
        ODM::DbPointResultRefC record = FindRecord(center);
        if (record.IsNull()) {
            record =
                ODM::DbPointResultC::Create(center.GetDatabase(), ODM::DbApplicationC::COMPUTED_POINT, *owner, *center);
        } else {
            // Has to run before the record is cleared, because the former points are read from
            // that record.
            if (!DeleteFormerPoints(record, column)) {
                return false;
            }
            record->GetGenericResult()->Clear();  // it may have had more corners
            record->SetApplication(*owner);
        }
        record->SetTimeStamp(GMAT::Now());
        DbColumnResultAccessor accessor;
        accessor.WriteColumn(column);
        record->SetGenericResult(*accessor.GetResult());
        constexpr unsigned hasPointResults = 1;
        owner->SetFlags(hasPointResults);
        owner->SetTimeStamp(GMAT::Now());
        return true;
    });
}

/// Point and record in one, or the job would have a centre that its corners don't give.
bool AppDbResults::StoreCentre(const ODM::DbApplicationRefC& application, const Column& column) const
{
    const ODM::DbTechnicalPointRefC center = column.GetCenterMeasured();
    return VERIFY(!center.IsNull()) && ODM::StoreWhole(center.GetDatabase(), [&] {
               // The present position is changed rather than built anew, so that its other
               // contents stay.
               SDI::PositionC position = center->GetPosition();
               position.SetCoordinates(column.GetCenter().ToSDI());
               position.SetQuality(column.CalculateCQ());
               center->SetPosition(position);
               // A false from here also becomes the result of the outer block, so the new place is
               // not kept without its record.
               return StoreColumn(application, column);
           });
}

ColumnVecT AppDbResults::LoadColumns() const
{
    ColumnVecT columns;
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    if (job == nullptr) {
        return columns;
    }
    try {
        // The same role under which StoreColumn creates its records.
        const ODM::DbPointResRolenameFilterC ofColumns(ODM::DbApplicationC::COMPUTED_POINT);
        for (auto result = ODM::DbPointResultExtentC(job).Query(&ofColumns); !result.IsAtEnd(); result.Next()) {
            const ODM::DbTechnicalPointRefC center = result.Get()->GetTechnicalPoint();
            if (IsGone(center)) {
                continue;
            }
            const ColumnPtrT column = Column::Create();
            column->SetName(center->GetName());
            column->SetCenterMeasured(center);
            DbColumnResultAccessor accessor;
            accessor.Attach(*result.Get());
            accessor.ReadColumn(*column);
            if (column->GetType() == Column::MT_Undefined) {
                column->SetType(Column::MT_Single);  // its corners were deleted, the centre is still there
            }
            columns.push_back(column);
            API::Log(LOG, 3, "Column: %S AppId: %d", column->GetName(), center->GetApplication().GetUniqueId());
        }
    } catch (const ODM::DbErrorC& error) {
        // An error ends the loading, but the columns read before it are still returned.
        ABL::ReportDbError(error);
    }
    return columns;
}

}  // namespace GRD
