/*
 * Copies the state shared by reference geometries and then redirects segment pointers, so that a
 * copy refers to its own extensions.
 */
#include "GTK_ReferenceGeometry.h"

namespace GTK {

GtkReferenceGeometryC::~GtkReferenceGeometryC() = default;

// Leaves the work to the assignment, so a new member has to be added there to be copied at all.
GtkReferenceGeometryC::GtkReferenceGeometryC(const GtkReferenceGeometryC& other)
{
    *this = other;
}

GtkReferenceGeometryC& GtkReferenceGeometryC::operator=(const GtkReferenceGeometryC& other)
{
    m_oBeginExtension = other.m_oBeginExtension;
    m_oEndExtension = other.m_oEndExtension;
    m_poDatabase = other.m_poDatabase;
    m_dStartChainage = other.m_dStartChainage;
    m_dMinimumOffset = other.m_dMinimumOffset;
    m_dMaximumOffset = other.m_dMaximumOffset;
    m_b3DPoints = other.m_b3DPoints;
    m_bNonZeroHeights = other.m_bNonZeroHeights;
    m_oBasePoint = other.m_oBasePoint;
    m_oDesignPoint = other.m_oDesignPoint;
    m_bFromTechPoints = other.m_bFromTechPoints;
    m_strName = other.m_strName;
    m_eSpiralType = other.m_eSpiralType;
    // Elements are shared, extensions are not.
    for (GtkDesignPointC* point : {&m_oBasePoint, &m_oDesignPoint}) {
        // The copied pointer still leads into the other object and would dangle once that is gone.
        if (point->m_poSegment == &other.m_oBeginExtension) {
            point->m_poSegment = &m_oBeginExtension;
        } else if (point->m_poSegment == &other.m_oEndExtension) {
            point->m_poSegment = &m_oEndExtension;
        }
    }
    return *this;
}

}  // namespace GTK
