#include "WPT_TunnelObjectWizardModel.h"

#include "API_Assert.h"
#include "CPI_ConfigSetArchive.h"
#include "WPT_SetoutType.h"
#include "WPT_TaskAccessor.h"
#include "WPT_TunnelLayer.h"
#include "WP_ConfigContainer.h"
#include "WP_SetoutItem.h"
#include "WP_Tokens.h"

namespace WPT {
namespace {

constexpr int TUNNELS = ODM::DbApplicationC::AT_Tunneling;
constexpr int TASK_ARCHIVE = 6;
constexpr unsigned TASK_VERSION = 6;

/// One that came later than what is stored stays as it is.
bool ReadNext(CPI::ArchiveC& archive, auto& value)
{
    return archive.ReadIfThere(value);
}

bool ReadNext(CPI::ArchiveC& archive, RCL::DoubleC& value)
{
    double number = value.GetDbl();
    const bool isRead = archive.ReadIfThere(number);
    value = number;
    return isRead;
}

bool WriteNext(CPI::ArchiveC& archive, const auto& value)
{
    return archive.Write(value);
}

bool WriteNext(CPI::ArchiveC& archive, const RCL::DoubleC& value)
{
    return archive.Write(value.GetDbl());
}

}  // namespace

/// In the order of the configuration set.
template <class TunnelRefT, class VisitT>
bool TunnelObjectWizardModelC::VisitStored(TunnelRefT& tunnel, VisitT&& visit)
{
    auto& [shift, jumbo, reflector, scan, reserved] = tunnel;
    return visit(jumbo.m_bApply) && visit(jumbo.m_drillLength) && visit(jumbo.m_length) && visit(jumbo.m_tolerance) &&
           visit(jumbo.m_bOption) && visit(reflector.m_bApply) && visit(reflector.m_radius) && visit(scan.m_iTask) &&
           visit(scan.m_interval) && visit(scan.m_bHandling) && visit(scan.m_iHandling) && visit(scan.m_iMode) &&
           visit(reserved.m_dA) && visit(reserved.m_iCount) && visit(reserved.m_dB) && visit(reserved.m_dC) &&
           visit(reserved.m_dD) && visit(reserved.m_bFlag) && visit(scan.m_underbreak) && visit(scan.m_overbreak) &&
           visit(scan.m_bPrecise);
}

void TunnelObjectWizardModelC::Init(WizardDataT kind)
{
    ObjectWizardModelC::Init(kind);
    for (TunnelT* tunnel : {&m_tunnel, &m_tunnelBackup}) {
        TunnelT fresh;
        if (kind == WD_Task) {
            fresh.m_shift = tunnel->m_shift;
        } else if (kind == WD_Shifts) {
            fresh = *tunnel;
            fresh.m_shift = ShiftT();
        }
        *tunnel = fresh;
    }
}

void TunnelObjectWizardModelC::InitTaskBackupData()
{
    ObjectWizardModelC::InitTaskBackupData();
    m_tunnelBackup = m_tunnel;
}

void TunnelObjectWizardModelC::RestoreTaskBackupValues()
{
    ObjectWizardModelC::RestoreTaskBackupValues();
    m_tunnel = m_tunnelBackup;
}

bool TunnelObjectWizardModelC::GetDefaultValuesFromConfigSet()
{
    CPI::ConfigSetArchiveC archive(TUNNELS, TASK_ARCHIVE);
    unsigned version = 0;
    TunnelT stored = m_tunnel;
    if (!archive.Load() || !archive.GetVersionNumber(&version) || version != TASK_VERSION ||
        !VisitStored(stored, [&archive](auto& value) { return ReadNext(archive, value); })) {
        return false;
    }
    m_tunnel = stored;
    return true;
}

bool TunnelObjectWizardModelC::SetDefaultValuesToConfigSet()
{
    CPI::ConfigSetArchiveC archive(TUNNELS, TASK_ARCHIVE);
    archive.SetVersionNumber(TASK_VERSION);
    VisitStored(m_tunnel, [&archive](const auto& value) { return WriteNext(archive, value); });
    return archive.Store();
}

bool TunnelObjectWizardModelC::HasTunnelProfile() const
{
    const auto layer = GetSelectedLayer().Cast<TunnelLayerC>();
    return VERIFY(!layer.IsNull()) && layer->HasProfileStringlines();
}

void TunnelObjectWizardModelC::StoreTask(WP::DbRoadTaskAccessorC* any)
{
    auto* record = dynamic_cast<TaskAccessorC*>(any);
    if (!VERIFY(record != nullptr)) {
        return;
    }
    const auto& [shift, jumbo, reflector, scan, reserved] = m_tunnel;
    record->SetTaskTypeTunnel(HasTunnelProfile() ? 0 : 1);
    record->SetApplyShiftTun(shift.m_bApply);
    record->SetShiftTunMethod(static_cast<unsigned char>(shift.m_iMethod));
    record->SetShiftTunnel(shift.m_dBegin);
    record->SetShiftEndTunnel(shift.m_dEnd);
    record->SetChBegShfTunnel(shift.m_beginsAt.GetDbl());
    record->SetChEndShfTunnel(shift.m_endsAt.GetDbl());
    switch (WP::ConfigContainerC::Instance()->GetActiveSetoutType()) {
        case SO_StakeFace:
            record->SetApplyJumboGuid(jumbo.m_bApply);
            record->SetJumboLength(jumbo.m_length.GetDbl());
            record->SetJumboLenghtTol(jumbo.m_tolerance.GetDbl());
            record->SetJumboDriLength(jumbo.m_drillLength.GetDbl());
            record->SetCheckJumboPos(jumbo.m_bCheckPosition);
            break;
        case WP::SO_CheckProfile:
            record->SetApplyReflRadius(reflector.m_bApply);
            record->SetReflRadius(reflector.m_radius.GetDbl());
            break;
        case SO_ScanProfile:
            record->SetScanTask(static_cast<short>(scan.m_iTask));
            record->SetScanMode(static_cast<short>(scan.m_iMode));
            record->SetScanInterval(scan.m_interval.GetDbl());
            record->SetScanIntvalPrec(scan.m_bPrecise);
            record->SetScanHandleOn(scan.m_bHandling);
            record->SetScanHandleT(static_cast<short>(scan.m_iHandling));
            record->SetScanUnderBrkLim(scan.m_underbreak);
            record->SetScanOverBrkLim(scan.m_overbreak);
            break;
        default:
            break;
    }
}

void TunnelObjectWizardModelC::LoadTask(WP::DbRoadTaskAccessorC* any)
{
    const auto* record = dynamic_cast<TaskAccessorC*>(any);
    if (!VERIFY(record != nullptr)) {
        return;
    }
    auto& [shift, jumbo, reflector, scan, reserved] = m_tunnel;
    shift.m_bApply = record->GetApplyShiftTun();
    shift.m_iMethod = record->GetShiftTunMethod();
    shift.m_dBegin = record->GetShiftTunnel();
    shift.m_dEnd = record->GetShiftEndTunnel();
    shift.m_beginsAt = record->GetChBegShfTunnel();
    shift.m_endsAt = record->GetChEndShfTunnel();
    switch (WP::ConfigContainerC::Instance()->GetActiveSetoutType()) {
        case SO_StakeFace:
            jumbo.m_bApply = record->GetApplyJumboGuid();
            jumbo.m_length = record->GetJumboLength();
            jumbo.m_tolerance = record->GetJumboLenghtTol();
            jumbo.m_drillLength = record->GetJumboDriLength();
            jumbo.m_bCheckPosition = record->GetCheckJumboPos();
            break;
        case WP::SO_CheckProfile:
            reflector.m_bApply = record->GetApplyReflRadius();
            reflector.m_radius = record->GetReflRadius();
            break;
        case SO_ScanProfile:
            scan.m_iTask = record->GetScanTask();
            scan.m_iMode = record->GetScanMode();
            scan.m_interval = record->GetScanInterval();
            scan.m_bPrecise = record->GetScanIntvalPrec();
            scan.m_bHandling = record->GetScanHandleOn();
            scan.m_iHandling = record->GetScanHandleT();
            scan.m_underbreak = record->GetScanUnderBrkLim();
            scan.m_overbreak = record->GetScanOverBrkLim();
            break;
        default:
            break;
    }
}

StringC TunnelObjectWizardModelC::GetRoleNameAbbr(int setoutType) const
{
    const bool isTunnel = setoutType == SO_StakeFace || setoutType == SO_StakeProfile ||
                          (setoutType >= WP::SO_CheckProfile && setoutType <= SO_Tunnel554);
    return VERIFY(isTunnel) ? StringC("WPT") : StringC();
}

WP::DbRoadTaskAccessorC* TunnelObjectWizardModelC::CreateTaskAccessor() const
{
    return new TaskAccessorC;
}

StringC TunnelObjectWizardModelC::GetTaskTypeStr() const
{
    return StringC(WP::TEXTS, WP::V_WPT_TASK_TUNNEL_TOK);
}

}  // namespace WPT
