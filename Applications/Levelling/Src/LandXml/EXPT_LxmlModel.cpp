#include "EXPT_LxmlModel.h"

#include "ODM_DbTechnicalPoint.h"
#include "UTL_UtilitySettings.h"

namespace EXPT {
namespace {

/// Feet and inches are feet here.
LxmlConfigModelC::LinearUnitT GetLinearUnit(int hostUnit)
{
    if (hostUnit == 0 || hostUnit == 5) {
        return LxmlConfigModelC::LU_Metre;
    }
    if (hostUnit == 6) {
        return LxmlConfigModelC::LU_Mile;
    }
    const bool survey = hostUnit == 3 || hostUnit == 4 || (hostUnit >= 12 && hostUnit <= 16) || hostUnit == 18;
    return survey ? LxmlConfigModelC::LU_UsSurveyFoot : LxmlConfigModelC::LU_Foot;
}

}  // namespace

void LxmlConfigModelC::ApplyHostUnits()
{
    const UTL::UtilitySettingsC& user = UTL::UtilitySettingsC::Get();
    linearUnit = GetLinearUnit(user.GetDistanceUnit());
    angularUnit = static_cast<AngularUnitT>(std::min(user.GetAngleUnit(), static_cast<int>(AU_Radians)));
    latLongUnit = AU_Degrees;
    temperatureUnit = linearUnit == LU_Metre ? TU_Celsius : TU_Fahrenheit;
    pressureUnit = linearUnit == LU_Metre ? PU_Millibar : PU_InchHg;
}

LxmlModelC::LxmlModelC(ODM::DbDatabaseC* job, const SDI::VersionC& version) : m_pJob(job), m_version(version) {}

bool LxmlModelC::IsFirstOfName(unsigned id, const StringC& pointId)
{
    const auto [first, isNew] = m_firstRecords.try_emplace(pointId.c_str());
    if (isNew) {
        first->second = ODM::DbTechnicalPointC::Find(m_pJob, pointId).GetUniqueId();
    }
    return first->second == id;
}

}  // namespace EXPT
