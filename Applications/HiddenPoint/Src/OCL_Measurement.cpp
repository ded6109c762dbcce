#include "OCL_Measurement.h"

#include "API_Assert.h"
#include "GMAT_DateTime.h"
#include "OCL_Model.h"
#include "ODM_StoreWhole.h"
#include "SDI_Position.h"
#include "TBL_MeasResults.h"

namespace OCL {

void HiddenPtMeasurementC::SetOclModel(OCLModelC* model)
{
    SetSurveyModel(model);
}

OCLModelC& HiddenPtMeasurementC::GetOclModel() const
{
    return static_cast<OCLModelC&>(*GetSurveyModel());
}

bool HiddenPtMeasurementC::RegisterSource()
{
    OCLModelC& model = GetOclModel();
    if (model.m_source.IsNull()) {
        constexpr int kind = 2;
        ABL::VersionC version;
        VERIFY(ABL::AppConfigModelC::ReadAppVersion(APP_ID, version));
        model.m_source = CreateApplicationRecord("Occlusio", kind, APP_ID, version.GetNumber());
    }
    GetMeasResults()->SetApplication(model.m_source);
    GetMeasResults()->SetSource(SDI::PositionC::CSRC_PointSurvey);
    GetMeasResults()->SetTime(GMAT::Now());
    return !model.m_source.IsNull();
}

void HiddenPtMeasurementC::DeleteStation()
{
    ODM::DbApplicationRefC& source = GetOclModel().m_source;
    if (!source.IsNull()) {
        ODM::StoreWhole(source.GetDatabase(), [&source] { source->Delete(); });
        source = {};
    }
}

}  // namespace OCL
