#pragma once

#include "API_Export.h"
#include "GMP_RefCountPtr.h"
#include "OS_Stream.h"

namespace GMP {

/// Mark of the coordinate system in which coordinates are meant. Objects are compared by identity.
class VELLOR_EXPORT SpatialReferenceC : public RefCountC {
public:
    enum KindT { SR_Unknown = 0, SR_Projected = 1, SR_Geographic = 2 };
    enum HeightKindT { HK_None = 0, HK_Ellipsoidal = 1, HK_Orthometric = 2 };

    int GetKind() const { return m_iKind; }
    int GetHeightKind() const { return m_iHeightKind; }
    HRESULT SetHeightKind(int kind);
    /// Coordinates are the job's grid.
    bool IsGrid() const { return m_iKind != SR_Geographic; }

    /// That of the current job; never null. Null sets a projected one.
    static RefCountPtrC<SpatialReferenceC> GetActive();
    static void SetActive(const RefCountPtrC<SpatialReferenceC>& reference);

protected:
    explicit SpatialReferenceC(int kind) : m_iKind(kind) {}

private:
    int m_iKind;
    int m_iHeightKind = HK_Orthometric;
};

class VELLOR_EXPORT UnknownCoordinateSystemC : public SpatialReferenceC {
public:
    UnknownCoordinateSystemC() : SpatialReferenceC(SR_Unknown) {}
};

class VELLOR_EXPORT ProjectedCoordinateSystemC : public SpatialReferenceC {
public:
    ProjectedCoordinateSystemC() : SpatialReferenceC(SR_Projected) {}
};

class VELLOR_EXPORT GeographicCoordinateSystemC : public SpatialReferenceC {
public:
    GeographicCoordinateSystemC() : SpatialReferenceC(SR_Geographic) {}
};

}  // namespace GMP
