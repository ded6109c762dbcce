#pragma once

#include "ABL_AppConfigController.h"

namespace WP {

/// Settings screen of the road library.
class BaseConfigControllerC : public ABL::AppConfigControllerC {
public:
    /// @param options bit 0: offers the chainage along chords
    explicit BaseConfigControllerC(unsigned options);

    bool LoadConfigData() override;

protected:
    unsigned GetOptions() const { return m_uOptions; }

private:
    unsigned m_uOptions;
};

}  // namespace WP
