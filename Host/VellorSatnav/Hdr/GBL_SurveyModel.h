#pragma once

#include "ABL_GpsSurveyModelAccessor.h"
#include "ABL_SurveyModel.h"
#include "ABL_SurveyModelPosition.h"
#include "API_Export.h"
#include "OBS_Subject.h"
#include "SDI_GpsMeasData.h"
#include "SDI_Position.h"

#include <array>
#include <cstdint>
#include <memory>

namespace GBL {

struct EventInputT {
    std::uint16_t count = 0;
    std::uint16_t week = 0;
    std::uint32_t ms = 0;  ///< of the week
    std::uint32_t ns = 0;  ///< below the millisecond
};

/// The antenna was where it was: who corrects its height above the point moves the point.
VELLOR_EXPORT void CorrectAntenna(SDI::PositionC& position, SDI::GpsMeasDataC& measurement,
                                  const SDI::AntennaC& antenna);

/// The model of a GNSS survey screen, with the receiver's live position in WGS84: latitude, longitude, ellipsoidal
/// height. Callers convert it into the job's system.
class VELLOR_EXPORT SurveyModelC : public ABL::SurveyModelC,
                                   public ABL::SurveyModelPositionI,
                                   public ABL::GpsSurveyModelAccessorI {
public:
    explicit SurveyModelC(int = 0);
    ~SurveyModelC() override;

    /// The newest position, or the mean of the occupation that is to be stored; empty without one.
    SDI::PositionC GetCurrentPosition() override;
    OBS::SubjectC* GetPositionSubject() override { return &m_positionSubject; }
    /// The receiver data that belong to it.
    SDI::GpsMeasDataC GetCurrentMeasurement() const;

    /// The configured antenna, of all screens; counts for what is stored from then on.
    SDI::AntennaC GetAntenna() override;
    void SetAntenna(const SDI::AntennaC& antenna) override;

    /// 1 while the id generator gives an individual id.
    int GetPointIdMode() const;

    /// Of the annotations 0 to 3.
    unsigned GetAnnotationStatus(int index) const;
    void SetAnnotationStatus(int index, unsigned status);

    /// Inputs 1 and 2.
    EventInputT& GetEventInput(int input);

private:
    friend class MeasurementC;
    struct ListenerT;

    void TakePosition();

    std::unique_ptr<ListenerT> m_pListener;
    OBS::SubjectC m_positionSubject;
    SDI::PositionC m_position;
    SDI::PositionC m_mean;  ///< of an occupation that has ended and is not stored yet
    SDI::GpsMeasDataC m_measurement;
    SDI::GpsMeasDataC m_meanMeasurement;  ///< that belongs to the mean
    std::array<unsigned, 4> m_annotationStatus{};
    std::array<EventInputT, 2> m_inputs;
};

}  // namespace GBL
