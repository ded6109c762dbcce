/*
 * Turns a setout item into a new control for a stake page. Items with a behaviour of their own are
 * tried first; for the others the table behind FindValueLine gives the label and the kind of
 * value, and the kind selects the class. Distances also get their grid or ground type and a limit
 * by item.
 */
#include "WP_CreateComboLine.h"

#include "ABL_CreateCtrl.h"
#include "ABL_SurveyModel.h"
#include "WP_CentrelineLines.h"
#include "WP_ModelManager.h"
#include "WP_RoadModel.h"
#include "WP_SetoutItem.h"
#include "WP_StakePageControls.h"
#include "WP_ValueLines.h"

namespace WP {

namespace {

/// Distances between points on the ground; all others, heights among them, are shown as computed.
DistanceT GetDistanceType(int item)
{
    // An item that isn't listed falls through to grid without notice, so a new distance measured
    // on the ground needs its case here. MVI_DelSta, for example, is ground, MVI_DelVosPntStk
    // grid.
    switch (item) {
        case MVI_ActHosPntCtl:
        case MVI_DelSta:
        case MVI_DelStaNeaHzTng:
        case MVI_ActDstPntDefPnt:
        case MVI_ActHosPntCrnStlMid:
        case MVI_ActWidXslLft:
        case MVI_ActWidXslRht:
        case MVI_ActHosPntHng:
        case MVI_ActHosPnt2nd:
        case MVI_ActSlpDstPntHng:
        case MVI_StlActHosPntRef:
        case MVI_XslActHosPntRef:
        case MVI_ActHosPntStlLft:
        case MVI_ActHosPntStlRht:
        case MVI_ActSosPnt:
        case MVI_SquareSlopeDist:
        case MVI_WidXsl:
        case MVI_ActHosPnt2ndLine:
        case MVI_ActHosPntLay:
        case MVI_ActHosPntSlp:
        case MVI_ActHosPntXsl:
        case MVI_DelHosPntStk:
            return DIST_Ground;
        default:
            return DIST_Grid;
    }
}

// The limit works on the magnitude: MVI_DelVosPntStk shows 999.5 but stays empty at 1200 or -1200.
// Items without a case keep the 1e10 that RoadComboLineC starts with.
GUI::ComboLineCtrlC* CreateDistanceLine(int label, int item)
{
    auto* const line = new DistanceOutComboLineC(label, item, GetDistanceType(item));
    // From there on a difference means that the point is somewhere else.
    switch (item) {
        case MVI_DelHosPntStk:
        case MVI_DelVosPntStk:
        case MVI_ActHosPntSlp:
        case MVI_ActVosPntSlp:
        case MVI_ActVosPntSlpRai:
        case MVI_ActHosPntXsl:
            line->SetMaxValue(999.99999);
            break;
        case MVI_ActHosPntLay:
            line->SetMaxValue(999.9999);
            break;
        case MVI_ActVosPntLay:
            line->SetMaxValue(999.0);
            break;
        default:
            break;
    }
    return line;
}

GUI::ComboLineCtrlC* CreateQualityLine()
{
    // The cast gives null for a missing model as well as for one of another type; there is no line
    // then.
    const auto* const roadModel = dynamic_cast<const RoadModelC*>(ModelManagerC::Instance()->GetModel(MODEL_Road));
    if (roadModel == nullptr) {
        return nullptr;
    }
    GUI::BaseCtrlC* const ctrl = ABL::CreateCtrl(ABL::SMC_TYP_Quality3D, roadModel->GetSurveyModel());
    auto* const line = dynamic_cast<GUI::ComboLineCtrlC*>(ctrl);
    // A control that isn't a combo line can't be handed to the caller, so it is deleted here.
    if (line == nullptr) {
        delete ctrl;
    }
    return line;
}

/// Lines with a behaviour of their own.
GUI::ComboLineCtrlC* CreateSpecialLine(int item)
{
    switch (item) {
        case MVI_DefSta:
            // The default argument makes this line follow the offsets. A second one on the same
            // screen would compute the point twice.
            return new DefStaComboLineC;
        case MVI_DefStaShown:
            return new DefStaOutComboLineC;
        case MVI_DefStaInc:
            return new DefStaIncComboLineC;
        case MVI_ActRadCtl:
            return new ActRadCtlComboLineC;
        case MVI_ActTypCtl:
            return new ActTypCtlComboLineC;
        case MVI_DefOff:
            return new DefHosStkRefComboLineC;
        case MVI_DefHgtDif:
            return new DefVosStkRefComboLineC;
        case MVI_3DCoordQuality:
            return CreateQualityLine();
        default:
            return nullptr;
    }
}

}  // namespace

GUI::ComboLineCtrlC* CreateComboLine(int item)
{
    if (GUI::ComboLineCtrlC* const special = CreateSpecialLine(item)) {
        return special;
    }
    const ValueLineT* const value = FindValueLine(item);
    if (value == nullptr) {
        return nullptr;
    }
    const int label = value->m_iLabelToken;
    // Decided before the kind is looked at, so these two get the word for cut or fill whatever
    // kind the table gives them.
    if (item == MVI_ActVosPntCtlCF || item == MVI_StlActVosPntRefCF) {
        return new CutFillComboLineC(label, item, true);
    }
    switch (value->m_iKind) {
        case GUI::IC_String:
            // MVI_3DCoordQuality gets here only when CreateQualityLine has returned null; it then
            // stays without a line instead of getting a plain text one.
            return item == MVI_3DCoordQuality ? nullptr : new StringOutComboLineC(label, item);
        case GUI::IC_Float:
            return new DoubleOutComboLineC(label, item);
        case GUI::IC_Distance:
            return CreateDistanceLine(label, item);
        case GUI::IC_Chainage:
            return new ChainageOutComboLineC(label, item, DIST_Ground);
        case GUI::IC_AngleHz:
            return new AngleHzOutComboLineC(label, item);
        case GUI::IC_Angle:
            return new AngleOutComboLineC(label, item);
        case GUI::IC_Slope:
            return new SlopeOutComboLineC(label, item);
        case GUI::IC_Grade2:
            // MVI_ActRatXslCtl passes true and so becomes an IC_Grade3 line, although its table
            // kind is IC_Grade2. A table kind of IC_Grade3 has no case and gives null.
            return new GradeOutComboLineC(label, item, item == MVI_ActRatXslCtl);
        default:
            return nullptr;
    }
}

}  // namespace WP
