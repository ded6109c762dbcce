#include "TBL_OptJobContext.h"

#include "ODM_DbAbstractPoint.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbInstrument.h"
#include "ODM_DbOPTCalibration.h"
#include "ODM_DbOPTCorrection.h"
#include "ODM_DbTechnicalPoint.h"
#include "SDI_Position.h"
#include "TPI_Correction.h"
#include "TPI_InstrumentInfo.h"
#include "TPI_InstrumentSetup.h"

#include <map>

namespace TBL {
namespace {

/// The station as a point of the job.
ODM::DbTechnicalPointRefC GetStation(ODM::DbDatabaseC* job, const SDI::OPTSetupDataC& setup)
{
    const auto known = ODM::DbTechnicalPointC::Find(job, setup.GetStationId(), SDI::PositionC::CCF_Reference);
    if (!known.IsNull() && known->GetPosition() == setup.GetStationPosition()) {
        return known;
    }
    auto id = ODM::DbAbstractPointC::Find(job, setup.GetStationId());
    if (id.IsNull()) {
        id = ODM::DbAbstractPointC::Create(job, setup.GetStationId());
    }
    SDI::PositionC position = setup.GetStationPosition();
    position.SetCoordinateClass(SDI::PositionC::CC_Reference);
    return ODM::DbTechnicalPointC::Create(job, id, position);
}

bool IsSameSetup(const SDI::OPTSetupDataC& a, const SDI::OPTSetupDataC& b)
{
    return a.GetStationId() == b.GetStationId() && a.GetStationPosition() == b.GetStationPosition() &&
           a.GetOrientation() == b.GetOrientation() && a.GetInstrumentHeight() == b.GetInstrumentHeight();
}

}  // namespace

OptJobContextC* OptJobContextC::Get(ODM::DbDatabaseC* job)
{
    // By the file, because another job may get the memory of one that was closed.
    static auto& contexts = *new std::map<StringC, OptJobContextC>;
    const auto [place, isNew] = contexts.try_emplace(job->GetPath(), OptJobContextC(job));
    if (place->second.m_pJob != job) {
        place->second = OptJobContextC(job);
    }
    return &place->second;
}

void OptJobContextC::SetInstrument(const TPI::InstrumentInfoC& instrument)
{
    const std::string serialNumber = instrument.GetSerialNumber().ToUtf8();
    for (auto known = ODM::DbInstrumentExtentC(m_pJob).Query(); !known.IsAtEnd(); known.Next()) {
        if (known.Get()->GetName() == instrument.GetName() && serialNumber == known.Get()->GetSerialNumber()) {
            m_instrument = known.Get();
            return;
        }
    }
    m_instrument = ODM::DbInstrumentC::Create(m_pJob, instrument.GetName());
    m_instrument->SetSerialNumber(serialNumber.c_str());
}

void OptJobContextC::SetCalibration(const TPI::CalibrationC& calibration)
{
    m_calibration = ODM::DbOPTCalibrationC::Create(GetInstrument(), calibration);
}

void OptJobContextC::SetSetup(const ODM::DbOPTInstrumentSetupRefC& setup)
{
    m_previousSetup = m_setup;
    m_setup = setup;
}

ODM::DbInstrumentRefC OptJobContextC::GetInstrument()
{
    if (!m_instrument.IsInDB()) {
        TPI::InstrumentInfoC instrument;
        instrument.Get();
        SetInstrument(instrument);
    }
    return m_instrument;
}

ODM::DbOPTCalibrationRefC OptJobContextC::GetCalibration()
{
    if (!m_calibration.IsInDB()) {
        TPI::CalibrationC calibration;
        calibration.Get();
        SetCalibration(calibration);
    }
    return m_calibration;
}

ODM::DbOPTCorrectionRefC OptJobContextC::GetCorrection()
{
    if (const auto newest = ODM::DbOPTCorrectionExtentC(m_pJob).Query(nullptr, ODM::DbSortCriterionC(1));
        !newest.IsAtEnd()) {
        return newest.Get();
    }
    TPI::CorrectionC correction;
    correction.Get();
    return ODM::DbOPTCorrectionC::Create(m_pJob, correction);
}

ODM::DbOPTInstrumentSetupRefC OptJobContextC::GetSetup()
{
    if (!m_setup.IsInDB()) {
        m_setup = m_previousSetup;
    }
    TPI::InstrumentSetupC inForce;
    if (!inForce.Get() || inForce.GetStationId().IsEmpty()) {
        return m_setup;
    }
    if (!m_setup.IsInDB() || !IsSameSetup(m_setup->GetSetupData(), inForce)) {
        SetSetup(ODM::DbOPTInstrumentSetupC::Create(GetStation(m_pJob, inForce), inForce, GetInstrument()));
    }
    return m_setup;
}

}  // namespace TBL
