#pragma once

#include "FWT_MonitoringSet.h"
#include "FWT_PositionSetModel.h"

namespace FWT {

inline constexpr const wchar_t* DB_APPL_MONITORING_SET = L"TM_Set";

/// Monitoring sets. A new one has the settings of the one written last, but for those that track.
class MonitoringModel : public PositionSetModel {
public:
    using MonitoringSetPtrT = std::shared_ptr<MonitoringSet>;

    SetPtrT CreateSet() const override;
    StringC GetAppId() const override { return DB_APPL_MONITORING_SET; }
    const char* GetPositionRoleName() const override { return "TM_SetPos"; }

    void ApplyDefaults(const MonitoringSetPtrT& set) const;
    void StoreDefaults(const MonitoringSetPtrT& set) const;

protected:
    void ReadSetRecord(const ODM::DbApplicationRefC& entry, const SetPtrT& set) const override;
    std::unique_ptr<DbPositionSetAccessor> CreateSetAccessor(const SetPtrT& set) const override;
    StringC GetUseOfPoints(const PositionSet& set) const override;
    void WritePositions() const override;  ///< and which of them are masters
};

}  // namespace FWT
