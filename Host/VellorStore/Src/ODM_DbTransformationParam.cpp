/*
 * Holds the type and the numbered values of a transformation. Reading a value that isn't there
 * gives 0.0, and writing one makes room for it, so callers needn't know the count.
 */
#include "ODM_DbTransformationParam.h"

namespace ODM {

DbTransformationParamC::DbTransformationParamC(int type, std::vector<double> values)
    : m_iType(type), m_values(std::move(values))
{
}

double DbTransformationParamC::GetValue(int index) const
{
    return index >= 0 && index < static_cast<int>(m_values.size()) ? m_values[index] : 0.0;
}

void DbTransformationParamC::SetValue(int index, double value)
{
    if (index < 0) {
        return;
    }
    if (index >= static_cast<int>(m_values.size())) {
        // New places are filled with 0.0: setting value 4 of an empty object gives it five values,
        // the first four of them 0.0.
        m_values.resize(index + 1);
    }
    m_values[index] = value;
}

// The arguments have the shift before the origin, but the stored values have the origin first, as
// Fill in ODM_DbTransformation.cpp reads them.
DbHelmert3dTrfParamC::DbHelmert3dTrfParamC(int heightKind, int model, double rotationX, double rotationY,
                                           double rotationZ, double shiftX, double shiftY, double shiftZ, double scale,
                                           double originX, double originY, double originZ)
    : DbTransformationParamC(
          TP_Helmert3D, {rotationX, rotationY, rotationZ, originX, originY, originZ, shiftX, shiftY, shiftZ, scale})
{
    SetHeightKind(heightKind);
    SetModel(model);
}

DbHybrid3dTrfParamC::DbHybrid3dTrfParamC(int heightKind, const DbTransformationC& location,
                                         const DbTransformationC& height)
    : DbTransformationParamC(TP_Hybrid)
{
    SetHeightKind(heightKind);
    m_location = location;
    m_height = height;
}

}  // namespace ODM
