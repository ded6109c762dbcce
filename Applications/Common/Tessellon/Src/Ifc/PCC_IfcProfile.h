/*
 * An extrusion with a single outline, which the overrides hand to the base class.
 */
#pragma once

#include "PCC_IfcExtrusion.h"

namespace PCC {

/// An extruded profile of the building model.
class IfcProfile : public IfcExtrusion {
public:
    /// See CreateOutlinePolyline.
    bool Create(const std::vector<GMAT::Vector2C>& vecPoints, int filletCount, const int* nodes, const double* radius);
    GMP::RefCountPtrC<GMP::Polyline3DC> GetOutlinePolyline(double station) const;

    void WriteXml(IO::XmlStreamWriterC& writer) override;

protected:
    bool HasOutline() const override;
    // The pointer is only lent; the profile keeps the outline alive.
    std::vector<const OutlineT*> GetOutlines() const override { return {m_pOutline.get()}; }
    OutlineT::ProjectionT ProjectOnOutline(const GMAT::Vector2C& point) const override;
    bool HasEnds() const override { return true; }
    // Copies the pointer, not the outline. As the outline is const, no copy can change it for
    // another.
    std::shared_ptr<IfcExtrusion> Copy() const override { return std::make_shared<IfcProfile>(*this); }

private:
    std::shared_ptr<const OutlineT> m_pOutline;  ///< sections share it
};

}  // namespace PCC
