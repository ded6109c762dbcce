/*
 * Draws the target, a ring as large as the tolerance, the surveyor and the dashed way between
 * them, and picks the scale to suit the distance. ShowTarget starts over for a new target, then
 * ShowPosition follows with each position, updating items by their stored numbers and adding those
 * not drawn yet. A zoom or pan by hand stops the automatic one until the next ShowTarget.
 */
#include "STO_StakeMap.h"

#include "GMAT_Constants.h"

#include <array>
#include <cmath>
#include <nlohmann/json.hpp>

namespace STO {
namespace {

constexpr const char* INSIDE = "#1d7a3a";
constexpr const char* OUTSIDE = "#0057b8";

GSV::CoordPntVecT MakeCircle(const SDI::PositionC& centre, double radius)
{
    constexpr int corners = 48;
    GSV::CoordPntVecT circle;
    // Corner 48 repeats corner 0, which closes the ring.
    for (int i = 0; i <= corners; ++i) {
        const double angle = 2.0 * GMAT::PI * i / corners;
        circle.push_back({centre.GetNorthing() + radius * std::cos(angle),
                          centre.GetEasting() + radius * std::sin(angle), GMP::UNDEFINED});
    }
    return circle;
}

/// The smallest of 0.25, 0.5, 1, 2.5, 5, 10 ... that holds the distance with some room.
double ChooseRadius(double distance)
{
    constexpr double room = 1.25;
    for (double decade = 0.1;; decade *= 10.0) {
        // A distance of 3 needs 3.75: the decade 0.1 ends at 1, then 2.5 is too small and 5 fits.
        for (const double step : {2.5, 5.0, 10.0}) {
            if (distance * room <= step * decade) {
                return step * decade;
            }
        }
    }
}

}  // namespace

StakeMapC::StakeMapC()
{
    GetSelection()->SetSelectableTypes({GSV::OT_Point});
}

void StakeMapC::ShowTarget(const SDI::PositionC& target, double tolerance)
{
    m_target = target;
    m_dTolerance = tolerance;
    m_dRadius = 0.0;
    m_bByHand = false;
    GetSelection()->Clear();

    GSV::AppDataManagerC& drawing = *GetAppDataManager();
    const GSV::CoordPntC place(target.GetCoordinates());
    if (!drawing.UpdateAppData(m_iTarget, place)) {
        m_iTarget = drawing.AddSymbol(place, GSV::SYM_Target);
    }
    const GSV::CoordPntVecT circle = MakeCircle(target, tolerance);
    if (!drawing.UpdateAppData(m_iRing, circle, GSV::LS_Solid, OUTSIDE)) {
        m_iRing = drawing.AddLine(circle, GSV::LS_Solid, OUTSIDE, GSV::ADF_NoFit);
    }
    // The old way would still end at the previous target, so it shrinks to a point until
    // ShowPosition draws it anew.
    drawing.UpdateAppData(m_iWay, GSV::CoordPntVecT(place, place));
}

void StakeMapC::ShowPosition(const SDI::PositionC& position, bool isWithinTolerance)
{
    GSV::AppDataManagerC& drawing = *GetAppDataManager();
    const char* const colour = isWithinTolerance ? INSIDE : OUTSIDE;
    const GSV::CoordPntC place(position.GetCoordinates());
    if (!drawing.UpdateAppData(m_iPosition, place, 10, colour, StringC())) {
        m_iPosition = drawing.AddPoint(place, 10, colour);
    }
    const GSV::CoordPntVecT way(place, m_target.GetCoordinates());
    if (!drawing.UpdateAppData(m_iWay, way, GSV::LS_Dashed, colour)) {
        m_iWay = drawing.AddLine(way, GSV::LS_Dashed, colour, GSV::ADF_NoFit);
    }
    drawing.UpdateAppData(m_iRing, GSV::LS_Solid, colour);
    if (!m_bByHand) {
        Zoom(position);
    }
}

/// In steps, and each holds until one is well inside the next: a map that breathes with every position can't be read.
void StakeMapC::Zoom(const SDI::PositionC& position)
{
    const double distance = GetPlanDistance(position, m_target);
    // ChooseRadius would never come to an end with a distance that is no number.
    if (!std::isfinite(distance)) {
        return;
    }
    const double radius = ChooseRadius(std::max(distance, 2.0 * m_dTolerance));
    // At radius 5, a distance of 4.5 asks for 10 but still fits, so 5 stays until the distance
    // exceeds it. On the way back 10 gives way to 5 at a distance of 4.
    if (m_dRadius > 0.0 && distance <= m_dRadius && radius >= m_dRadius) {
        return;
    }
    m_dRadius = radius;
    ShowPlace(m_target.GetCoordinates(), radius);
}

void StakeMapC::MarkStaked(const SDI::PositionC& target)
{
    GetAppDataManager()->AddPoint(target.GetCoordinates(), 9, INSIDE, StringC(), GSV::ADF_NoFit);
}

void StakeMapC::ZoomAllByHand()
{
    m_bByHand = true;
    ZoomAll();
}

bool StakeMapC::Act(const std::string& call, std::string& error)
{
    const bool isDone = GeospatialViewCtrlC::Act(call, error);
    const nlohmann::json parsed = nlohmann::json::parse(call, nullptr, false);
    // Text that can't be parsed gives no exception but a value that is no array, so it leaves the
    // flag alone.
    if (isDone && parsed.is_array() && !parsed.empty()) {
        for (const char* const move : {"Zoom", "Pan", "ZoomAll"}) {
            m_bByHand = m_bByHand || parsed[0] == move;
        }
    }
    return isDone;
}

}  // namespace STO
