#pragma once

#include "ABL_AppSystemInfo.h"
#include "API_String.h"
#include "GMP_Line.h"
#include "GMP_Undefined.h"
#include "GUI_Model.h"
#include "GUI_ModelHandler.h"
#include "ODM_DbApplication.h"

#include <functional>
#include <memory>
#include <optional>
#include <vector>

namespace ABL {
class PointIdModelC;
}
namespace GBL {
class SurveyModelC;
}
namespace TBL {
class SurveyModelC;
}

namespace QRT {

class CommunicatorC;

/// A point as the office program has it: X is the northing, Y the easting, with the number of the zone before it.
struct PointInfoC {
    bool HasPlan() const { return !GMP::IsNAN(m_dX) && !GMP::IsNAN(m_dY); }
    bool HasCoordinates() const { return HasPlan() || !GMP::IsNAN(m_dZ); }

    StringC m_strId;
    double m_dX = GMP::UNDEFINED;
    double m_dY = GMP::UNDEFINED;
    double m_dZ = GMP::UNDEFINED;
    StringC m_strCode;
    StringC m_strAttibute1;
    StringC m_strAttibute2;
};

/// The station set-up that the office program computed.
struct SetupInfoC {
    /// The one in force outlives the program: the office program goes on with directions that it got before, and may
    /// send the same values again.
    bool StoreCfgSetData() const;
    bool ReadCfgSetData();
    template <class VisitT>
    bool Visit(VisitT visit)
    {
        return visit(m_strJobName) && visit(m_strStationId) && visit(m_strId) && visit(m_strMethod) &&
               visit(m_dInstrumentHeight) && visit(m_dEasting) && visit(m_dNorthing) && visit(m_dHeight) &&
               visit(m_dBearing) && visit(m_dCircle) && visit(m_dTime);
    }

    /// For the job in use.
    bool IsPending() const;
    /// All that the office program gave, and where it places the station.
    bool IsEqual(const SetupInfoC& other) const;

    StringC m_strJobName;  ///< in which it was told
    StringC m_strStationId;
    StringC m_strId;
    StringC m_strMethod;
    double m_dInstrumentHeight = 0.0;
    double m_dEasting = GMP::UNDEFINED;  ///< with the number of the zone
    double m_dNorthing = GMP::UNDEFINED;
    double m_dHeight = GMP::UNDEFINED;
    double m_dBearing = 0.0;  ///< of the office program's direction 0
    // Of the one that came into force last.
    double m_dCircle = GMP::UNDEFINED;  ///< what the circle reads at this direction, whoever sets up the instrument
    double m_dTime = 0.0;               ///< of the instrument's set-up
    bool m_bPending = false;            ///< not in force on the instrument yet
    bool m_bRefused = false;            ///< tried all the same; once more when the next survey begins
};

/// The direction that the office program got last, and what the circle read then.
struct DirectionC {
    double m_dSent;
    double m_dCircle;
};

/// A point that is to be stored under the office program's name.
struct StoreRequestC {
    /// The survey model then counts on from it, and takes no other one in its place.
    void SetPointId(ABL::PointIdModelC& model) const;

    int m_iSensorKind;
    StringC m_strPointId;
    std::optional<float> m_targetHeight;  ///< of the reflector, or of the antenna
};

struct ProjectInfoC {
    /// Remembers when the file was last written; false without one.
    bool UpdateProjectFileTime();

    StringC m_strPlanSystem;
    StringC m_strHeightSystem;
    double m_dFileTime = 0.0;    ///< up to which the job knows the project
    bool m_bIncomplete = false;  ///< points are missing in the job
    StringC m_strPath;
    StringC m_strJobName;
    ABL::AppSystemInfoC::eDevicesT m_device = ABL::AppSystemInfoC::eSDCard;
    unsigned m_uConnection = 0;  ///< on which it was opened
};

/// What the office program has told, and the channels to it.
class QuarrantModelC : public GUI::ModelC {
public:
    enum StateBitT {
        SB_ReflectorSearch = 1,
        SB_ReflectorAcquired = 2,
        SB_LaserPointer = 4,
        SB_GuideLight = 8,
        SB_Tracking = 16,
    };

    QuarrantModelC();
    ~QuarrantModelC() override;

    CommunicatorC& GetCommunicator() const { return *m_pCommunicator; }
    TBL::SurveyModelC* GetOptSurveyModel() const;
    GBL::SurveyModelC* GetGnssSurveyModel() const;

    void CopyPointToLast();
    /// It belongs to the job in which it was measured. No survey screen may be there.
    void DropDistance();
    /// The instrument still has the set-up that the office program computed last.
    bool IsSetupInForce() const;
    /// Bearing of the office program's direction 0 in the set-up that is in force.
    double GetOrientation() const;
    /// What the office program gets for this Hz of the instrument.
    double KeepDirection(double hz);

    bool IsStateBitSet(unsigned mask) const { return (m_uState & mask) != 0; }
    /// @param send tells the office program at once
    void SetStateBits(unsigned mask, bool send);
    void ClearStateBits(unsigned mask, bool send);
    void RefreshLaserPointerState(bool send);
    StringC GetStateText() const;

    std::function<bool()> m_isSurveying = [] { return false; };  ///< a survey screen is open, covered or not
    int m_iListeningSensor = 0;  ///< kind of the one whose survey screen does what the office program asks for, or 0
    int m_iPictureRequest = 0;   ///< waits for the user, whatever else the office program asks for; 0 without one
    StringC m_strPictureFolder = L"C:\\";
    StringC m_strPointToShow;
    double m_dTargetHz = GMP::UNDEFINED;
    double m_dTargetV = GMP::UNDEFINED;
    bool m_bPointWanted = false;      ///< the user is to choose one on the map
    bool m_bPositionsWanted = false;  ///< the office program gets each one that the receiver has
    bool m_bOfficeReflector = false;  ///< the office program chose it, and corrects its distances
    PointInfoC m_point;
    PointInfoC m_lastPoint;
    SetupInfoC m_setup;
    std::optional<DirectionC> m_direction;
    std::vector<StoreRequestC> m_requests;  ///< events name them by their place
    ProjectInfoC m_project;
    StringC m_strAxis;
    GMP::LineC m_axis;                     ///< empty without one
    ODM::DbApplicationRefC m_application;  ///< to which stored points belong

private:
    unsigned m_uState = 0;
    GUI::ModelHandlerC m_optSurveyModel;
    GUI::ModelHandlerC m_gnssSurveyModel;
    std::unique_ptr<CommunicatorC> m_pCommunicator;  ///< last: from then on lines arrive
};

}  // namespace QRT
