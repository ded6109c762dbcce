/*
 * Builds the info page of the measuring dialog from the lines the user has configured.
 * BuildDisplay clears the page and adds the lines of a second road line, then the configured ones,
 * then those of a second terrain model, and numbers the controls upwards from 1. The terrain lines
 * come last, with ids after m_nLastCtrlId, so that they can be added and removed without building
 * the rest anew. Changes of the configuration arrive through an observer that is attached while
 * the page is active.
 */
#include "ABL_CreateCtrl.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "CPI_ConfigSetArchive.h"
#include "GUI_ComboLineCtrl.h"
#include "WP_Config.h"
#include "WP_ConfigContainer.h"
#include "WP_CreateComboLine.h"
#include "WP_InfoPageConfig.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadMeasDialogs.h"
#include "WP_SetoutModel.h"
#include "WP_SetoutType.h"
#include "WP_StoInfoLines.h"

#include <algorithm>

namespace WP {

namespace {

// The code for switching the second terrain model. Its parameter says whether the lines are to
// come or go.
constexpr int IP_SecondDtm = 5024;

using SecondDtmLinesT = std::array<int, InfoPageConfigC::LINE_COUNT>;

/// What the user wants to see of the second terrain model.
SecondDtmLinesT LoadSecondDtmLines()
{
    constexpr int archiveId = 507;

    CPI::ConfigSetArchiveC archive(ODM::DbApplicationC::AT_Wendpath, archiveId);
    SecondDtmLinesT lines{};
    // The order counts: the version is checked only after loading, and values are read only if it
    // fits. Reading stops at the first failure, which can leave the array half filled, so it is
    // used only when every read succeeded.
    const bool isStored = archive.Load() && IsConfigArchiveVersionValid(archive) &&
                          std::ranges::all_of(lines, [&archive](int& line) { return archive.Read(line); });
    return isStored ? lines : SecondDtmLinesT{23, 22, 21};
}

/// How far the point is from the design. The way to a stake in plan stands beside the map, in large.
bool IsAnswer(int item)
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const SetoutModelC* const model = configs.GetActiveSetoutModel();
    // With a terrain model active, the height to it replaces the height to the string line or the
    // layer as the answer.
    const bool isOnTerrain = model != nullptr && model->GetDtmActive();
    switch (configs.GetActiveSetoutType()) {
        case SO_CheckStringline:
            // A string line has two answers, one across and one in height. The other types have
            // one.
            return item == MVI_StlActHosPntRef || item == (isOnTerrain ? MVI_DelVosPntStk : MVI_StlActVosPntRef);
        case SO_CheckLayer:
            return item == (isOnTerrain ? MVI_DelVosPntStk : MVI_ActVosPntLay);
        default:
            return item == MVI_DelVosPntStk;
    }
}

int GetHelpId()
{
    const ConfigI* const config = ConfigContainerC::Instance()->GetActiveConfig();
    if (!VERIFY(config != nullptr)) {
        return 0;
    }
    switch (config->GetApplicationId()) {
        case ODM::DbApplicationC::AT_Wendpath:
            return 503;
        case ODM::DbApplicationC::AT_Tunneling:
            return 527;
        case RAIL_APPLICATION:
            return 517;
        default:
            return 0;
    }
}

}  // namespace

// Gathers controls added one after the other and groups them from first to last on Close. It can
// be used again afterwards, and closing it empty does nothing, so two separators in a row do no
// harm.
class RoadInfoMeasDialogC::BlockC {
public:
    explicit BlockC(DialogC& page) : m_page(page) {}

    void Add(GUI::CtrlC* ctrl)
    {
        // The first control stays until Close, while the last one moves along with each call.
        m_pFirst = m_pFirst == nullptr ? ctrl : m_pFirst;
        m_pLast = ctrl;
    }
    void Close()
    {
        if (m_pFirst != nullptr) {
            VERIFY(m_page.Group(m_pFirst, m_pLast));
        }
        m_pFirst = m_pLast = nullptr;
    }

private:
    DialogC& m_page;
    GUI::CtrlC* m_pFirst = nullptr;
    GUI::CtrlC* m_pLast = nullptr;
};

