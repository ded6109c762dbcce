#pragma once

#include "CPI_Borrowed.h"

namespace TPI {

/// What an application changes on the total station for a while. A member of who changes it:
///
///     m_height.Borrow();  // before the change
///     ...
///     m_height.GiveBack();  // at the end; the destructor does it, too, and the next start after a power cut
class VELLOR_EXPORT BorrowedC : public CPI::BorrowedC {
public:
    enum SettingT {
        BS_Station,
        BS_StationLeft,    ///< the same by who carries the instrument on: after a power cut the surveyor is asked
        BS_Configuration,  ///< all of MeasDataC
        // The other values may be changed meanwhile and stay.
        BS_ReflectorHeight,
        BS_DistanceMode,
        BS_Target,         ///< the prism with its height, or that there was none
        BS_Reflectorless,  ///< that there was no prism; what is chosen for the rod meanwhile stays
    };
    explicit BorrowedC(SettingT setting);

    void Borrow();

private:
    SettingT m_setting;
};

}  // namespace TPI
