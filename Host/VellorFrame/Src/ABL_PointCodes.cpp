/*
 * Lists the names of the codes in the measurement job, sorted by the database and limited to one
 * kind on request. Each call queries the job again, so callers see new codes but should not keep
 * positions from an earlier list.
 */
#include "ABL_PointCodes.h"

#include "ABL_AppSystemInfo.h"
#include "API_Log.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbError.h"

namespace ABL {

std::vector<StringC> GetCodeNames(int kind)
{
    std::vector<StringC> names;
    ODM::DbDatabaseC* job = GetMeasurementJob();
    if (job == nullptr) {
        return names;
    }
    try {
        const ODM::DbSortCriterionC byName(0, ODM::DbSortCriterionC::SC_Name);
        for (auto i = ODM::DbCodeDescriptorExtentC(job).Query(nullptr, byName); !i.IsAtEnd(); i.Next()) {
            const ODM::DbCodeDescriptorRefC code = i.Get();
            if (kind == 0 || code->GetKind() == kind) {
                names.push_back(code->GetName());
            }
        }
    } catch (const ODM::DbErrorC& error) {
        // The names read before the error are still returned, so a list may be incomplete.
        API::Log(nullptr, 6, "Codes of the job: %s", error.what());
    }
    return names;
}

std::vector<StringC> GetPointCodes()
{
    return GetCodeNames(ODM::DbCodeDescriptorC::CK_Point);
}

}  // namespace ABL
