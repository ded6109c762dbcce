/*
 * Stores the measured results of a catch point, and of up to two pegs beside it, as items of the
 * active setout model. RecordData picks the items to fill by the current state, so the state has
 * to be right before a point is stored. PrepareOffsetStakeout turns the saved catch point into the
 * next position to stake, and Reset returns to the first state and drops the saved point. The
 * state and the hinge line are kept in the control itself; the measured values go through the
 * model, where other code can read them.
 */
#include "WP_CatchPointStoryControl.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CVT_Converter.h"
#include "GUI_Message.h"
#include "ODM_DbError.h"
#include "WP_ConfigContainer.h"
#include "WP_DefinedChainage.h"
#include "WP_ObjectWizardModel.h"
#include "WP_Recalculate.h"
#include "WP_SetoutModel.h"
#include "WP_SetoutType.h"
#include "WP_Tokens.h"

namespace WP {

namespace {

SetoutModelC* GetSetoutModel()
{
    SetoutModelC* const model = ConfigContainerC::Instance()->GetActiveSetoutModel();
    VERIFY(model != nullptr);
    return model;
}

/// Chainage, height and offset of a peg beside the catch point.
void RecordOffsetPoint(int chainageItem, int heightItem, int offsetItem)
{
    if (SetoutModelC* const model = GetSetoutModel()) {
        model->SetChainage(chainageItem, model->GetChainage(MVI_ActSta));
        model->SetDouble(heightItem, model->GetDouble(MVI_DelVosPntStk));
        model->SetDouble(offsetItem, model->GetDouble(MVI_DelHosPntStk));
    }
}

}  // namespace

bool CatchPointStoryControlC::RecordData(const ODM::DbTechnicalPointRefC& point)
{
    switch (m_eState) {
        case CPS_CatchPoint:
            // A hinge line that can't be found is only asserted. The catch point is still
            // recorded, and the result tells about that alone.
            VERIFY(RecordHingeLine());
            return RecordCatchPoint(point);
        case CPS_FirstOffsetPoint:
            RecordOffsetPoint1();
            return true;
        case CPS_SecondOffsetPoint:
            RecordOffsetPoint2();
            return true;
    }
    VERIFY(!"a state");
    return false;
}

bool CatchPointStoryControlC::RecordHingeLine()
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    SetoutModelC* const model = GetSetoutModel();
    const ObjectWizardModelC* const wizard = configs.GetActiveObjectWizardModel();
    if (model == nullptr || !VERIFY(wizard != nullptr)) {
        return false;
    }
    // A staked slope hangs on its left or right line, whichever is the reference. Manual and
    // individual slopes take the selected middle line instead.
    switch (configs.GetActiveSetoutType()) {
        case SO_StakeSlope:
            m_hingeLine =
                wizard->GetSelectedLine(wizard->GetRefHingeLine() == RHL_Left ? LINE_LftSlope : LINE_RgtSlope);
            break;
        case SO_StakeManualSlope:
        case SO_StakeIndividualSlope:
            m_hingeLine = wizard->GetSelectedLine(LINE_Mid);
            break;
        default:
            break;
    }
    if (m_hingeLine.IsNull()) {
        return false;
    }
    model->SetStr(MVI_NamCatPnt, m_hingeLine->GetName());
    return true;
}

bool CatchPointStoryControlC::RecordCatchPoint(const ODM::DbTechnicalPointRefC& point)
{
    SetoutModelC* const model = GetSetoutModel();
    if (model == nullptr) {
        return false;
    }
    // Copies the live values, so that they outlast the next measurement. The height difference to
    // the slope changes its sign on the way: an actual 0.25 is kept as -0.25. The remaining values
    // keep theirs.
    model->SetChainage(MVI_CatSta, model->GetChainage(MVI_ActSta));
    // The way to the peg would have the offsets of the user's own in it.
    model->SetDouble(MVI_CatDelVos, -model->GetDouble(MVI_ActVosPntSlp));
    model->SetDouble(MVI_CatDelHos, model->GetDouble(MVI_ActHosPntSlp));
    model->SetDouble(MVI_CatVosPntHng, model->GetDouble(MVI_ActVosPntHng));
    model->SetDouble(MVI_CatHosPntHng, model->GetDouble(MVI_ActHosPntHng));
    model->SetDouble(MVI_CatRatSlp, model->GetDouble(MVI_ActRatSlp));
    model->SetDouble(MVI_StkOff, model->GetDouble(MVI_ActHosPntCtl));
    return StoreCatchPointPosition(point);
}

