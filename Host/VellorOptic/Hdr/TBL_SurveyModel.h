#pragma once

#include "ABL_SurveyModel.h"
#include "ABL_SurveyModelPosition.h"
#include "API_Export.h"
#include "OBS_Observer.h"
#include "OBS_Subject.h"
#include "SDI_Position.h"
#include "TPI_Correction.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_MeasData.h"

#include <memory>
#include <optional>

namespace TBL {

class MeasurementC;

/// The model of a total-station survey screen: shows the instrument's configuration, setup and corrections and follows
/// them. What is set as the current measurement is what gets stored.
class VELLOR_EXPORT SurveyModelC : public ABL::SurveyModelC, public ABL::SurveyModelPositionI {
public:
    explicit SurveyModelC(int = 0);
    ~SurveyModelC() override;

    /// The newest measurement, complete before any event about it. Before the first distance, and once the telescope
    /// has moved after one was dropped, it has the present angles alone.
    const TPI::MeasDataC& GetCurrentMeasurement() const;
    /// It is of the point before, whose values stay for who wants to read them: lines show them in grey, because the id
    /// beside them is the next one.
    bool IsOfPointBefore() const;
    void SetCurrentMeasurement(const SDI::OPTMeasDataC& measurement);
    /// In the job's system; the position subject is raised for each new one.
    SDI::PositionC GetCurrentPosition() override;
    void SetCurrentPosition(const SDI::PositionC& position);
    OBS::SubjectC* GetPositionSubject() override { return &m_positionSubject; }

    TPI::MeasDataC GetMeasConfig() const;
    /// @param own false: activated on the instrument at once; true: kept for this model alone
    void SetMeasConfig(const SDI::OPTMeasDataC& config, bool own, bool notify);
    bool HasOwnMeasConfig() const;
    /// For applications that measure all prisms with one height of their own: no screen of this model takes another.
    void FixReflectorHeight() { m_bReflectorHeightFixed = true; }
    bool IsReflectorHeightFixed() const { return m_bReflectorHeightFixed; }
    /// What the screens of this model measure. Said once, before they open: then it is so as soon as they are open,
    /// also on an instrument that is switched on later, and afterwards the surveyor has again what he had chosen.
    enum TargetT {
        TG_Chosen,  ///< what the surveyor chooses
        TG_Rod,     ///< the prism on his rod, with its height
        TG_Prism,   ///< a prism itself: with the height 0, until another one is typed there
    };
    void SetTarget(TargetT target);
    TPI::InstrumentSetupC GetSetup() const;
    void SetSetup(const SDI::OPTSetupDataC& setup);
    /// Read anew each time.
    TPI::CorrectionC GetCorrection() const;

    /// 1 ready, 2 measuring, 3 averaging distances.
    int GetMeasState() const { return m_iMeasState; }
    /// 1 while the id generator gives an individual id.
    int GetPointIdMode() const;
    /// After a deleted point its id is offered again.
    void StepBackPointId();

    /// Record of the measurement just stored, 0 when there is none.
    unsigned GetStoredMeasurementId() const { return m_uStoredMeasurement; }
    /// Fills in reflector, distance-meter settings and station values in force, for a measurement that the application
    /// builds itself.
    void CompleteMeasurement(TPI::MeasDataC& measurement) const;

    /// (1, 0) for each new measurement of the instrument, not for one that is set.
    OBS::SubjectC* GetMeasSubject() { return &m_measSubject; }
    /// The configuration was changed, here or on the instrument.
    OBS::SubjectC* GetConfigSubject() { return &m_configSubject; }

private:
    friend class MeasurementC;
    friend class MeasResultsC;
    friend class DistAvgDlgC;
    friend class ReflectorHeightLineC;

    struct StateT;
    std::unique_ptr<StateT> m_pState;
    bool m_bReflectorHeightFixed = false;
    int m_iMeasState = 1;
    unsigned m_uStoredMeasurement = 0;
    OBS::SubjectC m_positionSubject;
    OBS::SubjectC m_measSubject;
    OBS::SubjectC m_configSubject;
};

}  // namespace TBL
