/*
 * Describes how the instrument stands: the station and its position, the instrument height, the
 * orientation and how it was found. Orientation and delta azimuth correction act at different
 * places: the first is already contained in Hz values, the second still has to be added to them.
 * The setters only store, so values that depend on each other, such as an accuracy and its flag,
 * are kept in step by the caller.
 */
#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "SDI_Position.h"

namespace SDI {

/// Station setup. Radians and metres.
class VELLOR_EXPORT OPTSetupDataC {
public:
    enum SetupStatusT { ISS_NullState = 0, ISS_Set = 1 };
    enum MethodT {
        SM_None = 0,
        SM_KnownAzimuth = 1,
        SM_KnownBacksight = 2,
        SM_FreeStation = 3,
        SM_Helmert = 4,
        SM_OrientationAndHeight = 5,
        SM_LocalCoordinates = 6,
        SM_System = 7,
        SM_LocalResection = 8,
        SM_FurtherStation = 9,
    };
    /// The first two also say that the centring accuracies are there.
    enum FlagT { SF_CentringPos = 1, SF_CentringHgt = 2, SF_Solution = 8 };

    virtual ~OPTSetupDataC() = default;

    int GetSetupStatus() const { return m_iSetupStatus; }
    void SetSetupStatus(int setupStatus) { m_iSetupStatus = setupStatus; }
    const StringC& GetStationId() const { return m_strStationId; }
    void SetStationId(const StringC& stationId) { m_strStationId = stationId; }
    const PositionC& GetStationPosition() const { return m_stationPosition; }
    // Does not touch the station id, which is set separately.
    void SetStationPosition(const PositionC& position) { m_stationPosition = position; }
    /// Date-time.
    double GetTime() const { return m_dTime; }
    void SetTime(double time) { m_dTime = time; }

    float GetInstrumentHeight() const { return m_fInstrumentHeight; }
    // Leaves the source as it was, so a new height from elsewhere needs SetInstrHeightSource too.
    void SetInstrumentHeight(float instrumentHeight) { m_fInstrumentHeight = instrumentHeight; }
    /// 3 typed in.
    int GetInstrHeightSource() const { return m_iInstrHeightSource; }
    void SetInstrHeightSource(int instrHeightSource) { m_iInstrHeightSource = instrHeightSource; }
    /// Added to the circle reading it gives the bearing; Hz values contain it already.
    double GetOrientation() const { return m_dOrientation; }
    // Hz values already stored in measurements do not follow a change made here.
    void SetOrientation(double orientation) { m_dOrientation = orientation; }
    double GetOrientationSigma() const { return m_dOrientationSigma; }
    void SetOrientationSigma(double orientationSigma) { m_dOrientationSigma = orientationSigma; }
    /// Still to be added to Hz to get the bearing.
    double GetDeltaAzimuthCorrection() const { return m_dDeltaAzimuthCorrection; }
    // With circle reading 1.0 and orientation 0.5, Hz is 1.5; a correction of 0.02 then makes the
    // bearing 1.52.
    void SetDeltaAzimuthCorrection(double deltaAzimuthCorrection)
    {
        m_dDeltaAzimuthCorrection = deltaAzimuthCorrection;
    }
    double GetDeltaAngleRightCorrection() const { return m_dDeltaAngleRightCorrection; }
    void SetDeltaAngleRightCorrection(double deltaAngleRightCorrection)
    {
        m_dDeltaAngleRightCorrection = deltaAngleRightCorrection;
    }
    int GetDeltaCode() const { return m_iDeltaCode; }
    void SetDeltaCode(int deltaCode) { m_iDeltaCode = deltaCode; }
    int GetMethod() const { return m_iMethod; }
    void SetMethod(int method) { m_iMethod = method; }

    unsigned GetFlags() const { return m_uFlags; }
    void SetFlags(unsigned flags) { m_uFlags = flags; }
    // Works on the flags, not on the setup status. Bits are cleared before others are set, so set
    // wins: flags 3 with set 8 and clear 2 become 9.
    void UpdateStatus(unsigned set, unsigned clear) { m_uFlags = (m_uFlags & ~clear) | set; }
    double GetCentringPosAccuracy() const { return m_dCentringPosAccuracy; }
    // Does not raise SF_CentringPos; without that bit a reader has to take the accuracy as absent.
    // The height accuracy goes with SF_CentringHgt in the same way.
    void SetCentringPosAccuracy(double centringPosAccuracy) { m_dCentringPosAccuracy = centringPosAccuracy; }
    double GetCentringHgtAccuracy() const { return m_dCentringHgtAccuracy; }
    void SetCentringHgtAccuracy(double centringHgtAccuracy) { m_dCentringHgtAccuracy = centringHgtAccuracy; }

private:
    // A new object counts as not set up until SetSetupStatus is called; filling in the other
    // fields does not change that.
    int m_iSetupStatus = ISS_NullState;
    StringC m_strStationId;
    double m_dTime = 0.0;
    float m_fInstrumentHeight = 0.0F;
    int m_iInstrHeightSource = 0;
    double m_dOrientation = 0.0;
    double m_dOrientationSigma = 0.0;
    double m_dDeltaAzimuthCorrection = 0.0;
    double m_dDeltaAngleRightCorrection = 0.0;
    int m_iDeltaCode = 0;
    int m_iMethod = SM_None;
    unsigned m_uFlags = 0;
    // Zero here is just the start value; the flag tells whether an accuracy was given.
    double m_dCentringPosAccuracy = 0.0;
    double m_dCentringHgtAccuracy = 0.0;
    PositionC m_stationPosition;
};

}  // namespace SDI
