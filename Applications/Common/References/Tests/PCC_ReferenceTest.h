/*
 * Compares points and whole projections within a tolerance, so that a test of a reference can be
 * written as a table of named cases.
 */
#pragma once

#include "PCC_Reference.h"

#include <gtest/gtest.h>

/// A point, the nearest point of the reference and the signed distance.
struct ProjectionCaseT {
    const char* m_szName;
    PCC::Point m_point;
    PCC::Point m_foot;
    double m_dDistance;
    // A case that leaves this out expects a projection without a distance along the line.
    double m_dAlong = PCC::NOT_SET;
};

inline void ExpectPoint(const PCC::Point& point, const PCC::Point& expected, double tolerance = 1e-9)
{
    EXPECT_TRUE(point.IsEqual(expected, tolerance)) << point.x << " " << point.y << " " << point.z << ", not "
                                                    << expected.x << " " << expected.y << " " << expected.z;
}

inline void ExpectProjections(PCC::ReferenceI& reference, std::initializer_list<ProjectionCaseT> cases)
{
    for (const auto& c : cases) {
        // Names the case in failure messages, since the failing line is the same for all.
        SCOPED_TRACE(c.m_szName);
        const auto projection = reference.Project(c.m_point);
        ExpectPoint(projection.GetProjectedPoint(), c.m_foot);
        EXPECT_NEAR(projection.Distance, c.m_dDistance, 1e-9);
        EXPECT_NEAR(projection.DistAlongLine, c.m_dAlong, 1e-9);
    }
}
