/*
 * Keeps the defined chainage of the setout model and changes it when a value is set, stepped to or
 * taken from the measurement. These ways all end in Accept, which lets the setout method calculate
 * the point first and stores the chainage as the last good one only when that succeeds. Refuse
 * goes back to that last good chainage and tells the user why. MVI_Sta47 holds the reference for
 * steps and MVI_Sta48 the last accepted value, while Put, PutBeside and Replace write without any
 * check.
 */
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
    // Created on the first call; each caller gets the same subject.
    static OBS::SubjectC s_subject;
    return s_subject;
}

bool DefinedChainageC::Set(const RCL::ChainageC& chainage)
{
    // The chainage becomes its own series, so later steps count from it.
    return Accept(chainage, chainage);
}

bool DefinedChainageC::Step(bool ahead)
{
    const ObjectWizardModelC* const wizard = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    const auto layer =
        wizard == nullptr ? GMP::RefCountPtrC<RoadLayerC>() : wizard->GetSelectedLayer().Cast<RoadLayerC>();
    RCL::ChainageC next = m_model.GetChainage(MVI_DefSta);
    if (!next.IsValid() || !VERIFY(!layer.IsNull())) {
        return false;
    }
    // The series is handed on unchanged, so after a stop at a tangent point between two stations
    // the next step still has the old reference.
    const RCL::ChainageC series = m_model.GetChainage(MVI_Sta47);
    const RCL::DoubleC step = m_model.GetDouble(MVI_DefStaInc);
    if (!layer->IncrementStation(next, series, ahead ? step : -step)) {
        TellRange();
        return false;
    }
    return Accept(next, series);
}

bool DefinedChainageC::TakeMeasured()
{
    const RCL::ChainageC measured = m_model.GetChainage(MVI_ActSta);
    // A valid chainage is not enough: without a measured point nothing is taken.
    return !m_model.GetPt3D(MVI_ActPnt).IsEmpty() && measured.IsValid() && Set(measured);
}

void DefinedChainageC::Update()
{
    if (!m_model.GetChainage(MVI_DefSta).IsValid()) {
        return;
    }
    if (const int answer = m_method.CalculateDefinedPoint(false); answer == RoadLayerC::SR_Done) {
        m_method.OnRoadModelChanged(SetoutMethodI::RM_Recalculate, 0);
    } else {
        Refuse(answer);
    }
}

void DefinedChainageC::Resume()
{
    if (!m_model.GetChainage(MVI_DefSta).IsValid()) {
        return;
    }
    if (const int answer = m_method.CalculateDefinedPoint(true); answer != RoadLayerC::SR_Done) {
        // Emptying all three items first makes Refuse bring back an empty chainage instead of the
        // one that has just failed.
        Put({});
        Refuse(answer);
    }
}

void DefinedChainageC::Put(const RCL::ChainageC& chainage)
{
    m_model.SetChainage(MVI_Sta47, chainage);
    // PutBeside alone leaves MVI_Sta47 as it is, so the series for steps goes on.
    PutBeside(chainage);
}

void DefinedChainageC::PutBeside(const RCL::ChainageC& chainage)
{
    m_model.SetChainage(MVI_DefSta, chainage);
    m_model.SetChainage(MVI_Sta48, chainage);
    Announce();
}

void DefinedChainageC::Recalculate()
{
    RCL::ChainageC chainage;
    m_method.CalcDefaultDefChainage(chainage);
    Put(chainage);
}

void DefinedChainageC::Replace(const RCL::ChainageC& old, const RCL::ChainageC& chainage)
{
    for (const int item : {MVI_DefSta, MVI_Sta47, MVI_Sta48}) {
        // Items that hold another chainage keep it, so a reference that differs from the defined
        // chainage survives.
        if (m_model.GetChainage(item) == old) {
            m_model.SetChainage(item, chainage);
        }
    }
    Announce();
}

void DefinedChainageC::Show(const RCL::ChainageC& chainage)
{
    m_model.SetChainage(MVI_DefSta, chainage);
    m_model.GetSubject()->Notify(MVI_DefSta, 0);
}

void DefinedChainageC::BringBackLast()
{
    Show(m_model.GetChainage(MVI_Sta48));
}

bool DefinedChainageC::Accept(const RCL::ChainageC& chainage, const RCL::ChainageC& series)
{
    ObjectWizardModelC* const wizard = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    if (!VERIFY(wizard != nullptr)) {
        return false;
    }
    // CalculateDefinedPoint reads the chainage from the model, so it has to be there before the
    // check.
    m_model.SetChainage(MVI_DefSta, chainage);
    if (const int answer = m_method.CalculateDefinedPoint(true); answer != RoadLayerC::SR_Done) {
        Refuse(answer);
        return false;
    }
    // Written only after success, because Refuse needs the previous MVI_Sta48 to go back to.
    m_model.SetChainage(MVI_Sta47, series);
    m_model.SetChainage(MVI_Sta48, chainage);
    wizard->SetPlotChainage(chainage);
    wizard->IntersectLayer(true);
    Announce();
    m_method.OnRoadModelChanged(SetoutMethodI::RM_Recalculate, 0);
    return true;
}

void DefinedChainageC::Refuse(int answer)
{
    // Measurements go on while the message is shown: they need a chainage that can be staked.
    const StringC missing[] = {m_model.GetStr(MVI_ErrNam), m_model.GetStr(MVI_ErrNamLft),
                               m_model.GetStr(MVI_ErrNamRht)};
    // The names were copied beforehand, since the calculation for the old chainage may write other
    // names into the same items.
    BringBackLast();
    m_method.CalculateDefinedPoint(true);
    if (answer == RoadLayerC::SR_NoNode) {
        GenericMessageBox3Args(6604, M_WP_ERROR_6604_TOK, missing[0], missing[1], missing[2],
                               GUI::MessageDialogC::MBR_Ok, GUI::MessageDialogC::MT_Error);
    } else {
        TellRange();
    }
}

void DefinedChainageC::Announce() const
{
    for (const int item : {MVI_DefSta, MVI_DefStaShown}) {
        m_model.GetSubject()->Notify(item, 0);
    }
}

}  // namespace WP
