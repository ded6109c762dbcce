/*
 * Moves a monitoring set between memory, its record in the job and the defaults for new sets.
 * VisitValues and VisitDefaults are tables of getters and setters, and callers pass a lambda that
 * copies in the direction they need. Filling a record also updates the defaults through
 * StoreDefaults, and CreateSet applies them, so settings pass from one set to the next by way of
 * AppConfigModel.
 */
#include "FWT_MonitoringModel.h"

#include "API_Assert.h"
#include "FWT_AppConfigModel.h"
#include "FWT_Texts.h"
#include "GUI_Format.h"

#include <functional>

namespace FWT {
namespace {

/// Each value once, in the order of the record: its getter and setter in the set, then those in the record.
template <class VisitT>
void VisitValues(VisitT visit)
{
    using SetT = MonitoringSet;
    using RecordT = DbMonitoringSetAccessor;
    // GetAsSolid is true only while GetPositToLast is, too. With the flag on but aiming not
    // following the last positions, the record gets false, and once read back the flag stays off
    // even when following is switched on.
    visit(&SetT::GetAsSolid, &SetT::SetAsSolid, &RecordT::GetAsSolid, &RecordT::SetAsSolid);
    visit(&SetT::GetBlander, &SetT::SetBlander, &RecordT::GetBlander, &RecordT::SetBlander);
    visit(&SetT::GetUseBlander, &SetT::SetUseBlander, &RecordT::GetUseBlander, &RecordT::SetUseBlander);
    visit(&SetT::GetBackupOn, &SetT::SetBackupOn, &RecordT::GetBackupOn, &RecordT::SetBackupOn);
    visit(&SetT::GetMeasureMode, &SetT::SetMeasureMode, &RecordT::GetMeasureMode, &RecordT::SetMeasureMode);
    visit(&SetT::GetLowVisMode, &SetT::SetLowVisMode, &RecordT::GetLowVisMode, &RecordT::SetLowVisMode);
    visit(&SetT::GetMasterReflects, &SetT::SetMasterReflects, &RecordT::GetMasterReflects, &RecordT::SetMasterReflects);
    visit(&SetT::GetSleepOn, &SetT::SetSleepOn, &RecordT::GetSleepOn, &RecordT::SetSleepOn);
    visit(&SetT::GetSleepSeconds, &SetT::SetSleepSeconds, &RecordT::GetSleepSeconds, &RecordT::SetSleepSeconds);
    visit(&SetT::GetAlignmentAz, &SetT::SetAlignmentAz, &RecordT::GetAlignmentAz, &RecordT::SetAlignmentAz);
}

/// The same for what a new set starts with.
template <class VisitT>
void VisitDefaults(VisitT visit)
{
    using SetT = MonitoringSet;
    // StoreDefaults begins with a fresh MonitoringDefaults, so a member without a line here would
    // fall back to its initial value whenever defaults are stored. Masters aren't among them, as
    // their names mean positions of one set.
    visit(&SetT::GetBlander, &SetT::SetBlander, &MonitoringDefaults::Blander);
    visit(&SetT::GetBackupOn, &SetT::SetBackupOn, &MonitoringDefaults::BackupOn);
    visit(&SetT::GetAsSolid, &SetT::SetAsSolid, &MonitoringDefaults::AsSolid);
    visit(&SetT::GetLowVisMode, &SetT::SetLowVisMode, &MonitoringDefaults::LowVisMode);
    visit(&SetT::GetMeasErrorTimeout, &SetT::SetMeasErrorTimeout, &MonitoringDefaults::MeasErrTimeout);
    visit(&SetT::GetMeasureMode, &SetT::SetMeasureMode, &MonitoringDefaults::MeasMode);
    visit(&SetT::GetPositToLast, &SetT::SetPositToLast, &MonitoringDefaults::PositToLast);
    visit(&SetT::GetShowMeasErrors, &SetT::SetShowMeasErrors, &MonitoringDefaults::ShowMeasErrors);
    visit(&SetT::GetStoreMeasPoint, &SetT::SetStoreMeasPoint, &MonitoringDefaults::StoreMeasPoint);
    visit(&SetT::GetUseBlander, &SetT::SetUseBlander, &MonitoringDefaults::UseBlander);
    visit(&SetT::GetUseTwoFaces, &SetT::SetUseTwoFaces, &MonitoringDefaults::UseTwoFaces);
    visit(&SetT::GetSleepOn, &SetT::SetSleepOn, &MonitoringDefaults::SleepOn);
    visit(&SetT::GetSleepSeconds, &SetT::SetSleepSeconds, &MonitoringDefaults::SleepSeconds);
    visit(&SetT::GetAlignmentAz, &SetT::SetAlignmentAz, &MonitoringDefaults::AlignmentAz);
}

}  // namespace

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
    MonitoringDefaults defaults = config.GetMonitoringDefaults();
    if (defaults.MeasMode == MonitoringSet::MM_SynchroTrack) {  // kept by an earlier version
        // Replaces all values, not the mode alone, because the limit, the pause and the single
        // face may come from the same tracking set. Only this copy changes; the archive keeps what
        // it has.
        defaults = MonitoringDefaults();
    }
    VisitDefaults([&](auto, auto take, auto value) { std::invoke(take, *set, defaults.*value); });
}

