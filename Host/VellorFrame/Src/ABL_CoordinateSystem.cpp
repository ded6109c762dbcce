#include "ABL_CoordinateSystem.h"

#include "API_File.h"
#include "CPI_Sensor.h"
#include "ODM_DbCscsModel.h"
#include "ODM_DbGeoidModel.h"
#include "ODM_DbTransformationSet.h"

namespace ABL {
namespace {

/// Folder of the first device that holds this model; empty without one.
StringC FindModelFolder(const StringC& fileName)
{
    for (const unsigned device : {CPI::SensorC::DE_Internal, CPI::SensorC::DE_SDCard, CPI::SensorC::DE_Usb}) {
        StringC folder;
        if (!fileName.IsEmpty() && CPI::Sensor()->GetPath(device, CPI::SensorC::ftGeoid, folder) == CPI::RC_OK &&
            std::filesystem::exists(API::ToSystemPath(folder + fileName))) {
            return folder;
        }
    }
    return StringC();
}

}  // namespace

CVT::CoordinateSystemC ReadCoordinateSystem(const ODM::DbTransformationSetC& set)
{
    const ODM::DbGeoidModelRefC geoid = set.GetGeoidModel();
    const ODM::DbCscsModelRefC cscs = set.GetCscsModel();
    return set.GetCoordinateSystem(FindModelFolder(geoid.IsNull() ? StringC() : geoid->GetFileName()),
                                   FindModelFolder(cscs.IsNull() ? StringC() : cscs->GetFileName()));
}

}  // namespace ABL
