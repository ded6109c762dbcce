/*
 * Reads station position, instrument height and reflector height from the instrument's setup and
 * measuring data. Each call fetches the data anew and nothing is stored between calls. The single
 * instance is created at first use.
 */
#include "WP_OptInformation.h"

#include "ABL_DBCommonFunctions.h"
#include "API_Assert.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_MeasData.h"

namespace WP {

OptInformationC* OptInformationC::m_poSingleton = nullptr;

OptInformationC* OptInformationC::Instance()
{
    if (m_poSingleton == nullptr) {
        m_poSingleton = new OptInformationC;
    }
    return m_poSingleton;
}

void OptInformationC::Cleanup()
{
    delete m_poSingleton;
}

OptInformationC::~OptInformationC()
{
    // Cleared here, so Cleanup can be called twice and a later Instance creates a new object.
    m_poSingleton = nullptr;
}

GMP::Point3DC OptInformationC::GetInstrumentPosition() const
{
    TPI::InstrumentSetupC setup;
    GMP::Point3DC point;
    // Without a setup the point is returned as it was constructed.
    if (setup.Get()) {
        VERIFY(ABL::DBCommonFunctionsC::MapPosition2GeoPoint(setup.GetStationPosition(), point));
    }
    return point;
}

double OptInformationC::GetInstrumentHeight() const
{
    TPI::InstrumentSetupC setup;
    setup.Get();
    return setup.GetInstrumentHeight();
}

double OptInformationC::GetReflectorHeight() const
{
    TPI::MeasDataC settings;
    settings.Get();
    return settings.GetReflectorHeight();
}

}  // namespace WP
