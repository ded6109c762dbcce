#include "ABL_DMPointFilterSetting.h"

#include "ABL_ApplicationManager.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbJob.h"
#include "ODM_DbTechPointClassFilter.h"
#include "ODM_DbTechPointCodeFilter.h"
#include "ODM_DbTechPointNumberRangeFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechPointTimeRangeFilter.h"
#include "ODM_DbTechnicalPoint.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "ODM_DbTechnicalPointSortCriterion.h"

#include <nlohmann/json.hpp>

#include <limits>

namespace ABL {
namespace {

/// The same letters before others, as where points get their code.
ODM::DbCodeDescriptorRefC FindCode(ODM::DbDatabaseC* job, const StringC& name)
{
    auto found = ODM::DbCodeDescriptorC::Find(job, name);
    for (auto code = ODM::DbCodeDescriptorExtentC(job).Query(); found.IsNull() && !code.IsAtEnd(); code.Next()) {
        found = code.Get()->GetName().CompareNoCase(name) == 0 ? code.Get() : found;
    }
    return found;
}

}  // namespace

void DMPointFilterSettingC::GetQuery(ODM::DbDatabaseC* job, std::shared_ptr<ODM::DbTechnicalPointFilterListC>& filters,
                                     std::shared_ptr<ODM::DbTechnicalPointSortCriterionC>& order) const
{
    using ODM::DbSortCriterionC;
    filters = std::make_shared<ODM::DbTechnicalPointFilterListC>();
    filters->Add(std::make_unique<ODM::DbTechPointStatusFilterC>(0, ODM::DbTechnicalPointC::TS_LogDeleted));
    filters->Add(std::make_unique<ODM::DbTechPointClassFilterC>(m_uClasses));
    if ((m_iFilter & PF_IdRange) != 0) {
        filters->Add(std::make_unique<ODM::DbTechPointNumberRangeFilterC>(m_strIdFrom, m_strIdTo));
    }
    if ((m_iFilter & PF_TimeRange) != 0) {
        auto range = std::make_unique<ODM::DbTechPointTimeRangeFilterC>();
        constexpr double never = std::numeric_limits<double>::infinity();
        range->Set(m_dTimeFrom, m_dTimeTo > 0.0 ? m_dTimeTo : never);  // a single date may be given
        filters->Add(std::move(range));
    }
    if ((m_iFilter & PF_Code) != 0) {
        const auto code = FindCode(job, m_strCode);
        // No point has a code that the job lacks, and a null code would mean any.
        filters->Add(code.IsNull()
                         ? std::unique_ptr<ODM::DbFilterC>(std::make_unique<ODM::DbTechPointStatusFilterC>(~0U, ~0U))
                         : std::make_unique<ODM::DbTechPointCodeFilterC>(code));
    }
    if ((m_iFilter & PF_EnabledCodes) != 0) {
        filters->Add(std::make_unique<ODM::DbTechPointCodeFilterC>(ODM::DbCodeDescriptorRefC()));
    }
    const int key = m_iOrder == PO_Id || m_iOrder == PO_IdDown       ? DbSortCriterionC::SC_Name
                    : m_iOrder == PO_Code || m_iOrder == PO_CodeDown ? DbSortCriterionC::SC_Code
                    : m_iOrder == PO_Time || m_iOrder == PO_TimeDown ? DbSortCriterionC::SC_Time
                                                                     : DbSortCriterionC::SC_Storing;
    order = std::make_shared<ODM::DbTechnicalPointSortCriterionC>(m_iOrder % 2 == 0 && m_iOrder > 0, key);
}

bool DMPointFilterSettingC::ReadFromJob(ODM::DbDatabaseC* job)
{
    if (job == nullptr) {
        return false;
    }
    *this = DMPointFilterSettingC();
    const auto values = nlohmann::json::parse(job->GetJob()->GetPointFilter().ToUtf8(), nullptr, false);
    constexpr std::size_t count = 15;
    if (!values.is_array() || values.size() != count) {
        return true;
    }
    try {
        const auto getText = [&values](std::size_t index) { return StringC(values[index].get<std::string>()); };
        DMPointFilterSettingC read(values[7], values[1]);
        read.m_iFilter = values[0];
        read.m_strIdFrom = getText(2);
        read.m_strIdTo = getText(3);
        read.m_strCode = getText(4);
        read.m_dTimeFrom = values[5];
        read.m_dTimeTo = values[6];
        read.m_bValue9 = values[8];
        read.m_iValue10 = values[9];
        read.m_iValue11 = values[10];
        read.m_dValue12 = values[11];
        read.m_iValue13 = values[12];
        read.m_strValue14 = getText(13);
        read.m_strValue15 = getText(14);
        *this = read;
    } catch (const nlohmann::json::exception&) {
        // Text of an application: no filter of ours.
    }
    return true;
}

bool DMPointFilterSettingC::WriteToJob(ODM::DbDatabaseC* job) const
{
    if (job == nullptr) {
        return false;
    }
    const nlohmann::json values = {m_iFilter,
                                   m_iOrder,
                                   m_strIdFrom.ToUtf8(),
                                   m_strIdTo.ToUtf8(),
                                   m_strCode.ToUtf8(),
                                   m_dTimeFrom,
                                   m_dTimeTo,
                                   m_uClasses,
                                   m_bValue9,
                                   m_iValue10,
                                   m_iValue11,
                                   m_dValue12,
                                   m_iValue13,
                                   m_strValue14.ToUtf8(),
                                   m_strValue15.ToUtf8()};
    job->GetJob()->SetPointFilter(StringC(values.dump()));
    return true;
}

void DMPointFilterSettingC::NotifyChanged()
{
    ApplicationManagerC::Instance()->GetSubject()->Notify(ApplicationManagerC::AE_JobDataChanged);
}

FilterSettingC::FilterSettingC(int kind, const unsigned* ids) : m_iKind(kind)
{
    for (; ids != nullptr && *ids != 0; ++ids) {
        m_ids.push_back(*ids);
    }
}

}  // namespace ABL