RoadInfoMeasDialogC::RoadInfoMeasDialogC()
    : BaseMeasDialogC(DLG_Info, GetHelpId()),
      m_infoPageObserver(methodToParam(&RoadInfoMeasDialogC::OnInfoPageConfigChanged), this)
{
}

void RoadInfoMeasDialogC::OnDialogActivated()
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    if (InfoPageConfigC* const page = configs.GetActiveInfoPageConfig()) {
        m_infoPageObserver.Attach(page->GetSubject());
    }
    // The page is built before the base class is activated. The notification at the end then lets
    // the new lines fetch their values, which they would otherwise get only with the next change.
    VERIFY(BuildDisplay());
    BaseMeasDialogC::OnDialogActivated();
    if (SetoutModelC* const model = configs.GetActiveSetoutModel(); VERIFY(model != nullptr)) {
        model->GetSubject()->Notify(SetoutModelC::SM_AllChanged, 0);
    }
}

void RoadInfoMeasDialogC::OnDialogClosed(int exitCode)
{
    // The counterpart of attaching in OnDialogActivated: a closed page no longer rebuilds itself.
    m_infoPageObserver.Detach();
    BaseMeasDialogC::OnDialogClosed(exitCode);
}

void RoadInfoMeasDialogC::OnInfoPageConfigChanged(int code, int isOn)
{
    // Switching the terrain model touches its own lines only, whereas a stored configuration can
    // change any line and needs the full build.
    if (code == IP_SecondDtm) {
        VERIFY(isOn != 0 ? AddSecondDtm() : RemoveSecondDtm());
    } else if (code == InfoPageConfigC::IP_Stored) {
        VERIFY(BuildDisplay());
    }
}

bool RoadInfoMeasDialogC::BuildDisplay()
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const SetoutModelC* const model = configs.GetActiveSetoutModel();
    if (!VERIFY(GetModel() != nullptr) || !VERIFY(model != nullptr)) {
        return false;
    }
    RemoveAllCtrls();
    // Ids and flag have to be reset along with the controls. With the flag still set, AddSecondDtm
    // would return at once and the terrain lines would be missing.
    m_nLastCtrlId = 0;
    m_bSecondDtm = false;
    AddSecondLineCtrls();
    const InfoPageConfigC* const page = configs.GetActiveInfoPageConfig();
    if (!VERIFY(page != nullptr)) {
        return false;
    }
    BlockC block(*this);
    // The last used index is itself in use, hence the comparison with <=.
    for (unsigned short i = 0; i <= page->GetLastUsedIndex(); ++i) {
        int lineId = 0;
        unsigned applicationId = 0;
        VERIFY(page->GetInfoLineId(i, lineId, applicationId));
        AddInfoLine(lineId, applicationId, block);
    }
    // Ends the last group, which has no separator after it to do so.
    block.Close();
    if (model->Get2ndDtmActive()) {
        VERIFY(AddSecondDtm());
    }
    return true;
}

void RoadInfoMeasDialogC::AddSecondLineCtrls()
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const ObjectWizardModelC* const wizard = configs.GetActiveObjectWizardModel();
    // Checking against a terrain model shows no second line, whatever the wizard has set.
    if (!VERIFY(wizard != nullptr) || configs.GetActiveSetoutType() == SO_CheckDtm ||
        !wizard->IsCalcProjToSecondLine()) {
        return;
    }
    BlockC block(*this);
    for (const int item : {MVI_Nam2ndLine, MVI_ActSta2ndLine, MVI_ActHosPnt2ndLine, MVI_ActVosPnt2ndLine}) {
        GUI::ComboLineCtrlC* const line = CreateComboLine(item);
        if (AddCtrl(line, ++m_nLastCtrlId)) {
            block.Add(line);
        }
    }
    block.Close();
}

GUI::BaseCtrlC* RoadInfoMeasDialogC::CreateCtrl(int id)
{
    return CreateInfoLine(id, ODM::DbApplicationC::AT_Wendpath);
}

