#pragma once

#include "GMP_GeometryFile.h"
#include "QKP_ZoneSet.h"

#include <functional>

namespace QKP {

/// Told how many points are done; false ends the work.
using ProgressT = std::function<bool(unsigned points)>;

/// The zones of one source, ready to use, in a file beside it.
class ZoneStoreC {
public:
    /// Opens, or makes, an empty store whose first record is this information.
    bool Create(const StringC& path, const std::string& info);
    /// The store is whole and begins with this information.
    bool Open(const StringC& path, const std::string& info);
    void Close() { m_file.Close(); }
    /// Not even a part of the zones may stay in use.
    void Empty();

    // False when it cannot be written.
    bool AddCircle(const StringC& name, const StringC& description, VertexT centre, double radius);
    bool AddRectangle(const StringC& name, const StringC& description, const std::array<VertexT, 4>& corners);
    bool AddPolygon(const StringC& name, const StringC& description, const RingT& ring, double buffer);

    /// All zones; null when the store is damaged or the work was cancelled.
    /// @param keepOutline a zone with a buffer is followed by its outline
    /// @param hasHoles a name with "_" is that of a hole in the zone before it
    std::shared_ptr<const ZoneSetC> Load(bool keepOutline, bool hasHoles, const ProgressT& progress);

private:
    GMP::GeometryFileC m_file;
};

}  // namespace QKP
