#pragma once

#include "API_Export.h"
#include "API_String.h"

namespace SDI {

/// One total-station measurement, and with the same fields the measuring configuration. Metres and radians.
class VELLOR_EXPORT OPTMeasDataC {
public:
    enum FaceKindT { FK_None = 0, FK_Face1 = 1, FK_Face2 = 2, FK_Mean = 3 };
    enum EDMKindT { EK_Unknown = 0, EK_None = 1, EK_IR = 2, EK_RL = 3, EK_LongRange = 4 };
    enum EDMModeT {
        EM_Unknown = 0,
        EM_Standard = 1,
        EM_Fast = 2,
        EM_Tracking = 3,
        EM_SynchroTrack = 4,
        EM_Averaging = 5,
        EM_PulseTracking = 6,
        EM_Precise = 7,
    };
    enum ATRModeT { AM_Off = 0, AM_On = 1, AM_Lock = 2 };
    enum DataSourceT { DS_UserSpecified = 3 };
    enum ValidityT {
        VF_Hz = 1,
        VF_V = 2,
        VF_SlopeDistance = 4,
        VF_HorizontalDistance = 8,
        VF_HeightDifference = 16,
        VF_Offsets = 32,
    };

    virtual ~OPTMeasDataC() = default;

    /// Bearing in the orientation of the setup in force, [0, 2π).
    double GetHz() const { return m_dHz; }
    void SetHz(double hz) { m_dHz = hz; }
    /// From the zenith; 2π − V in face II.
    double GetV() const { return m_dV; }
    void SetV(double v) { m_dV = v; }

    /// With all ppm of that moment.
    double GetSlopeDistance() const { return m_dSlopeDistance; }
    void SetSlopeDistance(double distance) { m_dSlopeDistance = distance; }
    /// The one set, else slope distance × |sin V|.
    double GetHorizontalDistance() const;
    /// Changes the slope distance in the same ratio.
    void SetHorizontalDistance(double distance);
    void ScaleDistance(double factor);
    /// What the slope distance has on top of the atmosphere: projection, height reduction and typed scale. They bring
    /// distances into the grid, but leave heights as they are.
    double GetPlanScale() const { return m_dPlanScale; }
    void SetPlanScale(double factor) { m_dPlanScale = factor; }
    /// From the tilting axis up to the reflector.
    double GetRise() const;
    /// Logged, never computed with.
    double GetHeightDifference() const { return m_dHeightDifference; }
    void SetHeightDifference(double heightDifference) { m_dHeightDifference = heightDifference; }

    /// Bits of ValidityT. An angle reading has 1 and 2, a finished distance 1, 2, 4 and 8.
    unsigned GetValidity() const { return m_uValidity; }
    void SetValidity(unsigned validity) { m_uValidity = validity; }
    /// The instrument's status word.
    unsigned GetStatus() const { return m_uStatus; }
    void SetStatus(unsigned status) { m_uStatus = status; }

    float GetReflectorHeight() const { return m_fReflectorHeight; }
    int GetReflectorHeightSource() const { return m_iReflectorHeightSource; }
    void SetReflectorHeight(float metres, int source)
    {
        m_fReflectorHeight = metres, m_iReflectorHeightSource = source;
    }
    const StringC& GetReflectorName() const { return m_strReflectorName; }
    void SetReflectorName(const StringC& reflectorName) { m_strReflectorName = reflectorName; }
    int GetReflectorType() const { return m_iReflectorType; }
    void SetReflectorType(int reflectorType) { m_iReflectorType = reflectorType; }
    double GetReflectorConstant() const { return m_dReflectorConstant; }
    void SetReflectorConstant(double reflectorConstant) { m_dReflectorConstant = reflectorConstant; }
    // The prism on the rod and its height, which wait while something is measured without a prism.
    const StringC& GetRodReflector() const { return m_strRodReflector; }
    void SetRodReflector(const StringC& name) { m_strRodReflector = name; }
    float GetRodHeight() const { return m_fRodHeight; }
    void SetRodHeight(float metres) { m_fRodHeight = metres; }

