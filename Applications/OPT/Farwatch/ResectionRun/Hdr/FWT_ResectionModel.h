#pragma once

#include "FWT_PositionSetModel.h"
#include "FWT_ResectionSet.h"

#include <vector>

namespace FWT {

inline constexpr const wchar_t* DB_APPL_RESECTION_SET = L"TM_Placewise";

/// The set from which the station finds its own position. A job has one.
class ResectionModel : public PositionSetModel {
public:
    using ResectionSetPtrT = std::shared_ptr<ResectionSet>;

    SetPtrT CreateSet() const override;
    StringC GetAppId() const override { return DB_APPL_RESECTION_SET; }
    const char* GetPositionRoleName() const override { return "TM_PlacewisePos"; }

    ResectionSetPtrT GetResectionSet() const;  ///< null and reported when the model has none
    /// For a job without a set a proposal: that of the job measured before, else a new one with the settings used last.
    /// Stored, it is the job's.
    void LoadOrCreateSet();
    void DropProposal();  ///< with the points that came along
    int AcceptSet();      ///< as UpdateSet; a proposal is the job's from now on, and its points are known ones
    /// The job's, as the surveyor stored it; neither a proposal nor one that was made with the job.
    bool LoadStoredSet();
    void ApplyConfiguredSettings(const ResectionSetPtrT& set) const;
    void StoreAsConfiguredSettings(const ResectionSetPtrT& set) const;

protected:
    bool IsProposal() const override;
    void ReadSetRecord(const ODM::DbApplicationRefC& entry, const SetPtrT& set) const override;
    std::unique_ptr<DbPositionSetAccessor> CreateSetAccessor(const SetPtrT& set) const override;
    StringC GetUseOfPoints(const PositionSet& set) const override;

private:
    bool CopyFromPreviousJob();

    std::vector<StringC> m_proposedPoints;  ///< the job had none of these
};

}  // namespace FWT
