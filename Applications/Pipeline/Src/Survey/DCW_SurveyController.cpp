/*
 * Runs the measuring screen and ties the general survey controller to SurveyC, which computes and
 * stores the results. A new position and the refresh notice both lead to UpdatePosition, which
 * hands position and point id on and then greys or judges the figures. F4 starts a bend or
 * finishes one. The dialogs opened on the way report back through OnActiveControllerClosed, which
 * moves the bend on before the figures are refreshed.
 */
#include "DCW_SurveyController.h"

#include "ABL_SurveyModel.h"
#include "ABL_SurveyModelPosition.h"
#include "API_Assert.h"
#include "DCW_BendItemID.h"
#include "DCW_ConfigModel.h"
#include "DCW_CutJoints.h"
#include "DCW_Item.h"
#include "DCW_Message.h"
#include "DCW_Model.h"
#include "TBL_MeasResults.h"
#include "TBL_SurveyModel.h"

namespace DCW {

SurveyControllerC::SurveyControllerC(PipelineModelC* model, const ConfigModelC* config, int kind)
    : TLY::SurveyControllerC(model != nullptr ? model : new PipelineModelC, config, kind),
      m_survey(GetPipelineModel(), *this),
      m_positionObserver([this](int, int) { UpdatePosition(); })
{
}

PipelineModelC& SurveyControllerC::GetPipelineModel() const
{
    // The cast is unchecked, so the model given to the constructor has to be a PipelineModelC.
    return static_cast<PipelineModelC&>(*GetModel());
}

void SurveyControllerC::OnInitController()
{
    TLY::SurveyControllerC::OnInitController();
    GetSurveyModel()->SetResult(L"measured", 2);
    m_survey.SetMap(GetMap());
    m_positionObserver.Attach(dynamic_cast<ABL::SurveyModelPositionI&>(*GetSurveyModel()).GetPositionSubject());
    m_positionObserver.Attach(m_survey.GetRefreshSubject());
}

/// Goes on where a power cut came between.
void SurveyControllerC::OnControllerActivated()
{
    if (!IsReturning()) {
        GoOnWithCutJoints(*this, CTL_LengthUpdate, GetPipelineModel());
    }
}

void SurveyControllerC::UpdatePosition()
{
    m_survey.UpdatePosition(dynamic_cast<ABL::SurveyModelPositionI&>(*GetSurveyModel()).GetCurrentPosition(),
                            GetSurveyModel()->GetPointId());
    const auto* const optic = dynamic_cast<const TBL::SurveyModelC*>(GetSurveyModel());
    // Both calls follow the update, because JudgeCover reads the depth that it has just put on
    // display.
    m_survey.ShowInGrey(optic != nullptr && optic->IsOfPointBefore());
    // With an optical survey model the cover is judged at all times, otherwise only while the
    // controller is not ready.
    m_survey.JudgeCover(optic != nullptr || !IsReady());
}

void SurveyControllerC::ShowCommonKeys(bool isReady)
{
    constexpr int finish = 4709;
    const auto& bend = GetPipelineModel().m_bend;
    TLY::SurveyControllerC::ShowCommonKeys(isReady);
    SetKey(F4, bend ? StringC(0, finish) : StringC(APP_ID, TX_BendKey));
    // The key needs item ids to be in use. During a bend of a single point it is hidden, since
    // such a bend goes on to its item without being finished by hand.
    ShowKey(F4, isReady && GetPipelineModel().m_bUseItemId && (!bend || bend->m_bSeveralPoints));
    if (bend) {
        ShowKey(SHIFT_F4, false);
    }
    RefreshKeys();
}

void SurveyControllerC::OnF4Pressed()
{
    PipelineModelC& model = GetPipelineModel();
    if (model.m_bend) {
        // FinishBend sets the base point, and point id and generator are added here, so all three
        // are in the model before the item opens.
        if (m_survey.FinishBend()) {
            model.m_strBatchPointId = GetSurveyModel()->GetPointId();
            model.m_pBatchPointIdGenerator = GetIdGenerator();
            OpenItem();
        }
    } else if (!model.HasRole(CMI_JOINT) || !model.HasRole(CMI_FIELD_BEND) || !model.HasRole(CMI_MANUFACTURED_BEND)) {
        const TLY::CodeMappingC& roles = *model.GetCodeMapping();
        Tell(8536, M_NoBendRoles, roles.GetCodelistName(CMI_JOINT), roles.GetCodelistName(CMI_PUP),
             roles.GetCodelistName(CMI_FIELD_BEND), roles.GetCodelistName(CMI_MANUFACTURED_BEND));
    } else {
        Open(CTL_BendItemID, std::make_unique<BendItemIdControllerC>(&model, GetSurveyModel()));
    }
}

void SurveyControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    if (id == CTL_Item) {
        m_survey.OnItemClosed(exitCode == EC_KEY_CONT);  // a bend that is given up takes its points along
    }
    TLY::SurveyControllerC::OnActiveControllerClosed(id, exitCode);
    if (id == CTL_BendItemID && exitCode == EC_KEY_CONT) {
        // Comes after the base class has dealt with the closed dialog, while OnItemClosed above
        // comes before it.
        m_survey.StartBend();
    } else if (id == CTL_LengthUpdate) {
        OnCutJointClosed(*this, CTL_LengthUpdate, GetPipelineModel());
    }
    UpdatePosition();  // that was the ground, perhaps
    RefreshDisplay();
}

/// The bend is left first, and before that the measurement: its point would come when the bend has gone.
bool SurveyControllerC::ConfirmClose(bool leaving)
{
    // While a bend is under way this returns false whatever the user answers. The first request
    // stops a running measurement, the next one may give up the bend, and only one made without a
    // bend reaches the base class.
    if (!leaving || !GetPipelineModel().m_bend) {
        return TLY::SurveyControllerC::ConfirmClose(leaving);
    }
    if (IsReady()) {
        m_survey.AbortBendItemSurvey();
    } else {
        StopMeasuring();
    }
    RefreshDisplay();
    return false;
}

std::unique_ptr<GUI::ControllerC> SurveyControllerC::CreateItemController()
{
    const auto& point = GetPipelineModel().m_refItemTP;
    if (!point.IsNull() && !GetMeasResults()->TakesPartInAveraging()) {
        m_survey.StoreMeanResult(point);  // where typed coordinates count, nobody has reported its mean
    }
    return std::make_unique<ItemControllerC>(&GetPipelineModel(), GetSurveyModel());
}

/// The user may see the mean now, with its notes.
void SurveyControllerC::CheckPointAveraging()
{
    m_survey.StoreMeanResult(GetMeasResults()->GetStoredPoint());
    TLY::SurveyControllerC::CheckPointAveraging();
}

bool SurveyControllerC::ConfirmStore()
{
    // Position and ground are taken once more, so that the question about the cover fits the point
    // about to be stored.
    UpdatePosition();
    return m_survey.ConfirmCover();
}

}  // namespace DCW
