#include "FWT_MonitoringModel.h"

#include "API_Assert.h"
#include "FWT_AppConfigModel.h"
#include "FWT_Texts.h"
#include "GUI_Format.h"

namespace FWT {

PositionSetModel::SetPtrT MonitoringModel::CreateSet() const
{
    const auto set = MonitoringSet::Create();
    set->SetDefaultReflector(GetPrismInUse());
    ApplyDefaults(set);
    return set;
}

StringC MonitoringModel::GetUseOfPoints(const PositionSet& set) const
{
    return GUI::FormatText(AT_AppId, M_FWT_SET_STANDS_ON_POINT, set.GetName());
}

void MonitoringModel::ApplyDefaults(const MonitoringSetPtrT& set) const
{
    if (!VERIFY(set != nullptr)) {
        return;
    }
    AppConfigModel config;
    config.Load();
    const MonitoringDefaults& defaults = config.GetMonitoringDefaults();
    set->SetBlander(defaults.Blander);
    set->SetBackupOn(defaults.BackupOn);
    set->SetAsSolid(defaults.AsSolid);
    set->SetLowVisMode(defaults.LowVisMode);
    set->SetMeasErrorTimeout(defaults.MeasErrTimeout);
    set->SetMeasureMode(defaults.MeasMode);
    set->SetPositToLast(defaults.PositToLast);
    set->SetShowMeasErrors(defaults.ShowMeasErrors);
    set->SetStoreMeasPoint(defaults.StoreMeasPoint);
    set->SetUseBlander(defaults.UseBlander);
    set->SetUseTwoFaces(defaults.UseTwoFaces);
    set->SetSleepOn(defaults.SleepOn);
    set->SetSleepSeconds(defaults.SleepSeconds);
    set->SetAlignmentAz(defaults.AlignmentAz);
}

void MonitoringModel::StoreDefaults(const MonitoringSetPtrT& set) const
{
    if (!VERIFY(set != nullptr)) {
        return;
    }
    AppConfigModel config;
    config.Load();
    const MonitoringDefaults present = config.GetMonitoringDefaults();
    config.SetMonitoringDefaults({
        .StoreMeasPoint = present.StoreMeasPoint,  // this and BackupOn belong to the settings alone
        .UseTwoFaces = set->GetUseTwoFaces(),
        .PositToLast = set->GetPositToLast(),
        .AsSolid = set->GetAsSolid(),
        .ShowMeasErrors = set->GetShowMeasErrors(),
        .UseBlander = set->GetUseBlander(),
        .BackupOn = present.BackupOn,
        .MeasErrTimeout = set->GetMeasErrorTimeout(),
        .MeasMode = static_cast<unsigned short>(set->GetMeasureMode()),
        .LowVisMode = static_cast<unsigned short>(set->GetLowVisMode()),
        .Blander = set->GetBlander(),
        .SleepOn = set->GetSleepOn(),
        .SleepSeconds = set->GetSleepSeconds(),
        .AlignmentAz = set->GetAlignmentAz(),
    });
    VERIFY(config.Store());
}

std::unique_ptr<DbPositionSetAccessor> MonitoringModel::CreateSetAccessor(const SetPtrT& set) const
{
    auto accessor = std::make_unique<DbMonitoringSetAccessor>();
    const auto monitoring = std::dynamic_pointer_cast<MonitoringSet>(set);
    if (!VERIFY(monitoring != nullptr)) {
        return accessor;
    }
    WriteSetFields(*accessor, *monitoring);
    accessor->SetAsSolid(monitoring->GetAsSolid());
    accessor->SetBlander(monitoring->GetBlander());
    accessor->SetUseBlander(monitoring->GetUseBlander());
    accessor->SetBackupOn(monitoring->GetBackupOn());
    accessor->SetMeasureMode(monitoring->GetMeasureMode());
    accessor->SetLowVisMode(monitoring->GetLowVisMode());
    accessor->SetMasterReflects(monitoring->GetMasterReflects());
    accessor->SetSleepOn(monitoring->GetSleepOn());
    accessor->SetSleepSeconds(monitoring->GetSleepSeconds());
    accessor->SetAlignmentAz(monitoring->GetAlignmentAz());
    StoreDefaults(monitoring);
    return accessor;
}

void MonitoringModel::ReadSetRecord(const ODM::DbApplicationRefC& entry, const SetPtrT& set) const
{
    const auto monitoring = std::dynamic_pointer_cast<MonitoringSet>(set);
    if (!VERIFY(!entry.IsNull()) || !VERIFY(monitoring != nullptr)) {
        return;
    }
    DbMonitoringSetAccessor accessor;
    accessor.Attach(*entry);
    ReadSetFields(accessor, *monitoring);
    monitoring->SetAsSolid(accessor.GetAsSolid());
    monitoring->SetBlander(accessor.GetBlander());
    monitoring->SetUseBlander(accessor.GetUseBlander());
    // Older records have none, and the instrument would measure as the last user left it.
    const int mode = accessor.GetMeasureMode();
    monitoring->SetMeasureMode(mode >= MonitoringSet::MM_Standard && mode <= MonitoringSet::MM_SynchroTrack
                                   ? mode
                                   : int(MonitoringSet::MM_Standard));
    monitoring->SetLowVisMode(accessor.GetLowVisMode());
    monitoring->SetMasterReflects(accessor.GetMasterReflects());
    monitoring->SetBackupOn(accessor.GetBackupOn());
    monitoring->SetSleepOn(accessor.GetSleepOn());
    monitoring->SetSleepSeconds(accessor.GetSleepSeconds());
    monitoring->SetAlignmentAz(accessor.GetAlignmentAz());
}

}  // namespace FWT
