#pragma once

#include "ABL_TapMapCommand.h"
#include "GMP_RefCountPtr.h"
#include "GUI_ModelHandler.h"
#include "ODM_DbTechnicalPoint.h"

namespace GMP {
class CircularArcC;
class Point3DC;
class SegmentC;
}  // namespace GMP

namespace PCC {

class PrimitiveBuilderModel;

/// Takes the radius or the centre of a tapped job line that begins with an arc into the builder model.
class CircleFromArcCommand : public ABL::TapMapCommandC, public GUI::ModelHandlerC {
public:
    explicit CircleFromArcCommand(bool useRadius) : m_bUseRadius(useRadius) {}

    bool Execute() override;
    bool CanExecute() const override;

    /// The first of the tapped line; null when not exactly one line is selected.
    GMP::RefCountPtrC<GMP::SegmentC> GetTappedSegment() const;
    /// Name of the centre point, made of the line's; numbered from the second attempt on.
    StringC GetCenterPointName(int attempt = 1) const;
    /// Null on failure.
    static ODM::DbTechnicalPointRefC StoreCenterPoint(const StringC& name, const GMP::Point3DC& center,
                                                      ODM::DbDatabaseC* database);

private:
    static bool UseRadius(PrimitiveBuilderModel& builderModel, const GMP::CircularArcC& arc);
    bool UseCenter(PrimitiveBuilderModel& builderModel, const GMP::CircularArcC& arc) const;

    bool m_bUseRadius;
};

}  // namespace PCC
