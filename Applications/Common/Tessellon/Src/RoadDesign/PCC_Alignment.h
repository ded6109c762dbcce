#pragma once

#include "ABL_AppSystemInfo.h"
#include "API_String.h"
#include "PCC_Reference.h"
#include "RCL_Stringline.h"

namespace PCC {

/// A line of a road or tunnel that gives points their chainage and offsets, and no distance.
class Alignment : public ReferenceI {
public:
    /// False, and the line stays as it was, when no layer of the job has it.
    static bool LoadFromRoad(ABL::AppSystemInfoC::JobModeT jobMode, Alignment& alignment, unsigned stringlineId);

    /// How far from the line, aside or up, points still get a chainage.
    void SetReach(double reach) { m_dReach = reach; }
    double GetReach() const { return m_dReach; }
    /// Whether the points lie on the road, and not only within reach.
    bool RunsAlong(const PointCloudI& cloud) const;
    /// Whether they lie at the road, as those of a barrier do: for what is measured point by point.
    bool RunsBeside(const PointCloudI& cloud) const;
    /// Proposed before there was a point: whether it has to do with them, nobody could see.
    void SetUntried(bool untried) { m_bUntried = untried; }
    bool IsUntried() const { return m_bUntried; }

    GMP::RefCountPtrC<RCL::StringlineC> GetGeometry() const { return m_line; }
    ABL::AppSystemInfoC::JobModeT GetJobMode() const { return m_eJobMode; }
    const StringC& GetJobPath() const { return m_strJobPath; }

    ProjectionData Project(const Point& point) override;
    bool IsThreadSafe() const override { return true; }
    void Compare(PointCloudI* cloud, const ProjectionData& projection) override;
    ProjectionData GetProjection(const PointCloudI& cloud, unsigned pointIndex) override;
    void WriteXml(IO::XmlStreamWriterC& writer) override;

private:
    ProjectionData ProjectWithin(const Point& point, double reach) const;
    bool IsNear(const PointCloudI& cloud, double distance) const;

    ABL::AppSystemInfoC::JobModeT m_eJobMode = ABL::AppSystemInfoC::JM_None;
    StringC m_strJob;
    StringC m_strJobPath;
    double m_dReach = NOT_SET;
    bool m_bUntried = false;
    GMP::RefCountPtrC<RCL::StringlineC> m_line;
};

}  // namespace PCC
