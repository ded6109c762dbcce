/*
 * Extends the block writer with the elements for the coordinate system, station setups and GNSS
 * points. It adds no fields of its own, so successive calls share only the state of its base
 * classes, and elements land in the document in the order of the calls. The public methods take
 * job records. Behind them stand private ones for single parts, down to one observation or one
 * group of setup results.
 */
#pragma once

#include "EXPT_PmtLxmlWriter.h"
#include "ODM_DbEllipsoid.h"
#include "ODM_DbOPTCalibration.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbProjection.h"
#include "ODM_DbTransformation.h"

namespace ODM {
class DbResectionResultAccessorC;
}

namespace EXPT {

/// What else the maker's format knows: the coordinate system, stations with their observations, GNSS points.
class PmtSurveyWriterC : public PmtLxmlWriterC {
public:
    using PmtLxmlWriterC::PmtLxmlWriterC;

    void WriteTagCoordinateSystem();

    void WriteTagOPTCorrection(const ODM::DbOPTCalibrationRefC& calibration);
    /// All stations that were measured from with this calibration.
    void WriteTagInstrumentSetups(const ODM::DbOPTCalibrationRefC& calibration);
    /// Nothing for a point without GNSS data.
    void WriteTagGPSRoverSetup(const ODM::DbTechnicalPointRefC& point);

private:
    // The kind falls back to a length, so a pair such as {name, 12.5} counts as one; angles,
    // scales and other values must state their kind. The name is a bare pointer that isn't owned,
    // so its text must outlive the call, as a literal does.
    struct AttributeT {
        const char* m_szName;
        double m_dValue;
        ValueKindT m_kind = VK_Length;
    };
    void WriteElement(const char* element, const std::vector<AttributeT>& attributes);
    // Needs an element whose start tag is still open, since XmlTextC takes attributes only
    // directly after Start.
    void AddAttributes(const std::vector<AttributeT>& attributes);

    // LxmlWriterC has a method of the same name but is no base of this class, so a change to one
    // leaves the other as it was.
    void WriteTagVornalEllipsoid(const ODM::DbEllipsoidRefC& ellipsoid);
    void WriteTagDatumTransformation(const ODM::DbTransformationRefC& transformation);
    void WriteTagProjectedTransformation(const ODM::DbTransformationRefC& transformation);
    void WriteTagProjection(const ODM::DbProjectionRefC& projection);
    void WriteTagDocFileRef(const StringC& fileName);

    /// @param program that set up the station; null when somebody else did
    void WriteTagInstrumentSetup(const ODM::DbOPTInstrumentSetupRefC& setup, const ODM::DbApplicationRefC& program,
                                 const std::vector<ODM::DbOPTMeasurementRefC>& measurements, unsigned calibrationId);
    void WriteTagRawObservation(const ODM::DbOPTMeasurementRefC& measurement, unsigned calibrationId);
    void WriteTagOPTSetupResult(const ODM::DbApplicationRefC& program, const StringC& setupId);
    void WriteTagKnownBacksightResults(const ODM::DbApplicationRefC& program);
    void WriteTagResectionResults(const ODM::DbApplicationRefC& program);
    void WriteTagMultipleBacksightResults(const ODM::DbApplicationRefC& program);
    void WriteTagHeightTransferResults(const ODM::DbApplicationRefC& program);
    void AddScale(const ODM::DbResectionResultAccessorC& results);
    void WriteTagBacksightResults(const ODM::DbApplicationRefC& program,
                                  const ODM::DbResectionResultAccessorC& results);
    void WriteTagOrientationResults(const ODM::DbResectionResultAccessorC& results);
    void WriteTagHeightResults(const ODM::DbApplicationRefC& program, const ODM::DbResectionResultAccessorC& results);
};

}  // namespace EXPT
