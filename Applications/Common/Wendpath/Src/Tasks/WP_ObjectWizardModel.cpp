#include "WP_ObjectWizardModel.h"

#include "CPI_ConfigSetArchive.h"
#include "WP_Tokens.h"

namespace WP {

namespace {

constexpr int SLOPES_ARCHIVE = 27;
constexpr unsigned SLOPES_VERSION = 1;

}  // namespace

ObjectWizardModelC::ObjectWizardModelC()
{
    m_task.m_slopes = m_backup.m_slopes = LoadSlopes();
}

ObjectWizardModelC::~ObjectWizardModelC() = default;

void ObjectWizardModelC::Init(WizardDataT kind)
{
    const auto keepsShifts = [](TaskT& task) {
        TaskT fresh;
        fresh.m_slopes = LoadSlopes();
        fresh.m_uShiftChainageLine = task.m_uShiftChainageLine;
        fresh.m_horizontal = task.m_horizontal;
        fresh.m_vertical = task.m_vertical;
        task = fresh;
    };
    if (kind == WD_All || kind == WD_Task) {
        m_uTaskId = 0;
        m_eSelectView = SV_First;
        m_plotChainage.Reset();
        m_layers.Clear();
        m_dtms.Clear();
        m_tasksByUse.clear();
        m_tasksByName.clear();
        m_bTasksLoaded = false;
        m_bForceDefaultChainage = false;
        keepsShifts(m_task);
        keepsShifts(m_backup);
        m_sections.Clear();
    }
    if (kind == WD_All || kind == WD_Shifts) {
        for (TaskT* task : {&m_task, &m_backup}) {
            task->m_uShiftChainageLine = 0;
            task->m_horizontal = ShiftsT();
            task->m_vertical = ShiftsT();
        }
    }
}

ObjectWizardModelC::SlopesT ObjectWizardModelC::LoadSlopes()
{
    CPI::ConfigSetArchiveC archive(TEXTS, SLOPES_ARCHIVE);
    unsigned version = 0;
    SlopesT slopes;
    short method = 0;
    short rail = 0;
    const bool whole = archive.Load() && archive.GetVersionNumber(&version) && version == SLOPES_VERSION &&
                       archive.Read(slopes.m_bApplyAdvanced) && archive.Read(method) &&
                       archive.Read(slopes.m_dRailOverBatterCut) && archive.Read(slopes.m_dRailOverGroundCut) &&
                       archive.Read(slopes.m_dRailOverBatterFill) && archive.Read(slopes.m_dRailOverGroundFill) &&
                       archive.Read(slopes.m_dRefOffset) && archive.Read(slopes.m_dTravellerHeight) &&
                       archive.Read(rail);
    if (!whole) {
        return SlopesT();
    }
    slopes.m_eMethod = static_cast<SlopeMethodT>(method);
    slopes.m_eBatterRail = static_cast<BatterRailT>(rail);
    return slopes;
}

bool ObjectWizardModelC::StoreSlopeStakeoutSettingsToConfigSet()
{
    const SlopesT& slopes = m_task.m_slopes;
    CPI::ConfigSetArchiveC archive(TEXTS, SLOPES_ARCHIVE);
    archive.SetVersionNumber(SLOPES_VERSION);
    archive.Write(slopes.m_bApplyAdvanced);
    archive.Write(static_cast<short>(slopes.m_eMethod));
    for (const double distance :
         {slopes.m_dRailOverBatterCut, slopes.m_dRailOverGroundCut, slopes.m_dRailOverBatterFill,
          slopes.m_dRailOverGroundFill, slopes.m_dRefOffset, slopes.m_dTravellerHeight}) {
        archive.Write(distance);
    }
    archive.Write(static_cast<short>(slopes.m_eBatterRail));
    return archive.Store();
}

}  // namespace WP
