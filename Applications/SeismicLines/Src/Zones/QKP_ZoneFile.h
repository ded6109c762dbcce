#pragma once

#include "API_String.h"

#include <array>
#include <cstdio>
#include <memory>
#include <vector>

namespace QKP {

/// Latitude and longitude, degrees in WGS84.
struct GeodeticPointT {
    double m_dLatitude;
    double m_dLongitude;
};

/// Reads the binary files of exclusion zones (.qwm), record by record.
class ZoneFileC {
public:
    enum KindT { ZF_Circles, ZF_Rectangles, ZF_Polygon };
    struct RecordT {
        KindT m_eKind = ZF_Circles;
        StringC m_strDescription;
        double m_dSize = 0.0;  ///< radius, half width or buffer, metres
        /// Centres of circles; the axis of rectangles, one from each point to the next; a ring that ends at its start.
        std::vector<GeodeticPointT> m_points;
    };

    /// False for a file that is missing or none of this kind.
    bool Open(const StringC& path);
    const StringC& GetDescription() const { return m_strDescription; }
    // Of all points, as the file says.
    const GeodeticPointT& GetLowest() const { return m_bounds[0]; }
    const GeodeticPointT& GetHighest() const { return m_bounds[1]; }

    /// False at the end, and for a record that is cut off or makes no sense.
    bool ReadRecord(RecordT& record);
    bool IsDamaged() const { return m_bDamaged; }

    static int CountZones(const RecordT& record);

private:
    struct CloserT {
        void operator()(FILE* file) const { std::fclose(file); }
    };

    std::unique_ptr<FILE, CloserT> m_pFile;
    StringC m_strDescription;
    std::array<GeodeticPointT, 2> m_bounds{};
    bool m_bDamaged = false;
};

}  // namespace QKP
