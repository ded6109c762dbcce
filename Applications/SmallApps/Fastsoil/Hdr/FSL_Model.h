#pragma once

#include "CVT_CoordinateSystem.h"
#include "GUI_GModel.h"
#include "ODM_DbEllipsoid.h"
#include "ODM_DbGeoidModel.h"
#include "ODM_DbProjection.h"
#include "ODM_DbTransformation.h"

#include <map>
#include <utility>

namespace FSL {

inline constexpr int APP_ID = 16022;

class ConfigModelC;

/// What the screens share: the chosen coordinate system, the ground scale factor and the point that keeps its
/// coordinates. Metres and radians; ppm values are plain fractions.
class FastsoilModelC : public GUI::GModelC {
public:
    enum ItemT {
        MI_COORD_SYSTEM = 1,
        MI_SCALE_METHOD = 2,
        MI_COORD_TYPE = 3,
        MI_EASTING = 4,
        MI_NORTHING = 5,
        MI_LONGITUDE = 6,
        MI_LATITUDE = 7,
        MI_HEIGHT = 8,
        MI_PROJECT_MEAN_HEIGHT = 9,
        MI_GROUND_SCALE_FACTOR = 10,  ///< ground length / grid length
        MI_GROUND_PPM_FACTOR = 11,
        MI_SHIFT_GROUND_COORD = 12,
        MI_EASTING_OFFSET = 13,
        MI_NORTHING_OFFSET = 14,
        MI_NEW_COORD_SYSTEM = 15,
        MI_TRANSFORMATION = 16,  ///< this and the next three are lines without an item
        MI_ELLIPSOID = 17,
        MI_PROJECTION = 18,
        MI_GEOID_MODEL = 19,
        MI_HOLD_SCALE_POINT = 20,
        MI_HOLD_LOCAL_SITE = 21,
        MI_SITE_COORD_TYPE = 22,
        MI_SITE_EASTING = 23,
        MI_SITE_NORTHING = 24,
        MI_SITE_LONGITUDE = 25,
        MI_SITE_LATITUDE = 26,
        MI_COMBINED_SCALE_FACTOR = 27,  ///< grid length / ground length
        MI_COMBINED_PPM_FACTOR = 28,
        MI_SHOW_PPM = 29,
    };
    enum ScaleMethodT { SM_Entered = 0, SM_MeanHeight = 1, SM_PointHeight = 2 };
    enum CoordTypeT { CT_Grid = 0, CT_Geodetic = 1 };

    /// Parts of the chosen system; the last two may be null.
    struct BaseSystemT {
        ODM::DbEllipsoidRefC m_ellipsoid;
        ODM::DbProjectionRefC m_projection;
        ODM::DbTransformationRefC m_datumTransformation;
        ODM::DbGeoidModelRefC m_geoidModel;
        StringC m_strGeoidPath;

        CVT::CoordinateSystemC GetCoordinateSystem() const;
    };

    FastsoilModelC();

    ConfigModelC* GetConfigModel() const { return m_pConfigModel; }
    void SetConfigModel(ConfigModelC* model);

    double GetReal(ItemT item) const;  ///< undefined when empty
    int GetChoice(ItemT item) const;
    bool IsOn(ItemT item) const;
    void SetReal(ItemT item, double value);  ///< an undefined number empties

    /// Each has grid coordinates of its own: in another one they may lie hundreds of kilometres away.
    void ChooseSystem(const StringC& name);

    void LoadLastState();
    bool SaveLastState() const;

    BaseSystemT m_base;
    double m_dGroundScale = 0.0;
    double m_dTypedScale = 0.0;    ///< outlasts a look at another method; 0 for none
    double m_dEastingShift = 0.0;  ///< that lets the chosen point keep its coordinates
    double m_dNorthingShift = 0.0;
    int m_iFocusedLine = 0;

private:
    ConfigModelC* m_pConfigModel = nullptr;                         ///< not owned
    std::map<std::pair<StringC, ItemT>, double> m_gridCoordinates;  ///< by system
};

}  // namespace FSL
