#pragma once

#include "CVT_Converter.h"
#include "FSL_Model.h"
#include "SDI_Position.h"

namespace FSL {

/// Length on the ellipsoid / length at this height.
/// @param latitude radians @param height metres above the ellipsoid
double GetElevationFactor(double semiMajorAxis, double flattening, double latitude, double height);

/// Works out the ground scale factor, and the shift that lets a point keep its coordinates, from the model's items and
/// writes them there.
class GroundScaleC {
public:
    struct ResultT {
        int m_iMissing = 0;         ///< item that needs a value
        bool m_bUseless = false;    ///< factor 0
        int m_iConversionCode = 0;  ///< of CVT::ErrorC

        bool IsOk() const { return m_iMissing == 0 && !m_bUseless && m_iConversionCode == 0; }
    };

    explicit GroundScaleC(FastsoilModelC& model);

    ResultT CalculateScaleFactors();
    ResultT CalculateGroundShift();
    /// One of the four factors was typed: the other three follow.
    void SynchronizeFactors(int item);

    /// Throw CVT::ErrorC.
    SDI::PositionC ToGrid(const SDI::PositionC& position) const;
    SDI::PositionC ToGeodetic(const SDI::PositionC& position) const;

private:
    ResultT CalculateFromPoint();
    void SetScale(double scale, int typedItem = 0);
    void ClearFactors();

    FastsoilModelC& m_model;
    CVT::CoordinateSystemC m_system;
    CVT::ConverterC m_converter;
};

}  // namespace FSL
