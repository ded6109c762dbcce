#pragma once

#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechnicalPoint.h"
#include "TPI_MeasData.h"

#include <array>

namespace HRN {

/// One sight of the station that is being measured, in metres. Height differences are the reflector height minus the
/// height of the reflector above the tilting axis.
struct LevelPointC {
    struct FaceT {
        bool m_bValid = false;
        double m_dHeightDifference = 0.0;
        double m_dHzDistance = 0.0;
        TPI::MeasDataC m_measurement;
        ODM::DbOPTMeasurementRefC m_refMeasurement;  ///< once stored,
        ODM::DbTechnicalPointRefC m_refTP;           ///< and its point
    };

    /// For measuring again; what was typed and the elevation may stay.
    void Reset(bool keep);
    bool HasBothFaces() const { return m_faces[0].m_bValid && m_faces[1].m_bValid; }
    bool HasAnyFace() const { return m_faces[0].m_bValid || m_faces[1].m_bValid; }
    /// Of the valid faces.
    void Average();
    void SetReflectorHeight(double height);

    StringC m_strPointId;
    double m_dReflectorHeight = 0.0;
    bool m_bReflectorHeightEntered = false;
    double m_dElevation = 0.0;  ///< known of a backsight, computed of the others
    std::array<FaceT, 2> m_faces;
    double m_dHeightDifference = 0.0;  ///< mean
    double m_dHzDistance = 0.0;        ///< mean
    ODM::DbPointResultRefC m_refPR;    ///< once stored
};

}  // namespace HRN
