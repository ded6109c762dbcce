/*
 * Builds the coordinate system of a transformation set and tells whether two jobs use the same
 * grid. Building it needs the folders of the geoid and CSCS model files, which are looked up on
 * the devices. The comparison builds both systems and then sets ellipsoid, projection and local
 * transformation against each other.
 */
#include "ABL_CoordinateSystem.h"

#include "API_File.h"
#include "CPI_Sensor.h"
#include "ODM_DbCscsModel.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbGeoidModel.h"
#include "ODM_DbTransformationSet.h"

namespace ABL {
namespace {

/// Folder of the first device that holds this model; empty without one.
StringC FindModelFolder(const StringC& fileName)
{
    // The order decides: a file that is both in the internal memory and on the SD card is taken
    // from the former. An empty name is refused, as the path would then be that of the folder
    // itself.
    for (const unsigned device : {CPI::SensorC::DE_Internal, CPI::SensorC::DE_SDCard, CPI::SensorC::DE_Usb}) {
        StringC folder;
        if (!fileName.IsEmpty() && CPI::Sensor()->GetPath(device, CPI::SensorC::ftGeoid, folder) == CPI::RC_OK &&
            std::filesystem::exists(API::ToSystemPath(folder + fileName))) {
            return folder;
        }
    }
    return StringC();
}

/// Null also for one that changes nothing, such as that of a ground system with factor 1.
const CVT::TransformationC* FindLocalChange(const CVT::CoordinateSystemC& system)
{
    const CVT::TransformationC* const local = system.GetLocalTransformation();
    if (local == nullptr) {
        return nullptr;
    }
    // A default transformation given the name and height kind of the local one. If the two are
    // equal, the rest of the local one still has its default values.
    CVT::TransformationC unchanged;
    unchanged.name = local->name;
    unchanged.kind = CVT::TransformationC::TK_Hybrid;
    unchanged.heightKind = local->heightKind;
    return *local == unchanged ? nullptr : local;
}

/// Whether equal coordinates mean the same place. What the systems and their parts are called does not matter.
bool IsSameGrid(const CVT::CoordinateSystemC& a, const CVT::CoordinateSystemC& b)
{
    const auto isSame = [](const auto* partA, const auto* partB) {
        if (partA == nullptr || partB == nullptr) {
            // Two missing parts match, while a missing one never matches one that is there.
            return partA == partB;
        }
        // The copy takes the other's name, so that a difference in name alone does not count.
        auto renamed = *partA;
        renamed.name = partB->name;
        return renamed == *partB;
    };
    // Compared by axis and flattening only, and exactly: axes of 6378137.0 and 6378137.1 make
    // different grids.
    const auto* const ellipsoidA = a.GetEllipsoid();
    const auto* const ellipsoidB = b.GetEllipsoid();
    const bool isSameEllipsoid = ellipsoidA == nullptr || ellipsoidB == nullptr
                                     ? ellipsoidA == ellipsoidB
                                     : ellipsoidA->m_dSemiMajorAxis == ellipsoidB->m_dSemiMajorAxis &&
                                           ellipsoidA->m_dFlattening == ellipsoidB->m_dFlattening;
    return isSameEllipsoid && isSame(a.GetProjection(), b.GetProjection()) &&
           isSame(FindLocalChange(a), FindLocalChange(b));
}

}  // namespace

CVT::CoordinateSystemC ReadCoordinateSystem(const ODM::DbTransformationSetC& set)
{
    const ODM::DbGeoidModelRefC geoid = set.GetGeoidModel();
    const ODM::DbCscsModelRefC cscs = set.GetCscsModel();
    return set.GetCoordinateSystem(FindModelFolder(geoid.IsNull() ? StringC() : geoid->GetFileName()),
                                   FindModelFolder(cscs.IsNull() ? StringC() : cscs->GetFileName()));
}

bool IsSameGrid(const ODM::DbDatabaseC& a, const ODM::DbDatabaseC& b)
{
    const auto systemA = a.GetJob()->GetCoordinateSystem();
    const auto systemB = b.GetJob()->GetCoordinateSystem();
    // A job without a coordinate system counts as matching, and then neither system is built.
    return systemA.IsNull() || systemB.IsNull() ||
           IsSameGrid(ReadCoordinateSystem(systemA), ReadCoordinateSystem(systemB));
}

}  // namespace ABL
