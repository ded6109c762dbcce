#pragma once

#include "FWT_PositionSetModel.h"
#include "FWT_ResectionSet.h"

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
    /// A job without a set gets that of the job measured before, else a new one with the settings used last.
    void LoadOrCreateSet();
    void ApplyConfiguredSettings(const ResectionSetPtrT& set) const;
    void StoreAsConfiguredSettings(const ResectionSetPtrT& set) const;

protected:
    void ReadSetRecord(const ODM::DbApplicationRefC& entry, const SetPtrT& set) const override;
    std::unique_ptr<DbPositionSetAccessor> CreateSetAccessor(const SetPtrT& set) const override;

private:
    bool CopyFromPreviousJob();
};

}  // namespace FWT
