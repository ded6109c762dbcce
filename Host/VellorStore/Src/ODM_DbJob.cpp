/*
 * Answers questions about a job as a whole. Size and time of change come from the file system, the
 * extent from the region index, the sub kind from the store, and the rest from fields of the job's
 * record. SetCoordinateSystem also tells the store of the change, so the reference should not be
 * written past it.
 */
#include "ODM_DbJob.h"

#include "GMAT_DateTime.h"
#include "GMP_Undefined.h"
#include "ODM_DbRecord.h"
#include "ODM_DbTransformationSet.h"
#include "ODM_JobFiles.h"
#include "SDI_Position.h"

#include <sys/stat.h>

namespace ODM {
namespace {

// Stands in for jobs without the field ".LeapSeconds".
constexpr signed char LEAP_SECONDS = 18;
constexpr char SYSTEM[] = ".CoordinateSystem";

/// Size in bytes and time of the last change of the job's file and its log.
std::pair<long long, long long> GetFileStatus(const DbObjectC& record)
{
    // Stays 0 and 0 for a null record and when no file can be read.
    std::pair<long long, long long> sum;
    if (!record.IsNull()) {
        const std::string& path = record.GetDatabase()->GetStore().GetPath();
        for (const char* suffix : {"", "-wal"}) {
            struct stat status {};
            // SQLite can hold recent changes in the "-wal" file before they reach the job's file,
            // so both count: the sizes are added, of the times the later one is taken. A file of
            // 4096 bytes with a log of 1000 gives 5096.
            if ((*suffix == '\0' || HasLog(path)) && stat((path + suffix).c_str(), &status) == 0) {
                sum = {sum.first + status.st_size, std::max<long long>(sum.second, status.st_mtime)};
            }
        }
    }
    return sum;
}

}  // namespace

int DbJobC::GetSubKind() const
{
    return IsNull() ? 0 : GetDatabase()->GetStore().GetSubKind();
}

void DbJobC::SetSubKind(int subKind)
{
    RequireStore(GetDatabase()).SetSubKind(subKind);
}

double DbJobC::GetModificationTime() const
{
    return GMAT::DateTimeFromTimeT(GetFileStatus(*this).second);
}

unsigned DbJobC::GetSize() const
{
    constexpr long long largest = std::numeric_limits<unsigned>::max();
    // A job too large for the result gets the largest unsigned number instead of one that has
    // wrapped around to something small.
    return static_cast<unsigned>(std::min(GetFileStatus(*this).first, largest));
}

unsigned DbJobC::GetValidity() const
{
    // Leap seconds are always known.
    return GetValue(".TimeZone").IsNull() ? 2 : 3;
}

signed char DbJobC::GetLeapSeconds() const
{
    const DbVariantC seconds = GetValue(".LeapSeconds");
    return seconds.IsNull() ? LEAP_SECONDS : seconds.GetCharVal();
}

bool DbJobC::GetExtent(double& northMin, double& eastMin, double& northMax, double& eastMax) const
{
    if (IsNull()) {
        return false;
    }
    // The index is rounded outwards: whatever can hold the extreme value is looked at itself.
    DbStoreC& store = GetDatabase()->GetStore();
    // Gives the extreme coordinate of one axis, 0 for north and 1 for east, among the candidates
    // in the grid system. Without candidates, min and max still give a row, which holds NULL.
    const auto find = [&store](const std::string& extreme, int axis, const std::string& candidates) {
        DbStatementC select(store,
                            "SELECT " + extreme +
                                "(coordinate(data, ?)) FROM object WHERE id IN (SELECT id FROM region "
                                "WHERE system0 = ? AND " +
                                candidates + ")",
                            axis, int{SDI::CrsC::CS_Grid});
        return select.Step() ? select.GetReal(0) : GMP::UNDEFINED;
    };
    const auto findMin = [&](int axis, const std::string& column) {
        // Whatever starts above the smallest upper bound can't hold the minimum. With the ranges
        // 10 to 11, 10.5 to 12 and 20 to 21 that bound is 11, so the first two are read and the
        // third is not. The system written as 3 here and in findMax has to be the one that find
        // binds.
        return find("min", axis, column + "0 <= (SELECT min(" + column + "1) FROM region WHERE system0 = 3)");
    };
    const auto findMax = [&](int axis, const std::string& column) {
        // The mirror image: candidates reach at least up to the largest lower bound.
        return find("max", axis, column + "1 >= (SELECT max(" + column + "0) FROM region WHERE system0 = 3)");
    };
    const double north = findMin(0, "north");
    // The northing speaks for all four values. Without one, the caller's variables stay untouched.
    if (GMP::IsNAN(north)) {
        return false;
    }
    northMin = north;
    eastMin = findMin(1, "east");
    northMax = findMax(0, "north");
    eastMax = findMax(1, "east");
    return true;
}

StringC DbJobC::GetFolderName(int kind) const
{
    return kind == 1 ? "Images" : kind == 2 ? "Scans" : "";
}

DbTransformationSetRefC DbJobC::GetCoordinateSystem() const
{
    return {GetDatabase(), GetReference(SYSTEM)};
}

void DbJobC::SetCoordinateSystem(const DbTransformationSetC& system)
{
    // Setting the same system again neither writes nor tells the store of a change.
    if (GetCoordinateSystem() == system) {
        return;
    }
    SetReference(SYSTEM, system);
    GetDatabase()->GetStore().SetSystemChanged();
}

StringC DbJobC::GetCodelistName() const
{
    // The job itself serves as the codelist, under its own name, as soon as it has one record of
    // kind 11 with a name. LIMIT 1 ends the search at the first.
    const bool hasCode = !IsNull() && GetDatabase()->GetStore().GetNumber(
                                          "SELECT 1 FROM object WHERE kind = 11 AND name NOT NULL LIMIT 1") != 0;
    return hasCode ? GetName() : StringC();
}

}  // namespace ODM
