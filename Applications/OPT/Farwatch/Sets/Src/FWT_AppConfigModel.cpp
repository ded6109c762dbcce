/*
 * Keeps the settings in one versioned record. Loading and storing both hand m_values to CPI, and
 * Visit lists its values in the one order that the archive has.
 */
#include "FWT_AppConfigModel.h"

#include "CPI_Record.h"
#include "FWT_Texts.h"

namespace FWT {
namespace {

constexpr int SETTINGS_ARCHIVE = 2;
// Goes with the order and the types in Visit: when a value is added, removed or moved there, this
// number has to change, or a record of the old layout would be taken for one of the new.
constexpr unsigned SETTINGS_VERSION = 6;

}  // namespace

/// All values in the order of the archive.
template <class VisitT>
bool AppConfigModel::ValuesT::Visit(VisitT visit)
{
    MonitoringDefaults& m = m_monitoring;
    ResectionDefaults& r = m_resection;
    return visit(m_bRemoteControl) && visit(m_iRebootHours) && visit(m.Blander) && visit(m.BackupOn) &&
           visit(m.AsSolid) && visit(m.LowVisMode) && visit(m.MeasErrTimeout) && visit(m.MeasMode) &&
           visit(m.PositToLast) && visit(m.ShowMeasErrors) && visit(m.StoreMeasPoint) && visit(m.UseBlander) &&
           visit(m.UseTwoFaces) && visit(m.SleepOn) && visit(m.SleepSeconds) && visit(m.AlignmentAz) &&
           visit(r.Method) && visit(r.UseTwoFaces) && visit(r.Interval) && visit(r.CQ_On) && visit(r.IsAutomatic) &&
           visit(r.MinReflectors) && visit(r.ShowResults) && visit(r.TolHeight) && visit(r.TolOri) && visit(r.TolPos) &&
           visit(r.CalcScale) && visit(r.JobDevice) && visit(r.JobName);
}

void AppConfigModel::Load()
{
    CPI::LoadRecord(AT_AppId, SETTINGS_ARCHIVE, SETTINGS_VERSION, m_values);
}

bool AppConfigModel::Store()
{
    return CPI::StoreRecord(AT_AppId, SETTINGS_ARCHIVE, SETTINGS_VERSION, m_values);
}

}  // namespace FWT
