#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "GMP_GeometryBase.h"
#include "GMP_RefCountPtr.h"
#include "ODM_DbExtent.h"
#include "ODM_DbObject.h"

#include <vector>

namespace ODM {

class DbCodeInstanceExtentC;
class DbFeatureRefC;
class DbLayerLinkRefC;

/// A line or area, or what road, rail and tunnel designs are made of: a layer, a terrain model.
class VELLOR_EXPORT DbFeatureC : public DbObjectC {
public:
    using DbObjectC::DbObjectC;

    /// In 0.1 mm.
    struct StationEquationT {
        long long ahead = 0;
        long long back = 0;
        unsigned short number = 0;
    };

    /// Both times now. A null geometry makes a layer.
    static DbFeatureRefC Create(DbDatabaseC* job, const StringC& name,
                                const GMP::RefCountPtrC<GMP::GeometryBaseC>& geometry);
    /// The first line or area stored under this name; null when there is none.
    static DbFeatureRefC Find(DbDatabaseC* job, const StringC& name);

    /// A copy; null for a layer. Vertices keep the ids of their job points.
    GMP::RefCountPtrC<GMP::GeometryBaseC> GetGeometry() const;
    /// May change the type.
    void SetGeometry(const GMP::RefCountPtrC<GMP::GeometryBaseC>& geometry);
    /// 0 for a layer.
    int GetGeometryType() const;
    bool HasGeometry() const { return GetGeometryType() != 0; }
    bool IsClosed() const;
    int GetKind() const { return 2; }

    double GetCreationTime() const { return GetRealValue(".CreationTime"); }
    void SetCreationTime(double time) { SetValue(".CreationTime", time); }
    double GetModificationTime() const { return GetRealValue(".ModificationTime"); }
    void SetModificationTime(double time) { SetValue(".ModificationTime", time); }
    unsigned GetColour() const { return GetUnsignedValue(".Colour"); }
    void SetColour(unsigned colour) { SetValue(".Colour", colour); }
    /// 0 to 4.
    int GetLineStyle() const { return GetIntegerValue(".LineStyle"); }
    void SetLineStyle(int style) { SetValue(".LineStyle", style); }
    StringC GetText() const { return GetTextValue(".Text"); }
    void SetText(const StringC& text) { SetValue(".Text", text); }

    DbCodeInstanceExtentC GetCodeInstances() const;
    /// Of a line or a layer, in the order of storing.
    std::vector<DbLayerLinkRefC> GetLayerLinks() const;

    /// Chainages of a design line, all in 0.1 mm. False, and the station unchanged, without one.
    bool GetStartStation(long long& station) const;
    void SetStartStation(long long station);
    std::vector<long long> GetElementStations() const;
    void SetElementStations(const std::vector<long long>& stations);
    std::vector<StationEquationT> GetStationEquations() const;
    void SetStationEquations(const std::vector<StationEquationT>& equations);
    /// Of a tunnel's profile outline, else undefined.
    double GetChainage() const { return GetRealValue(".Chainage"); }
    void SetChainage(double chainage) { SetValue(".Chainage", chainage); }
};

class VELLOR_EXPORT DbFeatureRefC : public DbRefT<DbFeatureC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbFeatureIteratorC : public DbIteratorT<DbFeatureRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

/// Lines and areas, design layers, terrain models. Find of each finds any of them.
class VELLOR_EXPORT DbFeatureExtentC : public DbExtentT<DbFeatureRefC, DbFeatureIteratorC, DK_Feature> {
public:
    using DbExtentT::DbExtentT;
};

class VELLOR_EXPORT DbLayerExtentC : public DbExtentT<DbFeatureRefC, DbFeatureIteratorC, DK_Layer> {
public:
    using DbExtentT::DbExtentT;
};

class VELLOR_EXPORT DbDtmExtentC : public DbExtentT<DbFeatureRefC, DbFeatureIteratorC, DK_Terrain> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
