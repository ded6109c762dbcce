#pragma once

#include "GTK_ReferenceGeometry.h"

#include <memory>

namespace GTK {

class GtkDesignPointsManagerC;

/// Projects measured points near a design point that is known from elsewhere. Copies share the design point.
class VELLOR_EXPORT GtkBasePointCalculatorC {
public:
    explicit GtkBasePointCalculatorC(GtkReferenceGeometryC* reference);
    virtual ~GtkBasePointCalculatorC();
    GtkBasePointCalculatorC(const GtkBasePointCalculatorC&) = default;
    GtkBasePointCalculatorC& operator=(const GtkBasePointCalculatorC&) = default;

    /// False when the line has no element for such a point.
    bool SetDesignPoint(const GMP::Point3DC& position, TYPE_DesignPointT type, double chainage, double offset);
    /// 0 for success.
    int ProjectPointToCurve(const GMP::Point3DC& point, GMP::Point3DC& foot, double& chainage, double& offset,
                            double stopOffset = 0.0);
    GtkDesignPointC GetBasePoint() const;
    bool GetBasePointExtension(GMP::LineC& line) const;

private:
    void FindElement(GtkDesignPointC& point, double offset) const;
    void FindCornerElement(GtkDesignPointC& point, double offset) const;

    GtkReferenceGeometryC* m_poReference;
    std::shared_ptr<GtkDesignPointsManagerC> m_poManager;
};

}  // namespace GTK
