#include "TPI_Borrowed.h"

#include "ODM_DbData.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_Sensor.h"

namespace TPI {
namespace {

constexpr const char* KINDS[] = {"Station", "Configuration", "ReflectorHeight", "DistanceMode", "Reflectorless"};

MeasDataC Unpack(const std::string& before)
{
    return ODM::UnpackData<SDI::OPTMeasDataC>(before);
}

[[maybe_unused]] const bool isRegistered = [] {
    using CPI::BorrowedC;
    BorrowedC::Register(KINDS[TPI::BorrowedC::BS_Station], [](const std::string& before) {
        Sensor()->GetSetUpByHand().value_or(InstrumentSetupC::Unpack(before)).GiveBack();
        return true;
    });
    BorrowedC::Register(KINDS[TPI::BorrowedC::BS_Configuration], [](const std::string& before) {
        Unpack(before).GiveBack();
        return true;
    });
    BorrowedC::Register(KINDS[TPI::BorrowedC::BS_ReflectorHeight], [](const std::string& before) {
        const MeasDataC config = Unpack(before);
        MeasDataC present = Sensor()->GetConfig();
        if (present.IsReflectorless() && !config.IsReflectorless()) {
            present.SetRodHeight(config.GetReflectorHeight());
        } else {
            present.SetReflectorHeight(config.GetReflectorHeight(), config.GetReflectorHeightSource());
        }
        present.GiveBack();
        return true;
    });
    BorrowedC::Register(KINDS[TPI::BorrowedC::BS_DistanceMode], [](const std::string& before) {
        MeasDataC::GiveBackDistanceMode(Unpack(before).GetEDMMode());
        return true;
    });
    BorrowedC::Register(KINDS[TPI::BorrowedC::BS_Reflectorless], [](const std::string& before) {
        MeasDataC present = Sensor()->GetConfig();
        present.SetReflector(Unpack(before).GetReflectorName().c_str());
        present.GiveBack();
        return true;
    });
    return true;
}();

}  // namespace

BorrowedC::BorrowedC(SettingT setting) : CPI::BorrowedC(KINDS[setting]), m_setting(setting) {}

void BorrowedC::Borrow()
{
    if (m_setting == BS_Station && !IsBorrowed()) {
        Sensor()->GetSetUpByHand().reset();
    }
    CPI::BorrowedC::Borrow(m_setting == BS_Station
                               ? Sensor()->GetSetup().Pack()
                               : ODM::PackData(static_cast<const SDI::OPTMeasDataC&>(Sensor()->GetConfig())));
}

}  // namespace TPI
