/*
 * Saves settings of the total station as packed bytes and registers, per kind, how they are put
 * back. Borrow packs the setup or the whole configuration; the registered functions unpack it and
 * put it in force, for most kinds by changing only some values of the present configuration.
 * Registration happens during static initialisation, before any Borrow can rely on it.
 */
#include "TPI_Borrowed.h"

#include "TPI_InstrumentSetup.h"
#include "TPI_Sensor.h"

namespace TPI {
namespace {

// Indexed by SettingT, so the order must be that of the enumeration. Both station settings share
// one name and with it one way back.
constexpr const char* KINDS[] = {"Station",      "Station", "Configuration", "ReflectorHeight",
                                 "DistanceMode", "Target",  "Reflectorless"};

/// @param PutBackT changes the present configuration
template <class PutBackT>
void Register(BorrowedC::SettingT setting, PutBackT)
{
    // PutBackT serves as a type only: the inner lambda makes a new one, which works just for
    // lambdas without captures.
    CPI::BorrowedC::Register(KINDS[setting], [](const std::string& before) {
        MeasDataC present = Sensor()->GetConfig();
        PutBackT()(present, MeasDataC::Unpack(before));
        present.PutInForce();
        return true;
    });
}

[[maybe_unused]] const bool isRegistered = [] {
    CPI::BorrowedC::Register(KINDS[BorrowedC::BS_Station], [](const std::string& before) {
        // A station set up at the instrument meanwhile wins over the saved one.
        Sensor()->GetSetUpByHand().value_or(InstrumentSetupC::Unpack(before)).PutInForce();
        return true;
    });
    Register(BorrowedC::BS_Configuration, [](MeasDataC& present, const MeasDataC& before) { present = before; });
    Register(BorrowedC::BS_ReflectorHeight, [](MeasDataC& present, const MeasDataC& before) {
        present.SetReflectorHeight(before.GetReflectorHeight(), before.GetReflectorHeightSource());
    });
    Register(BorrowedC::BS_DistanceMode, [](MeasDataC& present, const MeasDataC& before) {
        // The base class's setter skips the capability check, which could refuse the old mode.
        present.OPTMeasDataC::SetEDMMode(before.GetEDMMode());
    });
    Register(BorrowedC::BS_Target, [](MeasDataC& present, const MeasDataC& before) { present.TakeTargetOf(before); });
    Register(BorrowedC::BS_Reflectorless, [](MeasDataC& present, const MeasDataC& before) {
        // Needs a copy, as TakeTargetOf overwrites the rod, too. A prism chosen meanwhile at 1.80
        // ends up as the waiting rod with 1.80, while the target is the old one again.
        if (const MeasDataC rod = present; !rod.IsReflectorless()) {
            present.TakeTargetOf(before);
            present.SetRodReflector(rod.GetReflectorName());
            present.SetRodHeight(rod.GetReflectorHeight());
        }
    });
    return true;
}();

}  // namespace

BorrowedC::BorrowedC(SettingT setting) : CPI::BorrowedC(KINDS[setting]), m_setting(setting) {}

void BorrowedC::Borrow()
{
    if (m_setting != BS_Station && m_setting != BS_StationLeft) {
        CPI::BorrowedC::Borrow(Sensor()->GetConfig().Pack());
        return;
    }
    // A second Borrow must not forget what was set up by hand since the first.
    if (!IsBorrowed()) {
        Sensor()->ForgetSetUpByHand();
    }
    InstrumentSetupC station = Sensor()->GetSetup();
    const std::string before = station.Pack();
    // The bytes in before are packed already, so the doubt goes into the second copy only. Without
    // a station there is nothing to doubt.
    if (m_setting == BS_StationLeft && station.GetSetupStatus() != SDI::OPTSetupDataC::ISS_NullState) {
        station.SetInDoubt();
    }
    CPI::BorrowedC::Borrow(before, station.Pack());
}

}  // namespace TPI
