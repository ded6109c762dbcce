#pragma once

#include "EXPT_LxmlModel.h"
#include "ODM_DbTechnicalPoint.h"

namespace EXPT {

/// The order of an export, whatever the format: header, selected points, survey, footer. What the job refuses is
/// thrown.
class BaseConverterC {
public:
    explicit BaseConverterC(LxmlModelC& model) : m_model(model) {}
    virtual ~BaseConverterC() = default;

    void Convert();

protected:
    virtual void WriteHeader() = 0;
    virtual void WritePointsHeader() {}
    virtual void WritePoint(const ODM::DbTechnicalPointRefC& point) = 0;
    virtual void WritePointsFooter() {}
    virtual void ExportSurvey() = 0;
    virtual void WriteFooter() = 0;

    LxmlModelC& m_model;

private:
    void ExportPoints();
};

}  // namespace EXPT
