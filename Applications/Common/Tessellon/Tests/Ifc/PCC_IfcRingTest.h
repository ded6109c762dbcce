/*
 * Supplies a finely meshed ring whose true distances follow from a formula, so that a search among
 * many faces can be checked without a second search. GetPoint serves both sides: the constructor
 * places the vertices with it, and tests use it to find places at a known distance from the core.
 */
#pragma once

#include "IfcObject.h"
#include "PCC_Point.h"

#include <cmath>
#include <numbers>

/// A ring of 14,400 faces where jobs lie. They keep within 7 mm of the true one.
struct RingT : IfcElementApiI {
    static constexpr double RADIUS = 10.0;    ///< of the core
    static constexpr double THICKNESS = 2.0;  ///< around the core

    RingT()
    {
        // Between vertices the faces sink in by 2 * (1 - cos 3°), about 2.7 mm, around the core,
        // and by up to 12 * (1 - cos 1.5°), about 4.1 mm, along it.
        constexpr unsigned along = 120, around = 60;
        constexpr double circle = 2.0 * std::numbers::pi;
        for (unsigned i = 0; i < along; ++i) {
            for (unsigned k = 0; k < around; ++k) {
                const PCC::Point point = GetPoint(circle * i / along, circle * k / around, THICKNESS);
                m_vertices.push_back({point.x, point.y, point.z});
                // The remainders join the last row to the first; without them the ring would stay
                // open and have no inside.
                const unsigned next = (i + 1) % along;
                const unsigned beside = (k + 1) % around;
                // Relies on the order of the push_back above: vertex k of row i has the index i *
                // 60 + k. Rows not yet added may be named already.
                const unsigned a = i * around + k, b = next * around + k;
                const unsigned c = next * around + beside, d = i * around + beside;
                m_faces.insert(m_faces.end(), {a, b, c, a, c, d});
            }
        }
    }

    static PCC::Point GetPoint(double along, double around, double fromCore)
    {
        const double radius = RADIUS + fromCore * std::cos(around);
        return {600000 + radius * std::cos(along), 5200000 + radius * std::sin(along),
                400 + fromCore * std::sin(around)};
    }

    const std::vector<IfcPointT>& GetVertices() override { return m_vertices; }
    const std::vector<IfcPointT>& GetNormals() override { return m_normals; }
    const std::vector<unsigned>& GetFaces() override { return m_faces; }
    void GetBoundingBox(IfcPointT& minimum, IfcPointT& maximum) override
    {
        constexpr double size = RADIUS + THICKNESS;
        minimum = {600000 - size, 5200000 - size, 400 - THICKNESS};
        maximum = {600000 + size, 5200000 + size, 400 + THICKNESS};
    }

    std::vector<IfcPointT> m_vertices, m_normals;
    std::vector<unsigned> m_faces;
};
