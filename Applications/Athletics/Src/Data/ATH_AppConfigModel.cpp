/*
 * Keeps the settings and the stadium set-ups of several jobs in one shared model, and moves them
 * to and from an archive. The Visit templates name the stored values in order; saving passes a
 * visitor that writes, loading one that reads, so both follow the same layout. A visitor that
 * returns false stops the walk. Set-ups are looked up by the name of the measurement job.
 */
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

#include <algorithm>

namespace ATH {
namespace {

template <class VisitT>
bool VisitPoint(VisitT visit, GMP::Point3DC& point)
{
    // A reading visitor needs variables it can fill, so the coordinates go through copies and
    // back. When writing, the point gets its own values again.
    double x = point.GetX(), y = point.GetY(), z = point.GetZ();
    const bool isWhole = visit(x) && visit(y) && visit(z);
    point = {x, y, z};
    return isWhole;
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
    // Events count from 1, the table from 0: event 4 takes entry 3, the javelin. The rows must
    // stay in the order of AthleticEventT.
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

template <class VisitT>
bool ThrowConfigModelC::Visit(VisitT visit)
{
    return std::ranges::all_of(m_centres, [&visit](GMP::Point3DC& centre) {
        // The flag is derived from the centre, not kept beside it. Coordinates are visited for an
        // undefined centre too, so the layout keeps its length; a flag read as false then empties
        // the centre, whatever coordinates came with it.
        bool isDefined = !centre.IsEmpty();
        const bool isWhole = visit(isDefined) && VisitPoint(visit, centre);
        if (!isDefined) {
            centre.Clear();
        }
        return isWhole;
    });
}

template <class VisitT>
bool HzJumpConfigModelC::Visit(VisitT visit)
{
    return visit(m_bDefined) && VisitPoint(visit, m_from) && VisitPoint(visit, m_to);
}

template <class VisitT>
bool PoleConfigModelC::Visit(VisitT visit)
{
    return visit(m_bDefined) && visit(m_ground.m_dCoefficient) && visit(m_ground.m_dConstant) &&
           VisitPoint(visit, m_base1) && VisitPoint(visit, m_base2);
}

template <class VisitT>
bool SetupsT::Visit(VisitT visit)
{
    return m_jumps.Visit(visit) && m_throws.Visit(visit) && m_pole.Visit(visit);
}

AppConfigModelC* AppConfigModelC::Instance()
{
    // Made once, at the first call, and shared by all callers after that.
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
    // This also creates the log file when there is none, so the first call of Instance can already
    // write to the medium.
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
    // SetDefaults passes the table's radius for all six events; the 0 of the jumps is passed over
    // here, while their decimals are still set.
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

// An unknown job gets an empty entry, so the caller can always fill in what it gets. Adding one
// may move the vector's elements: don't keep the reference across a change of job or ResetSetups.
SetupsT& AppConfigModelC::GetSetups()
{
    const StringC job = ABL::AppSystemInfoC::Instance()->GetJobName(ABL::AppSystemInfoC::JM_MeasJob);
    const auto found = std::ranges::find(m_setups, job, &SetupsT::m_strJob);
    if (found != m_setups.end()) {
        return *found;
    }
    m_setups.emplace_back().m_strJob = job;
    return m_setups.back();
}

template <class VisitT>
bool AppConfigModelC::Visit(VisitT visit)
{
    if (!visit(m_strLogFile) || !visit(m_bWriteLog)) {
        return false;
    }
    for (int event = AE_Discus; event <= AE_PoleVault; ++event) {
        // A copy that goes back through SetEventSettings: a radius or number of decimals read as 0
        // or less leaves the default in place. Jumps have no radius in the archive.
        EventSettingsT settings = GetEventSettings(event);
        if ((IsThrow(event) && !visit(settings.m_fRadius)) || !visit(settings.m_nDecimals)) {
            return false;
        }
        SetEventSettings(event, settings.m_fRadius, settings.m_nDecimals);
    }
    short lastEvent = static_cast<short>(m_iLastEvent);
    if (!visit(m_bOutput) || !visit(m_uPort) || !visit(m_nMessageFormat) || !GetSetups().Visit(visit) ||
        !visit(lastEvent)) {
        return false;
    }
    // A stored number outside 1 to 6 leaves the last event as it was.
    if (lastEvent >= AE_Discus && lastEvent <= AE_PoleVault) {
        m_iLastEvent = lastEvent;
    }
    // Counted after GetSetups above, which may have added the current job. On reading, the stored
    // number replaces this count, and the list gets that size before its entries are filled.
    auto jobs = static_cast<unsigned>(m_setups.size());
    if (!visit(jobs)) {
        return false;
    }
    m_setups.resize(jobs);
    return std::ranges::all_of(m_setups,
                               [&visit](SetupsT& setups) { return visit(setups.m_strJob) && setups.Visit(visit); });
}

bool AppConfigModelC::SaveToArchive(CPI::ArchiveC* archive)
{
    return archive != nullptr && Visit([archive](const auto& value) { return archive->Write(value); });
}

bool AppConfigModelC::LoadFromArchive(CPI::ArchiveC* archive)
{
    SetDefaults();
    // A walk that fails halfway has already replaced some values, so all settings return to the
    // defaults, and the set-ups, which SetDefaults doesn't touch, are dropped. With a null archive
    // the defaults from above stand and set-ups in memory remain.
    if (archive != nullptr && !Visit([archive](auto& value) { return archive->ReadIfThere(value); })) {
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