bool CatchPointStoryControlC::StoreCatchPointPosition(const ODM::DbTechnicalPointRefC& point)
{
    SetoutModelC* const model = GetSetoutModel();
    if (model == nullptr) {
        return false;
    }
    // Cleared before anything can fail. A null point, a failed conversion or an exception then
    // leaves the initial value here, not the position of an earlier catch point.
    model->InitValue(MVI_CatPnt);
    try {
        if (!VERIFY(!point.IsNull())) {
            return false;
        }
        SDI::PositionC position = point->GetPosition();
        // The position is converted in place, so the coordinates read below are those after the
        // conversion.
        if (!CVT::ConverterC().Convert(position)) {
            GUI::ShowHostMessage(HT_NoPlanCoordinates);
            return false;
        }
        model->SetPt3D(MVI_CatPnt, {position.GetEasting(), position.GetNorthing(), position.GetHeight()});
        return true;
    } catch (const ODM::DbErrorC&) {
        VERIFY(!"the stored point");
    } catch (const CVT::ErrorC&) {
        GUI::ShowHostMessage(HT_CheckCoordinateSystem);
    }
    return false;
}

// The first peg goes to the items ending in 2 and the second to those ending in 3; the ones
// without a number belong to the catch point.
void CatchPointStoryControlC::RecordOffsetPoint1()
{
    RecordOffsetPoint(MVI_CatSta2, MVI_CatDelVos2, MVI_CatDelHos2);
}

void CatchPointStoryControlC::RecordOffsetPoint2()
{
    RecordOffsetPoint(MVI_CatSta3, MVI_CatDelVos3, MVI_CatDelHos3);
}

// Needs a catch point stored by RecordData before. Returns false, with nothing changed, when there
// is none or when no setout method is active.
bool CatchPointStoryControlC::PrepareOffsetStakeout()
{
    SetoutModelC* const model = GetSetoutModel();
    SetoutMethodI* const method = ConfigContainerC::Instance()->GetActiveSetoutMethod();
    // A default point stands in for a missing model, so the check for an empty point below also
    // has to catch that case before the model is used.
    const GMP::Point3DC point = model == nullptr ? GMP::Point3DC() : model->GetPt3D(MVI_CatPnt);
    if (!VERIFY(!point.IsEmpty()) || !VERIFY(method != nullptr)) {
        return false;
    }
    DefinedChainageC(*model, *method).Show(model->GetChainage(MVI_CatSta));
    // X is the easting and Y the northing, in the order StoreCatchPointPosition wrote them.
    model->SetDouble(MVI_DefEst, point.GetX());
    model->SetDouble(MVI_DefNor, point.GetY());
    model->GetSubject()->Notify(MVI_DefEst, 0);
    model->GetSubject()->Notify(MVI_DefNor, 0);
    // A point without a height moves the design in plan only. The design height keeps its value,
    // and the user is told so.
    if (GMP::IsNAN(point.GetZ())) {
        GUI::Tell(0, StringC(TEXTS, L_WP_2D_POINT_DEF_HEIGHT_UNCHANGED_TOK), GUI::MessageDialogC::MT_Information);
    } else {
        model->SetDouble(MVI_DefHgt, point.GetZ());
        model->GetSubject()->Notify(MVI_DefHgt, 0);
    }
    // Comes last, as it has to work with the chainage, position and height set above.
    Recalculate();
    return true;
}

void CatchPointStoryControlC::Reset()
{
    // Set before the checks, so the story starts anew even when there is no model or method to
    // restore.
    m_eState = CPS_CatchPoint;
    SetoutModelC* const model = GetSetoutModel();
    SetoutMethodI* const method = ConfigContainerC::Instance()->GetActiveSetoutMethod();
    if (model != nullptr && VERIFY(method != nullptr)) {
        model->InitValue(MVI_CatPnt);
        DefinedChainageC(*model, *method).BringBackLast();
    }
}

const GMP::RefCountPtrC<RCL::StringlineC>& CatchPointStoryControlC::GetHingeLine() const
{
    // A null line is asserted but still returned. The result refers to the member, so it follows a
    // later RecordHingeLine.
    VERIFY(!m_hingeLine.IsNull());
    return m_hingeLine;
}

}  // namespace WP
