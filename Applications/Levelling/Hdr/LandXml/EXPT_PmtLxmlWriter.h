#pragma once

#include "EXPT_BaseWriter.h"
#include "ODM_DbApplication.h"
#include "ODM_DbOPTInstrumentSetup.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbPointResult.h"

namespace HRN::ACS {
class DbPointResultAccessorC;
}

namespace EXPT {

/// Writes the maker's block inside LandXML 1.2: points in every coordinate system that the job leads to, and levelling
/// lines with all their sights.
class PmtLxmlWriterC : public BaseWriterC {
public:
    using BaseWriterC::BaseWriterC;

    void WriteTagDocument();  ///< stays open
    void WriteTagPoint(const ODM::DbTechnicalPointRefC& point);
    void WriteTagLevelSetups(const ODM::DbApplicationRefC& line);

private:
    void WriteTagCoordinates(const ODM::DbTechnicalPointRefC& point, const SDI::PositionC& stored);
    void WriteTagCartesian(const SDI::PositionC& position);
    void WriteTagGeodetic(const SDI::PositionC& position);
    void WriteTagGrid(const SDI::PositionC& position, bool schematic);
    /// As measured, and the other kind where the job has a geoid model.
    void AddHeights(const SDI::PositionC& position);
    void WriteTagPointCode(const ODM::DbTechnicalPointRefC& point);
    void WriteTagAnnotations(const ODM::DbTechnicalPointRefC& point);

    void WriteTagLevelSetup(const HRN::ACS::DbPointResultAccessorC& backsight,
                            const ODM::DbOPTInstrumentSetupRefC& setup);
    void WriteTagLevelRawObservation(const ODM::DbPointResultRefC& result, const ODM::DbOPTMeasurementRefC& measurement,
                                     double heightDifference);
    /// An element of LandXML that stands for a point.
    void WriteTagPointReference(const char* element, const ODM::DbTechnicalPointRefC& point,
                                const char* role = nullptr);
    void AddLength(const char* attribute, const std::optional<double>& metres);
};

}  // namespace EXPT
