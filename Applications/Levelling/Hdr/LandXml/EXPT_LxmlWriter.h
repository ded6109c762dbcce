#pragma once

#include "EXPT_BaseWriter.h"
#include "ODM_DbApplication.h"
#include "ODM_DbEllipsoid.h"
#include "ODM_DbFeature.h"
#include "ODM_DbOPTCalibration.h"
#include "ODM_DbOPTInstrumentSetup.h"
#include "ODM_DbProjection.h"
#include "ODM_DbTransformation.h"
#include "ODM_DbTransformationSet.h"

#include <unordered_map>

namespace ODM {
class DbCscsModelC;
class DbGeoidModelC;
class DbTransformationParamC;
}  // namespace ODM

namespace EXPT {

/// Writes LandXML 1.0, 1.1 and 1.2, one element with each call. What the standard has no elements for becomes Feature
/// elements, unless the maker's block holds it.
class LxmlWriterC : public BaseWriterC {
public:
    using BaseWriterC::BaseWriterC;

    static constexpr char MAKER[] = "Vornal Tesmark AG";

    // The document. The root and a survey stay open.
    void WriteLandXmlRoot(double now);
    void WriteTagUnits();
    void WriteTagCoordinateSystem();
    void WriteTagApplication(double now);
    void WriteTagCgPoint(const ODM::DbTechnicalPointRefC& record);
    void WriteTagSurvey(const StringC& name);
    void WriteTagEquipmentOpt(const ODM::DbOPTCalibrationRefC& calibration);

    // Parts of the coordinate system.
    void WriteTagVornalTransformation(const char* code, const ODM::DbTransformationRefC& transformation, bool writeName,
                                      const ODM::DbTransformationSetRefC& set = {});
    void WriteTagVornalProjection(const ODM::DbProjectionRefC& projection, bool writeName);
    void WriteTagVornalEllipsoid(const ODM::DbEllipsoidRefC& ellipsoid);

    // What hangs on points and lines.
    /// @param line null for codes of a point
    void WriteFeatureCodes(const ODM::DbCodeInstanceExtentC& codes, const StringC& name,
                           const ODM::DbFeatureRefC& line = {});
    void WriteFeatureAnnotations(const ODM::DbTechnicalPointRefC& point, const StringC& name);
    void WriteFeatureLineWork(const ODM::DbTechnicalPointRefC& point, const StringC& name);
    void WriteFeatureOptSetup(const ODM::DbOPTInstrumentSetupRefC& setup);

protected:
    bool HasFeatures() const { return !GetConfig().makerBlock; }

    // Feature elements are ended by the document.
    void WriteFeature(const char* code, const StringC& name = {});
    template <class TextT>
    void WritePropertyString(const char* label, const TextT& value)
    {
        m_xml.Start("Property").Add("label", label).Add("value", value).End();
    }
    void WritePropertyLong(const char* label, long value) { WritePropertyString(label, std::to_string(value)); }
    void WritePropertyDouble(const char* label, double value, int decimals)
    {
        WritePropertyString(label, FormatNumber(value, decimals));
    }

private:
    void AddGeodetic(const SDI::PositionC& stored);
    void WriteTagCorrections();
    void WriteTagVornalGeoidModel(const ODM::DbGeoidModelC& model);
    void WriteTagVornalCsCsModel(const ODM::DbCscsModelC& model);
    void WriteParameters(const ODM::DbTransformationParamC& parameters);
};

/// How a line is drawn: "0x00FF00" and "Solid".
StringC GetColourText(const ODM::DbFeatureC& line);
const char* GetStyleText(const ODM::DbFeatureC& line);
/// The programs that set up stations, by the number of the station's setup. Of several the first one counts.
std::unordered_map<unsigned, ODM::DbApplicationRefC> ReadSetupPrograms(ODM::DbDatabaseC* job);
/// The program that set up this one station; null when somebody else did.
ODM::DbApplicationRefC FindSetupProgram(const ODM::DbOPTInstrumentSetupC& setup);
enum SetupOptionT { SO_HeightTransfer = 2, SO_Orientation = 4 };
/// What the program determined besides the place.
int GetSetupOptions(const ODM::DbApplicationRefC& program);
/// How the station was set up: "resection".
const char* GetSetupKindText(const ODM::DbOPTInstrumentSetupC& setup);

}  // namespace EXPT
