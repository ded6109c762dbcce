/*
 * Holds the distance corrections as four separate ppm parts, with the refraction, projection and
 * weather values kept beside them. Setting a part marks the object as filled, and the current
 * scale is summed from the parts on request. The other inline setters only store: a new pressure
 * or temperature does not change the atmospheric part, which has to be set on its own.
 */
#pragma once

#include "API_Export.h"
#include "GMP_Undefined.h"

namespace SDI {

/// Distance corrections, as set on the instrument and as a job records them.
class VELLOR_EXPORT OPTCorrectionC {
public:
    // The values index m_ppm. With 10, -40, -5 and 12 in this order the current scale is -35, as
    // the atmospheric 12 stays out.
    enum PpmT { PPM_Individual = 0, PPM_Projection = 1, PPM_HeightReduction = 2, PPM_Atmosphere = 3 };

    virtual ~OPTCorrectionC() = default;

    // 25 ppm give the factor 1.000025, and the inverse below leads back to 25 apart from rounding.
    static double ConvertPPMToScaleFactor(double ppm) { return 1.0 + ppm * 1e-6; }
    static double ConvertScaleFactorToPPM(double factor) { return (factor - 1.0) * 1e6; }

    /// Never filled.
    bool IsEmpty() const { return m_bEmpty; }
    // Changes the mark only; the ppm parts keep their values.
    void SetEmpty(bool empty) { m_bEmpty = empty; }

    // The index is not checked, so part must be 0 to 3.
    double GetPpm(int part) const { return m_ppm[part]; }
    /// An undefined one counts as none: with it no distance would be left.
    void SetPpm(int part, double ppm) { m_ppm[part] = GMP::IsNAN(ppm) ? 0.0 : ppm, m_bEmpty = false; }
    /// The current scale: all parts but the atmosphere.
    double GetPpm() const { return m_ppm[PPM_Individual] + m_ppm[PPM_Projection] + m_ppm[PPM_HeightReduction]; }
    /// Makes the current scale exactly this: the individual part takes it all.
    void SetPpm(float ppm);
    unsigned GetFlags() const { return m_uFlags; }
    void SetFlags(unsigned flags) { m_uFlags = flags; }
    // Clears first and sets afterwards, so a bit in both masks ends up set: flags 6 with set 1 and
    // clear 3 become 5.
    void UpdateFlags(unsigned set, unsigned clear) { m_uFlags = (m_uFlags & ~clear) | set; }

    // Kept apart from the coefficient, which survives switching off; a reader has to ask for both.
    bool IsRefractionOn() const { return m_bRefractionOn; }
    void SetRefractionOn(bool refractionOn) { m_bRefractionOn = refractionOn; }
    /// Coefficient k.
    double GetRefraction() const { return m_dRefraction; }
    void SetRefraction(double refraction) { m_dRefraction = refraction; }
    double GetReferenceRadius() const { return m_dReferenceRadius; }
    void SetReferenceRadius(double referenceRadius) { m_dReferenceRadius = referenceRadius; }
    double GetCentralMeridianOffset() const { return m_dCentralMeridianOffset; }
    void SetCentralMeridianOffset(double centralMeridianOffset) { m_dCentralMeridianOffset = centralMeridianOffset; }
    double GetCentralMeridianScale() const { return m_dCentralMeridianScale; }
    void SetCentralMeridianScale(double centralMeridianScale) { m_dCentralMeridianScale = centralMeridianScale; }
    /// °C
    double GetDryTemperature() const { return m_dDryTemperature; }
    void SetDryTemperature(double dryTemperature) { m_dDryTemperature = dryTemperature; }
    /// °C
    double GetWetTemperature() const { return m_dWetTemperature; }
    void SetWetTemperature(double wetTemperature) { m_dWetTemperature = wetTemperature; }
    /// mbar
    double GetPressure() const { return m_dPressure; }
    void SetPressure(double pressure) { m_dPressure = pressure; }
    /// Date-time.
    double GetTime() const { return m_dTime; }
    void SetTime(double time) { m_dTime = time; }

private:
    unsigned m_uFlags = 0;
    bool m_bRefractionOn = false;
    double m_dRefraction = 0.0;
    double m_dReferenceRadius = 0.0;
    double m_dCentralMeridianOffset = 0.0;
    // A factor, not ppm, so 1 is the neutral value.
    double m_dCentralMeridianScale = 1.0;
    double m_dDryTemperature = 0.0;
    double m_dWetTemperature = 0.0;
    double m_dPressure = 0.0;
    double m_dTime = 0.0;
    bool m_bEmpty = true;
    double m_ppm[4] = {};
};

}  // namespace SDI
