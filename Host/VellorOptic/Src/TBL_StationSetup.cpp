#include "TBL_StationSetup.h"

#include "GMAT_DateTime.h"
#include "GUI_Message.h"
#include "MAT_Angle.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbTransaction.h"
#include "SDI_Position.h"
#include "TBL_OptJobContext.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_MeasData.h"

#include <optional>

namespace TBL {

void StationSetupC::SetStation(const ODM::DbPointResultRefC& station)
{
    m_station = station->GetTechnicalPoint();
}

bool StationSetupC::Set()
{
    constexpr int noStation = 5012;
    m_strFailure = StringC(0, noStation);
    if (m_station.IsNull()) {
        return false;
    }
    TPI::InstrumentSetupC before;
    before.Get();

    // The backsight was read in the orientation before.
    double orientation = m_dAzimuth - m_backsight.GetHz() + before.GetOrientation();
    MAT::AdjustAngle(orientation);
    TPI::InstrumentSetupC setup;
    setup.SetSetupStatus(SDI::OPTSetupDataC::ISS_Set);
    setup.SetStationId(m_station->GetName());
    setup.SetStationPosition(m_station->GetPosition());
    setup.SetInstrumentHeight(m_fInstrumentHeight);
    setup.SetInstrHeightSource(SDI::OPTMeasDataC::DS_UserSpecified);
    setup.SetOrientation(orientation);
    setup.SetMethod(m_strBacksightId.IsEmpty() ? SDI::OPTSetupDataC::SM_KnownAzimuth
                                               : SDI::OPTSetupDataC::SM_KnownBacksight);
    setup.SetTime(GMAT::Now());

    ODM::DbDatabaseC* const job = m_station.GetDatabase();
    ODM::DbTransactionC transaction(job);
    try {
        transaction.Begin();
        OptJobContextC* const context = OptJobContextC::Get(job);
        const auto record = ODM::DbOPTInstrumentSetupC::Create(m_station, setup, context->GetInstrument());
        if (!m_strBacksightId.IsEmpty()) {
            record->SetBacksightPoint(ODM::DbTechnicalPointC::Find(job, m_strBacksightId));
        }
        if (!setup.Activate()) {
            return false;  // and nothing was written
        }
        context->SetSetup(record);
        transaction.Commit();
    } catch (const ODM::DbErrorC& error) {
        transaction.HandleError(error, 0);
        before.Activate();
        m_strFailure = StringC(error.what());
        return false;
    }
    m_strFailure = StringC();
    return true;
}

void StationSetupC::ShowFailure()
{
    if (!m_strFailure.IsEmpty()) {
        GUI::ShowMessageBox(0, 5012, m_strFailure);
    }
}

namespace STP {
namespace {

std::optional<TPI::MeasDataC>& SurveyConfig()
{
    static auto& config = *new std::optional<TPI::MeasDataC>;
    return config;
}

}  // namespace

bool SetupHelperC::ActivateSetupMeasConfig()
{
    TPI::MeasDataC config;
    if (!config.Get()) {
        return false;
    }
    if (!SurveyConfig()) {
        SurveyConfig() = config;
    }
    config.SetEDMKind(SDI::OPTMeasDataC::EK_IR);
    config.SetEDMMode(SDI::OPTMeasDataC::EM_Standard);
    config.SetATRMode(SDI::OPTMeasDataC::AM_On);
    return config.Activate();
}

bool SetupHelperC::ActivateSurveyConfig()
{
    if (!SurveyConfig()) {
        return false;
    }
    const bool isActive = SurveyConfig()->Activate();
    SurveyConfig().reset();
    return isActive;
}

}  // namespace STP
}  // namespace TBL
