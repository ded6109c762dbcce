/*
 * Hands out the sensor's settings and packs them into one CBOR byte string that TakeUpSettings can
 * restore. The getters follow the world first and return references to members, whose content can
 * change with later calls, so a caller that needs a fixed state has to copy it.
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

const SDI::OPTCorrectionC& SensorC::GetCorrection()
{
    FollowWorld();
    return m_correction;
}

const std::optional<InstrumentSetupC>& SensorC::GetSetUpByHand()
{
    FollowWorld();
    return m_setUpByHand;
}

void SensorC::ForgetSetUpByHand()
{
    // Comes first so that a station set up at the instrument but not yet noticed is forgotten too,
    // and not brought in by the next call.
    FollowWorld();
    m_setUpByHand.reset();
    m_settingsSubject.Notify(0);
}

void SensorC::SetSearchRange(double range)
{
    m_dSearchRange = range;
    m_settingsSubject.Notify(0);
}

std::string SensorC::PackSettings()
{
    FollowWorld();
    return ToBytes({{"station", ToBinary(m_setup.Pack())},
                    {"configuration", ToBinary(m_config.Pack())},
                    {"corrections", ToBinary(ODM::PackData(m_correction))},
                    {"correctionJob", m_strCorrectionJob.ToUtf8()},
                    {"searchRange", m_dSearchRange},
                    {"byHand", m_setUpByHand ? ToBinary(m_setUpByHand->Pack()) : nlohmann::json()}});
}

bool SensorC::TakeUpSettings(const std::string& bytes)
{
    try {
        const nlohmann::json packed = nlohmann::json::from_cbor(bytes);
        // Unpacked into locals first, so that a record damaged here fails before a setting is
        // changed.
        InstrumentSetupC setup = InstrumentSetupC::Unpack(FromBinary(packed.at("station")));
        MeasDataC config = MeasDataC::Unpack(FromBinary(packed.at("configuration")));
        const double searchRange = packed.at("searchRange");
        // A reset still unnoticed would otherwise replace the settings taken up below with the
        // defaults at the next call.
        FollowWorld();
        m_correction = ODM::UnpackData<SDI::OPTCorrectionC>(FromBinary(packed.at("corrections")));
        m_strCorrectionJob = StringC(packed.value("correctionJob", std::string()));
        m_dSearchRange = searchRange;
        setup.PutInForce();
        m_setUpByHand.reset();
        // A record may lack byHand and correctionJob; the other fields are required.
        if (const auto byHand = packed.value("byHand", nlohmann::json()); !byHand.is_null()) {
            m_setUpByHand = InstrumentSetupC::Unpack(FromBinary(byHand));
        }
        if (config.GetEDMMode() == SDI::OPTMeasDataC::EM_Tracking) {
            config.SetEDMMode(SDI::OPTMeasDataC::EM_Standard);  // it belonged to the screen that was open
        }
        config.PutInForce();
        return true;
    } catch (const std::exception&) {
        return false;
    }
}

}  // namespace TPI
