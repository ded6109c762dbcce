#pragma once

#include "GMP_Point3D.h"

namespace WP {

/// The total station as it stands now.
class OptInformationC {
public:
    static OptInformationC* Instance();
    static void Cleanup();

    GMP::Point3DC GetInstrumentPosition() const;  ///< empty without setup
    // Metres.
    double GetInstrumentHeight() const;
    double GetReflectorHeight() const;

private:
    OptInformationC() = default;
    virtual ~OptInformationC();

    static OptInformationC* m_poSingleton;
};

}  // namespace WP
