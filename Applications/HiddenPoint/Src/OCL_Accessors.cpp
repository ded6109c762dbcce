/*
 * Turns the rods of an OCLModelC into the named values of a point result. Write stores the
 * settings in force and hands the measured rods one by one to WriteRod, which builds its keys from
 * the number of the rod and of the reflector. In auxiliary rod mode the rod computed from the
 * measured ones follows as a further entry. The rods must have been calculated first, because
 * WriteRod reads their tips.
 */
#include "OCL_Accessors.h"

#include "OCL_Model.h"
#include "ODM_DbVariant.h"

namespace OCL {

void PointResultsAccessorC::InitDefaults()
{
    SetValue("ReflectorNo", 2);
    SetValue("MeasTolerance", 0.0);
}

void PointResultsAccessorC::Write(const OCLModelC& model, const StringC& pointId)
{
    const bool isAuxiliary = model.GetMode() == OCLModelC::MD_AuxiliaryRod;
    SetValue("ReflectorNo", static_cast<int>(model.GetSettings().m_uReflectors));
    SetValue("MeasTolerance", model.GetSettings().m_dTolerance);
    SetValue("MeasMethod", isAuxiliary ? "Auxiliary rod" : "Hidden point");
    int number = RN_First;
    for (const RodC& rod : model.GetRods()) {
        // With an auxiliary rod the measured rods lead to intermediate tips, so they get no point
        // name; pointId then goes to the auxiliary rod below.
        WriteRod(number++, model, rod, isAuxiliary ? StringC() : pointId, !model.GetSettings().m_bDeleteReflectors);
    }
    if (isAuxiliary) {
        // The points of the auxiliary rod are the tips of the measured rods, not stored
        // reflectors, so there is no reference to write.
        WriteRod(RN_Auxiliary, model, model.GetAuxRod(), pointId, false);
    }
}

/// @param withReflectors their points stay in the job
void PointResultsAccessorC::WriteRod(int number, const OCLModelC& model, const RodC& rod, const StringC& pointId,
                                     bool withReflectors)
{
    using ODM::DbVariantC;
    const std::string prefix = "Rod" + std::to_string(number);
    const auto set = [this](const std::string& key, const DbVariantC& value) { SetValue(key.c_str(), value); };
    const auto setLength = [&set](const std::string& key, double metres) {
        set(key, DbVariantC(metres, DbVariantC::VU_Length));
    };
    const auto setPoint = [&setLength](const std::string& key, const SDI::CoordinatePointC& point) {
        setLength(key + "X", point.GetNorthing());
        setLength(key + "Y", point.GetEasting());
        setLength(key + "Z", point.GetHeight());
    };
    // The tip is read without a check, so call this for a calculated rod.
    const TipC& tip = *rod.m_tip;
    if (!pointId.IsEmpty()) {
        set(prefix + "PtName", pointId);
    }
    setLength(prefix + "Length", rod.m_lengths.m_dTip);
    setPoint(prefix + "Coord", model.GetPlaceInJob(tip.m_point));
    setPoint(prefix + "CoordErr", tip.m_quality);
    setLength(prefix + "DistErr", tip.m_dError);
    setLength(prefix + "DistErrR1R2", tip.m_dErrorR1R2);
    set(prefix + "Scale", tip.m_dScale);
    set(prefix + "AzimuthR1R2", DbVariantC(tip.m_dAzimuth, DbVariantC::VU_Angle));
    setLength(prefix + "DistR1R2", rod.m_lengths.m_dR2);
    // With two reflectors the R3 keys are left out altogether rather than written as zero.
    if (rod.m_points.size() > 2) {
        setLength(prefix + "DistR1R3", rod.m_lengths.m_dR3);
        setLength(prefix + "DistErrR1R3", tip.m_dErrorR1R3);
        setLength(prefix + "DistErrR2R3", tip.m_dErrorR2R3);
    }
    int reflectorNumber = 1;
    for (const RodPointC& reflector : rod.m_points) {
        // For number 1 the second reflector gets keys such as Rod1R2PtName and Rod1R2CoordX.
        const std::string key = prefix + "R" + std::to_string(reflectorNumber++);
        if (!reflector.m_strId.IsEmpty()) {
            set(key + "PtName", reflector.m_strId);
        }
        if (withReflectors && !reflector.m_stored.IsNull()) {
            set(key + "PtRef", reflector.m_stored);
        }
        setPoint(key + "Coord", model.GetPlaceInJob(reflector));
    }
}

}  // namespace OCL
