#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "CVT_Projection.h"
#include "CVT_Transformation.h"

#include <numbers>
#include <optional>

namespace CVT {

inline constexpr double CVT_PI = std::numbers::pi;

/// Parts of a coordinate system, by value; each may be missing.
class VELLOR_EXPORT CoordinateSystemC {
public:
    struct EllipsoidT {
        StringC m_strName;
        double m_dSemiMajorAxis = 0.0;
        double m_dFlattening = 0.0;  ///< 1/298.25..., not its inverse

        bool operator==(const EllipsoidT&) const = default;
    };
    /// File with a grid of geoid separations or of corrections.
    struct GridModelT {
        StringC m_strName;
        StringC m_strFileName;
        int m_iKind = 0;
        int m_iDatumKind = 0;  ///< of the ellipsoid that geoid separations are measured from, as in SDI::CrsC
        StringC m_strPath;     ///< in full

        bool operator==(const GridModelT&) const = default;
    };

    /// Kinds: 0 none, 1 classic, 2 one step, 3 two steps, 8 WGS84. Kept only: the parts decide what is computed.
    explicit CoordinateSystemC(int kind = 0);

    bool operator==(const CoordinateSystemC&) const = default;

    int GetKind() const { return m_iKind; }
    const StringC& GetName() const { return m_strName; }
    void SetName(const StringC& name) { m_strName = name; }

    void SetEllipsoid(const StringC& name, double semiMajorAxis, double flattening);
    void SetProjection(const ProjectionC& projection) { m_projection = projection; }
    /// From WGS84 to the local datum.
    void SetDatumTransformation(const TransformationC& transformation) { m_datumTransformation = transformation; }
    /// From the grid of the projection to the grid of the job.
    void SetLocalTransformation(const TransformationC& transformation) { m_localTransformation = transformation; }
    void SetGeoidModel(const StringC& name, const StringC& fileName, int type, int datumKind, const StringC& path);
    void SetCscsModel(const StringC& name, const StringC& fileName, int kind, const StringC& path);

    /// Null when the system has no such part.
    const EllipsoidT* GetEllipsoid() const { return m_ellipsoid ? &*m_ellipsoid : nullptr; }
    const ProjectionC* GetProjection() const { return m_projection ? &*m_projection : nullptr; }
    const TransformationC* GetDatumTransformation() const { return Pointer(m_datumTransformation); }
    const TransformationC* GetLocalTransformation() const { return Pointer(m_localTransformation); }
    const GridModelT* GetGeoidModel() const { return m_geoidModel ? &*m_geoidModel : nullptr; }
    const GridModelT* GetCscsModel() const { return m_cscsModel ? &*m_cscsModel : nullptr; }

private:
    static const TransformationC* Pointer(const std::optional<TransformationC>& part)
    {
        return part ? &*part : nullptr;
    }

    int m_iKind;
    StringC m_strName;
    std::optional<EllipsoidT> m_ellipsoid;
    std::optional<ProjectionC> m_projection;
    std::optional<TransformationC> m_datumTransformation;
    std::optional<TransformationC> m_localTransformation;
    std::optional<GridModelT> m_geoidModel;
    std::optional<GridModelT> m_cscsModel;
};

/// The current job's system, copied; null = none. Also the spatial reference that new geometry gets.
VELLOR_EXPORT void SetActiveSystem(const CoordinateSystemC* system);
/// Null without one. Stays valid, so that who sets another system for a while can put this one back.
VELLOR_EXPORT const CoordinateSystemC* GetActiveSystem();

}  // namespace CVT
