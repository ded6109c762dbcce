/*
 * Writes small shapefile sets and sets up a coordinate system for tests of zones. The rings of a
 * shape are flattened into the x and y arrays that the shapefile library expects, and each shape
 * shares its index with a row of the table. UtmC switches the active grid for its own lifetime,
 * and EAST and NORTH give a place in that grid.
 */
#pragma once

#include "CVT_CoordinateSystem.h"
#include "QKP_Zones.h"
#include "TST_Screen.h"

#include <shapefil.h>

/// A polygon shapefile set; each shape is a list of rings, which end where they begin.
inline void WriteShapefile(const std::string& base, const std::vector<std::vector<QKP::RingT>>& shapes,
                           const std::vector<std::string>& types)
{
    SHPHandle shp = SHPCreate(base.c_str(), SHPT_POLYGON);
    DBFHandle dbf = DBFCreate(base.c_str());
    DBFAddField(dbf, "Id", FTInteger, 8, 0);
    DBFAddField(dbf, "TYPE", FTString, 20, 0);
    for (int i = 0; i < static_cast<int>(shapes.size()); ++i) {
        std::vector<int> starts;
        std::vector<double> x, y;
        for (const QKP::RingT& ring : shapes[static_cast<std::size_t>(i)]) {
            starts.push_back(static_cast<int>(x.size()));
            for (const QKP::VertexT& vertex : ring) {
                x.push_back(vertex.m_dX);
                y.push_back(vertex.m_dY);
            }
        }
        // A shape without rings becomes a null shape, which keeps the later shapes and their rows
        // at the same index.
        SHPObject* shape =
            SHPCreateObject(x.empty() ? SHPT_NULL : SHPT_POLYGON, -1, static_cast<int>(starts.size()), starts.data(),
                            nullptr, static_cast<int>(x.size()), x.data(), y.data(), nullptr, nullptr);
        SHPWriteObject(shp, -1, shape);
        SHPDestroyObject(shape);
        // Field 1 is TYPE, as fields count from 0 in the order they were added.
        DBFWriteStringAttribute(dbf, i, 1, types[static_cast<std::size_t>(i)].c_str());
    }
    SHPClose(shp);
    DBFClose(dbf);
}

/// As long as it lives, the grid is UTM 32.
class UtmC {
public:
    UtmC()
    {
        CVT::ProjectionC projection;
        projection.kind = CVT::ProjectionC::PK_Utm;
        projection.zoneNumber = 32;
        CVT::CoordinateSystemC utm(1);
        utm.SetEllipsoid(L"WGS84", 6378137.0, 1 / 298.257223563);
        utm.SetProjection(projection);
        CVT::SetActiveSystem(&utm);
    }
    ~UtmC() { CVT::SetActiveSystem(nullptr); }
};

// Easting 500000 is the central meridian of a UTM zone, so this place lies 100 km east of it.
inline constexpr double EAST = 600000, NORTH = 5200000;