GUI::BaseCtrlC* RoadInfoMeasDialogC::CreateInfoLine(int lineId, unsigned applicationId) const
{
    // Until there is a value with a sign.
    switch (lineId) {
        case MVI_StkOutGoInOut:
            return new StoInfoGoInOutC(HT_WayAhead, lineId);
        case MVI_StkOutGoLftRgt:
            return new StoInfoGoLftRgtC(HT_GoRight, lineId);
        case MVI_StkOutGoDist:
            return new StoInfoGoDistC(HT_DistanceToGo, lineId);
        case MVI_StkOutTurnLftRgt:
            return new StoInfoTurnLftRgtC(HT_TurnRight, lineId);
        default:
            break;
    }
    GUI::BaseCtrlC* const line = CreateComboLine(lineId);
    // Only lines with application id 0 may fall back to a survey control. For another application
    // a line that can't be created stays null, and AddInfoLine deals with that.
    return line != nullptr || applicationId != 0 ? line : CreateSurveyCtrl(lineId);
}

void RoadInfoMeasDialogC::AddInfoLine(int lineId, unsigned applicationId, BlockC& block)
{
    // A separator makes no control; it ends the group, and the next line begins a new one.
    if (lineId == ABL::SMC_TYP_Separator) {
        block.Close();
        return;
    }
    // An unused line leaves the group open, so the lines before and after it end up in the same
    // one.
    if (lineId == ABL::SMC_TYP_UnusedLine) {
        return;
    }
    GUI::BaseCtrlC* const line = CreateInfoLine(lineId, applicationId);
    if (line == nullptr) {  // of the other instrument
        API::Log(nullptr, 6, "Create comboLine: Id: %d failed", lineId);
        return;
    }
    line->SetAnswer(IsAnswer(lineId));
    // The number moves on only when the line was added: after id 4 the next one tries 5, and if
    // that fails, the following line tries 5 again.
    if (AddCtrl(line, m_nLastCtrlId + 1)) {
        ++m_nLastCtrlId;
        block.Add(line);
    }
    // Guidance comes with measurements only: what the last one gave is to be seen at once.
    if (auto* const guidance = dynamic_cast<StoInfoComboLineC*>(line)) {
        guidance->RefreshControl();
    }
}

bool RoadInfoMeasDialogC::AddSecondDtm()
{
    constexpr int firstLine = 21;
    constexpr int lastLine = 25;
    // Turns a stored line number into a model item. 21 becomes MVI_Nam2ndDtm and 23 the item two
    // after it, so the defaults 23, 22, 21 show these items in reverse order.
    constexpr int toItem = MVI_Nam2ndDtm - firstLine;

    // Sets the flag and tests its former value in one step, so a second call adds no duplicates
    // and still reports success.
    if (std::exchange(m_bSecondDtm, true)) {
        return true;
    }
    BlockC block(*this);
    // Counts in a copy, so m_nLastCtrlId keeps marking the last ordinary line. If that is 7, the
    // terrain lines get 8, 9 and 10, and RemoveSecondDtm knows to begin at 8.
    int id = m_nLastCtrlId;
    for (const int line : LoadSecondDtmLines()) {
        if (line == ABL::SMC_TYP_Separator) {
            block.Close();
        } else if (line >= firstLine && line <= lastLine) {
            GUI::ComboLineCtrlC* const ctrl = CreateComboLine(line + toItem);
            if (AddCtrl(ctrl, ++id)) {
                block.Add(ctrl);
            }
        }
    }
    block.Close();
    return true;
}

bool RoadInfoMeasDialogC::RemoveSecondDtm()
{
    // Goes up from the first id after the ordinary lines and ends at the first one without a combo
    // line: with 8 to 10 in use, it stops at 11. The ids therefore have to follow each other
    // without a gap.
    for (int id = m_nLastCtrlId + 1; GUI::ComboLineCtrlC* const line = GetComboLineCtrl(id); ++id) {
        VERIFY(RemoveCtrl(line));
        // Deleted only after it was taken out of the dialog. The loop goes on by id and doesn't
        // need the line any more.
        delete line;
    }
    m_bSecondDtm = false;
    return true;
}

}  // namespace WP
