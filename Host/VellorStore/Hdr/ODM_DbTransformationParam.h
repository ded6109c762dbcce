#pragma once

#include "API_Export.h"
#include "ODM_DbTransformation.h"

#include <vector>

namespace ODM {

/// Parameters of a transformation; X is the northing and Y the easting in types 2 to 4. Metres and radians.
class VELLOR_EXPORT DbTransformationParamC {
public:
    enum TypeT {
        TP_None = 0,
        TP_Helmert3D = 1,    ///< rotation, origin, shift (x, y, z each), scale
        TP_Helmert2D = 2,    ///< rotation, origin, shift (x, y each), scale
        TP_Affine2D = 3,     ///< A0, A1, A2, B0, B1, B2, X0, Y0
        TP_Affine1D = 4,     ///< A, B, C, X0, Y0
        TP_Hybrid = 5,       ///< a transformation of type 2 and one of type 4
        TP_Collocation = 6,  ///< A11 to A32, lambda0, phi0, X0, Y0, Z0, distance, two sigmas, two counts
    };

    DbTransformationParamC(int type = TP_None, std::vector<double> values = {});

    int GetType() const { return m_iType; }
    const std::vector<double>& GetValues() const { return m_values; }
    /// 0 for a value that the type lacks.
    double GetValue(int index) const;
    void SetValue(int index, double value);
    int GetHeightKind() const { return m_iHeightKind; }
    void SetHeightKind(int heightKind) { m_iHeightKind = heightKind; }
    /// 1 Bursa-Wolf, 2 Molodensky.
    int GetModel() const { return m_iModel; }
    void SetModel(int model) { m_iModel = model; }

    /// Parts of a hybrid transformation, else null.
    const DbTransformationRefC& GetLocationTransformation() const { return m_location; }
    const DbTransformationRefC& GetHeightTransformation() const { return m_height; }

protected:
    DbTransformationRefC m_location;
    DbTransformationRefC m_height;

private:
    friend class DbTransformationC;

    int m_iType;
    int m_iHeightKind = 0;
    int m_iModel = 0;
    std::vector<double> m_values;
};

/// Seven parameters and their origin.
class VELLOR_EXPORT DbHelmert3dTrfParamC : public DbTransformationParamC {
public:
    DbHelmert3dTrfParamC(int heightKind, int model, double rotationX, double rotationY, double rotationZ, double shiftX,
                         double shiftY, double shiftZ, double scale, double originX, double originY, double originZ);
};

class VELLOR_EXPORT DbHybrid3dTrfParamC : public DbTransformationParamC {
public:
    DbHybrid3dTrfParamC(int heightKind, const DbTransformationC& location, const DbTransformationC& height);
};

}  // namespace ODM
