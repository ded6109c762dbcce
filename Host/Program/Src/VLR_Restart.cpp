#include "VLR_Restart.h"

#include "ABL_JobManagementController.h"
#include "API_File.h"
#include "GUI_Application.h"
#include "GUI_Screen.h"
#include "ODM_DbData.h"
#include "OS_PassTime.h"
#include "SIM_World.h"
#include "TPI_Correction.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_MeasData.h"
#include "TPI_Sensor.h"
#include "VLR_Applications.h"

#include <linux/close_range.h>
#include <unistd.h>
#include <cstdio>
#include <fstream>
#include <iterator>
#include <nlohmann/json.hpp>

namespace VLR {
namespace {

using nlohmann::json;

/// Kept from the end of the program to its next start.
std::filesystem::path GetKeptFile(const std::filesystem::path& data)
{
    return data / "restart";
}

json ToBinary(const std::string& bytes)
{
    return json::binary({bytes.begin(), bytes.end()});
}

std::string FromBinary(const json& binary)
{
    const auto& bytes = binary.get_binary();
    return {bytes.begin(), bytes.end()};
}

void KeepInstruments(const std::filesystem::path& data)
{
    json kept = {{"site", SIM::WorldC::Get().ToCalls()},
                 {"searchRange", TPI::Sensor()->GetSearchRange()},
                 {"timeLeft", OS::InterruptTime()}};
    SIM::WorldC::Get().Connect(SIM::SE_Opt);  // its settings are there without the cable, too
    TPI::InstrumentSetupC setup;
    TPI::CorrectionC correction;
    TPI::MeasDataC configuration;
    setup.Get();
    if (correction.Get() && configuration.Get()) {
        kept["setup"] = ToBinary(ODM::PackData(static_cast<const SDI::OPTSetupDataC&>(setup)));
        kept["correction"] = ToBinary(ODM::PackData(static_cast<const SDI::OPTCorrectionC&>(correction)));
        kept["configuration"] = ToBinary(ODM::PackData(static_cast<const SDI::OPTMeasDataC&>(configuration)));
    }
    const std::vector<std::uint8_t> bytes = json::to_cbor(kept);
    API::WriteWholeFile(StringC(GetKeptFile(data).string()), std::string(bytes.begin(), bytes.end()));
}

std::vector<std::string> GetArguments(const OptionsT& options, int port, const ApplicationsC& applications)
{
    std::vector<std::string> arguments = {"vellor", "--port", std::to_string(port), "--data", options.m_data.string()};
    const GUI::ApplicationC* const front = GUI::ScreenC::Instance()->GetApplication();
    for (const InstalledT& installed : applications.GetAll()) {
        if (front != nullptr && installed.m_iId == front->GetApplicationId()) {
            arguments.push_back(installed.m_strName);
        }
    }
    if (options.m_bLine) {
        arguments.emplace_back("--line");
    }
    if (!options.m_strCloudServer.empty()) {
        arguments.emplace_back("--cloud");
        arguments.push_back(options.m_strCloudServer + ":" + std::to_string(options.m_iCloudPort) + ":" +
                            options.m_strCloudCertificate);
    }
    return arguments;
}

void Restart(std::vector<std::string> arguments)
{
    std::vector<char*> list;
    for (std::string& argument : arguments) {
        list.push_back(argument.data());
    }
    list.push_back(nullptr);
    std::fflush(nullptr);
    // The port above all: the next program listens on it.
    constexpr unsigned firstOwn = 3;
    close_range(firstOwn, ~0U, CLOSE_RANGE_CLOEXEC);
    execv("/proc/self/exe", list.data());
}

}  // namespace

void OfferRestart(const OptionsT& options, int port, const ApplicationsC& applications)
{
    ABL::JobManagementControllerC::SetReset([options, port, &applications] {
        KeepInstruments(options.m_data);
        Restart(GetArguments(options, port, applications));
    });
}

bool TakeUpInstruments(const std::filesystem::path& data)
{
    const std::filesystem::path file = GetKeptFile(data);
    std::ifstream stream(file, std::ios::binary);
    if (!stream) {
        return false;
    }
    const std::vector<char> bytes{std::istreambuf_iterator<char>(stream), {}};
    std::error_code ignored;
    std::filesystem::remove(file, ignored);
    const json kept = json::from_cbor(bytes, true, false);
    SIM::WorldC& world = SIM::WorldC::Get();
    world.Reset();
    std::string error;
    if (!kept.contains("site") || !world.Run(kept["site"], error)) {
        return false;
    }
    if (const long long left = kept.value("timeLeft", 0LL); left > 0) {
        OS::PassTime(left);
    }
    if (kept.contains("setup")) {
        const bool isConnected = world.IsConnected(SIM::SE_Opt);
        world.Connect(SIM::SE_Opt);
        TPI::InstrumentSetupC(ODM::UnpackData<SDI::OPTSetupDataC>(FromBinary(kept["setup"]))).Activate();
        TPI::CorrectionC(ODM::UnpackData<SDI::OPTCorrectionC>(FromBinary(kept["correction"]))).Activate();
        TPI::MeasDataC(ODM::UnpackData<SDI::OPTMeasDataC>(FromBinary(kept["configuration"]))).Activate();
        TPI::Sensor()->SetSearchRange(kept["searchRange"]);
        world.Connect(SIM::SE_Opt, isConnected);
    }
    return true;
}

}  // namespace VLR
