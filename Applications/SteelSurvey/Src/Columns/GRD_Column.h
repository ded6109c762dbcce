#pragma once

#include "API_String.h"
#include "GRD_DbPointCollection.h"
#include "GRD_Section.h"

#include <memory>
#include <vector>

namespace GMP {
class PolycurveC;
}

namespace GRD {

/// A steel column: its name, the points that it was measured from, and the centre computed from them.
class Column {
public:
    enum MeasureType {
        MT_Undefined = 0,
        MT_Flanges = 1,
        MT_Corners = 2,
        MT_Design = 3,  ///< a point of the design job
        MT_Single = 4,  ///< a measured point alone
    };
    using MeasureSubType = GRD::MeasureSubType;
    using enum GRD::MeasureSubType;
    using MeanValue = GRD::MeanValue;

    static std::shared_ptr<Column> Create() { return std::make_shared<Column>(); }
    /// A point that stands for a column, MT_Design or MT_Single, at a place that is known already.
    static std::shared_ptr<Column> Create(MeasureType type, const StringC& name, const ODM::DbTechnicalPointRefC& point,
                                          const Point& place);
    /// With the same points and results; what happens to one leaves the other alone.
    std::shared_ptr<Column> Clone() const { return std::make_shared<Column>(*this); }

    bool IsEmpty() const { return m_strName.IsEmpty(); }
    void SetEmpty() { m_strName = StringC(); }
    const StringC& GetName() const { return m_strName; }
    void SetName(const StringC& name) { m_strName = name; }
    MeasureType GetType() const { return m_eType; }
    void SetType(MeasureType type) { m_eType = type; }
    MeasureSubType GetSubType() const { return m_section.m_eSubType; }

    // The measured points; those of the type's own kind alone count.
    DbPointCollection* GetCorners() { return &m_corners; }
    const DbPointCollection* GetCorners() const { return &m_corners; }
    DbPointCollection* GetFlanges() { return &m_flanges; }
    const DbPointCollection* GetFlanges() const { return &m_flanges; }
    void Add(const ODM::DbTechnicalPointRefC& point);
    int GetPointCount() const;
    std::vector<ODM::DbTechnicalPointRefC> GetMeasuredPoints() const;  ///< corners and flanges
    ODM::DbTechnicalPointRefC RemoveLast();                            ///< null when there is none
    ODM::DbTechnicalPointRefC Remove(unsigned id);                     ///< by record id; null when there is none

    ODM::DbTechnicalPointRefC GetCenterDesign() const { return m_centerDesign; }
    void SetCenterDesign(const ODM::DbTechnicalPointRefC& point) { m_centerDesign = point; }
    ODM::DbTechnicalPointRefC GetCenterMeasured() const { return m_centerMeasured; }
    void SetCenterMeasured(const ODM::DbTechnicalPointRefC& point) { m_centerMeasured = point; }
    /// The one that stands for the column in lists and on the map; null for a new column.
    ODM::DbTechnicalPointRefC GetTechPoint() const;
    Point GetCenterDesignPt() const { return GetPlace(m_centerDesign); }  ///< empty without a design

    /// From the points as they are now. False, and an empty centre, when they don't give one; a single corner or flange
    /// is the centre all the same.
    bool Calculate();
    /// Whether all points are still there from which the stored centre was computed.
    bool FollowsItsPoints() const;
    /// Of a column that is stored: when its points don't tell the centre any more, it stands where the job has it.
    void CalculateOrKeep();
    /// From these corners in place of the stored ones: those and the one that is being measured.
    bool Calculate(const std::vector<Point>& corners);
    /// The reference stands in for a second flange that is not stored yet; it may be empty.
    bool Calculate(const Point& reference);
    void Clear();  ///< forgets what was computed, not what was measured

    Point GetCenter() const { return m_section.m_center; }
    /// The surveyor has to say whether the two corners are those that they count as.
    bool IsAssumed() const { return m_section.m_bAssumed; }
    const Line& GetAxisA() const { return m_section.m_axisA; }
    const Line& GetAxisB() const { return m_section.m_axisB; }
    const std::vector<Point>& GetCornersCalculated() const { return m_section.m_corners; }
    MeanValue GetCenterStatisticX() const { return m_section.m_statX; }
    MeanValue GetCenterStatisticY() const { return m_section.m_statY; }
    MeanValue GetCenterStatisticHt() const { return m_section.m_statHt; }

    SDI::QualityC CalculateCQ() const;
    /// The closed outline; empty unless all four corners are known.
    GMP::RefCountPtrC<GMP::PolycurveC> ToPolycurve() const;

private:
    bool Take(SectionT section);

    StringC m_strName;
    MeasureType m_eType = MT_Undefined;
    DbPointCollection m_corners;
    DbPointCollection m_flanges;
    ODM::DbTechnicalPointRefC m_centerDesign;
    ODM::DbTechnicalPointRefC m_centerMeasured;
    SectionT m_section;
};

using ColumnPtrT = std::shared_ptr<Column>;
using ColumnVecT = std::vector<ColumnPtrT>;

}  // namespace GRD
