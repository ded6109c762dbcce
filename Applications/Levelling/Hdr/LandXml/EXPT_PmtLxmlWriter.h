#pragma once

#include "EXPT_BaseWriter.h"
#include "ODM_DbFeature.h"
#include "ODM_DbOPTInstrumentSetup.h"

namespace EXPT {

/// Writes the maker's block inside LandXML 1.2: points in every coordinate system that the job leads to, and levelling
/// lines with all their sights.
class PmtLxmlWriterC : public BaseWriterC {
public:
    using BaseWriterC::BaseWriterC;

    void WriteTagDocument();  ///< stays open
    void WriteTagPoint(const ODM::DbTechnicalPointRefC& record);
    void WriteTagLevelSetups(const LxmlModelC::LineT& line);
    /// Its codes and how it is drawn; a Parcel when it is closed.
    void WriteTagPlanFeatureWithCodes(const ODM::DbFeatureRefC& line);

private:
    void WriteTagCoordinates(const PointDataC& point);
    void WriteTagCartesian(const SDI::PositionC& position);
    void WriteTagGeodetic(const SDI::PositionC& position);
    void WriteTagGrid(const SDI::PositionC& position, bool schematic);
    /// As measured, and the other kind where the job has a geoid model.
    void AddHeights(const SDI::PositionC& position);
    void WriteTagPointCode(const ODM::DbCodeInstanceRefC& given);
    void WriteTagAttributes(const ODM::DbCodeInstanceRefC& given, int longestValue);
    void WriteTagAnnotations(const ODM::DbTechnicalPointRefC& record);

    void WriteTagLevelSetup(const HRN::SightT& backsight, const ODM::DbOPTInstrumentSetupRefC& setup);
    void WriteTagLevelRawObservation(const HRN::SightT& sight);
    /// An element of LandXML that stands for a point.
    void WriteTagPointReference(const char* element, const ODM::DbTechnicalPointRefC& record,
                                const char* role = nullptr);
    void AddLength(const char* attribute, const std::optional<double>& metres);
};

}  // namespace EXPT
