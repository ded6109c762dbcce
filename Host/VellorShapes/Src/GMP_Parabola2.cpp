/*
 * Computes places and lengths on a parabola with a vertical axis, whose grade changes evenly with
 * x by 1 / m_dParameter. GetGrade rests on the two ends and the parameter, GetArcLength on
 * GetGrade, and GetPlace inverts GetArcLength by iteration.
 */
#include "GMP_Parabola2.h"

#include "GMP_GeometryRecord.h"
#include "GMP_Movement.h"

namespace GMP {

HRESULT Parabola2C::Create(const Point3DC& from, const Point3DC& to, double parameter)
{
    Clear();
    // The negated comparison also refuses an undefined x. Later divisions need a positive run and
    // a parameter other than zero.
    if (!(to.GetX() > from.GetX()) || parameter == 0.0 || IsNAN(parameter) || from.IsEmpty() || to.IsEmpty()) {
        return E_UNEXPECTED;
    }
    m_from = from;
    m_to = to;
    m_dParameter = parameter;
    return S_OK;
}

double Parabola2C::GetGrade(double dx) const
{
    // From (0, 0) to (100, 0) with parameter 1000 the grade is -0.05 at the start, 0 in the middle
    // and 0.05 at the end.
    const double length = m_to.GetX() - m_from.GetX();
    return (m_to.GetY() - m_from.GetY()) / length - length / (2.0 * m_dParameter) + dx / m_dParameter;
}

double Parabola2C::GetArcLength(double dx) const
{
    const auto integral = [](double grade) { return (grade * std::hypot(1.0, grade) + std::asinh(grade)) / 2.0; };
    return m_dParameter * (integral(GetGrade(dx)) - integral(GetGrade(0.0)));
}

double Parabola2C::GetLength() const
{
    return GetArcLength(m_to.GetX() - m_from.GetX());
}

PlaceT Parabola2C::GetPlace(double along) const
{
    // Newton's method, started as if the curve kept its first grade. The arc length grows by
    // hypot(1, grade) for each unit of x, hence the divisor.
    double dx = along / std::hypot(1.0, GetGrade(0.0));
    for (int round = 0; round < 50; ++round) {
        const double step = (along - GetArcLength(dx)) / std::hypot(1.0, GetGrade(dx));
        dx += step;
        if (std::abs(step) < 1e-11) {
            break;
        }
    }
    return {m_from.GetX() + dx, m_from.GetY() + (GetGrade(0.0) + GetGrade(dx)) / 2.0 * dx, std::atan(GetGrade(dx))};
}

double Parabola2C::FindFoot(double x, double y) const
{
    return FindFootBySteps(x, y);
}

double Parabola2C::FindX(double x) const
{
    return GetArcLength(x - m_from.GetX());
}

int Parabola2C::GetChordCount() const
{
    return 16;
}

bool Parabola2C::Move(const MovementT& movement)
{
    // Stretching x by xx and y by yy turns the parameter into parameter * xx² / yy: with 2 and 10,
    // 1000 becomes 400.
    if (movement.yy != movement.xx || movement.Mirrors()) {
        m_dParameter *= movement.xx * movement.xx / movement.yy;
    } else {
        m_dParameter *= movement.GetScale();
    }
    return SegmentC::Move(movement);
}

void Parabola2C::Write(GeometryRecordC& record) const
{
    SegmentC::Write(record);
    record.WriteValue(m_dParameter);
}

bool Parabola2C::Read(GeometryRecordC& record)
{
    return SegmentC::Read(record) && record.ReadValue(m_dParameter);
}

}  // namespace GMP
