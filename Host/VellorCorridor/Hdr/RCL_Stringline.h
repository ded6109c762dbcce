#pragma once

#include "API_Base.h"
#include "API_Export.h"
#include "API_String.h"
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "ODM_DbFeature.h"
#include "RCL_ChainageInfo.h"
#include "RCL_Collection.h"
#include "RCL_Intersect3DResult.h"
#include "RCL_Polyline3DInfo.h"
#include "RCL_Project3DResult.h"
#include "RCL_Scope.h"

#include <optional>
#include <vector>

namespace RCL {

class ChainageRunsC;
class LineGeometryC;
struct HeightSpotT;
struct LineSpotT;

/// What a line is made of.
struct StringlineSourceC {
    struct EquationC {
        double ahead;
        double back;
    };

    unsigned uniqueId = 0;
    StringC name;
    GMP::RefCountPtrC<GMP::PolycurveC> polyline;
    double startChainage = 0.0;
    std::vector<double> elementStations;  ///< one for each path; they tell how long gaps are
    std::vector<EquationC> equations;     ///< in their order along the line
    DoubleC chordLength;                  ///< above 0: chainages run along chords of this length
    double chainageShift = 0.0;
    ODM::DbFeatureRefC feature;  ///< takes the shift when it is stored

    // Of a tunnel's profile only.
    GMP::RefCountPtrC<GMP::PolycurveC> profile;
    double profileChainage = GMP::UNDEFINED;
};

/// A line of a design: plan, heights from a profile or from its vertices, chainages. Copies share the geometry.
class VELLOR_EXPORT StringlineC : public GMP::RefCountC, public API::BaseC {
public:
    StringlineC();
    StringlineC(const StringlineC& other);
    StringlineC& operator=(const StringlineC& other);
    ~StringlineC() override;

    void Define(const StringlineSourceC& source);

    /// Id in its job, never 0 for a stored line.
    unsigned GetUniqueId() const { return m_source.uniqueId; }
    const StringC& GetName() const { return m_source.name; }
    /// Whether the line belongs to the layer's surface; in memory only.
    bool IsIncluded() const { return m_bIncluded; }
    void SetIncluded(const bool& included) { m_bIncluded = included; }

    /// Null when missing.
    GMP::RefCountPtrC<GMP::PolycurveC> GetPolyline() const { return m_source.polyline; }
    /// False, and nothing changed, without segments.
    bool SetPolyline(const GMP::RefCountPtrC<GMP::PolycurveC>& polyline);
    /// The profile that a GMP::Polyline3DC brings along: x distance, y height; null without one.
    const GMP::PolycurveC* GetVerticalGeometry() const;
    /// Outline of a tunnel's profile: x right of the axis, y above the reference height; null on other lines.
    GMP::RefCountPtrC<GMP::PolycurveC> GetProfile() const { return m_source.profile; }
    GMP::Point3DC GetStartPoint() const;
    GMP::Point3DC GetEndPoint() const;
    double GetLength() const;  ///< in plan; undefined without geometry
    /// False when heights come from the vertices.
    bool HasVerticalAlignment() const;
    /// x, y, z, x, y, z... with curves resolved within the tolerances; a gap starts a new part.
    bool GetSampledGeometry(double toleranceHz, double toleranceVt, std::vector<std::vector<double>>& parts) const;

    /// All places where the plan distance to the line has a minimum, first those on the line or in a gap, then those on
    /// extensions, each group by absolute offset. One info for each. On the outer side of a kink the vertex is the
    /// foot.
    unsigned Project(const GMP::Point3DC& point, CollectionC<GMP::RefCountPtrC<Polyline3DInfoI>>& infos,
                     CollectionC<GMP::RefCountPtrC<Project3DResultC>>& results) const;
    struct FootT {
        ChainageC m_chainage;  ///< none in a gap
        DoubleC m_offset;
        DoubleC m_above;  ///< at right angles to the line, as it rises or falls
    };
    /// The first one of Project in plain numbers. Many threads can ask at the same time.
    FootT FindFoot(const GMP::Point3DC& point) const;
    /// All crossings with the cutting line, which is endless to both sides; in the same order, one info for each.
    unsigned Intersect(const GMP::LineC& cuttingLine, CollectionC<GMP::RefCountPtrC<Polyline3DInfoI>>& infos,
                       CollectionC<GMP::RefCountPtrC<Intersect3DResultC>>& results) const;
    /// The crossing with a section that starts on the centreline. Where the road comes by again only those of this part
    /// of it count, the nearest first; the line's extension only when there is no other. Null for none.
    GMP::RefCountPtrC<Intersect3DResultC> Cut(const GMP::LineC& section, const StringlineC& centreline,
                                              GMP::RefCountPtrC<Polyline3DInfoI>& info) const;
    /// How far the line runs right of a centreline, negative left of it; 0 when it runs on it.
    double GetSideOf(const StringlineC& centreline) const;
    /// Position at a distance, moved to the right and up; null outside the line without extensions. At a joint an info
    /// handed in stays on its element; for a distance in a gap it goes to the far side, seen from where it stood.
    GMP::RefCountPtrC<LinePointC> ComputePoint(const DoubleC& distance, double offset = 0.0, double height = 0.0,
                                               GMP::RefCountPtrC<Polyline3DInfoI>* info = nullptr) const;
    /// With true, as made, lines run on straight beyond both ends; with false there is nothing there.
    virtual void UseExtensions(bool use);
    bool AreExtensionsUsed() const { return m_bExtensions; }

