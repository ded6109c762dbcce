/*
 * Supplies an export with its units and with the data of its points. GetPoint reads a record when
 * it is first asked for and answers from memory after that, so later changes to the record are not
 * seen.
 */
#include "EXPT_LxmlModel.h"

#include "ABL_GridConverter.h"
#include "ABL_PointCode.h"
#include "ODM_LevelledStation.h"
#include "UTL_UtilitySettings.h"

namespace EXPT {
namespace {

std::optional<SDI::PositionC> ConvertToGrid(SDI::PositionC position)
{
    const bool converts =
        position.GetCoordinateClass() != SDI::PositionC::CC_None && ABL::GridConverterC().ToLocalGrid(position);
    return converts ? std::optional(position) : std::nullopt;
}

}  // namespace

void LxmlConfigModelC::ApplyHostUnits()
{
    const UTL::UtilitySettingsC& user = UTL::UtilitySettingsC::Get();
    linearUnit = GMAT::GetUserLengthUnit(user.GetDistanceUnit()).m_eUnit;
    // Kilometres are replaced before the lines below compare with metres; otherwise a metric user
    // would get Fahrenheit and inches of mercury.
    if (linearUnit == GMAT::LU_Kilometre) {
        linearUnit = GMAT::LU_Metre;
    }
    // Settings beyond the last known unit count as radians. The cast relies on both lists having
    // the same order.
    angularUnit = static_cast<AngularUnitT>(std::min(user.GetAngleUnit(), static_cast<int>(AU_Radians)));
    latLongUnit = AU_Degrees;
    temperatureUnit = linearUnit == GMAT::LU_Metre ? TU_Celsius : TU_Fahrenheit;
    pressureUnit = linearUnit == GMAT::LU_Metre ? PU_Millibar : PU_InchHg;
}

LxmlModelC::LxmlModelC(ODM::DbDatabaseC* job, const SDI::VersionC& version, GUIEx::ProgressI* progress)
    : m_pJob(job), m_version(version), m_progress(progress)
{
}

const PointDataC& LxmlModelC::GetPoint(const ODM::DbTechnicalPointRefC& record)
{
    const unsigned id = record->GetUniqueId();
    const auto [place, isNew] = m_pointData.try_emplace(id);
    PointDataC& point = place->second;
    if (isNew) {
        point.m_strPointId = record->GetName();
        // A bench mark at which thousands of lines begin has as many records.
        const auto [first, isNewId] = m_firstRecords.try_emplace(point.m_strPointId.ToUtf8());
        // The job is searched once for each name, not for each record.
        if (isNewId) {
            first->second = ODM::DbTechnicalPointC::Find(m_pJob, point.m_strPointId).GetUniqueId();
        }
        // The record found by its name keeps the plain name as reference; others of that name get
        // their id added, such as BM1@57, so that references stay distinct.
        point.m_strReference =
            first->second == id ? point.m_strPointId : point.m_strPointId + StringC("@" + std::to_string(id));
        point.m_stored = record->GetPosition();
        point.m_grid = ConvertToGrid(point.m_stored);
        point.m_iCoordinateClass = record->GetCoordinateClass();
        const unsigned status = record->GetStatus();
        point.m_bSchematic = ODM::IsLevelledStation(status, point.m_iCoordinateClass);
        point.m_bDeleted = (status & ODM::DbTechnicalPointC::TS_LogDeleted) != 0;
        point.m_dTimeStamp = record->GetTimeStamp();
        point.m_code = ABL::GetPointCode(record);
    }
    return point;
}

}  // namespace EXPT