/// A set that tracks is made for one prism on the move: its limit, its pause and its one face aren't for those to come.
void MonitoringModel::StoreDefaults(const MonitoringSetPtrT& set) const
{
    if (!VERIFY(set != nullptr) || set->IsTracking()) {
        return;
    }
    AppConfigModel config;
    // Store writes the whole record, so the model is loaded first: otherwise remote control, the
    // reboot interval and the station setup's defaults would go back to their initial values.
    config.Load();
    const MonitoringDefaults present = config.GetMonitoringDefaults();
    MonitoringDefaults defaults;
    VisitDefaults([&](auto get, auto, auto value) { defaults.*value = std::invoke(get, *set); });
    // These belong to the settings alone.
    defaults.StoreMeasPoint = present.StoreMeasPoint;
    // The visit above has just put the set's own choice here. Without this line, writing one set
    // with its backup off would turn it off for new ones.
    defaults.BackupOn = present.BackupOn;
    config.SetMonitoringDefaults(defaults);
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
    VisitValues(
        [&](auto get, auto, auto, auto store) { std::invoke(store, *accessor, std::invoke(get, *monitoring)); });
    // Makes this set the one written last: with a pause of 300 seconds here, the next new set
    // starts with 300, too, unless this one tracks.
    StoreDefaults(monitoring);
    return accessor;
}

void MonitoringModel::WritePositions() const
{
    // Positions can be stored without the set's record being filled anew, so the masters are
    // written here as well; CreateSetAccessor alone would leave the old names in the entry.
    PositionSetModel::WritePositions();
    DbMonitoringSetAccessor record;
    record.Attach(*GetApplicationRef());
    record.SetMasterReflects(std::dynamic_pointer_cast<MonitoringSet>(GetSet())->GetMasterReflects());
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
    VisitValues([&](auto, auto take, auto load, auto) { std::invoke(take, *monitoring, std::invoke(load, accessor)); });
    // Needs the positions in the set already, since a master is looked up among them.
    monitoring->DropMissingMasters();  // removed from the set, or deleted in the job
    // Older records have none, and the instrument would measure as the last user left it.
    const int mode = monitoring->GetMeasureMode();
    // A mode of 0 or 4 becomes 1, while 1 to 3 stay.
    if (mode < MonitoringSet::MM_Standard || mode > MonitoringSet::MM_SynchroTrack) {
        monitoring->SetMeasureMode(MonitoringSet::MM_Standard);
    }
}

}  // namespace FWT
