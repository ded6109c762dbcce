/*
 * Keeps the sights to one point in up to two faces and derives height difference and distance from
 * them. TakeMeasurement fills one face and SetReflectorHeight corrects the valid ones; Average
 * must follow either of them before the point's own results are read. A height difference runs
 * from the point up to the instrument axis.
 */
#include "HRN_LevelPoint.h"

#include "GMAT_Constants.h"
#include "HRN_SightHeight.h"

#include <cmath>

namespace HRN {

void LevelPointC::BeginAgain()
{
    if (IsWhole()) {
        m_faces[0].m_bOld = m_faces[1].m_bOld = true;
    }
}

void LevelPointC::ClearMeasurements()
{
    // Starts from an empty point and carries over what wasn't measured; a field added to the class
    // is cleared unless it is copied here.
    LevelPointC cleared;
    cleared.m_strPointId = m_strPointId;
    cleared.m_dReflectorHeight = m_dReflectorHeight;
    cleared.m_bReflectorHeightEntered = m_bReflectorHeightEntered;
    cleared.m_dElevation = m_dElevation;
    *this = cleared;
}

bool LevelPointC::TakeMeasurement(const TPI::MeasDataC& measurement, double refraction)
{
    using DataT = SDI::OPTMeasDataC;
    constexpr unsigned whole = DataT::VF_Hz | DataT::VF_V | DataT::VF_SlopeDistance | DataT::VF_HorizontalDistance;

    FaceT& face = m_faces[measurement.GetFaceKind() == DataT::FK_Face2 ? 1 : 0];
    face = FaceT();
    face.m_measurement = measurement;
    face.m_bValid = (measurement.GetValidity() & whole) == whole && measurement.GetSlopeDistance() > 0.0;
    // The user accepted the difference between the earlier pair of faces, not the one with this
    // measurement.
    m_bDifferenceAccepted = false;
    if (face.m_bValid) {
        const double scale = measurement.GetPlanScale();
        // The height needs the distance without plan scale: 99.96 at a scale of 0.9996 enters as
        // 100. The horizontal distance gets the scale back below.
        const auto [height, distance] =
            ComputeSightHeight(measurement.GetV(), measurement.GetSlopeDistance() / scale, refraction);
        face.m_dHeightDifference = m_dReflectorHeight - height;
        face.m_dHzDistance = distance * scale;
    }
    return face.m_bValid;
}

void LevelPointC::SetReflectorHeight(double height)
{
    for (FaceT& face : m_faces) {
        if (face.m_bValid) {
            // The rod or reflector height is part of the difference: going from 1.5 to 1.6 adds
            // 0.1.
            face.m_dHeightDifference += height - m_dReflectorHeight;
        }
    }
    m_dReflectorHeight = height;
    m_bReflectorHeightEntered = true;
}

void LevelPointC::Average()
{
    int count = 0;
    m_dHeightDifference = m_dHzDistance = 0.0;
    for (const FaceT& face : m_faces) {
        if (face.m_bValid) {
            ++count;
            // A running mean: 1.302 and then 1.304 give 1.302 + 0.002 / 2 = 1.303. Without a valid
            // face both results stay 0.
            m_dHeightDifference += (face.m_dHeightDifference - m_dHeightDifference) / count;
            m_dHzDistance += (face.m_dHzDistance - m_dHzDistance) / count;
        }
    }
}

void LevelPointC::MoveToFace1()
{
    if (m_faces[0].m_bValid || !m_faces[1].m_bValid) {
        return;
    }
    m_faces[0] = std::exchange(m_faces[1], FaceT());
    TPI::MeasDataC& measurement = m_faces[0].m_measurement;
    const double hz = measurement.GetHz() - GMAT::PI;
    // Turning by half a circle may fall below zero: 1.0 becomes -2.14 and is stored as 4.14.
    measurement.SetHz(hz < 0.0 ? hz + 2.0 * GMAT::PI : hz);
    measurement.SetV(2.0 * GMAT::PI - measurement.GetV());
    measurement.SetFaceKind(SDI::OPTMeasDataC::FK_Face1);
}

}  // namespace HRN
