/*
 * Gives access to the configuration and the setup, and saves and restores the settings as one CBOR
 * byte string. The four fields are all required: if one is missing, TakeUpSettings returns false.
 */
#include "ODM_DbData.h"
#include "TPI_Packing.h"
#include "TPI_Sensor.h"

namespace TPI {

const MeasDataC& SensorC::GetConfig()
{
    FollowWorld();
    return m_config;
}

const InstrumentSetupC& SensorC::GetSetup()
{
    FollowWorld();
    return m_setup;
}

void SensorC::SetSearchRange(double range)
{
    m_dSearchRange = range;
    m_settingsSubject.Notify(0);
}

std::string SensorC::PackSettings()
{
    FollowWorld();
    // The configuration is packed as its base class, and TakeUpSettings builds a MeasDataC from
    // that again.
    return ToBytes({{"station", ToBinary(m_setup.Pack())},
                    {"configuration", ToBinary(ODM::PackData(static_cast<const SDI::OPTMeasDataC&>(m_config)))},
                    {"corrections", ToBinary(ODM::PackData(m_correction))},
                    {"searchRange", m_dSearchRange}});
}

bool SensorC::TakeUpSettings(const std::string& bytes)
{
    try {
        const nlohmann::json packed = nlohmann::json::from_cbor(bytes);
        InstrumentSetupC setup = InstrumentSetupC::Unpack(FromBinary(packed.at("station")));
        MeasDataC config(ODM::UnpackData<SDI::OPTMeasDataC>(FromBinary(packed.at("configuration"))));
        const double searchRange = packed.at("searchRange");
        // Has to precede the assignments, because a pending reset would later write the defaults
        // over them.
        FollowWorld();
        m_correction = ODM::UnpackData<SDI::OPTCorrectionC>(FromBinary(packed.at("corrections")));
        m_dSearchRange = searchRange;
        // Works out the setup status again from the station id and the coordinates.
        setup.GiveBack();
        if (config.GetEDMMode() == SDI::OPTMeasDataC::EM_Tracking) {
            config.SetEDMMode(SDI::OPTMeasDataC::EM_Standard);  // it belonged to the screen that was open
        }
        config.GiveBack();
        return true;
    } catch (const nlohmann::json::exception&) {
        return false;
    }
}

}  // namespace TPI
