/*
 * Shows the catch point that was just recorded and, once a peg has been staked, a second page with
 * the values of that peg. The tabbed controller makes one model of the lines after the hinge and
 * hands it to the controllers of both pages, whose dialogs take the number of lines from it. The
 * values themselves come from the setout model, by notifying its items. F1 closes the dialog to go
 * on; F2 prepares the next peg, moves the state of the control on and closes with the command for
 * staking it. The state therefore has to be set before the controller is made, because pages and
 * keys are chosen in the constructor.
 */
#include "WP_CatchPointStoryController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ComboLineCtrl.h"
#include "WP_ConfigContainer.h"
#include "WP_NextLinesModel.h"
#include "WP_SetoutModel.h"
#include "WP_StakePageControls.h"
#include "WP_Tokens.h"

#include <algorithm>

namespace WP {

namespace {

enum DialogIdT { DLG_CatchPoint = 74, DLG_OffsetPoint = 75 };

constexpr int MAX_NEXT_LINES = 20;

/// The lines show what the setout has now.
void RefreshItems(int first, int last)
{
    SetoutModelC* const model = ConfigContainerC::Instance()->GetActiveSetoutModel();
    if (VERIFY(model != nullptr)) {
        // Notifies each id from first to last, so the items of a range have to be numbered without
        // foreign ones between them, and first must not be above last.
        for (int item = first; item <= last; ++item) {
            model->GetSubject()->Notify(item, 0);
        }
    }
}

GUI::ComboLineCtrlC* MakeLine(int id, const StringC& label, int kind)
{
    auto* const line = new GUI::ComboLineCtrlC(id, label, kind);
    // The line is for reading only, so the focus passes it by.
    VERIFY(line->SetCtrlState(GUI::CS_FocusUnable));
    return line;
}

}  // namespace

CatchPointDialogC::CatchPointDialogC(int nextLineCount)
{
    SetHelpId(150095);
    VERIFY(AddCtrl(new StringOutComboLineC(P_WP_HINGE_REFERENCE_TOK, MVI_NamCatPnt), MVI_NamCatPnt));
    VERIFY(AddCtrl(new ChainageOutComboLineC(P_CATCH_POINT_CHAINAGE_TOK, MVI_CatSta, DIST_Ground), MVI_CatSta));
    VERIFY(AddCtrl(new CutFillComboLineC(P_SLOPE_CUT_FILL_TOK, MVI_CatDelVos, false), MVI_CatDelVos));
    VERIFY(AddCtrl(new CatchPointStoryOffsetComboLineC(P_WP_ACT_HOS_PNT_SLP_TOK, MVI_CatDelHos), MVI_CatDelHos));
    VERIFY(AddCtrl(new CutFillComboLineC(P_HINGE_CUT_FILL_TOK, MVI_CatVosPntHng, true), MVI_CatVosPntHng));
    VERIFY(AddCtrl(new CatchPointStoryOffsetComboLineC(P_WP_ACT_HOS_PNT_HNG_TOK, MVI_CatHosPntHng), MVI_CatHosPntHng));
    VERIFY(AddCtrl(new SlopeOutComboLineC(P_WP_ACT_RAT_SLP_TOK, MVI_CatRatSlp), MVI_CatRatSlp));
    // First and last are the same line, which gives the slope ratio a group of its own.
    VERIFY(Group(MVI_CatRatSlp, MVI_CatRatSlp));
    SetAnswers({MVI_CatVosPntHng, MVI_CatHosPntHng}, true);
    // Each following line takes three controls, with their ids in steps of three: the third line
    // (i = 2) has 6 added to each base id. With 25 lines in the model the loop ends after i = 19,
    // and the last five aren't shown.
    for (int i = 0; i < std::min(nextLineCount, MAX_NEXT_LINES); ++i) {
        const int name = NextLinesModelC::nextLineId + 3 * i;
        const int offset = NextLinesModelC::nextLineOffsetId + 3 * i;
        VERIFY(AddCtrl(MakeLine(name, StringC(TEXTS, P_NEXT_LINE_TOK), GUI::IC_String)));
        VERIFY(AddCtrl(
            MakeLine(NextLinesModelC::nextLineHgtDiffId + 3 * i, StringC(0, HT_HeightDifference), GUI::IC_String)));
        VERIFY(AddCtrl(MakeLine(offset, StringC(0, HT_Offset), GUI::IC_Distance)));
        VERIFY(Group(name, offset));
    }
}

/// What the surveyor writes on the peg.
void CatchPointDialogC::SetAnswers(std::initializer_list<int> items, bool answer)
{
    // The controls must have been added before, as the result of GetCtrl is used at once.
    for (const int item : items) {
        GetCtrl(item)->SetAnswer(answer);
    }
}

void CatchPointDialogC::RefreshControls()
{
    StandardDialogC::RefreshControls();
    RefreshItems(MVI_NamCatPnt, MVI_CatRatSlp);
}

void CatchPointDialogC::InsertOffsetPoint(int chainageItem, int heightItem, int offsetItem)
{
    SetHelpId(150096);
    // The hinge line is the anchor: each new line goes directly before it. They therefore appear
    // in the order of the calls, which is chainage, height, offset and then the hinge.
    GUI::CtrlC* const hinge = GetCtrl(MVI_NamCatPnt);
    if (!VERIFY(hinge != nullptr)) {
        return;
    }
    const auto insert = [&](GUI::CtrlC* line, int id) {
        // InsertBeforeCtrl takes no id, so the line gets it beforehand. Group and SetAnswers find
        // the line by this id further down.
        line->SetId(id);
        VERIFY(InsertBeforeCtrl(hinge, line));
    };
    insert(new ChainageOutComboLineC(P_WP_CHAINAGE_TOK, chainageItem, DIST_Ground), chainageItem);
    insert(new CutFillComboLineC(P_CATCH_POINT_CUT_FILL_TOK, heightItem, false), heightItem);
    insert(new CatchPointStoryOffsetComboLineC(P_CATCH_POINT_OFFSET_TOK, offsetItem), offsetItem);
    VERIFY(Group(chainageItem, offsetItem));
    // On a peg's page its own height and offset are the answers, so the two hinge values marked by
    // the constructor lose the mark.
    SetAnswers({MVI_CatVosPntHng, MVI_CatHosPntHng}, false);
    SetAnswers({heightItem, offsetItem}, true);
}

// The base constructor has to run first, since it adds the hinge line that InsertOffsetPoint looks
// for.
OffsetPoint1DialogC::OffsetPoint1DialogC(int nextLineCount) : CatchPointDialogC(nextLineCount)
{
    InsertOffsetPoint(MVI_CatSta2, MVI_CatDelVos2, MVI_CatDelHos2);
}

void OffsetPoint1DialogC::RefreshControls()
{
    // The base class refreshes the items of the catch point only; those of the peg are a range of
    // their own.
    CatchPointDialogC::RefreshControls();
    RefreshItems(MVI_CatSta2, MVI_CatDelHos2);
}

OffsetPoint2DialogC::OffsetPoint2DialogC(int nextLineCount) : CatchPointDialogC(nextLineCount)
{
    InsertOffsetPoint(MVI_CatSta3, MVI_CatDelVos3, MVI_CatDelHos3);
}

void OffsetPoint2DialogC::RefreshControls()
{
    CatchPointDialogC::RefreshControls();
    RefreshItems(MVI_CatSta3, MVI_CatDelHos3);
}

CatchPointControllerC::CatchPointControllerC(NextLinesModelC* nextLines)
{
    if (VERIFY(nextLines != nullptr) && VERIFY(SetModel(nextLines))) {
        VERIFY(AddDialog(DLG_CatchPoint, new CatchPointDialogC(nextLines->GetCount()), true));
    }
}

OffsetPointControllerC::OffsetPointControllerC(NextLinesModelC* nextLines, bool isFirst)
{
    if (!VERIFY(nextLines != nullptr) || !VERIFY(SetModel(nextLines))) {
        return;
    }
    const int count = nextLines->GetCount();
    // The two dialog classes don't convert to each other. Casting one to the common base gives the
    // conditional expression a type that both branches fit.
    CatchPointDialogC* const page =
        isFirst ? static_cast<CatchPointDialogC*>(new OffsetPoint1DialogC(count)) : new OffsetPoint2DialogC(count);
    VERIFY(AddDialog(DLG_OffsetPoint, page, true));
}

CatchPointStoryTabbledControllerC::CatchPointStoryTabbledControllerC(CatchPointStoryControlC& control)
    : m_control(control)
{
    auto* const nextLines = new NextLinesModelC(control.GetHingeLine());
    VERIFY(AddPage(new CatchPointControllerC(nextLines), StringC(TEXTS, TT_CATCH_POINT_TOK)));
    if (control.IsOffsetPointState()) {
        const bool isFirst = control.GetState() == CatchPointStoryControlC::CPS_FirstOffsetPoint;
        VERIFY(AddPage(new OffsetPointControllerC(nextLines, isFirst), StringC(TEXTS, TT_OFFSET_POINT_TOK)));
        // Pages count from 0, and the catch point was added first, so 1 is the peg's page. The
        // newest point is thus in view.
        SetActivePage(1);
    }
    SetKey(F1, StringC(0, HT_Continue));
    // Two pegs are the limit, so after the second one no key offers another.
    if (control.GetState() != CatchPointStoryControlC::CPS_SecondOffsetPoint) {
        SetKey(F2, StringC(TEXTS, K_OFFSET_POINT_TOK));
    }
    SetTitle(StringC(TEXTS, T_CATCH_POINT_STORY_TOK));
}

void CatchPointStoryTabbledControllerC::OnF1Pressed()
{
    VERIFY(Close(EC_KEY_CONT));
}

void CatchPointStoryTabbledControllerC::OnF2Pressed()
{
    using C = CatchPointStoryControlC;
    // Each press leads from the catch point to the first peg and from there to the second; from
    // the second it goes back to the catch point. The state moves on only after the preparation
    // has succeeded. If that fails, the dialog stays open with its state unchanged.
    if (m_control.GetState() == C::CPS_SecondOffsetPoint) {
        m_control.Reset();
    } else if (m_control.PrepareOffsetStakeout()) {
        m_control.SetState(m_control.GetState() == C::CPS_CatchPoint ? C::CPS_FirstOffsetPoint
                                                                     : C::CPS_SecondOffsetPoint);
    } else {
        return;
    }
    VERIFY(Close(C::CMD_ID_STAKE_CATCH_POINT_OFFSET));
}

}  // namespace WP
