#pragma once

#include "PCC_IfcExtrusion.h"

namespace PCC {

/// An extruded profile of the building model with a hole along its whole length. The material lies between two
/// outlines.
class IfcHollowProfile : public IfcExtrusion {
public:
    // See CreateOutlinePolyline.
    bool CreateInner(const std::vector<GMAT::Vector2C>& vecPoints, int filletCount, const int* nodes,
                     const double* radius);
    bool CreateOuter(const std::vector<GMAT::Vector2C>& vecPoints, int filletCount, const int* nodes,
                     const double* radius);
    GMP::RefCountPtrC<GMP::Polyline3DC> GetInnerOutlinePolyline(double station) const;
    GMP::RefCountPtrC<GMP::Polyline3DC> GetOuterOutlinePolyline(double station) const;

    void WriteXml(IO::XmlStreamWriterC& writer) override;

protected:
    bool HasOutline() const override;
    std::vector<const OutlineT*> GetOutlines() const override { return {m_pOuter.get(), m_pInner.get()}; }
    OutlineT::ProjectionT ProjectOnOutline(const GMAT::Vector2C& point) const override;
    bool HasEnds() const override { return false; }
    std::shared_ptr<IfcExtrusion> Copy() const override { return std::make_shared<IfcHollowProfile>(*this); }

private:
    std::shared_ptr<const OutlineT> m_pInner;  ///< sections share both
    std::shared_ptr<const OutlineT> m_pOuter;
};

}  // namespace PCC