    /// False in a gap, and outside the line unless extensions are used.
    bool GetChainage(ChainageC& chainage, const DoubleC& distance) const;
    /// The reverse. Without a scope, or with one that does not hold the value, the first place along the line.
    bool GetDistance(const ChainageC& chainage, DoubleC& distance) const;
    /// Where a thing with this chainage stands, also in gaps and outside the line. What an equation skips lies at the
    /// equation.
    DoubleC FindPlace(const ChainageC& chainage) const;
    bool Convert(MeasureKindT from, const DoubleC& value, MeasureKindT to, DoubleC& result) const;
    /// False without chainages: the line can't be used then.
    bool GetChainageInfo(ChainageInfoC& info) const;
    /// All scopes, in order along the line: each has its number for an id. False without chainages.
    bool GetScopes(CollectionC<GMP::RefCountPtrC<ScopeC>>& scopes) const;
    /// Those in which the value occurs; none is no failure.
    bool FindScopes(const ChainageC& chainage, CollectionC<GMP::RefCountPtrC<ScopeC>>& scopes) const;
    DoubleC GetChainageShift() const { return m_pAxis ? m_pAxis->GetChainageShift() : m_source.chainageShift; }
    /// In effect at once, in memory.
    void SetChainageShift(const DoubleC& shift);
    /// A tunnel's profiles stay in their places when the chainages of the axis are shifted.
    void FollowShiftOf(const GMP::RefCountPtrC<StringlineC>& axis) { m_pAxis = axis; }
    /// Into the job. Passes on database errors.
    virtual bool StoreChainageShift();

    /// Moves to the next member of reference + k · increment strictly ahead in the increment's sign, also outside the
    /// line. A distance within 2e-5 m of a member counts as that member.
    bool GetNextStation(DoubleC& distance, const DoubleC& reference, const DoubleC& increment) const;
    /// Next end of a plan element strictly on that side; undefined without one.
    DoubleC GetNearestBreakPoint(const DoubleC& distance, bool ahead) const;
    /// The same in the profile, also across gaps and from outside it.
    DoubleC GetNextVerticalTangent(const DoubleC& distance, bool ahead) const;

    /// For this library's own classes; null without geometry.
    const LineGeometryC* GetGeometry() const { return m_pGeometry.Get(); }
    const ChainageRunsC* GetRuns() const { return m_pRuns.Get(); }

private:
    void Rebuild();
    bool IsOnLine(double distance) const;
    void Fill(LinePointC& point, const LineSpotT& spot, const HeightSpotT& height) const;
    GMP::RefCountPtrC<Intersect3DResultC> MakeCrossing(const LineSpotT& spot, const HeightSpotT& height) const;
    struct InclinedFootT;
    std::optional<InclinedFootT> FindInclinedFoot(const LineSpotT& foot, const HeightSpotT& height,
                                                  double pointHeight) const;
    void FillInclinedFoot(Project3DResultC& result, const LineSpotT& foot, const HeightSpotT& height,
                          double pointHeight) const;
    GMP::RefCountPtrC<Polyline3DInfoI> MakeInfo(const LineSpotT& spot, const HeightSpotT& height) const;

    StringlineSourceC m_source;
    bool m_bIncluded = true;
    bool m_bExtensions = true;
    GMP::RefCountPtrC<StringlineC> m_pAxis;
    // Both never change once made.
    GMP::RefCountPtrC<LineGeometryC> m_pGeometry;
    GMP::RefCountPtrC<ChainageRunsC> m_pRuns;
};

}  // namespace RCL
