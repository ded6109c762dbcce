#pragma once

#include "EXPT_BaseConverter.h"
#include "EXPT_LxmlWriter.h"

namespace EXPT {

/// A job as LandXML: selected points, the instruments, and in the maker's block of version 1.2 the selected levelling
/// lines. The document is in the model afterwards.
class LxmlConverterC : public BaseConverterC {
public:
    explicit LxmlConverterC(LxmlModelC& model) : BaseConverterC(model), m_writer(model) {}

    /// Reference stations and what was measured with GNSS, inside the open document. Levelling lines come without.
    void ExportSetups();
    /// Codes that belong to no point and no line, likewise. The maker's block replaces them.
    void ExportFreeCodes();

protected:
    void WriteHeader() override;
    void WritePointsHeader() override;
    void WritePoint(const ODM::DbTechnicalPointRefC& point) override;
    void WritePointsFooter() override;
    void ExportSurvey() override;
    void WriteFooter() override;

private:
    void StartSurvey(const StringC& name);

    LxmlWriterC m_writer;
    int m_iSurveys = 0;
};

}  // namespace EXPT
