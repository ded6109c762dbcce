#include "GRD_TaskCommand.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "CTT_Compare.h"
#include "GRD_AppId.h"
#include "GRD_AppModel.h"
#include "GRD_GsvCanvas.h"
#include "GRD_Texts.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_NavigationViewManager.h"
#include "GUIEx_GModelJvqPersistence.h"
#include "GUI_Message.h"
#include "ODM_StoreWhole.h"
#include "TBL_SurveyModel.h"

#include <cmath>

namespace GRD {

AppModel* TaskCmd::GetAppModel() const
{
    auto* const appModel = dynamic_cast<AppModel*>(GetModel());
    VERIFY(appModel != nullptr);
    return appModel;
}

bool TaskCmd::IsInTolerance(double value, double deviation) const
{
    return CTT::IsLessEqual(std::abs(deviation), GetToleranceFor(value));
}

bool TaskCmd::StoreResults(GUI::ModelC*)
{
    return false;
}

bool TaskCmd::StoreResults()
{
    return false;
}

void TaskCmd::ResetGsvNavi() const
{
    if (VERIFY(m_pGsvCanvas != nullptr) && VERIFY(m_pGsvCanvas->GetGsv() != nullptr)) {
        MAT::StakeCalculatorC& panel = *m_pGsvCanvas->GetGsv()->GetNavigationViewManager()->GetStakeCalculator();
        panel.SetDeltas(MAT::StakeDeltaC());
        panel.Refresh();
    }
}

bool TaskCmd::AskStoreAnyway(int headingToken, const StringC& detail)
{
    return GUI::Ask(static_cast<unsigned>(headingToken), StringC(AT_AppId, headingToken) + L"\n\n" + detail + L"\n\n" +
                                                             StringC(AT_AppId, M_GRD_WRN_CONTINUE_STORE));
}

bool TaskCmd::StoreRecord(const char* name, GUIEx::GModelJvqPersistence& values)
{
    return ODM::StoreWhole(ABL::GetMeasurementJob(), [&] {
        const auto application = GUIEx::CreateDbApplication(AT_AppId, name);
        return !application.IsNull() && values.SaveToApplication(GetAppModel(), application);
    });
}

bool TaskCmd::StorePointResult(GUI::ModelC* surveyModel, const char* role, GUIEx::GModelJvqPersistence& values)
{
    const auto* const survey = dynamic_cast<const TBL::SurveyModelC*>(surveyModel);
    if (!VERIFY(survey != nullptr) || !VERIFY(!survey->GetStoredPoint().IsNull())) {
        return false;
    }
    return ODM::StoreWhole(survey->GetStoredPoint().GetDatabase(), [&] {
        const auto result = GUIEx::CreatePointResult(role, survey->GetStoredPoint(), {});
        return !result.IsNull() && values.SaveToPointResult(GetAppModel(), result);
    });
}

}  // namespace GRD
