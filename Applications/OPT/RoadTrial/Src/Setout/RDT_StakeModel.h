#pragma once

#include "WP_SetoutModel.h"

namespace RDT {

/// Values of a line or slope that is staked, and what the job keeps of them.
class StakeModelC : public WP::SetoutModelC {
public:
    explicit StakeModelC(const char* setoutType);

    bool StorePointResult(const ODM::DbPointResultRefC& result) override;
    bool StoreApplSettings() override;

protected:
    void StoreSetoutType(WP::ACS::DbHeaderAccessorC& header) const override;

private:
    const char* m_szSetoutType;
};

}  // namespace RDT
