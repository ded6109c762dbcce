#include "ABL_PointIds.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_GridConverter.h"
#include "ABL_PointIdModel.h"
#include "API_Log.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbError.h"
#include "SDI_Position.h"

namespace ABL {
namespace {

bool IsDigit(wchar_t character)
{
    return character >= L'0' && character <= L'9';
}

bool IsLetter(wchar_t character)
{
    constexpr wchar_t lastAscii = 0x7F;
    const wchar_t small = character | 0x20;
    return (small >= L'a' && small <= L'z') || character > lastAscii;
}

/// Hidden and constructed points have the class of measured ones, and yet no surveyor aimed at them.
bool IsMeasured(const ODM::DbTechnicalPointRefC& point)
{
    const SDI::PositionC position = point->GetPosition();
    const int subClass = position.GetCoordinateSubClass();
    return point->GetCoordinateClass() == SDI::PositionC::CC_Measured && subClass != SDI::PositionC::CSC_CoordGeom &&
           subClass != SDI::PositionC::CSC_GpsHiddenPoint && subClass != SDI::PositionC::CSC_OptHiddenPoint;
}

/// Null also while the card of the job is out.
ODM::DbTechnicalPointRefC FindPoint(ODM::DbDatabaseC* job, const StringC& pointId, unsigned classes = 0)
{
    try {
        return job == nullptr ? ODM::DbTechnicalPointRefC() : ODM::DbTechnicalPointC::Find(job, pointId, classes);
    } catch (const ODM::DbErrorC& error) {
        API::Log(nullptr, 6, "Looking for point %s: %s", pointId, error.what());
        return {};
    }
}

ODM::DbTechnicalPointRefC FindKnown(ODM::DbDatabaseC* job, const StringC& pointId)
{
    return FindPoint(job, pointId, ODM::DbTechnicalPointC::GetClassMask(SDI::PositionC::CC_Control));
}

/// The known point that the control job lends; null without one.
ODM::DbTechnicalPointRefC FindLent(const StringC& pointId)
{
    ODM::DbDatabaseC* const job = AppSystemInfoC::Instance()->GetJobDatabase(AppSystemInfoC::JM_DataJob);
    return FindKnown(job == GetMeasurementJob() ? nullptr : job, pointId);
}

/// Has the id of a lent point and lies elsewhere: this job counts for itself, such as from 1 on.
bool IsOwnPoint(const ODM::DbTechnicalPointRefC& point, const ODM::DbTechnicalPointRefC& lent)
{
    constexpr double besideIt = 1.0;
    SDI::PositionC here = point->GetPosition(), there = lent->GetPosition();
    GridConverterC().ToLocalGrid(here);
    GridConverterC().ToLocalGrid(there);
    return GetPlanDistance(here, there) > besideIt;
}

/// Sighted to set up or check the station. Nobody counts on from there: behind W3 may come W4, known as well.
bool IsSightOfKnownPoint(const ODM::DbTechnicalPointRefC& point)
{
    if (!IsMeasured(point)) {
        return false;
    }
    const auto lent = FindLent(point->GetName());
    return !FindKnown(point.GetDatabase(), point->GetName()).IsNull() || (!lent.IsNull() && !IsOwnPoint(point, lent));
}

/// "Zenith" is a name; only a letter that stands alone belongs to a series.
bool IsName(const std::wstring& id)
{
    return id.size() > 1 && IsLetter(id.back()) && IsLetter(id[id.size() - 2]);
}

/// Stations, pegs, runs and single points have numbers of their own: nobody counts on from there.
bool IsInRow(const ODM::DbTechnicalPointRefC& point)
{
    using PointT = ODM::DbTechnicalPointC;
    const auto purpose = point->GetPurpose();
    return purpose != PointT::PU_Station && purpose != PointT::PU_Peg && purpose != PointT::PU_Series &&
           (point->GetStatus() & PointT::TS_SingleId) == 0 && !IsName(point->GetName().c_str()) &&
           !IsSightOfKnownPoint(point);
}

bool IsOfApplication(const ODM::DbTechnicalPointRefC& point, int type)
{
    const ODM::DbApplicationRefC application = point->GetApplication();
    return !application.IsNull() && application->GetApplType() == type;
}

StringC FindNewestId(int kind, int applicationType)
{
    // Further back nobody remembers how he counted, and a monitoring year has a million points.
    constexpr int pointsLookedAt = 500;

    auto point = ODM::DbTechnicalPointExtentC(GetMeasurementJob()).Query(nullptr, ODM::NEWEST_FIRST);
    for (int i = 0; i < pointsLookedAt && !point.IsAtEnd(); ++i, point.Next()) {
        if (IsMeasured(point.Get()) == (kind == PointIdModelC::IK_Measured) &&
            (applicationType == 0 || IsOfApplication(point.Get(), applicationType)) && IsInRow(point.Get())) {
            return point.Get()->GetName();
        }
    }
    return StringC();
}

StringC ToId(long long number)
{
    return StringC(std::to_wstring(number));
}

/// A free id whose predecessor is taken, with few questions where ten thousand control points are numbered.
/// @param toId the id of a number; that of 0 counts as taken
template <class ToIdT, class IsTakenT>
StringC FindFreeId(const ToIdT& toId, const IsTakenT& isTaken)
{
    long long taken = 0;
    long long free = 1;
    while (isTaken(toId(free))) {
        taken = free;
        free *= 2;
    }
    while (free - taken > 1) {
        const long long middle = taken + (free - taken) / 2;
        (isTaken(toId(middle)) ? taken : free) = middle;
    }
    return toId(free);
}

/// For ids that end in a number: counted up many times. Empty when there is no room.
StringC CountUpBy(const StringC& pointId, long long steps)
{
    constexpr std::size_t mostDigits = 18;
    const std::wstring id = pointId.c_str();
    std::size_t place = id.size();
    while (place > 0 && IsDigit(id[place - 1]) && id.size() - place < mostDigits) {
        --place;
    }
    const std::wstring number = std::to_wstring(std::stoll(id.substr(place)) + steps);
    const std::size_t width = id.size() - place;
    const std::wstring zeros(width > number.size() ? width - number.size() : 0, L'0');
    const std::size_t longest = std::max<std::size_t>(id.size(), ODM::DbAbstractPointC::MAX_POINT_ID_SIZE);
    return place + zeros.size() + number.size() <= longest ? StringC(id.substr(0, place) + zeros + number) : StringC();
}

/// Ids may go on through those of lent points where columns are made one after the other, as in the design, too. In a
/// gap of the control job the points before it tell.
bool MayHaveLentIds(const StringC& pointId)
{
    constexpr int longestGap = 100;

    auto point = FindPoint(GetMeasurementJob(), pointId);
    if (!point.IsNull() && !IsMeasured(point)) {
        return true;
    }
    StringC id = pointId;
    for (int i = 0; i < longestGap && !point.IsNull(); ++i) {
        if (const auto lent = FindLent(id); !lent.IsNull()) {
            return IsOwnPoint(point, lent);
        }
        id = IsDigit(id.c_str()[id.GetLength() - 1]) ? CountUpBy(id, -1) : StringC();
        point = FindPoint(GetMeasurementJob(), id);
    }
    return false;
}

}  // namespace

StringC CountUp(const StringC& pointId)
{
    std::wstring id = pointId.c_str();
    size_t place = id.size();
    while (place > 0 && IsDigit(id[place - 1])) {
        --place;
        if (id[place] != L'9') {
            ++id[place];
            return StringC(id);
        }
        id[place] = L'0';
    }

    if (place < id.size()) {
        id.insert(place, 1, L'1');  // 99 becomes 100
        return id.size() <= ODM::DbAbstractPointC::MAX_POINT_ID_SIZE ? StringC(id) : StringC();
    }
    const wchar_t last = id.empty() ? L'\0' : id.back();
    if (IsName(id)) {
        return id.size() < ODM::DbAbstractPointC::MAX_POINT_ID_SIZE ? StringC(id + L'1') : StringC();
    }
    if ((last >= L'a' && last < L'z') || (last >= L'A' && last < L'Z')) {
        ++id.back();
        return StringC(id);
    }
    return StringC();
}

bool IsInMeasJob(const StringC& pointId)
{
    try {
        ODM::DbDatabaseC* job = GetMeasurementJob();
        return job != nullptr && !ODM::DbAbstractPointC::Find(job, pointId).IsNull();
    } catch (const ODM::DbErrorC& error) {
        API::Log(nullptr, 6, "Looking for point %s: %s", pointId, error.what());
        return false;
    }
}

StringC FindFreeIdAfter(const StringC& pointId)
{
    constexpr int steps = 100;  // letters are through by then

    const auto isTaken = [mayBeLent = MayHaveLentIds(pointId)](const StringC& id) {
        return IsInMeasJob(id) || (!mayBeLent && !FindLent(id).IsNull());
    };
    StringC id = CountUp(pointId);
    for (int i = 0; !id.IsEmpty() && isTaken(id); ++i) {
        if (i == steps) {
            return FindFreeId([&id](long long number) { return CountUpBy(id, number); }, isTaken);
        }
        id = CountUp(id);
    }
    return id;
}

StringC FindFirstId(int kind, int applicationType)
{
    try {
        if (GetMeasurementJob() != nullptr) {
            const StringC id = FindFreeIdAfter(FindNewestId(kind, applicationType));
            if (!id.IsEmpty()) {
                return id;
            }
        }
    } catch (const ODM::DbErrorC& error) {
        API::Log(nullptr, 6, "Looking for the newest point: %s", error.what());
    }
    return FindFreeId(ToId, IsInMeasJob);
}

}  // namespace ABL