    int GetFaceKind() const { return m_iFaceKind; }
    void SetFaceKind(int faceKind) { m_iFaceKind = faceKind; }
    int GetEDMKind() const { return m_iEDMKind; }
    void SetEDMKind(int kind) { m_iEDMKind = kind; }
    int GetEDMMode() const { return m_iEDMMode; }
    void SetEDMMode(int mode) { m_iEDMMode = mode; }
    int GetATRMode() const { return m_iATRMode; }
    void SetATRMode(int mode) { m_iATRMode = mode; }
    int GetLowVisibilityMode() const { return m_iLowVisibilityMode; }
    void SetLowVisibilityMode(int lowVisibilityMode) { m_iLowVisibilityMode = lowVisibilityMode; }
    double GetCrossInclination() const { return m_dCrossInclination; }
    void SetCrossInclination(double crossInclination) { m_dCrossInclination = crossInclination; }
    double GetLengthInclination() const { return m_dLengthInclination; }
    void SetLengthInclination(double lengthInclination) { m_dLengthInclination = lengthInclination; }
    float GetInstrumentHeight() const { return m_fInstrumentHeight; }
    void SetInstrumentHeight(float instrumentHeight) { m_fInstrumentHeight = instrumentHeight; }

    /// Date-time.
    double GetTime() const { return m_dTime; }
    void SetTime(double time) { m_dTime = time; }
    /// The instrument's clock, milliseconds.
    unsigned GetTimeStamp() const { return m_uTimeStamp; }
    void SetTimeStamp(unsigned timeStamp) { m_uTimeStamp = timeStamp; }
    double GetOffsetLength() const { return m_dOffsetLength; }
    void SetOffsetLength(double offsetLength) { m_dOffsetLength = offsetLength; }
    double GetOffsetRight() const { return m_dOffsetRight; }
    void SetOffsetRight(double offsetRight) { m_dOffsetRight = offsetRight; }
    double GetOffsetUp() const { return m_dOffsetUp; }
    void SetOffsetUp(double offsetUp) { m_dOffsetUp = offsetUp; }

    /// Values 0, nothing valid; the configuration stays.
    void Clear();
    /// For the job database, which keeps the given distance as it is.
    bool HasHorizontalDistance() const { return m_bHorizontalDistance; }
    void RestoreDistances(double slope, double horizontal, bool hasHorizontal);

private:
    double m_dHz = 0.0;
    double m_dV = 0.0;
    double m_dHeightDifference = 0.0;
    unsigned m_uValidity = 0;
    unsigned m_uStatus = 0;
    StringC m_strReflectorName;
    int m_iReflectorType = 0;
    double m_dReflectorConstant = 0.0;
    int m_iFaceKind = FK_None;
    int m_iEDMKind = EK_Unknown;
    int m_iEDMMode = EM_Unknown;
    int m_iATRMode = AM_Off;
    int m_iLowVisibilityMode = 0;
    double m_dCrossInclination = 0.0;
    double m_dLengthInclination = 0.0;
    float m_fInstrumentHeight = 0.0F;
    double m_dTime = 0.0;
    unsigned m_uTimeStamp = 0;
    double m_dOffsetLength = 0.0;
    double m_dOffsetRight = 0.0;
    double m_dOffsetUp = 0.0;
    double m_dSlopeDistance = 0.0;
    double m_dPlanScale = 1.0;
    double m_dHorizontalDistance = 0.0;
    bool m_bHorizontalDistance = false;  ///< set, not computed
    float m_fReflectorHeight = 0.0F;
    int m_iReflectorHeightSource = 0;
    StringC m_strRodReflector;
    float m_fRodHeight = 0.0F;
};

}  // namespace SDI
