#include "ATH_AppConfigModel.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "ATH_Config.h"
#include "CPI_Archive.h"
#include "GUI_ModelHandler.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "IO_Utils.h"

namespace ATH {
namespace {

bool ReadPoint(CPI::ArchiveC& archive, GMP::Point3DC& point)
{
    double x = 0.0, y = 0.0, z = 0.0;
    if (!archive.Read(x) || !archive.Read(y) || !archive.Read(z)) {
        return false;
    }
    point = {x, y, z};
    return true;
}

void WritePoint(CPI::ArchiveC& archive, const GMP::Point3DC& point)
{
    archive.Write(point.GetX());
    archive.Write(point.GetY());
    archive.Write(point.GetZ());
}

}  // namespace

const EventInfoT& GetEventInfo(int event)
{
    static constexpr EventInfoT events[] = {
        {"Discus", T_ATH_THROW_DISCUS, T_ATH_RANKING_DISCUS, 1.25F},
        {"Hammer", T_ATH_THROW_HAMMER, T_ATH_RANKING_HAMMER, 1.0675F},
        {"Shot putt", T_ATH_THROW_SHOT_PUTT, T_ATH_RANKING_SHOTPUTT, 1.0675F},
        {"Javelin", T_ATH_THROW_JAVELIN, T_ATH_RANKING_JAVELIN, 8.0F},
        {"Long jump", T_ATH_LONG_JUMP, T_ATH_RANKING_LONG_JUMP, 0.0F},
        {"Pole vault", T_ATH_POLE_VAULT, T_ATH_RANKING_POLE_VAULT, 0.0F},
    };
    return events[VERIFY(event >= AE_Discus && event <= AE_PoleVault) ? event - 1 : 0];
}

void ThrowConfigModelC::SetCentre(int event, const GMP::Point3DC& centre)
{
    if (IsThrow(event)) {
        m_centres[static_cast<std::size_t>(event - 1)] = centre;
    }
}

GMP::Point3DC ThrowConfigModelC::GetCentre(int event) const
{
    return IsThrow(event) ? m_centres[static_cast<std::size_t>(event - 1)] : GMP::Point3DC();
}

bool ThrowConfigModelC::IsCentreDefined(int event) const
{
    return !GetCentre(event).IsEmpty();
}

bool ThrowConfigModelC::Read(CPI::ArchiveC& archive)
{
    for (GMP::Point3DC& centre : m_centres) {
        bool isDefined = false;
        if (!archive.Read(isDefined) || !ReadPoint(archive, centre)) {
            return false;
        }
        if (!isDefined) {
            centre.Clear();
        }
    }
    return true;
}

void ThrowConfigModelC::Write(CPI::ArchiveC& archive) const
{
    for (const GMP::Point3DC& centre : m_centres) {
        archive.Write(!centre.IsEmpty());
        WritePoint(archive, centre);
    }
}

bool HzJumpConfigModelC::Read(CPI::ArchiveC& archive)
{
    return archive.Read(m_bDefined) && ReadPoint(archive, m_from) && ReadPoint(archive, m_to);
}

void HzJumpConfigModelC::Write(CPI::ArchiveC& archive) const
{
    archive.Write(m_bDefined);
    WritePoint(archive, m_from);
    WritePoint(archive, m_to);
}

bool PoleConfigModelC::Read(CPI::ArchiveC& archive)
{
    return archive.Read(m_bDefined) && archive.Read(m_ground.m_dCoefficient) && archive.Read(m_ground.m_dConstant) &&
           ReadPoint(archive, m_base1) && ReadPoint(archive, m_base2);
}

void PoleConfigModelC::Write(CPI::ArchiveC& archive) const
{
    archive.Write(m_bDefined);
    archive.Write(m_ground.m_dCoefficient);
    archive.Write(m_ground.m_dConstant);
    WritePoint(archive, m_base1);
    WritePoint(archive, m_base2);
}

AppConfigModelC* AppConfigModelC::Instance()
{
    static const GUI::ModelHandlerC holder = [] {
        GUI::ModelHandlerC made;
        made.SetModel(new AppConfigModelC);
        return made;
    }();
    return static_cast<AppConfigModelC*>(holder.GetModel());
}

AppConfigModelC::AppConfigModelC()
{
    SetApplicationId(APP_ID);
    SetConfigurationId(1);
    SetVersion(2);
    SetTitle(StringC(APP_ID, T_ATH_MAINDLG_TITLE));
    SetDefaults();
}

const AppConfigModelC::EventSettingsT& AppConfigModelC::GetEventSettings(int event) const
{
    return m_events[VERIFY(event >= AE_Discus && event <= AE_PoleVault) ? static_cast<std::size_t>(event - 1) : 0];
}

void AppConfigModelC::SetEventSettings(int event, float radius, int decimals)
{
    if (event < AE_Discus || event > AE_PoleVault) {
        return;
    }
    EventSettingsT& settings = m_events[static_cast<std::size_t>(event - 1)];
    if (IsThrow(event) && radius > 0.0F) {
        settings.m_fRadius = radius;
    }
    if (decimals > 0) {
        settings.m_nDecimals = static_cast<char>(decimals);
    }
}

StringC AppConfigModelC::GetLogFilePath() const
{
    return IO::Path::Combine(IO::Utils::ComposePath(ABL::AppSystemInfoC::eInternalMemory, IO::F_Data), m_strLogFile);
}

void AppConfigModelC::SetDefaults()
{
    constexpr int twoDecimals = 2;
    m_bWriteLog = true;
    m_strLogFile = "Athletics.log";
    if (!IO::File::Exists(GetLogFilePath())) {
        IO::File::Create(GetLogFilePath());  // or the settings would have no file to show
    }
    for (int event = AE_Discus; event <= AE_PoleVault; ++event) {
        SetEventSettings(event, GetEventInfo(event).m_fRadius, twoDecimals);
    }
    m_bOutput = true;
    m_nMessageFormat = MF_Mark;
    m_uPort = ABL_SystemState()->GetPlatformKind() == 1 ? 1 : 0;
    m_iLastEvent = AE_PoleVault;
}

void AppConfigModelC::ResetSetups()
{
    m_throws = {};
    m_jumps = {};
    m_pole = {};
}

bool AppConfigModelC::SaveToArchive(CPI::ArchiveC* archive) const
{
    if (archive == nullptr) {
        return false;
    }
    archive->Write(m_strLogFile);
    archive->Write(m_bWriteLog);
    for (int event = AE_Discus; event <= AE_PoleVault; ++event) {
        const EventSettingsT& settings = GetEventSettings(event);
        if (IsThrow(event)) {
            archive->Write(settings.m_fRadius);
        }
        archive->Write(settings.m_nDecimals);
    }
    archive->Write(m_bOutput);
    archive->Write(m_uPort);
    archive->Write(m_nMessageFormat);
    m_jumps.Write(*archive);
    m_throws.Write(*archive);
    m_pole.Write(*archive);
    archive->Write(static_cast<short>(m_iLastEvent));
    return true;
}

bool AppConfigModelC::Read(CPI::ArchiveC& archive)
{
    if (!archive.Read(m_strLogFile) || !archive.Read(m_bWriteLog)) {
        return false;
    }
    for (int event = AE_Discus; event <= AE_PoleVault; ++event) {
        EventSettingsT settings;
        if ((IsThrow(event) && !archive.Read(settings.m_fRadius)) || !archive.Read(settings.m_nDecimals)) {
            return false;
        }
        SetEventSettings(event, settings.m_fRadius, settings.m_nDecimals);
    }
    short lastEvent = 0;
    if (!archive.Read(m_bOutput) || !archive.Read(m_uPort) || !archive.Read(m_nMessageFormat) ||
        !m_jumps.Read(archive) || !m_throws.Read(archive) || !m_pole.Read(archive) || !archive.Read(lastEvent)) {
        return false;
    }
    if (lastEvent >= AE_Discus && lastEvent <= AE_PoleVault) {
        m_iLastEvent = lastEvent;
    }
    return true;
}

bool AppConfigModelC::LoadFromArchive(CPI::ArchiveC* archive)
{
    SetDefaults();
    if (archive != nullptr && !Read(*archive)) {
        SetDefaults();
        ResetSetups();
    }
    return true;
}

void AppConfigModelC::Save()
{
    if (m_pConfigController != nullptr) {
        VERIFY(m_pConfigController->StoreConfigData());
    }
}

}  // namespace ATH
