#pragma once

#include "EXPT_BaseConverter.h"
#include "EXPT_PmtLxmlWriter.h"

namespace EXPT {

/// The maker's block of a LandXML file.
class PmtLxmlConverterC : public BaseConverterC {
public:
    explicit PmtLxmlConverterC(LxmlModelC& model) : BaseConverterC(model), m_writer(model) {}

    // Inside the open block; levelling lines come without.
    void ExportSetups();  ///< what was measured with GNSS

protected:
    void WriteHeader() override { m_writer.WriteTagDocument(); }
    void WritePoint(const ODM::DbTechnicalPointRefC& point) override;
    void ExportSurvey() override;
    void WriteFooter() override { m_model.GetXml().End(); }

private:
    void StartSurvey();

    PmtLxmlWriterC m_writer;
};

}  // namespace EXPT
