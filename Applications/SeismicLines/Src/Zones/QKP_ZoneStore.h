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
    /// Begins a store whose first record is this information. It has its name only once it is complete: the battery
    /// may fall out while zones are read, and a part of them must never pass as all.
    bool Create(const StringC& path, const std::string& info);
    bool Complete();
    /// Not even a part of the zones may stay in use.
    void Discard();
    /// The medium took no more; there may be room on another one.
    bool IsFull() const { return m_bFull; }
    /// The store to load from now on, and the information that it begins with; empty when it is not whole.
    std::string Open(const StringC& path);
    void Close() { m_file.Close(); }

    // False when it cannot be written.
    bool StoreCircleZone(const StringC& name, const StringC& description, VertexT centre, double radius);
    bool AddRectangle(const StringC& name, const StringC& description, const std::array<VertexT, 4>& corners);
    bool StorePolygonRing(const StringC& name, const StringC& description, const RingT& ring, double buffer);

    /// All zones; null when the store is damaged or the work was cancelled.
    /// @param keepOutline a zone with a buffer is followed by its outline
    /// @param hasHoles a name with "_" is that of a hole in the zone before it
    std::shared_ptr<const ZoneSetC> Load(bool keepOutline, bool hasHoles, const ProgressT& progress);

private:
    bool Add(int kind, const GMP::GeometryBaseC& geometry, const std::string& fields);

    GMP::GeometryFileC m_file;
    StringC m_strPath;
    bool m_bFull = false;
};

}  // namespace QKP
