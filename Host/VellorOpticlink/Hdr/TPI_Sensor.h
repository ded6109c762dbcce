#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "OBS_Subject.h"
#include "SDI_OPTCorrection.h"
#include "SDI_Position.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_MeasData.h"

#include <array>
#include <optional>

namespace SIM {
struct ReadingT;
}

namespace CFA {
enum CameraT { CT_OVC = 514, CT_OAC = 515 };
}

namespace TPI {

/// The total station: its settings, setup and corrections in force, its readings, and its orders, one at a time, each
/// of which ends in one notification from the event loop.
///
/// A handle names a reading: 0x2000 is set when it holds a distance, the other bits count up. 0 = no reading.
class VELLOR_EXPORT SensorC {
public:
    static SensorC* Instance();

    /// Ready for running measurements; false without an instrument.
    bool Activate();
    /// A camera of CFA::CameraT, or a bit of the capability word.
    bool IsDeviceAvailable(int device, int = 0) const;
    /// A numbering of its own: 0 reflectorless, 1 positioning, 2 reflector search, 3 guide light, 6 laser pointer,
    /// 16 scanning, 18 second product family.
    bool HasFeature(int feature) const;
    int GetBatteryCapacity(int& percent);  ///< CPI::RC_OK on success
    int GetFace();                         ///< 1 or 2, where the telescope stands now
    bool IsTracking() const { return m_order == OR_Distance && m_bRepeating; }
    bool IsLaserPointerOn() const { return m_bLaserPointer; }
    void SwitchLaserPointer(bool on) { m_bLaserPointer = on; }

    /// The newest reading; angles alone make a new one too.
    unsigned short GetMeasHandleLast();
    /// In the face in which it was taken; false when it is not kept any more.
    bool GetMeasurement(unsigned short handle, SDI::OPTMeasDataC& out);
    /// In the job's system; false without distance or setup.
    bool GetPosition(unsigned short handle, SDI::PositionC& out);
    /// The present Hz and zenith angle, reduced to face I; measures no distance.
    bool GetAngles(SDI::OPTMeasDataC& out);

    // What it was set to, also while it is silent.
    const MeasDataC& GetConfig();
    const InstrumentSetupC& GetSetup();
    const SDI::OPTCorrectionC& GetCorrection();
    /// In use when the corrections came into force.
    const StringC& GetCorrectionJob() const { return m_strCorrectionJob; }
    /// What was set up, or taken away, at the instrument itself since somebody borrowed the station.
    const std::optional<InstrumentSetupC>& GetSetUpByHand();
    void ForgetSetUpByHand();
    /// (0, 0) after station, configuration, corrections or search range came into force.
    OBS::SubjectC* GetSettingsSubject() { return &m_settingsSubject; }
    /// All of them, for the next start of the program.
    std::string PackSettings();
    bool TakeUpSettings(const std::string& bytes);

    /// Running angle updates, also while the telescope turns. Starts are counted.
    bool StartRunning();
    void StopRunning();
    bool GetMeasurementRunning(unsigned short handle, SDI::OPTMeasDataC& out);
    /// (handle, 0): kind 0 and then kind 2 for each reading with a distance, kind 1 for each running angle update.
    OBS::SubjectC* GetMeasSubject(int kind) { return &m_measSubjects.at(static_cast<std::size_t>(kind)); }
    /// (0, 0) after another measuring configuration came into force.
    OBS::SubjectC* GetConfigSubject() { return &m_configSubject; }
    /// Ends a running distance and drops the last one; angles stay. Harmless when idle.
    void ResetDist(int = 0);
    /// Counts the calls of ResetDist: a distance taken before the last one is not to be stored any more.
    unsigned GetDistResets() const { return m_uDistResets; }

    enum OrderT { OR_None = 0, OR_Distance = 1, OR_Turn = 2, OR_Search = 3, OR_Picture = 4 };
    /// The one under way.
    OrderT GetOrder() const { return m_order; }
    /// One distance, or one after the other in the tracking modes, with the settings in force.
    bool StartDist();
    /// @param face 0 = until the telescope reads exactly hz and v; 1, 2 = towards that direction in this face,
    /// whichever
    ///             face the angles were read in. v below 0 = horizontally only, so in the face where it stands.
    bool Turn(double hz, double v, int face);
    bool Search(int kind);
    /// How far from the present direction a prism search looks that does not go round the horizon; radians.
    double GetSearchRange() const { return m_dSearchRange; }
    void SetSearchRange(double range);
    bool TakePicture(int device, const StringC& path);  ///< a JPEG file
    void Cancel();
    /// (order, error code; 0 = done).
    OBS::SubjectC* GetResultSubject() { return &m_resultSubject; }

private:
    friend class MeasDataC;
    friend class InstrumentSetupC;
    friend class CorrectionC;

    struct StoredT {
        unsigned short m_uHandle = 0;
        SDI::OPTMeasDataC m_data;
        SDI::PositionC m_position;
    };
    using RingT = std::array<StoredT, 64>;

    SensorC();
    void FollowWorld();
    void SetDefaults();
    SDI::OPTMeasDataC ToShown(const SIM::ReadingT& reading) const;
    SDI::PositionC ComputePosition(const SDI::OPTMeasDataC& data) const;
    unsigned short Keep(RingT& ring, const SDI::OPTMeasDataC& data);
    static const StoredT* Find(const RingT& ring, unsigned short handle);
    bool Begin(OrderT order, const char* call, double hz = 0.0, double v = 0.0, int mode = 0);
    void OnOrderDone();
    void StartTimer(double seconds);

    MeasDataC m_config;
    InstrumentSetupC m_setup;
    SDI::OPTCorrectionC m_correction;
    StringC m_strCorrectionJob;
    unsigned m_uKnownResets = 0;
    unsigned m_uKnownSetups = 0;
    std::optional<InstrumentSetupC> m_setUpByHand;

    RingT m_readings;
    RingT m_running;
    unsigned m_uCount = 0;
    unsigned short m_uLast = 0;
    unsigned m_uLastTick = 0;
    int m_iRunning = 0;
    int m_iRunningTimer = 0;
    bool m_bLaserPointer = false;
    unsigned m_uDistResets = 0;
    double m_dSearchRange = 0.0;

    OrderT m_order = OR_None;
    bool m_bRepeating = false;
    bool m_bTimeOver = false;
    int m_iTimer = 0;
    StringC m_strPicture;

    std::array<OBS::SubjectC, 3> m_measSubjects;
    OBS::SubjectC m_configSubject;
    OBS::SubjectC m_settingsSubject;
    OBS::SubjectC m_resultSubject;
};

VELLOR_EXPORT SensorC* Sensor();

}  // namespace TPI
