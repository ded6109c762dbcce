#pragma once

#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "RCL_Layer.h"

#include <vector>

// Small designs for tests.
namespace RCL {

/// Straight from point to point. Chainage 1000 at the start.
inline GMP::RefCountPtrC<StringlineC> MakeLine(const GMP::RefCountPtrC<GMP::PolycurveC>& polyline, unsigned id = 1)
{
    StringlineSourceC source;
    source.uniqueId = id;
    source.polyline = polyline;
    source.startChainage = 1000.0;
    GMP::RefCountPtrC<StringlineC> line(new StringlineC);
    line->Define(source);
    return line;
}

inline GMP::RefCountPtrC<GMP::PolycurveC> MakeOutline(const std::vector<GMP::Point3DC>& points)
{
    GMP::RefCountPtrC<GMP::PolycurveC> polyline(new GMP::Polyline3DC);
    for (std::size_t i = 1; i < points.size(); ++i) {
        polyline->AddSegment(GMP::LineC(points[i - 1], points[i]));
    }
    return polyline;
}

inline GMP::RefCountPtrC<StringlineC> MakeLine(const std::vector<GMP::Point3DC>& points, unsigned id = 1)
{
    return MakeLine(MakeOutline(points), id);
}

inline GMP::RefCountPtrC<StringlineC> MakeArc(const GMP::Point3DC& from, const GMP::Point3DC& to, double radius,
                                              bool clockwise)
{
    GMP::CircularArcC arc;
    arc.Create(from, to, radius, clockwise);
    GMP::RefCountPtrC<GMP::PolycurveC> polyline(new GMP::Polyline3DC);
    polyline->AddSegment(arc);
    return MakeLine(polyline);
}

/// The same straights or arcs further right and higher.
inline GMP::RefCountPtrC<StringlineC> MakeParallel(const StringlineC& line, double offset, double rise, unsigned id)
{
    GMP::RefCountPtrC<GMP::PolycurveC> polyline(new GMP::Polyline3DC);
    GMP::RefCountPtrC<GMP::SegmentC> segment;
    for (unsigned i = 0; line.GetPolyline()->GetSegment(i, segment) == S_OK; ++i) {
        GMP::Point3DC from, to;
        segment->ComputePointAlongCurve(0.0, offset, from);
        segment->ComputePointAlongCurve(segment->GetLength(), offset, to);
        from.SetZ(from.GetZ() + rise);
        to.SetZ(to.GetZ() + rise);
        if (const auto* arc = dynamic_cast<const GMP::CircularArcC*>(segment.Get())) {
            GMP::CircularArcC parallel;
            parallel.Create(from, to, arc->GetCenter(), arc->IsClockwise());
            polyline->AddSegment(parallel);
        } else {
            polyline->AddSegment(GMP::LineC(from, to));
        }
    }
    return MakeLine(polyline, id);
}

/// 10 m wide; both halves fall by 2 % to the outside.
inline GMP::RefCountPtrC<LayerC> MakeRoad(const GMP::RefCountPtrC<StringlineC>& centreline)
{
    GMP::RefCountPtrC<LayerC> layer(new LayerC);
    layer->AddStringline(MakeParallel(*centreline, -5.0, -0.1, 2));
    layer->AddStringline(centreline);
    layer->AddStringline(MakeParallel(*centreline, 5.0, -0.1, 3));
    layer->SetCentrelineId(centreline->GetUniqueId());
    return layer;
}

struct TunnelProfileT {
    double m_dChainage;
    GMP::RefCountPtrC<GMP::PolycurveC> m_pOutline;
};

inline GMP::RefCountPtrC<LayerC> MakeTunnel(const GMP::RefCountPtrC<StringlineC>& axis,
                                            const std::vector<TunnelProfileT>& profiles)
{
    GMP::RefCountPtrC<LayerC> layer(new LayerC);
    unsigned id = 100;
    for (const TunnelProfileT& profile : profiles) {
        StringlineSourceC source;
        source.uniqueId = ++id;
        source.profile = profile.m_pOutline;
        source.profileChainage = profile.m_dChainage;
        GMP::RefCountPtrC<StringlineC> line(new StringlineC);
        line->Define(source);
        layer->AddStringline(line);
    }
    layer->AddStringline(axis);
    layer->SetCentrelineId(axis->GetUniqueId());
    return layer;
}

}  // namespace RCL
