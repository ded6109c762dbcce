#pragma once

#include "WP_SetoutItems.h"

namespace WP {

/// Guidance to the defined point.
class SetoutBullseyeDataC : public SetoutItemsC {
public:
    SetoutBullseyeDataC();
    bool GetDouble(int id, RCL::DoubleC& value) const override;
    bool SetDouble(int id, const RCL::DoubleC& value) override;
    bool GetStr(int id, StringC& value) const override { return Get(id, value); }
    /// The text goes with MVI_ActPntTime, not with the number that shares its item.
    bool InitValue(int id) override;
    void Init() override;

private:
    RCL::DoubleC m_twelfth;  ///< the only number that is a text, too
};

}  // namespace WP
