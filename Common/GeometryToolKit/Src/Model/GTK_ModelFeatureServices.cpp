// What the model offers to callers that have none.

#include "API_Assert.h"
#include "CVT_Converter.h"
#include "GTK_Model.h"
#include "GUI_Message.h"
#include "ODM_DbFeatureTypeFilter.h"

namespace GTK {

// Makes a free name of at most 16 characters. Without a job the result is false and the name stays
// as it was.
bool GtkModelC::CheckAndCreateFeatureId(StringC& name, ODM::DbDatabaseC* job)
{
    constexpr int lengthMax = 16;

    job = job != nullptr ? job : ABL::GetMeasurementJob();
    if (job == nullptr) {
        return false;
    }
    const StringC base = name.Left(lengthMax);
    name = base.IsEmpty() ? StringC(L"_1") : base;
    for (int number = 2; !ODM::DbFeatureC::Find(job, name).IsNull(); ++number) {
        StringC suffix;
        suffix.Format(L"_%d", number);
        // The suffix is put on the base, not on the last attempt, and the base is cut to make
        // room: "MainRoadAxisNort" becomes "MainRoadAxisNo_2". An empty base gives "_1", then
        // "_2".
        name = base.Left(lengthMax - suffix.GetLength()) + suffix;
    }
    return true;
}

// Finds the first feature with this name among the given types, a set of bits as made by
// GetGeometryTypeFilter.
ODM::DbFeatureRefC GtkModelC::GetFeatureRef(const StringC& name, ODM::DbDatabaseC* job, unsigned types)
{
    job = job != nullptr ? job : ABL::GetMeasurementJob();
    if (job == nullptr) {
        return {};
    }
    const ODM::DbFeatureTypeFilterC filter(types);
    for (auto line = ODM::DbFeatureExtentC(job).Query(&filter); !line.IsAtEnd(); line.Next()) {
        if (line.Get().GetName() == name) {
            return line.Get();
        }
    }
    return {};
}

ODM::DbFeatureRefC GtkModelC::CreateFeature(ODM::DbDatabaseC& job, const StringC& name,
                                            const GMP::RefCountPtrC<GMP::GeometryBaseC>& geometry)
{
    return VERIFY(!geometry.IsNull()) ? ODM::DbFeatureC::Create(&job, name, geometry) : ODM::DbFeatureRefC();
}

// A vertex id of 0 means that no stored point belongs to the vertex. A null job gives an empty
// result here, not the measurement job.
ODM::DbTechnicalPointRefC GtkModelC::GetTechnicalPointRef(const GMP::Point3DC& vertex, ODM::DbDatabaseC* job)
{
    return job != nullptr && vertex.GetVertexId() != 0 ? ODM::DbTechnicalPointExtentC(job).Find(vertex.GetVertexId())
                                                       : ODM::DbTechnicalPointRefC();
}

bool GtkModelC::TransformToLocalGrid(const ODM::DbTechnicalPointRefC& point, SDI::PositionC& position, bool rethrow)
{
    if (!VERIFY(!point.IsNull())) {
        return false;
    }
    // Filled before the conversion, so after a failure the caller may hold the position in its old
    // system.
    position = point->GetPosition();
    if (position.GetCRS().GetSystemKind() == SDI::CrsC::CS_Grid) {
        return true;
    }
    try {
        return position.GetNumOfDimensions() >= 2 && CVT::ConverterC().Convert(position);
    } catch (const CVT::ErrorC& error) {
        // With rethrow the caller handles the error and no message appears.
        if (rethrow) {
            throw;
        }
        GUI::ShowHostMessage(CVT::ErrorC::GetMessageNumber(error.GetCode()));
        return false;
    }
}

// Type 7 shares its bit with type 5. Type 14 gives 0x2000, type 17 gives 0x10000, and an unknown
// type gives 0, which selects nothing.
unsigned GtkModelC::GetGeometryTypeFilter(int geometryType)
{
    // Types 14 to 17 and 19 follow on from 12 without a gap.
    switch (geometryType) {
        case 7:
            return 0x20;
        case 14:
        case 15:
        case 16:
        case 17:
            return 0x2000U << (geometryType - 14);
        case 19:
            return 0x20000;
        default:
            return VERIFY(geometryType >= 0 && geometryType <= 12) ? 1U << geometryType : 0;
    }
}

}  // namespace GTK
