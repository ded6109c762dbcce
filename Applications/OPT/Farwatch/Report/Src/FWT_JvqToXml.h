#pragma once

#include "API_String.h"

#include <unordered_set>
#include <vector>

namespace CVT {
class ConverterC;
}
namespace IO {
class XmlStreamWriterC;
}
namespace ODM {
class DbApplicationC;
class DbDatabaseC;
class DbOPTMeasurementC;
class DbObjectC;
class DbPointResultC;
class DbTechnicalPointC;
class DbVariantC;
}  // namespace ODM

namespace FWT {

/// Records of a job as XML elements. What an element refers to gets one of its own, in a later section; the sections
/// are called in the order in which they stand here. Errors of the job pass to the caller.
class JvqToXml {
protected:
    JvqToXml() = default;
    ~JvqToXml() = default;

    /// Both outlive the document.
    void Begin(ODM::DbDatabaseC* job, IO::XmlStreamWriterC& writer);

    /// Asked for each record of the long sections. False ends them early.
    virtual bool Advance() = 0;

    // Into the element that is open.
    void WritePointIdAttribute(unsigned id);
    void WritePointResultIdAttribute(const ODM::DbPointResultC& result);
    void WriteApplicationIdAttribute(const ODM::DbApplicationC& application);
    /// Left out when undefined.
    void WriteReal(const char* name, double value, int decimals = 6);
    void WriteTime(const char* name, double dateTime);

    void AddUsedPoint(unsigned id) { m_points.push_back(id); }
    /// It gets no element, but the setup with which it was measured does.
    void AddUnlistedPoint(unsigned id) { m_unlisted.push_back(id); }
    void AddUsedApplication(const ODM::DbApplicationC& application);

    void WriteJobInfo();
    void WriteUnitConfig();
    void WriteApplicationsUsed();
    void WriteTechnicalPointsUsed();
    void WriteInstrumentSetupsUsed();
    void WritePointResultsUsed();
    void WriteOptMeasurementsUsed();
    void WriteOptCorrectionsUsed();
    void WriteInstrumentsInfo();
    void WriteOptCalibrations();

    ODM::DbDatabaseC* m_pDatabase = nullptr;
    IO::XmlStreamWriterC* m_pWriter = nullptr;

private:
    /// Record ids in the order in which they were first used.
    class IdListC {
    public:
        void Add(unsigned id)
        {
            if (id != 0 && m_known.insert(id).second) {
                m_ids.push_back(id);
            }
        }
        const std::vector<unsigned>& Get() const { return m_ids; }

    private:
        std::vector<unsigned> m_ids;
        std::unordered_set<unsigned> m_known;
    };

    static constexpr int ANGLE = 11;  ///< decimals

    void CollectMeasurements();
    void WriteTechnicalPoint(const ODM::DbTechnicalPointC& point, const CVT::ConverterC& converter);
    void WriteOptMeasurement(const ODM::DbOPTMeasurementC& measurement);
    void WriteReference(const char* name, const ODM::DbObjectC& record);
    void WriteGenericGroup(const ODM::DbObjectC& record, const char* name);
    StringC FormatValue(const ODM::DbVariantC& value);

    std::vector<unsigned> m_points;
    std::vector<unsigned> m_unlisted;
    std::vector<unsigned> m_results;       ///< of the points that are listed
    std::vector<unsigned> m_measurements;  ///< of the points that are listed
    IdListC m_applications;
    IdListC m_setups;
    IdListC m_corrections;
};

}  // namespace FWT
