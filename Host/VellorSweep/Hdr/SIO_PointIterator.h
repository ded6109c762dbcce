#pragma once

#include "SIO_SdbPoint.h"

#include <type_traits>
#include <vector>

namespace SIO {

/// Takes what the reader delivers.
class PointIteratorI {
public:
    virtual ~PointIteratorI() = default;
    virtual void Append(const SdbPointC* points, unsigned count) = 0;
};

/// Appends a target for each point to the caller's vector. The modifier fills it through its pointer m_pPoint; without
/// one, points are copied as they are.
template <class TargetT = SdbPointC, class ModifierT = void>
class VectorBasedPointIteratorC : public PointIteratorI {
public:
    explicit VectorBasedPointIteratorC(std::vector<TargetT>& points) : m_points(points) {}

    /// Empties the vector and keeps its memory for the next block.
    void Reset() { m_points.clear(); }

    void Append(const SdbPointC* points, unsigned count) override
    {
        if constexpr (std::is_void_v<ModifierT>) {
            m_points.insert(m_points.end(), points, points + count);
        } else {
            ModifierT modifier;
            const std::size_t before = m_points.size();
            m_points.resize(before + count);
            for (unsigned i = 0; i < count; ++i) {
                SdbPointC point = points[i];
                modifier.m_pPoint = &m_points[before + i];
                modifier.SetPosition(point.x, point.y, point.z);
                modifier.SetIntensity(point.intensity);
                modifier.SetColour(point.colour);
            }
        }
    }

private:
    std::vector<TargetT>& m_points;
};

}  // namespace SIO
