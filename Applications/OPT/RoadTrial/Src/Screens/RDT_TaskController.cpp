/*
 * Lets the user choose, edit, store and delete the tasks of a setout, and opens the stake screen
 * for the sensor that is active. The controller makes the setout type active first, because both
 * the shared task model and the rows of the dialog depend on it. Layer and lines go into the model
 * as soon as they are chosen, the other entries when F1 calls TakeTask. After that the task is
 * stored and the stake screen opened, and a switch of the instrument closes that screen and opens
 * the other one with the data of the next point.
 */
#include "RDT_TaskController.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_SurveyModel.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_TextCtrl.h"
#include "RDT_StakeController.h"
#include "RDT_TaskModel.h"
#include "RDT_Texts.h"
#include "WP_Config.h"
#include "WP_ConfigContainer.h"
#include "WP_PanelInfo.h"
#include "WP_ScaleFactor.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutMethodContainer.h"
#include "WP_SetoutType.h"

namespace RDT {

using namespace WP;

namespace {

constexpr int DLG_Task = 1;
constexpr int CTL_StakeGps = 1;
constexpr int CTL_StakeOpt = 2;
// The id of the first entry in the task box, and also what the model gives as the current id while
// a task has no record yet.
constexpr int NEW_TASK = 0;
// The id of the "none" entries. Terrains are numbered from 1 so that they can't collide with it.
constexpr int NONE = 0;

int GetSetoutType()
{
    return ConfigContainerC::Instance()->GetActiveSetoutType();
}

bool IsLineType(int setoutType)
{
    return setoutType == SO_StakeStringline || setoutType == SO_CheckStringline;
}

// The cast is to a reference, so it throws when the active model is of another kind. The setout
// method has to be active before this is called.
TaskModelC& GetTask()
{
    return dynamic_cast<TaskModelC&>(*ConfigContainerC::Instance()->GetActiveObjectWizardModel());
}

// No line becomes an identity made by default, which is how the second line is taken back.
ElementIdentityC MakeIdentity(int lineId)
{
    return lineId == NONE ? ElementIdentityC() : ElementIdentityC(static_cast<unsigned>(lineId), SD_RoadJob, nullptr);
}

}  // namespace

// Which rows exist depends on the active setout type. The other methods don't look at the type
// again but ask whether GetCtrl finds the row. A slope, for example, has TD_Line as its hinge and
// TD_Slope, but no TD_SecondLine.
TaskDialogC::TaskDialogC(TaskModelC& task) : m_task(task)
{
    constexpr int defineTask = 32;
    const int type = GetSetoutType();
    SetTitle(GetDialogTitleStr(defineTask));
    AddLine(TD_Task, P_RDT_TASK, GUI::IC_ComboBox);
    AddLine(TD_Name, P_RDT_NAME, GUI::IC_String);
    AddLine(TD_Layer, P_RDT_LAYER, GUI::IC_ComboBox);
    if (IsLineType(type) || type == SO_StakeSlope) {
        AddLine(TD_Line, type == SO_StakeSlope ? P_RDT_HINGE : P_RDT_LINE, GUI::IC_ComboBox);
    }
    if (IsLineType(type)) {
        AddLine(TD_SecondLine, P_RDT_SECOND_LINE, GUI::IC_ComboBox);
    }
    if (type == SO_StakeSlope) {
        constexpr double steepest = 0.01;
        constexpr double flattest = 1000.0;
        AddLine(TD_Slope, P_RDT_SLOPE, GUI::IC_Float)->GetValueInputCtrl()->SetRangeStd(steepest, flattest);
    }
    AddLine(TD_ShiftRight, P_RDT_SHIFT_RIGHT, GUI::IC_Distance);
    AddLine(TD_ShiftUp, P_RDT_SHIFT_UP, GUI::IC_Distance);
    if (TaskModelC::TakesHeightsOfTerrain()) {
        AddLine(TD_Terrain, P_RDT_TERRAIN, GUI::IC_ComboBox);
    }
    AddLine(TD_SecondTerrain, P_RDT_SECOND_TERRAIN, GUI::IC_ComboBox);
    VERIFY(AddCtrl(new GUI::TextCtrlC, TD_Design));
    Group(TD_Terrain, TD_SecondTerrain);
    Group(TD_Task, TD_Name);
    Group(TD_ShiftRight, TD_ShiftUp);
    // Comes last, because it fills the rows that were added above.
    ShowTasks();
}

// Gives the row back so that the caller can go on with it, as the slope does to set its range.
GUI::ComboLineCtrlC* TaskDialogC::AddLine(CtrlT id, int token, int kind)
{
    auto* const line = new GUI::ComboLineCtrlC(id, StringC(APP_ID, token), kind);
    VERIFY(AddCtrl(line));
    return line;
}

// The row must exist. For one that depends on the setout type, ask GetCtrl first.
GUI::ComboLineCtrlC& TaskDialogC::GetLine(CtrlT id) const
{
    return dynamic_cast<GUI::ComboLineCtrlC&>(*GetCtrl(id));
}

GUI::ComboBoxCtrlC& TaskDialogC::GetBox(CtrlT id) const
{
    return *GetLine(id).GetComboBoxInputCtrl();
}

int TaskDialogC::GetTaskId() const
{
    return GetBox(TD_Task).GetSelectedId();
}

// Builds the task box anew and then shows the current task. The ids are the record ids, so a task
// without a record, with id 0, selects the entry for a new task.
void TaskDialogC::ShowTasks()
{
    GUI::ComboBoxCtrlC& box = GetBox(TD_Task);
    box.Clear();
    box.AddItem(StringC(APP_ID, V_RDT_NEW_TASK), NEW_TASK);
    for (unsigned short i = 0; i < m_task.GetTaskCount(); ++i) {
        const TaskItemC* const item = m_task.GetTask(i, SO_LastUsed);
        box.AddItem(item->GetName(), static_cast<int>(item->GetRecordId()));
    }
    box.SetSelectedId(static_cast<int>(m_task.GetCurrentTaskId()));
    ShowTask();
}

// Fills the rows from the model. The layer box must be ready before ShowLines, which reads the
// chosen layer from there.
void TaskDialogC::ShowTask()
{
    GetLine(TD_Name).SetText(m_task.GetCurrentTaskId() == NEW_TASK ? m_task.GetDefaultTaskName()
                                                                   : m_task.GetTaskName());
    GUI::ComboBoxCtrlC& layers = GetBox(TD_Layer);
    layers.Clear();
    StringC name;
    // The loop ends at the first index without a name. The index is also the id in the box, and is
    // the number SetSelectedLayer gets.
    for (unsigned i = 0; m_task.GetLayerName(name, i); ++i) {
        layers.AddItem(name, static_cast<int>(i));
    }
    layers.SetSelectedId(static_cast<int>(m_task.GetSelectedLayerIndex()));
    ShowLines();
    GetLine(TD_ShiftRight).SetValue(m_task.GetShift(true));
    GetLine(TD_ShiftUp).SetValue(m_task.GetShift(false));
    if (GetCtrl(TD_Slope) != nullptr) {
        GetLine(TD_Slope).SetValue(m_task.GetSlope());
    }
    if (GetCtrl(TD_Terrain) != nullptr) {
        ShowTerrain(TD_Terrain, V_RDT_DESIGN, m_task.GetTerrain());
    }
    ShowTerrain(TD_SecondTerrain, V_RDT_NONE, m_task.GetSecondTerrain());
    ShowDesign();
}

/// Each job has a road job of its own. The scale factor was typed for one of them, and counts in all.
void TaskDialogC::ShowDesign()
{
    using JobsT = ABL::AppSystemInfoC;
    constexpr int decimals = 6;
    StringC text = GUI::FormatText(APP_ID, L_RDT_ROAD_JOB, JobsT::Instance()->GetJobName(JobsT::JM_RoadJob));
    // A factor of exactly 1 changes nothing, so it isn't mentioned.
    if (const double factor = GetRoadScaleFactor().GetDbl(); factor != 1.0) {
        text += " " + GUI::FormatText(APP_ID, L_RDT_SCALE_FACTOR, GUI::FormatNumber(factor, decimals));
    }
    dynamic_cast<GUI::TextCtrlC&>(*GetCtrl(TD_Design)).SetText(text);
}

// The entry ids are the terrain index plus one: the first terrain has 1, the third 3, and 0 stays
// free for the entry without a terrain.
void TaskDialogC::ShowTerrain(CtrlT id, int noneToken, const StringC& selected)
{
    GUI::ComboBoxCtrlC& box = GetBox(id);
    box.Clear();
    box.AddItem(StringC(APP_ID, noneToken), NONE);
    StringC name;
    for (unsigned i = 0; m_task.GetDTMName(name, i); ++i) {
        box.AddItem(name, static_cast<int>(i) + 1);
    }
    // A name that isn't in the list leaves the box empty, and TakeTask then refuses the task.
    // Otherwise it would go on without the terrain and nobody would notice.
    if (!selected.IsEmpty() && !box.SetSelectedStr(selected)) {
        box.ShowNothing();  // the terrain job is another one now
    }
    // Hidden when there is nothing to choose and nothing was chosen. A terrain that is missing
    // keeps the row visible, so that the user can pick another one or none.
    GetLine(id).Show(m_task.GetDTMCount() > 0 || !selected.IsEmpty());
}

// This also changes the task: the layer in the box goes into the model first, and the lines are
// then read from the layer that the model returns.
void TaskDialogC::ShowLines()
{
    m_task.SetSelectedLayer(static_cast<unsigned>(GetBox(TD_Layer).GetSelectedId()));
    const auto layer = m_task.GetSelectedLayer();
    if (layer.IsNull() || GetCtrl(TD_Line) == nullptr) {
        return;
    }
    const bool isSlope = GetCtrl(TD_Slope) != nullptr;
    for (const CtrlT id : {TD_Line, TD_SecondLine}) {
        if (GetCtrl(id) == nullptr) {
            continue;
        }
        GUI::ComboBoxCtrlC& box = GetBox(id);
        box.Clear();
        // The second line can be left out, the first can't, so this box alone gets an entry for
        // none.
        if (id == TD_SecondLine) {
            box.AddItem(StringC(APP_ID, V_RDT_NONE), NONE);
        }
        for (unsigned i = 0; i < layer->GetStringlineCount(); ++i) {
            const auto line = layer->GetStringline(i);
            box.AddItem(line->GetName(), static_cast<int>(line->GetUniqueId()));
        }
    }
    GUI::ComboBoxCtrlC& lines = GetBox(TD_Line);
    const ElementIdentityC chosen = m_task.GetSelectedLineId(isSlope ? LINE_LftSlope : LINE_Mid);
    // A stored task whose line isn't valid in the road job gets an empty box, so the user has to
    // choose. A new task goes on to the default below.
    if (m_task.GetCurrentTaskId() != NEW_TASK && !chosen.IsValid(SD_RoadJob)) {
        // Fails when the line isn't among those of this layer, as after a change of layer. Then a
        // slope takes the last line of the list, with five lines the one at index 4, and a
        // stringline setout takes the centreline.
        lines.ShowNothing();  // it was one of another job
    } else if (!lines.SetSelectedId(static_cast<int>(chosen.GetUniqueId()))) {
        // A slope begins at the edge.
        lines.SetSelectedId(isSlope ? lines.GetItemId(lines.GetItemCount() - 1)
                                    : static_cast<int>(layer->GetCentrelineId()));
    }
    if (GetCtrl(TD_SecondLine) != nullptr && m_task.IsCalcProjToSecondLine()) {
        GetBox(TD_SecondLine).SetSelectedId(static_cast<int>(m_task.GetSelectedLineId(LINE_2nd).GetUniqueId()));
    }
}

// Brings the chosen lines into the model. An empty first box leaves the line of the model as it
// is.
void TaskDialogC::TakeLines()
{
    if (GetCtrl(TD_Line) != nullptr && !GetBox(TD_Line).IsEmpty()) {
        const ElementIdentityC line = MakeIdentity(GetBox(TD_Line).GetSelectedId());
        if (GetCtrl(TD_Slope) != nullptr) {
            // The same line serves as hinge on both sides. ShowLines reads the left one back, so
            // the two must stay equal.
            VERIFY(m_task.SetSelectedLine(line, LINE_LftSlope) && m_task.SetSelectedLine(line, LINE_RgtSlope));
        } else {
            VERIFY(m_task.SetSelectedLine(line, LINE_Mid));
        }
    }
    if (GetCtrl(TD_SecondLine) != nullptr) {
        const int second = GetBox(TD_SecondLine).GetSelectedId();
        VERIFY(m_task.SetSelectedLine(MakeIdentity(second), LINE_2nd));
        // The identity and the switch have to go together, because ShowLines selects the second
        // line only while the switch is on.
        m_task.SetCalcProjToSecondLine(second != NONE);
    }
}

// All checks come before the first change, so a refusal here leaves name, slope, shifts and
// terrains of the task as they were.
bool TaskDialogC::TakeTask()
{
    const StringC name = GetLine(TD_Name).GetStringInputCtrl()->GetString();
    if (name.IsEmpty()) {
        GUI::ShowInfoText(StringC(APP_ID, M_RDT_NAME_MISSING));
        return false;
    }
    // A task that keeps its name would collide with its own record. If "A" is loaded, "A" passes
    // without a look at the list, while "B" is looked up.
    const bool isNewName = m_task.GetCurrentTaskId() == NEW_TASK || name != m_task.GetTaskName();
    if (isNewName && m_task.IsTaskNameExists(name)) {
        GUI::ShowInfoText(StringC(APP_ID, M_RDT_NAME_TAKEN));
        return false;
    }
    if (GetCtrl(TD_Line) != nullptr && GetBox(TD_Line).IsEmpty()) {
        GUI::ShowInfoText(StringC(APP_ID, M_RDT_LINE_MISSING));
        return false;
    }
    if (GetCtrl(TD_Slope) != nullptr && GetLine(TD_Slope).IsEmpty()) {
        GUI::ShowInfoText(StringC(APP_ID, M_RDT_SLOPE_MISSING));
        return false;
    }
    for (const CtrlT id : {TD_Terrain, TD_SecondTerrain}) {
        if (GetCtrl(id) != nullptr && GetBox(id).IsEmpty()) {
            // The box is empty, so the name for the message comes from the model, which still has
            // the missing terrain.
            const StringC terrain = id == TD_Terrain ? m_task.GetTerrain() : m_task.GetSecondTerrain();
            GUI::ShowInfoText(GUI::FormatText(APP_ID, M_RDT_TERRAIN_MISSING, terrain));
            return false;
        }
    }
    m_task.SetTaskName(name);
    TakeLines();
    if (GetCtrl(TD_Slope) != nullptr) {
        m_task.SetSlope(GetLine(TD_Slope).GetValueInputCtrl()->GetValueStd());
    }
    // An empty shift counts as zero. The slope has no such default, which is why it is checked
    // above.
    const auto getShift = [this](CtrlT id) {
        return GetLine(id).IsEmpty() ? 0.0 : GetLine(id).GetValueInputCtrl()->GetValueStd();
    };
    m_task.SetShift(true, getShift(TD_ShiftRight));
    m_task.SetShift(false, getShift(TD_ShiftUp));
    // The model knows terrains by name, so the id serves just to tell whether one was chosen. None
    // becomes an empty name.
    const auto getName = [this](CtrlT id) {
        return GetBox(id).GetSelectedId() == NONE ? StringC() : GetBox(id).GetSelectedStr();
    };
    if (GetCtrl(TD_Terrain) != nullptr) {
        m_task.UseTerrain(getName(TD_Terrain));
    }
    m_task.UseSecondTerrain(getName(TD_SecondTerrain));
    return true;
}

namespace {

/// The lines that the user chooses for this kind of setout. In another layer a slope finds its own.
std::unique_ptr<SelectElementModelC> MakeElements(int setoutType)
{
    using KindsT = std::initializer_list<SelectElementKindT>;
    if (IsLineType(setoutType)) {
        return std::make_unique<SelectElementModelC>(KindsT{SEK_Stringline, SEK_SecondLine});
    }
    return std::make_unique<SelectElementModelC>(KindsT{});
}

}  // namespace

// The reference is bound before the body runs, so everything that decides which model is active
// happens in the initializer: stake or check, then the method, then its Init.
TaskControllerC::TaskControllerC(int setoutType)
    : m_task([setoutType]() -> TaskModelC& {
          ConfigContainerC& configs = *ConfigContainerC::Instance();
          configs.SetCheckSetoutActive(IsCheckType(setoutType));
          VERIFY(configs.GetActiveConfig()->GetSetoutMethodContainer()->SetActiveSetoutMethod(setoutType));
          configs.GetActiveSetoutMethod()->Init();
          return GetTask();
      }())
{
    m_pElements = MakeElements(setoutType);
    // Begins with a new task, which stays when none is stored. Otherwise the one that was used
    // last takes its place.
    VERIFY(m_task.Start());
    m_task.SetSelectElementModel(m_pElements.get());
    m_task.LoadAllTasks(true);
    if (const TaskItemC* const last = m_task.GetTask(0, SO_LastUsed)) {
        m_task.LoadTask(last->GetRecordId());
        // The element model is handed over again after each successful Start or LoadTask in this
        // class, so that the current task has it in any case.
        m_task.SetSelectElementModel(m_pElements.get());
    }
    m_surveySelector.SetIds(CTL_StakeGps, CTL_StakeOpt);
    // The dialog reads the task in its constructor, so this must come after the loading.
    VERIFY(AddDialog(DLG_Task, new TaskDialogC(m_task), true));
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(F4, StringC(0, HT_Delete));
}

// The task model isn't owned here, but the element model is. Without this the task would keep a
// pointer to an object that goes away with the controller.
TaskControllerC::~TaskControllerC()
{
    m_task.SetSelectElementModel(nullptr);
}

// The cast holds because the constructor puts a TaskDialogC under this id.
TaskDialogC& TaskControllerC::GetPage() const
{
    return static_cast<TaskDialogC&>(*GetDialog(DLG_Task));
}

/// A new task can't be deleted yet.
void TaskControllerC::UpdateKeys()
{
    ShowKey(F4, m_task.GetCurrentTaskId() != NEW_TASK);
    RefreshKeys();
}

void TaskControllerC::OnControllerActivated()
{
    // F1 may have stored a new task or another name before the stake screen opened, so the list is
    // read again. The first time the constructor has done it.
    if (IsReturning()) {
        m_task.LoadAllTasks(true);
        GetPage().ShowTasks();
    }
    UpdateKeys();
    ControllerC::OnControllerActivated();
}

void TaskControllerC::OnUserEvent(int event, int ctrlId)
{
    if (event == EV_Chosen && ctrlId == TaskDialogC::TD_Task) {
        const int id = GetPage().GetTaskId();
        // The entry for a new task has no record to load, so it starts one instead.
        if (id == NEW_TASK ? m_task.Start() : m_task.LoadTask(static_cast<unsigned>(id))) {
            m_task.SetSelectElementModel(m_pElements.get());
        }
        m_task.LoadAllTasks(true);
        // ShowTask is enough here: the task box itself already shows what the user has chosen.
        GetPage().ShowTask();
        UpdateKeys();
    } else if (event == EV_Chosen && ctrlId == TaskDialogC::TD_Layer) {
        GetPage().ShowLines();
    } else if (event == EV_Chosen && (ctrlId == TaskDialogC::TD_Line || ctrlId == TaskDialogC::TD_SecondLine)) {
        GetPage().TakeLines();
    }
    ControllerC::OnUserEvent(event, ctrlId);
}

void TaskControllerC::OnF1Pressed()
{
    // Each step runs only if the one before it succeeded, and any failure keeps the user on this
    // page. The argument of StoreTask is true for a task that already has a record.
    if (!GetPage().TakeTask() || !m_task.StoreTask(m_task.GetCurrentTaskId() != NEW_TASK) ||
        !m_task.StoreSetoutData()) {
        return;
    }
    // An empty model, since there is no former screen to go on from.
    OpenStake(ABL::SurveyModelC());
}

void TaskControllerC::OpenStake(const ABL::SurveyModelC& former)
{
    // Asked at each opening, so after a switch it is the new sensor that decides.
    const bool isGps = IsGpsSensorActive();
    std::unique_ptr<StakeControllerC> stake;
    if (isGps) {
        stake = std::make_unique<SatStakeControllerC>();
    } else {
        stake = std::make_unique<OptStakeControllerC>();
    }
    // Must come before Open, which takes the screen over and leaves the pointer empty.
    stake->GetSurveyModel()->GoOnFrom(former);
    Open(isGps ? CTL_StakeGps : CTL_StakeOpt, std::move(stake));
}

/// The other instrument goes on with the task, and with what was typed for the next point. Its screen begins anew.
void TaskControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    // The switch and the data of the next point are read before the base class deals with the
    // closing, since the closed screen can't be relied on after that. The cast holds because
    // OpenStake opens all the screens of this controller.
    const bool isSwitched = m_surveySelector.IsMeasSysSwitched();
    ABL::SurveyModelC former;
    if (isSwitched) {
        former.GoOnFrom(*static_cast<const StakeControllerC*>(GetController(id))->GetSurveyModel());
    }
    ControllerC::OnActiveControllerClosed(id, exitCode);
    if (isSwitched) {
        OpenStake(former);
    }
}

void TaskControllerC::OnF4Pressed()
{
    const unsigned id = m_task.GetCurrentTaskId();
    // A new task ends here without a question, as it has no record to delete.
    if (id == NEW_TASK || !GUI::Ask(0, GUI::FormatText(APP_ID, M_RDT_DELETE, m_task.GetTaskName()))) {
        return;
    }
    m_task.DeleteTask(id);
    // The deleted task must not stay the current one, so a new one begins before the list is shown
    // again.
    m_task.Start();
    m_task.SetSelectElementModel(m_pElements.get());
    m_task.LoadAllTasks(true);
    GetPage().ShowTasks();
    UpdateKeys();
}

}  // namespace RDT
