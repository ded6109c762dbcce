#include "WP_DefinedChainage.h"

#include "API_Assert.h"
#include "WP_ChainageRange.h"
#include "WP_ConfigContainer.h"
#include "WP_Messages.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadLayer.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutModel.h"
#include "WP_Tokens.h"

namespace WP {

namespace {

void TellRange()
{
    const ObjectWizardModelC* const wizard = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    const auto line = wizard == nullptr ? GMP::RefCountPtrC<RCL::StringlineC>() : wizard->GetChainageStringline();
    if (VERIFY(!line.IsNull())) {
        ShowChainageRange(*line);
    }
}

}  // namespace

OBS::SubjectC& GetDefinedChainageSubject()
{
    static OBS::SubjectC s_subject;
    return s_subject;
}

void DefinedChainageC::Set(const RCL::ChainageC& chainage)
{
    m_model.SetChainage(MVI_DefSta, chainage);
    m_model.SetChainage(MVI_Sta47, chainage);
    if (chainage.IsValid()) {
        Compute(true);
    }
}

bool DefinedChainageC::Step(bool ahead)
{
    if (!m_model.GetChainage(MVI_DefSta).IsValid() ||
        !(ahead ? m_method.IncDefChainage() : m_method.DecDefChainage())) {
        return false;
    }
    m_method.OnRoadModelChanged(SetoutMethodI::RM_Recalculate, 0);
    return true;
}

void DefinedChainageC::Recalculate()
{
    RCL::ChainageC chainage;
    m_method.CalcDefaultDefChainage(chainage);
    for (const int item : {MVI_DefSta, MVI_Sta47, MVI_Sta48}) {
        m_model.SetChainage(item, chainage);
    }
    m_model.GetSubject()->Notify(MVI_DefSta, 0);
}

void DefinedChainageC::Update()
{
    if (m_model.GetChainage(MVI_DefSta).IsValid()) {
        Compute(false);
    }
}

void DefinedChainageC::BringBackLast()
{
    m_model.SetChainage(MVI_DefSta, m_model.GetChainage(MVI_Sta48));
    m_model.GetSubject()->Notify(MVI_DefSta, 0);
}

void DefinedChainageC::Resume()
{
    if (!m_model.GetChainage(MVI_DefSta).IsValid()) {
        return;
    }
    if (const int answer = m_method.CalculateDefinedPoint(true); answer != RoadLayerC::SR_Done) {
        m_model.InitValue(MVI_Sta47);
        m_model.InitValue(MVI_Sta48);
        Refuse(answer);
    }
}

void DefinedChainageC::Compute(bool isNew)
{
    ObjectWizardModelC* const wizard = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    if (!VERIFY(wizard != nullptr)) {
        return;
    }
    const RCL::ChainageC chainage = m_model.GetChainage(MVI_DefSta);
    const int answer = m_method.CalculateDefinedPoint(isNew);
    if (answer == RoadLayerC::SR_Done) {
        if (isNew) {
            wizard->SetPlotChainage(chainage);
            wizard->IntersectLayer(true);
        }
        m_model.SetChainage(MVI_Sta48, chainage);
        if (m_model.GetDouble(MVI_ActHgt).IsValid()) {
            m_method.OnRoadModelChanged(SetoutMethodI::RM_Recalculate, 0);
        }
        return;
    }
    Refuse(answer);
}

void DefinedChainageC::Refuse(int answer)
{
    // Measurements go on while the message is shown: they need a chainage that can be staked.
    const StringC missing[] = {m_model.GetStr(MVI_ErrNam), m_model.GetStr(MVI_ErrNamLft),
                               m_model.GetStr(MVI_ErrNamRht)};
    BringBackLast();
    m_method.CalculateDefinedPoint(true);
    if (answer == RoadLayerC::SR_NoNode) {
        GenericMessageBox3Args(6604, M_WP_ERROR_6604_TOK, missing[0], missing[1], missing[2],
                               GUI::MessageDialogC::MBR_Ok, GUI::MessageDialogC::MT_Error);
    } else {
        TellRange();
    }
}

}  // namespace WP
