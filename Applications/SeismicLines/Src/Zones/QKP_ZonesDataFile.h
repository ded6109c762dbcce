#pragma once

#include "QKP_ZoneStore.h"

namespace CVT {
class ConverterC;
}
namespace ODM {
class DbDatabaseC;
}

namespace QKP {

/// Where zones come from, and what a first look finds there.
struct ZoneSourceT {
    enum KindT { ZK_Shapefile = 1, ZK_ZoneFile = 2, ZK_Job = 3 };

    KindT m_eKind = ZK_Shapefile;
    StringC m_strPath;  ///< of a job its name
    StringC m_strDescription;
    int m_iZoneCount = 0;
    unsigned m_uPointCount = 0;
    double m_dTime = 0.0;  ///< when the file was written
    // As in the file: degrees north and east, or the user's units in the grid.
    VertexT m_lowest{};
    VertexT m_highest{};
    bool m_bDegrees = false;           ///< of a shapefile, as it seems; the grid has other coordinates
    bool m_bUnsupportedLines = false;  ///< of a job: some give no zones
};

/// Reads exclusion zones from their sources and keeps them ready.
class ZonesDataFileC {
public:
    /// For a message to the user, when there is more to say than that the zones can't be read.
    struct ErrorT {
        unsigned m_uNumber;
        StringC m_strText;
    };
    const std::optional<ErrorT>& GetError() const { return m_error; }

    // Nothing for what is no source of zones.
    std::optional<ZoneSourceT> ScanZoneFile(const StringC& path);
    std::optional<ZoneSourceT> ScanShapefile(const StringC& path);
    std::optional<ZoneSourceT> ScanJobZones(ODM::DbDatabaseC* job);

    /// The store holds this source as it is now, in the present coordinate system. Then it is the one in use.
    bool IsZoneCacheValid(const ZoneSourceT& source);
    /// It isn't, because these shapefiles were read in another unit of distances.
    bool WasInOtherUnit() const { return m_bOtherUnit; }
    /// All zones into a store, beside the source or in the controller's memory; false, and no store, when a part of
    /// them can't be read.
    bool Read(const ZoneSourceT& source, ODM::DbDatabaseC* job, const ProgressT& progress);

    /// Those of the store in use; null when it can't be read or there is none.
    std::shared_ptr<const ZoneSetC> GetZones(bool keepOutline, const ProgressT& progress = {});

private:
    bool Import(const ZoneSourceT& source, ODM::DbDatabaseC* job, const ProgressT& progress);
    bool ReadZoneFile(const ZoneSourceT& source, const ProgressT& progress);
    bool ImportShapefileZones(const ZoneSourceT& source, const ProgressT& progress);
    bool ImportJobZones(ODM::DbDatabaseC& job, const ProgressT& progress);

    /// What tells this source in this coordinate system from any other; nothing when its bounds can't be converted.
    std::optional<std::string> MakeInfo(const ZoneSourceT& source);
    /// As the source has it, into the grid.
    bool ConvertZonePoint(const CVT::ConverterC& converter, ZoneSourceT::KindT kind, VertexT& point);
    void SetError(unsigned number, const StringC& text) { m_error = ErrorT{number, text}; }

    ZoneStoreC m_store;
    bool m_bHasStore = false;  ///< it is whole
    bool m_bHasHoles = false;
    bool m_bOtherUnit = false;
    std::shared_ptr<const ZoneSetC> m_pZones;  ///< as asked for last
    bool m_bZonesKeepOutline = false;
    std::optional<ErrorT> m_error;
};

}  // namespace QKP
