#pragma once

#include "GTK_ReferenceGeometry.h"

namespace GTK {

class GtkModelC;

/// What the screens about lines and the editors of their elements have in common.
class VELLOR_EXPORT GtkDataManagerC {
public:
    static GtkDataManagerC* Instance();

    GtkDataManagerC(const GtkDataManagerC&) = delete;
    GtkDataManagerC& operator=(const GtkDataManagerC&) = delete;

    /// Every edit leaves a line whose elements join. False when that in use has a gap, in plan or profile.
    virtual bool CheckModel(const GtkModelC* model) const;

    /// Of the transition curve listed last: a line keeps to one kind.
    TYPE_SpiralTypeT GetSpiralType() const { return m_eSpiralType; }
    void SetSpiralType(TYPE_SpiralTypeT type) { m_eSpiralType = type; }

protected:
    GtkDataManagerC() = default;
    virtual ~GtkDataManagerC() = default;

private:
    TYPE_SpiralTypeT m_eSpiralType = ST_Clothoid;
};

}  // namespace GTK
