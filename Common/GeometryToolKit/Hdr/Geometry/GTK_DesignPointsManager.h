#pragma once

#include "GTK_ReferenceGeometry.h"
#include "OBS_Subject.h"

#include <vector>

namespace GTK {

/// The points of a line that are worth staking out at an offset: its ends, joints and corners, centres and middles of
/// arcs, joints, crests and sags of the profile, and one each so many metres. One of them is the current one.
class VELLOR_EXPORT GtkDesignPointsManagerC {
public:
    /// @param reference outlives the manager and does not change meanwhile
    /// @param keyTypes mask of the TYPE_DesignPointT that are listed
    /// @param verticalTypes the same for the profile
    /// @param useCurveIncrement on arcs up to a radius the points lie closer together
    /// @param useForwardTangent where the offset elements meet outside a corner counts on the element behind it
    GtkDesignPointsManagerC(GtkReferenceGeometryC* reference, double offset, double increment, unsigned keyTypes,
                            unsigned verticalTypes, bool useCurveIncrement = false, double curveRadiusLimit = 1.0,
                            double curveIncrement = 1.0, bool useForwardTangent = false);
    virtual ~GtkDesignPointsManagerC();
    GtkDesignPointsManagerC(const GtkDesignPointsManagerC&) = delete;
    GtkDesignPointsManagerC& operator=(const GtkDesignPointsManagerC&) = delete;

    const GtkDesignPointC& GetCurrentPoint() const { return m_oCurrentPoint; }
    // With move the point becomes the current one, otherwise it is only looked at. At the ends of the list it stays.
    const GtkDesignPointC& GetNextPoint(bool move);
    const GtkDesignPointC& GetPreviousPoint(bool move);
    const GtkDesignPointC& GetBeginPoint(bool move);
    const GtkDesignPointC& GetEndPoint(bool move);
    /// Tells the user when the line has no point there.
    void SetCurrentChainage(double chainage) { SetCurrentChainage(chainage, false); }

    void UpdateOffset(double offset);
    void UpdateIncrement(double increment, bool useCurveIncrement, double curveRadiusLimit, double curveIncrement);
    void UpdatePointTypeFilters(unsigned keyTypes, unsigned verticalTypes);
    void SetUseForwardTangent(bool use);
    bool GetUseForwardTangent() const { return m_bUseForwardTangent; }

    /// Of the current point, which for centres and corners is another than the one asked for.
    double GetOffset() const;
    double GetSpecificOffset() const { return m_dSpecificOffset; }
    GMP::RefCountPtrC<GMP::SpatialReferenceC> GetSpatialReference() const
    {
        return m_poReference->GetSpatialReference();
    }

    /// (EV_CurrentPoint, 0) for another point, (EV_CurrentType, 0) when a measured point changed its kind.
    OBS::SubjectC* GetNewCurrentPointSubject() { return &m_oNewCurrentPointSubject; }
    enum EventT { EV_CurrentType = 5102, EV_CurrentPoint = 5103 };

    /// The foot of a measured point near the current one: on its element or the straight that goes on from there. Only
    /// when there is none, anywhere on the line. 0 for success.
    int ProjectPointToCurve(const GMP::Point3DC& point, GMP::Point3DC& foot, double& chainage, double& offset,
                            double stopOffset = 0.0);
    const GtkDesignPointC& GetBasePoint() const { return m_oBasePoint; }
    // Straights that lead to a point off the elements; false when it lies on one.
    bool GetBasePointExtension(GMP::LineC& line) const;
    bool GetDesignPointExtension(GMP::LineC& line) const;

private:
    friend class GtkBasePointCalculatorC;
    explicit GtkDesignPointsManagerC(GtkReferenceGeometryC* reference);  ///< without a list

    using PointsT = std::vector<GtkDesignPointC>;

    double GetEndChainage() const { return m_poReference->GetStartChainage() + m_poReference->GetLength(); }
    bool IsClosed() const;

    void ComputeKeyPoints();
    void ProcessAnglePoint(const GMP::SegmentC& before, const GMP::SegmentC& after, GtkDesignPointC& corner);
    void AddCurveKeyPoints(const GtkDesignPointC& start, unsigned index);
    void ComputeVerticalKeyPoints();
    void AddVerticalKeyPoint(double chainage, TYPE_DesignPointT type);
    void AddHighOrLowKeyPoint(const GMP::SegmentC& segment, double chainage);
    void ComputeIncrementedPoints(double chainage);
    void AddIncrementedPoints(double chainage, bool ahead);
    void FillDesignPointsVector();

    void SetCurrentChainage(double chainage, bool recompute);
    void SetCurrentPoint(const GtkDesignPointC& point);
    const GtkDesignPointC& Show(std::size_t index, bool move);
    void Recompute(double chainage);
    void MoveWindow();

    struct FootT;
    bool Project(FootT& foot, const GMP::SegmentC& segment, GMP::CurveC::ExtendT extend);
    bool ProjectNearCurrentPoint(FootT& foot);
    bool ProjectNearEnd(FootT& foot);
    bool ProjectNearLine(FootT& foot);
    bool ProjectNearArc(FootT& foot);
    bool ProjectNearCorner(FootT& foot);
    bool ProjectOnTangent(FootT& foot, bool atStart, GMP::CurveC::ExtendT extend);
    bool IsTangentBefore(unsigned index) const;
    void SetCurrentType(TYPE_DesignPointT type);

    GtkReferenceGeometryC* m_poReference;
    GtkDesignPointC m_oCurrentPoint;
    bool m_bCurrentPointOffList = false;
    double m_dOffset = 0.0;
    double m_dIncrement = 1.0;
    bool m_bUseCurveIncrement = false;
    double m_dCurveRadiusLimit = 1.0;
    double m_dCurveIncrement = 1.0;
    bool m_bUseForwardTangent = false;
    std::size_t m_nCurrentIndex = 0;
    PointsT m_vKeyPoints;
    PointsT m_vVerticalKeyPoints;
    PointsT m_vIncrementedPoints;  ///< around the current point
    PointsT m_vDesignPoints;       ///< all three, by chainage
    unsigned m_nKeyPointTypeFilter = 0;
    unsigned m_nVerticalPointTypeFilter = 0;
    double m_dMinChainage = 0.0;
    double m_dMaxChainage = 0.0;
    double m_dSpecificOffset = 0.0;
    OBS::SubjectC m_oNewCurrentPointSubject;
    GtkDesignPointC m_oBasePoint;
    GMP::LineC m_oBasePointExtensionLine;
};

}  // namespace GTK
