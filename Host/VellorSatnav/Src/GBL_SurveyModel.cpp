/*
 * Gives a survey screen its current position: the receiver's newest, or a mean for as long as one
 * is set. The antenna is shared by all models and kept in an archive, and a held mean is corrected
 * for it whenever it is read. Each model listens to the receiver from construction to destruction,
 * and copies a position before it tells its own observers.
 */
#include "GBL_SurveyModel.h"

#include "CPI_SystemArchive.h"
#include "GBL_Receiver.h"
#include "OBS_Observer.h"

#include <algorithm>

namespace GBL {
namespace {

CPI::SystemArchiveC OpenArchive()
{
    constexpr int archiveId = 1403;
    return {0, archiveId};
}

/// One for the controller, whichever screen set it, and whenever.
SDI::AntennaC& ConfiguredAntenna()
{
    static auto& antenna = *[] {
        float poleHeight = 2.0F;
        CPI::SystemArchiveC archive = OpenArchive();
        // Nothing is read unless loading succeeds; otherwise the 2.0 above remains.
        archive.Load() && archive.Read(poleHeight);
        auto* configured = new SDI::AntennaC;
        configured->SetHeight(poleHeight);
        return configured;
    }();
    return antenna;
}

}  // namespace

// The antenna was where it was, so a longer pole puts the point lower: 1.8 corrected to 2.0 turns
// 400.0 into 399.8. The measurement then carries the new antenna, and a second call with the same
// one adds nothing.
void CorrectAntenna(SDI::PositionC& position, SDI::GpsMeasDataC& measurement, const SDI::AntennaC& antenna)
{
    const float former = measurement.GetAntenna().GetHeight();
    position.SetHeight(position.GetHeight() + static_cast<double>(former - antenna.GetHeight()));
    measurement.SetAntenna(antenna);
}

struct SurveyModelC::ListenerT {
    explicit ListenerT(SurveyModelC& model)
        : m_observer([&model](int, int) {
              // Copied before the notification, so that observers who ask the model get the new
              // position.
              model.TakePosition();
              model.m_positionSubject.Notify(0);
          })
    {
        ReceiverC::Get().Listen();
        m_observer.Attach(ReceiverC::Get().GetPositionSubject());
    }
    ~ListenerT() { ReceiverC::Get().StopListening(); }

    OBS::ObserverC m_observer;
};

SurveyModelC::SurveyModelC(int) : ABL::SurveyModelC(1), m_pListener(std::make_unique<ListenerT>(*this))
{
    // The listener exists by now, so the receiver has a reading and the model needn't wait for the
    // next.
    TakePosition();
}

// Defined here because the unique_ptr needs the complete ListenerT to delete it.
SurveyModelC::~SurveyModelC() = default;

void SurveyModelC::TakePosition()
{
    m_position = ReceiverC::Get().GetPosition();
    m_measurement = ReceiverC::Get().GetMeasurement();
    m_measurement.SetAntenna(ConfiguredAntenna());
}

SDI::PositionC SurveyModelC::GetCurrentPosition()
{
    if (m_mean.IsEmpty()) {
        return m_position;
    }
    // Copies are corrected and the mean keeps the antenna it was measured with. Repeated changes
    // therefore don't add up.
    SDI::PositionC mean = m_mean;
    SDI::GpsMeasDataC measurement = m_meanMeasurement;
    CorrectAntenna(mean, measurement, ConfiguredAntenna());
    return mean;
}

SDI::GpsMeasDataC SurveyModelC::GetCurrentMeasurement() const
{
    SDI::GpsMeasDataC measurement = m_mean.IsEmpty() ? m_measurement : m_meanMeasurement;
    measurement.SetAntenna(ConfiguredAntenna());
    return measurement;
}

SDI::AntennaC SurveyModelC::GetAntenna()
{
    return ConfiguredAntenna();
}

void SurveyModelC::SetAntenna(const SDI::AntennaC& antenna)
{
    ConfiguredAntenna() = antenna;
    CPI::SystemArchiveC archive = OpenArchive();
    archive.Write(antenna.GetHeight());
    archive.Store();  // failing, it is typed again after the next start
    GetSubject()->Notify(0);
    // Live positions don't depend on the antenna here; a held mean does.
    if (!m_mean.IsEmpty()) {
        m_positionSubject.Notify(0);
    }
}

int SurveyModelC::GetPointIdMode() const
{
    return IsIndividualId() ? 1 : 0;
}

unsigned SurveyModelC::GetAnnotationStatus(int index) const
{
    // An index out of range reads as 0, and the setter ignores it.
    return index >= 0 && index < ANNOTATION_COUNT ? m_annotationStatus[static_cast<std::size_t>(index)] : 0;
}

void SurveyModelC::SetAnnotationStatus(int index, unsigned status)
{
    if (index >= 0 && index < ANNOTATION_COUNT) {
        m_annotationStatus[static_cast<std::size_t>(index)] = status;
    }
}

EventInputT& SurveyModelC::GetEventInput(int input)
{
    // Anything but 2 gives the first input.
    return m_inputs[input == 2 ? 1 : 0];
}

}  // namespace GBL
