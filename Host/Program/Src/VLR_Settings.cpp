/*
 * Writes the kind of sensor, the station's place and the packed instrument settings as one CBOR
 * file, and puts them back at a start. Once WatchSettings has run, a notice from either observed
 * subject posts a Keep to the event loop, and Keep writes when the bytes differ from those last
 * written. TakeUpSettings reads the same keys that Keep writes, so the two must change together.
 */
#include "VLR_Settings.h"

#include "ABL_SystemState.h"
#include "API_File.h"
#include "CPI_Sensor.h"
#include "OBS_Observer.h"
#include "OS_EventLoop.h"
#include "SIM_World.h"
#include "TPI_Sensor.h"
#include "VLR_SampleJob.h"

#include <fstream>
#include <iterator>
#include <utility>

#include <nlohmann/json.hpp>

namespace VLR {
namespace {

using nlohmann::json;

/// Where the total station stands: what PlaceStation takes.
json GetPlace()
{
    const json station = json::parse(SIM::WorldC::Get().Describe())["station"];
    json place;
    for (const char* const key : {"e", "n", "h", "instrumentHeight", "circleZero"}) {
        place[key] = station.at(key);
    }
    return place;
}

StringC GetFile()
{
    StringC folder;
    CPI::Sensor()->GetPath(CPI::SensorC::DE_System, CPI::SensorC::ftRoot, folder);
    return folder + L"instruments";
}

class KeeperC {
public:
    void Watch()
    {
        m_settings.Attach(TPI::Sensor()->GetSettingsSubject());
        m_sensor.Attach(ABL_SystemState()->GetSubject());
        Keep();
    }

    void Keep()
    {
        // Cleared before anything is read, so a notice that comes from here on posts another Keep.
        m_bAwaited = false;
        TPI::Sensor()->GetSetup();  // it may be another one now
        const std::string settings = TPI::Sensor()->PackSettings();
        const std::vector<std::uint8_t> bytes =
            json::to_cbor({{"sensor", ABL_SystemState()->GetSensorKind()},
                           {"station", GetPlace()},
                           {"settings", json::binary({settings.begin(), settings.end()})}});
        // m_kept changes only after a successful write, so after a failed one the next Keep tries
        // again even if nothing has changed.
        if (std::string kept(bytes.begin(), bytes.end()); kept != m_kept && API::WriteWholeFile(GetFile(), kept)) {
            m_kept = std::move(kept);
        }
    }

private:
    /// Several settings mostly change at once.
    void KeepSoon(int, int)
    {
        // The first notice sets the flag and posts; those that follow before Keep runs find it
        // set, so five changes at once give one write.
        if (!std::exchange(m_bAwaited, true)) {
            OS::EventLoopC::Get().Post([this] { Keep(); });
        }
    }

    bool m_bAwaited = false;
    std::string m_kept;
    OBS::ObserverC m_settings{[this](int a, int b) { KeepSoon(a, b); }};
    OBS::ObserverC m_sensor{[this](int a, int b) { KeepSoon(a, b); }};
};

KeeperC& Keeper()
{
    // Not destroyed at exit, so the pointer in a posted Keep stays valid.
    static auto& keeper = *new KeeperC;
    return keeper;
}

}  // namespace

void TakeUpSettings(SiteT site)
{
    std::ifstream stream(GetFile().ToUtf8(), std::ios::binary);
    const std::string bytes{std::istreambuf_iterator<char>(stream), {}};
    // Taken before the kept settings replace it, because SI_Given puts this setup in force again
    // on top of them.
    TPI::InstrumentSetupC present = TPI::Sensor()->GetSetup();
    try {
        // A file that is absent gives an empty string, which from_cbor rejects with an exception
        // that ends in the catch below.
        const json kept = json::from_cbor(bytes);
        const auto& settings = kept.at("settings").get_binary();
        const json& station = kept.at("station");
        if (site == SI_Sample) {
            SIM::WorldC::Get().PlaceStation(station.at("e"), station.at("n"), station.at("h"),
                                            station.at("instrumentHeight"), station.at("circleZero"));
        }
        TPI::Sensor()->TakeUpSettings({settings.begin(), settings.end()});
        if (site == SI_Given && present.GetSetupStatus() != SDI::OPTSetupDataC::ISS_NullState) {
            present.PutInForce();
        }
        ABL_SystemState()->SetSensorKind(kept.at("sensor"));
    } catch (const json::exception&) {  // the first start
        if (site == SI_Sample) {
            present.SetJobs({SAMPLE_JOB});
            present.PutInForce();
        }
    }
}

void WatchSettings()
{
    Keeper().Watch();
}

void KeepSettings()
{
    Keeper().Keep();
}

}  // namespace VLR
