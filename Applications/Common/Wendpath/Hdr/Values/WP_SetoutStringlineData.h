#pragma once

#include "WP_SetoutItems.h"

namespace WP {

/// The point and the line to stake, with the user's offsets.
class SetoutStringlineDataC : public SetoutItemsC {
public:
    SetoutStringlineDataC();
    bool GetDouble(int id, RCL::DoubleC& value) const override;
    bool GetBool(int id, bool& value) const override;
    bool SetBool(int id, bool value) override;
    bool InitValue(int id) override;
    void Init() override;

private:
    bool m_bUseDefOffChosen = false;  ///< else the kind of setout decides, which is not known from the start
};

}  // namespace WP
