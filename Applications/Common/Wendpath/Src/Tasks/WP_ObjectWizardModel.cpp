/*
 * Builds and resets the state of the wizard and keeps its slope settings in a configuration
 * record. The constructor and Init treat the working task and its backup alike. LoadSlopes and
 * StoreSlopeStakeoutSettingsToConfigSet both hand a SlopesT to CPI, and Visit names its fields in
 * one fixed order for either way.
 */
#include "WP_ObjectWizardModel.h"

#include "CPI_Record.h"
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
    // A fresh task replaces the old one, with the slopes read again from the record. The shifts
    // survive it, since WD_Task must not lose them; for WD_All the second block clears them
    // afterwards.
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

/// In the order of their record.
template <class VisitT>
bool ObjectWizardModelC::SlopesT::Visit(VisitT visit)
{
    const auto visitAsShort = [&visit]<class T>(T& value) {
        auto number = static_cast<short>(value);
        const bool isDone = visit(number);
        // Written back whatever the result, as loading fills the number through the reference.
        value = static_cast<T>(number);
        return isDone;
    };
    // The && stops at the first field that fails, so the ones behind it keep their values.
    return visit(m_bApplyAdvanced) && visitAsShort(m_eMethod) && visit(m_dRailOverBatterCut) &&
           visit(m_dRailOverGroundCut) && visit(m_dRailOverBatterFill) && visit(m_dRailOverGroundFill) &&
           visit(m_dRefOffset) && visit(m_dTravellerHeight) && visitAsShort(m_eBatterRail);
}

ObjectWizardModelC::SlopesT ObjectWizardModelC::LoadSlopes()
{
    SlopesT slopes;
    CPI::LoadRecord(TEXTS, SLOPES_ARCHIVE, SLOPES_VERSION, slopes);
    return slopes;
}

bool ObjectWizardModelC::StoreSlopeStakeoutSettingsToConfigSet()
{
    return CPI::StoreRecord(TEXTS, SLOPES_ARCHIVE, SLOPES_VERSION, m_task.m_slopes);
}

}  // namespace WP
