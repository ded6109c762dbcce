/*
 * Holds the measured points of a column and turns them into a section: centre, axes, corners and
 * statistics. The type decides which points count, and the Calculate overloads pass their places
 * to ComputeFromCorners or ComputeFromFlanges. Take puts the outcome into m_section, which the
 * getters and ToPolycurve read, so a change to the points shows there only after the next
 * calculation. Columns loaded from the job go through CalculateOrKeep, which can fall back on the
 * stored centre.
 */
#include "GRD_Column.h"

#include "ABL_PointPlace.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "ODM_DbError.h"
#include "SDI_Position.h"

namespace GRD {

std::shared_ptr<Column> Column::Create(MeasureType type, const StringC& name, const ODM::DbTechnicalPointRefC& point,
                                       const Point& place)
{
    auto column = Create();
    column->m_eType = type;
    column->m_strName = name;
    (type == MT_Design ? column->m_centerDesign : column->m_centerMeasured) = point;
    // The place counts as the computed centre at once, so GetCenter works without a call of
    // Calculate.
    column->m_section.m_center = place;
    return column;
}

void Column::Add(const ODM::DbTechnicalPointRefC& point)
{
    // The other types have no list of their own; a point added to them is dropped.
    if (VERIFY(m_eType == MT_Flanges || m_eType == MT_Corners)) {
        (m_eType == MT_Flanges ? m_flanges : m_corners).Add(point);
    }
}

int Column::GetPointCount() const
{
    return m_eType == MT_Flanges   ? static_cast<int>(m_flanges.size())
           : m_eType == MT_Corners ? static_cast<int>(m_corners.size())
                                   : 0;
}

std::vector<ODM::DbTechnicalPointRefC> Column::GetMeasuredPoints() const
{
    // Both lists whatever the type is, unlike GetPointCount.
    std::vector<ODM::DbTechnicalPointRefC> points = m_corners.GetDbPoints();
    points.insert(points.end(), m_flanges.GetDbPoints().begin(), m_flanges.GetDbPoints().end());
    return points;
}

ODM::DbTechnicalPointRefC Column::RemoveLast()
{
    return VERIFY(m_eType == MT_Flanges || m_eType == MT_Corners)
               ? (m_eType == MT_Flanges ? m_flanges : m_corners).RemoveLast()
               : ODM::DbTechnicalPointRefC();
}

ODM::DbTechnicalPointRefC Column::Remove(unsigned id)
{
    return VERIFY(m_eType == MT_Flanges || m_eType == MT_Corners)
               ? (m_eType == MT_Flanges ? m_flanges : m_corners).Remove(id)
               : ODM::DbTechnicalPointRefC();
}

ODM::DbTechnicalPointRefC Column::GetTechPoint() const
{
    return m_eType == MT_Design ? m_centerDesign : m_centerMeasured;
}

bool Column::Take(SectionT section)
{
    // An incomplete section replaces the former one too, so an earlier centre does not survive a
    // failed calculation.
    m_section = std::move(section);
    return m_section.m_bComplete;
}

bool Column::Calculate()
{
    switch (m_eType) {
        case MT_Flanges:
            // The empty reference means that no second flange is being measured.
            return Calculate(Point());
        case MT_Corners:
            return Calculate(m_corners.GetPoints());
        case MT_Design:
        case MT_Single:
            Clear();
            m_section.m_center = GetPlace(GetTechPoint());
            return !m_section.m_center.IsEmpty();
        default:
            return VERIFY(!"column without a type");
    }
}

bool Column::FollowsItsPoints() const
{
    try {
        return !m_centerMeasured.IsNull() && ABL::IsComputed(m_centerMeasured);
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        // An unreadable answer counts as no, and CalculateOrKeep then keeps the stored centre.
        return false;
    }
}

void Column::CalculateOrKeep()
{
    const Point stored = GetPlace(m_centerMeasured);
    // Two corners have the centre on either side, and the surveyor said on which when he stored it.
    const bool isKnown = m_eType == MT_Corners && !stored.IsEmpty()
                             ? Take(ComputeFromCorners(m_corners.GetPoints(), stored))
                             : Calculate();
    // Points that still give a centre are not enough: when one of four corners was deleted, the
    // other three could give a slightly different centre from the stored one.
    if (!m_centerMeasured.IsNull() && !(isKnown && FollowsItsPoints())) {
        Take(ComputeFromCorners(m_corners.GetPoints(), stored));  // for the outline
        m_section.m_center = stored;
    }
}

bool Column::Calculate(const std::vector<Point>& corners)
{
    // The design centre serves as reference here, and is empty without a design. The stored
    // corners stay as they are.
    return Take(ComputeFromCorners(corners, GetCenterDesignPt()));
}

bool Column::Calculate(const Point& reference)
{
    const std::vector<Point> flanges = m_flanges.GetPoints();
    // Counts the places that can be read. Of two flanges with one unreadable, the other is
    // combined with the reference; with two readable ones the reference is ignored.
    if (flanges.empty() || flanges.size() > 2) {
        Clear();
        return false;
    }
    return Take(ComputeFromFlanges(flanges.front(), flanges.size() == 2 ? flanges.back() : reference));
}

void Column::Clear()
{
    m_section = SectionT();
}

SDI::QualityC Column::CalculateCQ() const
{
    switch (m_eType) {
        case MT_Flanges:
            return m_flanges.CalculateCQ();
        case MT_Corners:
            return m_corners.CalculateCQ();
        default:
            return VERIFY(!GetTechPoint().IsNull()) ? GetTechPoint()->GetPosition().GetQuality() : SDI::QualityC();
    }
}

GMP::RefCountPtrC<GMP::PolycurveC> Column::ToPolycurve() const
{
    const GMP::RefCountPtrC<GMP::PolycurveC> outline(new GMP::Polyline2DC);
    const std::vector<Point>& corners = m_section.m_corners;
    // The size test in the loop condition leaves the outline empty for other counts. At i = 3 the
    // end is corner (3 + 1) % 4 = 0, which closes it.
    for (std::size_t i = 0; corners.size() == 4 && i < 4; ++i) {
        outline->AddSegment(GMP::LineC(corners[i].ToGMP(), corners[(i + 1) % 4].ToGMP()));
    }
    return outline;
}

}  // namespace GRD
