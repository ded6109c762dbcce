#pragma once

#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechnicalPoint.h"
#include "TPI_MeasData.h"

#include <array>

namespace HRN {

/// One sight of the station that is being measured. Height differences are the reflector height minus the height of the
/// reflector above the tilting axis, all in metres.
struct LevelPointC {
    struct FaceT {
        bool m_bValid = false;
        bool m_bOld = false;  ///< to be measured again
        double m_dHeightDifference = 0.0;
        double m_dHzDistance = 0.0;
        TPI::MeasDataC m_measurement;
        ODM::DbOPTMeasurementRefC m_refMeasurement;  ///< once stored,
        ODM::DbTechnicalPointRefC m_refTP;           ///< and its point
    };

    bool HasBothFaces() const { return m_faces[0].m_bValid && m_faces[1].m_bValid; }
    bool HasAnyFace() const { return m_faces[0].m_bValid || m_faces[1].m_bValid; }

    /// Both faces, and both from the same time.
    bool IsWhole() const { return HasBothFaces() && !m_faces[0].m_bOld && !m_faces[1].m_bOld; }
    /// Who measures a whole sight again wants both faces anew. Each stays until the new one is there.
    void BeginAgain();

    /// For measuring again: what was typed and the elevation stay.
    void ClearMeasurements();
    /// Takes the place of the last one in its face. False for one without angles and a length, and the face is empty
    /// then; the means stay until the next Average.
    bool TakeMeasurement(const TPI::MeasDataC& measurement, double refraction);
    /// Also changes what was measured before.
    void SetReflectorHeight(double height);
    void Average();  ///< of the valid faces
    /// One that was only measured in face two counts as face one, turned round.
    void MoveToFace1();

    StringC m_strPointId;
    double m_dReflectorHeight = 0.0;
    bool m_bReflectorHeightEntered = false;
    double m_dElevation = 0.0;  ///< known of a backsight, computed of the others
    std::array<FaceT, 2> m_faces;
    double m_dHeightDifference = 0.0;    ///< mean
    double m_dHzDistance = 0.0;          ///< mean
    bool m_bDifferenceAccepted = false;  ///< the user has seen by how much the faces differ
    ODM::DbPointResultRefC m_refPR;      ///< once stored
};

}  // namespace HRN
