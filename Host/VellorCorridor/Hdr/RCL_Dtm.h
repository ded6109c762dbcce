#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "GMP_TerrainModel.h"
#include "ODM_DbFeature.h"
#include "RCL_DropResult.h"

namespace RCL {

/// A terrain model of a job. Its triangles are read when they are first asked for: screens list all models by name.
class VELLOR_EXPORT DtmC : public GMP::RefCountC {
public:
    explicit DtmC(const ODM::DbFeatureRefC& feature);

    unsigned GetUniqueId() const { return m_feature.GetUniqueId(); }
    StringC GetDtmName() const { return m_strName; }
    unsigned GetColour() const { return m_feature->GetColour(); }
    /// Null when it can't be read.
    GMP::RefCountPtrC<GMP::TerrainModelC> GetTerrainModel() const;
    /// False, and an empty result, outside the model and in holes.
    bool Drop(const GMP::Point3DC& point, DropResultC& result, int mode = 0);
    /// The one that the last Drop found, else an invalid one.
    GMP::TriangleC GetCurrentTriangle() const;

private:
    ODM::DbFeatureRefC m_feature;
    StringC m_strName;
    mutable bool m_bRead = false;
    mutable GMP::RefCountPtrC<GMP::TerrainModelC> m_pModel;
    int m_iTriangle = -1;
};

}  // namespace RCL
