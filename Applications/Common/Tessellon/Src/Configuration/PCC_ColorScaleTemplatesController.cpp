/*
 * Lets the user pick, edit, delete, import and export colour scale templates, with a preview
 * beside the controls. The scale in use is m_ColorScale, which must be set before the screen is
 * activated; picking a template replaces it. Editing works on a clone while m_savedScale keeps the
 * original, and ends by storing the clone or putting the original back. A band of one colour needs
 * an extra stop at its lower end, which the stop list hides, so the stop methods keep that hidden
 * stop in step with the visible one. After a change they normalize the stops, refill the list and
 * then update the controls, in that order.
 */
#include "PCC_ColorScaleTemplatesController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GUIEx_FileComboModel.h"
#include "GUI_Application.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_Format.h"
#include "GUI_Layout.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "IO_File.h"
#include "IO_IOException.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "PCC_ColorScaleCtrl.h"
#include "PCC_ProjectionData.h"
#include "PCC_ToDeviceController.h"
#include "PCC_Tokens.h"
#include "PCC_VectorPointCloud.h"

#include <boost/property_tree/exceptions.hpp>

namespace PCC {

namespace {

constexpr Color BLACK{0, 0, 0};
// Limit for entering the lowest and highest stop, on either side of zero. A stop already beyond it
// widens the range.
constexpr double LARGEST_VALUE = 100.0;
/// Between the two stops of a hard change of colour.
constexpr double HARD_CHANGE = 1e-6;

/// Empty when the device has been taken out.
StringC GetTemplatesPath(ABL::AppSystemInfoC::eDevicesT device)
{
    const StringC folder = IO::Utils::ComposePath(device, IO::F_Data);
    return folder.IsEmpty() ? StringC() : IO::Path::Combine(folder, ColorScaleTemplatesFile);
}

StringC GetDeviceName(ABL::AppSystemInfoC::eDevicesT device)
{
    switch (device) {
        case ABL::AppSystemInfoC::eSDCard:
            return StringC(0, HT_InTextSdCard);
        case ABL::AppSystemInfoC::eUSBStick:
            return StringC(0, HT_UsbStick);
        default:
            return StringC(0, HT_InTextInternalMemory);
    }
}

}  // namespace

ColorScaleTemplatesController::ColorScaleTemplatesController()
{
    // The dialog starts empty; CreateDialog lays it out once the application is known.
    VERIFY(AddDialog(DLG_Dialog, new GUI::StandardDialogC, true));
}

bool ColorScaleTemplatesController::CanRun(WhereToRunFlagT where)
{
    return (where & WTR_TabbedDialog) != 0;
}

void ColorScaleTemplatesController::OnInitController()
{
    if (!VERIFY(GetApplication() != nullptr && GetApplication()->GetApplicationId() != 0)) {
        return;
    }
    // The id comes first because loading the templates and creating the preview use it. The
    // controls must exist before FillTemplates puts items into them.
    m_appId = GetApplication()->GetApplicationId();
    SetTitle(StringC(AT_AppId, T_PCC_CFG_COLOR_SCALE_TEMPLATE_LOAD_TOK));
    m_UserTemplates = LoadUserTemplates(m_appId);
    CreateDialog();
    FillTemplates();
    ControllerC::OnInitController();
}

void ColorScaleTemplatesController::CreateDialog()
{
    const auto makeLine = [](CtrlT id, int label, int kind, bool show) {
        auto* line = new GUI::ComboLineCtrlC(id, StringC(AT_AppId, label), kind);
        line->Show(show);
        return line;
    };
    // The template list and the name field carry the same label, as they take turns: one is shown
    // for choosing, the other while editing.
    m_uxTemplates = makeLine(CI_Templates, P_PCC_CFG_SELECT_TEMPLATE_TOK, GUI::IC_ComboBox, true);
    m_uxName = makeLine(CI_Name, P_PCC_CFG_SELECT_TEMPLATE_TOK, GUI::IC_String, false);
    m_uxName->GetStringInputCtrl()->SetAllowedCharsDef(GUI::AC_PointId);
    m_uxName->GetStringInputCtrl()->SetCharsCountMax(32);
    m_uxStopId = makeLine(CI_StopId, P_PCC_CFG_COLOR_SCALE_STEP_TOK, GUI::IC_ComboBox, false);
    m_uxStopDistance = makeLine(CI_StopDistance, P_PCC_CFG_COLOR_SCALE_DIST_TOK, GUI::IC_Distance, false);
    m_uxStopColor = makeLine(CI_StopColor, P_PCC_CFG_COLOR_SCALE_COLOR_TOK, GUI::IC_ComboBox, false);
    // Ids count from 1 in the order of STOP_COLORS. The item text is the RGB text, which
    // ChangeStopColor turns back into a colour.
    int colorId = 0;
    for (const Color& color : STOP_COLORS) {
        m_uxStopColor->GetComboBoxInputCtrl()->AddItem(StringC(ColorToRgbText(color)), ++colorId);
    }
    m_uxFixedColor = new GUI::CheckBoxCtrlC(StringC(AT_AppId, P_PCC_CFG_COLOR_FIX_TOK));
    m_uxFixedColor->SetId(CI_FixedColor);
    m_uxFixedColor->Show(false);
    m_uxColorScale = new ColorScaleCtrl(m_appId);
    m_uxColorScale->SetId(CI_ColorScale);

    auto* stop = new GUI::LayoutC(3);
    stop->Add(m_uxStopId);
    stop->Add(m_uxStopDistance);
    stop->Add(m_uxStopColor);
    stop->Add(m_uxFixedColor);
    auto* column = new GUI::LayoutC(0);
    column->Add(m_uxTemplates);
    column->Add(m_uxName);
    column->Add(stop);
    auto* layout = new GUI::LayoutC(1);
    layout->Add(column);
    layout->Add(m_uxColorScale);
    static_cast<GUI::DialogC*>(GetDialog(DLG_Dialog))->SetLayout(layout);
}

void ColorScaleTemplatesController::OnControllerActivated()
{
    if (!VERIFY(m_uxTemplates != nullptr) || !VERIFY(m_ColorScale != nullptr)) {
        return;
    }
    // Coming back in the middle of an edit leaves the working copy alone. Otherwise a scale whose
    // name is not in the list joins the user templates in memory; this step does not write the
    // file.
    if (!m_editMode) {
        if (!SelectTemplateId(m_ColorScale->m_strName) && StoreTemplate(m_ColorScale, false)) {
            FillTemplates();
            VERIFY(SelectTemplateId(m_ColorScale->m_strName));
        }
        NormalizeStops();
    }
    ShowColorScale();
    UpdateFunctionKeys();
    ControllerC::OnControllerActivated();
}

bool ColorScaleTemplatesController::ConfirmClose(bool leaving)
{
    // Leaving during an edit cancels the edit and returns false, so the screen itself stays open.
    if (!m_editMode || !leaving) {
        return ControllerC::ConfirmClose(leaving);
    }
    // The original goes back first, because ToggleEditMode sets the keys from the scale in use.
    m_ColorScale = m_savedScale;
    ToggleEditMode();
    ShowColorScale();
    return false;
}

bool ColorScaleTemplatesController::StopEditing()
{
    if (!m_editMode) {
        return true;
    }
    // An edit that changed neither the scale nor the proposed name is dropped; otherwise it is
    // stored as with F1. The result is false if storing failed, for instance for want of a name,
    // and editing then goes on.
    if (ColorScale::IsEqual(m_ColorScale, m_savedScale) &&
        m_uxName->GetStringInputCtrl()->GetString() == m_strProposedName) {
        ConfirmClose(true);  // drops it
    } else {
        OnF1Pressed();
    }
    return !m_editMode;
}

void ColorScaleTemplatesController::OnActiveControllerClosed(int id, int exitCode)
{
    if (exitCode == EC_KEY_CONT) {
        const auto* controller = dynamic_cast<ToDeviceController*>(GetController(id));
        if (!VERIFY(controller != nullptr)) {
            return;
        }
        // One controller class serves both directions, so the id tells export from import. The
        // device is read before the base class handles the closing.
        if (id == CTL_Export) {
            ExportTemplates(controller->GetDevice());
        } else {
            ImportTemplates(controller->GetDevice());
        }
    }
    ControllerC::OnActiveControllerClosed(id, exitCode);
}

void ColorScaleTemplatesController::OnUserEvent(int event, int ctrlId)
{
    if (ctrlId == CI_Templates && event == EV_Chosen) {
        TakeSelectedTemplate();
    } else if (ctrlId == CI_StopId && event == EV_Chosen) {
        UpdateStopControls();
    } else if (ctrlId == CI_StopDistance && event == EV_Entered) {
        ChangeStopValue();
    } else if (ctrlId == CI_StopColor && event == EV_Chosen) {
        ChangeStopColor();
    } else if (ctrlId == CI_FixedColor && event == EV_Ticked) {
        ChangeFixedColor();
    }
}

// Keys.

void ColorScaleTemplatesController::UpdateFunctionKeys()
{
    const auto setKey = [this](int index, bool show, int applicationId, int token) {
        SetKey(index, StringC(applicationId, token));
        ShowKey(index, show);
    };
    const int stops = m_ColorScale->StopCount();
    // F4 has two meanings. While editing it deletes a stop, and two must remain; otherwise it
    // deletes a template, which is possible for user templates but not for system ones.
    const bool canDelete = m_editMode ? stops > 2 : GetSelectedTemplateId() >= CT_FirstUserTemplate;
    setKey(F1, true, 0, HT_Continue);
    setKey(F2, m_editMode && stops < MAX_STOPS, AT_AppId, K_PCC_CFG_COLOR_SCALE_INSERT_TOK);
    setKey(F3, !m_editMode, 0, HT_Edit);
    setKey(F4, canDelete, 0, HT_Delete);
    setKey(SHIFT_F4, !m_editMode, AT_AppId, K_PCC_TEMPLATE_LOAD_TOK);
    setKey(SHIFT_F5, !m_editMode, AT_AppId, K_PCC_TEMPLATE_SAVE_TOK);
    RefreshKeys();
}

void ColorScaleTemplatesController::OnF1Pressed()
{
    if (m_editMode) {
        // When the name is invalid or storing fails, editing goes on and nothing is written. The
        // list is refilled before selecting, since the name may be new to it.
        if (m_uxName->Validate() == 0 && StoreEditedTemplate()) {
            StoreUserTemplates(m_appId, m_UserTemplates);
            FillTemplates();
            VERIFY(SelectTemplateId(m_ColorScale->m_strName));
            ToggleEditMode();
        }
    } else if (GetRunInTabbedDialog()) {
        ControllerC::OnF1Pressed();
    } else {
        Close(EC_KEY_CONT);
    }
}

void ColorScaleTemplatesController::OnF2Pressed()
{
    if (m_editMode) {
        InsertStop();
    }
}

void ColorScaleTemplatesController::OnF3Pressed()
{
    if (m_editMode) {
        return;
    }
    // The template itself stays as it is until the result is stored.
    m_savedScale = m_ColorScale;
    // For a user template m_ColorScale is the very object in the list, so editing it without a
    // clone would change the template at once.
    m_ColorScale = ColorScale::Clone(m_savedScale);
    const StringC name = m_uxTemplates->GetComboBoxInputCtrl()->GetSelectedStr();
    // A system template cannot be replaced, so its copy gets a name of its own: "Red" is proposed
    // as "~Red". The proposal is kept so that StopEditing can tell whether the user changed it.
    m_strProposedName = GetSelectedTemplateId() < CT_FirstUserTemplate ? "~" + name : name;
    m_uxName->SetText(m_strProposedName);
    ToggleEditMode();
}

void ColorScaleTemplatesController::OnF4Pressed()
{
    if (m_editMode) {
        DeleteStop();
    } else if (GetSelectedTemplateId() >= CT_FirstUserTemplate) {
        DeleteTemplate();
    }
}

void ColorScaleTemplatesController::OnF6Pressed()
{
    // Shows a histogram of seven fixed distances in the preview. The class count goes up by one
    // with each call.
    VectorPointCloud sample;
    for (const double value : {-0.021, 0.0, 0.0, 0.021, 0.021, 0.021, 0.021}) {
        sample.AddPoint({});
        sample.AddScalar(sample.GetPointCount() - 1, {ProjectionData::S_Distance, value});
    }
    const auto& stops = m_ColorScale->m_Stops;
    std::size_t last = stops.size() - 1;
    // A hard change at the very top would stretch the range by a sliver. With stops at 0, 0.02 and
    // 0.020001 the range ends at 0.02; the two lowest stops are always kept.
    while (last > 1 && stops[last].m_dValue - stops[last - 1].m_dValue <= 1e-5) {
        --last;
    }
    HistogramT histogram;
    StatisticsCalculator(stops.front().m_dValue, stops[last].m_dValue)
        .CalculateAutoHistogram(histogram, *sample.CreateScalarIterator(ProjectionData::S_Distance),
                                m_sampleClassCount++);
    m_uxColorScale->SetHistogram(histogram);
}

void ColorScaleTemplatesController::OnSHF4Pressed()
{
    ChooseDevice(CTL_Import, T_PCC_IMPORT_COLOR_SCALES_TOK, HT_FromDevice, L_PCC_IMPORT_COLOR_SCALES_INFO_TOK);
}

void ColorScaleTemplatesController::OnSHF5Pressed()
{
    ChooseDevice(CTL_Export, T_PCC_EXPORT_COLOR_SCALES_TOK, HT_ToDevice, L_PCC_EXPORT_COLOR_SCALES_INFO_TOK);
}

// Templates

void ColorScaleTemplatesController::FillTemplates()
{
    GUI::ComboBoxCtrlC* box = m_uxTemplates->GetComboBoxInputCtrl();
    box->Clear();
    for (int id = 1; id <= COLOR_SCALE_SYSTEM_TEMPLATES_COUNT; ++id) {
        // This system template is not offered for selection.
        if (id != CT_RedWhite) {
            box->AddItem(StringC(AT_AppId, GetSystemTemplateToken(id)), id);
        }
    }
    // User ids run on without gaps, so the id less CT_FirstUserTemplate is the index in
    // m_UserTemplates. The box must be refilled when templates are added or removed, or its ids
    // would point to the wrong ones.
    int userId = CT_FirstUserTemplate;
    for (const auto& scale : m_UserTemplates) {
        box->AddItem(scale->m_strName, userId++);
    }
}

bool ColorScaleTemplatesController::SelectTemplateId(const StringC& name)
{
    int id = FindSystemTemplateId(name);
    if (id == 0) {
        // An unknown name yields the id just past the last user template. The box has no such
        // item, so the selection fails and the caller learns that the template is missing.
        id = CT_FirstUserTemplate + static_cast<int>(FindUserTemplate(name) - m_UserTemplates.begin());
    }
    return m_uxTemplates->GetComboBoxInputCtrl()->SetSelectedId(id);
}

int ColorScaleTemplatesController::GetSelectedTemplateId() const
{
    return m_uxTemplates->GetComboBoxInputCtrl()->GetSelectedId();
}

void ColorScaleTemplatesController::SelectDefaultTemplate()
{
    VERIFY(m_uxTemplates->GetComboBoxInputCtrl()->SetSelectedId(CT_BlueGreenYelloRed));
    TakeSelectedTemplate();
}

void ColorScaleTemplatesController::TakeSelectedTemplate()
{
    const int id = GetSelectedTemplateId();
    // A system scale is created anew, while a user template is shared with the list. Normalizing
    // below therefore also touches the stored template.
    m_ColorScale =
        id < CT_FirstUserTemplate ? CreateSystemColorScale(id) : m_UserTemplates.at(id - CT_FirstUserTemplate);
    NormalizeStops();
    ShowColorScale();
    UpdateFunctionKeys();
}

ColorScaleListT::iterator ColorScaleTemplatesController::FindUserTemplate(const StringC& name)
{
    // Gives the end of the list when there is no such name; callers compare with that or use its
    // distance from the beginning.
    return std::ranges::find(m_UserTemplates, name, [](const auto& scale) { return scale->m_strName; });
}

bool ColorScaleTemplatesController::StoreTemplate(const std::shared_ptr<ColorScale>& scale, bool ask)
{
    // Declining to overwrite counts as not stored, which keeps the import from counting that
    // scale.
    if (ask && FindUserTemplate(scale->m_strName) != m_UserTemplates.end() &&
        !GUI::Ask(0, GUI::FormatText(AT_AppId, M_PCC_CONFIRM_OVERWRITE_TEMPLATE_TOK, scale->m_strName))) {
        return false;
    }
    scale->CalculateScale();
    // A template of the same name is replaced in its place, so the ids of the others stay valid
    // and the size limit does not matter. The list shares the given object and does not copy it.
    const auto found = FindUserTemplate(scale->m_strName);
    if (found != m_UserTemplates.end()) {
        *found = scale;
        return true;
    }
    // More would not be read back.
    if (m_UserTemplates.size() >= MAX_USER_TEMPLATES) {
        return false;
    }
    m_UserTemplates.push_back(scale);
    return true;
}

bool ColorScaleTemplatesController::StoreEditedTemplate()
{
    StringC name = m_uxName->GetStringInputCtrl()->GetString();
    name.Trim();
    if (name.IsEmpty()) {
        GUI::TellMissing(*m_uxName);
        return false;
    }
    // The name goes into the clone; m_savedScale still has the old one, by which the edited
    // template is found below.
    m_ColorScale->m_strName = name;
    NormalizeStops();

    const auto edited = FindUserTemplate(m_savedScale->m_strName);  // the one in use is no object of the list
    // No user template has the old name, as when a system template was edited. The result is
    // added, or replaces a user template that already has the new name, without asking.
    if (edited == m_UserTemplates.end()) {
        if (!StoreTemplate(m_ColorScale, false)) {
            GUI::ShowInfoText("There are 50 colour scales already. Delete one of them first.");
            return false;
        }
        return true;
    }
    // Under a new name it is still the same template; another one of that name gives way.
    *edited = m_ColorScale;
    // If A is renamed to B, the new scale takes the place of A and the former B is removed.
    // Comparing pointers spares the new scale, which has that name too.
    std::erase_if(m_UserTemplates, [this](const auto& scale) {
        return scale != m_ColorScale && scale->m_strName == m_ColorScale->m_strName;
    });
    return true;
}

void ColorScaleTemplatesController::DeleteTemplate()
{
    const StringC name = m_uxTemplates->GetComboBoxInputCtrl()->GetSelectedStr();
    if (GUI::ShowHostMessage(HT_ConfirmDelete, {name}) == GUI::MessageDialogC::MBR_No) {
        return;
    }
    const auto found = FindUserTemplate(name);
    if (VERIFY(found != m_UserTemplates.end())) {
        m_UserTemplates.erase(found);
        // The file is brought up to date at once. The default is then selected because
        // m_ColorScale would otherwise still be the deleted scale.
        StoreUserTemplates(m_appId, m_UserTemplates);
        FillTemplates();
        SelectDefaultTemplate();
    }
}

// Stops

void ColorScaleTemplatesController::ToggleEditMode()
{
    // The caller must have put the right scale into m_ColorScale before this, since the stop list,
    // the stop controls and the keys are all set from it.
    m_editMode = !m_editMode;
    SetTitle(StringC(AT_AppId,
                     m_editMode ? T_PCC_CFG_COLOR_SCALE_TEMPLATE_EDIT_TOK : T_PCC_CFG_COLOR_SCALE_TEMPLATE_LOAD_TOK));
    m_uxTemplates->Show(!m_editMode);
    for (GUI::CtrlC* ctrl :
         std::initializer_list<GUI::CtrlC*>{m_uxName, m_uxStopId, m_uxStopDistance, m_uxStopColor, m_uxFixedColor}) {
        ctrl->Show(m_editMode);
    }
    if (m_editMode) {
        // The stop ids come first, because UpdateStopControls reads the selected one as an index.
        FillStopIds();
        UpdateStopControls();
    }
    UpdateFunctionKeys();
}

void ColorScaleTemplatesController::FillStopIds()
{
    GUI::ComboBoxCtrlC* box = m_uxStopId->GetComboBoxInputCtrl();
    box->Clear();
    int number = 1;
    // Numbers count from the top, but the id is the index in m_Stops. Take stops at 0 red, 1
    // green, 1.000001 blue and 2 blue: the third is the hidden start of the blue band, so "1" has
    // id 3, "2" has id 1 and "3" has id 0.
    for (int index = m_ColorScale->StopCount() - 1; index >= 0; --index) {
        if (!IsFixedColorStart(index)) {
            box->AddItem(StringC(std::to_string(number++)), index);
        }
    }
}

void ColorScaleTemplatesController::RefillStopIds()
{
    GUI::ComboBoxCtrlC* box = m_uxStopId->GetComboBoxInputCtrl();
    // The selection is kept by its visible number, not by its id. Adding or removing a hidden
    // start below the selected stop shifts its index but leaves its number as it was.
    const StringC selected = box->GetSelectedStr();
    FillStopIds();
    if (!box->SetSelectedStr(selected)) {
        box->SetSelectedId(0);  // the lowest one was deleted
    }
}

int ColorScaleTemplatesController::GetSelectedStop() const
{
    return m_uxStopId->GetComboBoxInputCtrl()->GetSelectedId();
}

bool ColorScaleTemplatesController::IsFixedColorStart(int index) const
{
    const auto& stops = m_ColorScale->m_Stops;
    // The start of a band lies practically on the stop below it and has the colour of the stop
    // above it. The first and last stop never count, and an index out of range gives false, so
    // callers may pass index - 1 or index + 1 unchecked.
    return index > 0 && index < m_ColorScale->StopCount() - 1 &&
           std::abs(stops[index].m_dValue - stops[index - 1].m_dValue) < 1e-5 &&
           stops[index].m_color == stops[index + 1].m_color;
}

void ColorScaleTemplatesController::NormalizeStops()
{
    m_ColorScale->CalculateScale();
    auto& stops = m_ColorScale->m_Stops;
    // Two stops of equal value are set apart by moving the upper one: 0.01 and 0.01 become 0.01
    // and 0.010001. A pair already that far apart stays as it is, so repeated calls do not make it
    // drift.
    for (std::size_t i = stops.size() - 1; i > 0; --i) {
        // Half of it, or rounding would push a hard change up a little each time.
        if (stops[i].m_dValue - stops[i - 1].m_dValue < HARD_CHANGE / 2) {
            stops[i].m_dValue += HARD_CHANGE;
        }
    }
    // The values may have moved since the first calculation.
    m_ColorScale->CalculateScale();
}

void ColorScaleTemplatesController::ShowColorScale()
{
    m_uxColorScale->SetColorScale(m_ColorScale);
}

void ColorScaleTemplatesController::UpdateStopControls()
{
    const auto& stops = m_ColorScale->m_Stops;
    const int index = GetSelectedStop();
    const int last = m_ColorScale->StopCount() - 1;

    VERIFY(m_uxStopColor->GetComboBoxInputCtrl()->SetSelectedId(FindStopColor(stops[index].m_color)));

    // The lowest stop has nothing below it that a band could fill, so the box is read-only there.
    m_uxFixedColor->SetCtrlState(index == 0 ? GUI::CS_ReadOnly : GUI::CS_ReadWrite);
    if (index > 0) {
        // The box is ticked when a hidden start lies right below, or when the two lowest stops
        // share a colour, which makes a band without a hidden start.
        m_uxFixedColor->SetValue(IsFixedColorStart(index - 1) || (index == 1 && stops[0].m_color == stops[1].m_color));
    }

    // Between its neighbours; the start of a band above moves along.
    const double value = stops[index].m_dValue;
    // With stops at 0, 1, 1.000001 and 2, where the third starts a band, the second may move up to
    // 2. Counting the hidden start as its neighbour would stop it at 1.000001. A start is never
    // the last stop, so index + 2 exists.
    const int above = IsFixedColorStart(index + 1) ? index + 2 : index + 1;
    const double min = index == 0 ? std::min(-LARGEST_VALUE, value) : stops[index - 1].m_dValue;
    const double max = index == last ? std::max(LARGEST_VALUE, value) : stops[above].m_dValue;
    GUI::EditValueCtrlC* distance = m_uxStopDistance->GetDistanceInputCtrl();
    // The range is set first so that the new value is not measured against the range of the stop
    // selected before.
    VERIFY(distance->SetRangeStd(min, max));
    distance->SetValueStd(value);
    ShowColorScale();
}

void ColorScaleTemplatesController::InsertStop()
{
    auto& stops = m_ColorScale->m_Stops;
    const int index = GetSelectedStop();
    const int next = index + 1;
    // The new stop goes above the selected one. If a band begins there, splitting it takes two
    // stops, and both must fit.
    const bool splitsBand = IsFixedColorStart(next);
    if (m_ColorScale->StopCount() + (splitsBand ? 2 : 1) > MAX_STOPS) {
        return;
    }

    int inserted = next;
    const double value = stops[index].m_dValue;
    if (next == m_ColorScale->StopCount()) {
        // Above the top stop the scale grows by half its span: with stops from 0 to 2 the new one
        // is at 3.
        stops.push_back({BLACK, value + (value - stops[0].m_dValue) / 2});
    } else if (splitsBand) {
        // The lower half becomes black, the upper one keeps its colour.
        const double middle = value + (stops[next + 1].m_dValue - value) / 2;
        // The colour is copied before the next line overwrites it. A blue band from 1 to 2 becomes
        // black from 1.000001 to 1.5 and blue from 1.500001 to 2; the black stop at 1.5 is the
        // visible new one and gets selected.
        const ColorStop upperHalf{stops[next].m_color, middle + HARD_CHANGE};
        stops[next].m_color = BLACK;
        inserted = next + 1;
        stops.insert(stops.begin() + inserted, {{BLACK, middle}, upperHalf});
    } else {
        // The new stop takes the colour interpolated at its place between the two neighbours.
        const double middle = value + (stops[next].m_dValue - value) / 2;
        stops.insert(stops.begin() + next, {ColorScale::InterpolateColor(stops[index], stops[next], middle), middle});
    }
    NormalizeStops();
    // Indexes above the insertion have shifted, so the list must be rebuilt before the new stop
    // can be selected by its index.
    FillStopIds();
    VERIFY(m_uxStopId->GetComboBoxInputCtrl()->SetSelectedId(inserted));
    UpdateStopControls();
    UpdateFunctionKeys();
}

void ColorScaleTemplatesController::DeleteStop()
{
    const int index = GetSelectedStop();
    const bool startsAbove = IsFixedColorStart(index + 1);
    const bool startsBelow = IsFixedColorStart(index - 1);
    // A band ending at the selected stop loses its hidden start as well. With three stops that
    // would leave one, so nothing is deleted.
    if (m_ColorScale->StopCount() - (startsBelow ? 2 : 1) < 2) {
        return;
    }
    // The band above would otherwise keep its start where the deleted stop was. It now reaches
    // down to the stop below: deleting 1 from 0, 1, 1.000001 and 2 leaves the band from just above
    // 0 to 2.
    if (startsAbove && index > 0) {
        m_ColorScale->m_Stops[index + 1].m_dValue = m_ColorScale->m_Stops[index - 1].m_dValue;
    }
    // The higher index is removed first, so index - 1 still means the hidden start afterwards.
    m_ColorScale->RemoveStop(index);
    if (startsBelow) {
        m_ColorScale->RemoveStop(index - 1);
    }
    NormalizeStops();
    RefillStopIds();
    UpdateStopControls();
    UpdateFunctionKeys();
}

void ColorScaleTemplatesController::ChangeStopValue()
{
    const GUI::EditValueCtrlC* distance = m_uxStopDistance->GetDistanceInputCtrl();
    // An emptied field changes nothing; UpdateStopControls puts the current value back into it.
    if (!distance->IsEmpty()) {
        const int index = GetSelectedStop();
        // The hidden start of the band above moves along. It gets the same value here, and
        // NormalizeStops sets it a little higher again.
        if (IsFixedColorStart(index + 1)) {
            m_ColorScale->m_Stops[index + 1].m_dValue = distance->GetValueStd();
        }
        m_ColorScale->m_Stops[index].m_dValue = distance->GetValueStd();
        NormalizeStops();
        RefillStopIds();
    }
    UpdateStopControls();
}

void ColorScaleTemplatesController::ChangeStopColor()
{
    auto& stops = m_ColorScale->m_Stops;
    const int index = GetSelectedStop();
    const Color color = ColorFromRgbText(m_uxStopColor->GetComboBoxInputCtrl()->GetSelectedStr());
    // A band holds its colour in two stops, the hidden start and the visible end. Changing just
    // one would turn it into a gradient.
    if (IsFixedColorStart(index - 1)) {
        stops[index - 1].m_color = color;
    }
    // The lowest band has its colour from the lowest stop on.
    if ((index == 1 || index == 2) && m_uxFixedColor->IsChecked()) {
        stops[0].m_color = color;
    }
    stops[index].m_color = color;
    m_ColorScale->CalculateScale();
    ShowColorScale();
}

void ColorScaleTemplatesController::ChangeFixedColor()
{
    const int index = GetSelectedStop();
    if (!VERIFY(index > 0)) {
        return;
    }
    auto& stops = m_ColorScale->m_Stops;
    // Unticking removes the hidden start, and the colours blend again from the stop below.
    if (!m_uxFixedColor->IsChecked()) {
        if (IsFixedColorStart(index - 1)) {
            m_ColorScale->RemoveStop(index - 1);
        }
    } else if (m_ColorScale->StopCount() < MAX_STOPS) {
        // The hidden start gets the colour of the selected stop and the value of the one below.
        // Red at 0 and blue at 1 become red at 0, blue at 0.000001 and blue at 1. At the maximum
        // count nothing is inserted, and UpdateStopControls resets the box from the stops.
        stops.insert(stops.begin() + index, {stops[index].m_color, stops[index - 1].m_dValue});
    }
    NormalizeStops();
    RefillStopIds();
    UpdateStopControls();
    UpdateFunctionKeys();
}

// Import and export

void ColorScaleTemplatesController::ChooseDevice(ControllerT id, int title, int deviceLabel, int info)
{
    // No import or export during an edit, since an import replaces the scale in use.
    if (m_editMode) {
        return;
    }
    auto controller = std::make_unique<ToDeviceController>(StringC(0, deviceLabel),
                                                           GUI::FormatText(AT_AppId, info, ColorScaleTemplatesFile));
    controller->SetTitle(StringC(AT_AppId, title));
    // The new controller takes over from here; the chosen device is picked up in
    // OnActiveControllerClosed under the same id.
    Open(id, std::move(controller));
}

bool ColorScaleTemplatesController::ImportTemplates(ABL::AppSystemInfoC::eDevicesT device)
{
    const auto showError = [](int token) {
        GUI::Tell(0, StringC(AT_AppId, token), GUI::MessageDialogC::MT_Error);
        return false;
    };
    // Copies the pointers, not the scales. That is enough for going back, because storing a
    // template swaps the pointer in the list.
    const ColorScaleListT before = m_UserTemplates;
    const StringC chosen = m_ColorScale->m_strName;
    const auto fail = [&](const auto& text) {
        API::Log("PCC_Tessellon", 6, "Error: %s", text);
        // The box is refilled only after a successful import, so its ids still fit the restored
        // list.
        m_UserTemplates = before;
        VERIFY(SelectTemplateId(chosen));
        TakeSelectedTemplate();
        return showError(M_PCC_COLORSCALE_IMPORT_ERR_TOK);
    };

    if (!GUIEx::WaitForDevice(device)) {
        return false;
    }
    const StringC path = GetTemplatesPath(device);
    if (!IO::File::Exists(path)) {
        return showError(M_PCC_COLORSCALE_IMPORT_DONTEXIST_TOK);
    }
    SelectDefaultTemplate();
    int count = 0;
    try {
        ReadColorScaleFile(path, [&](const std::shared_ptr<ColorScale>& scale) {
            // Scales without a name or with a number of stops the editor cannot handle are passed
            // over without a message; the rest of the file is still read.
            const bool isUsable =
                scale->StopCount() > 1 && scale->StopCount() <= MAX_STOPS && !scale->m_strName.IsEmpty();
            if (isUsable && StoreTemplate(scale, true)) {
                ++count;
            }
        });
    } catch (const boost::property_tree::ptree_error& error) {
        return fail(error.what());
    } catch (const IO::IOException& error) {
        return fail(error.m_strMessage);
    }
    // Written after the whole file has been read, so a failed import leaves the stored templates
    // as they were.
    StoreUserTemplates(m_appId, m_UserTemplates);
    FillTemplates();
    // Selected by name, so if the import replaced the chosen template, the imported scale is now
    // in use.
    VERIFY(SelectTemplateId(chosen));
    TakeSelectedTemplate();
    GUI::Tell(0, GUI::FormatText(AT_AppId, M_PCC_COLORSCALE_IMPORTED_TOK, count, GetDeviceName(device)),
              GUI::MessageDialogC::MT_Information);
    return true;
}

bool ColorScaleTemplatesController::ExportTemplates(ABL::AppSystemInfoC::eDevicesT device)
{
    if (!GUIEx::WaitForDevice(device)) {
        return false;
    }
    const StringC path = GetTemplatesPath(device);
    if (IO::File::Exists(path) &&
        !GUI::Ask(HT_ConfirmOverwrite, GUI::FormatText(0, HT_ConfirmOverwrite, ColorScaleTemplatesFile))) {
        return false;
    }
    // Just the user templates are exported; system ones are created by the program itself.
    if (!WriteColorScaleFile(path, m_UserTemplates)) {
        GUI::ShowHostMessage(HT_NotWritten, {ColorScaleTemplatesFile});
        return false;
    }
    GUI::Tell(0,
              GUI::FormatText(AT_AppId, M_PCC_COLORSCALE_EXPORTED_TOK, m_UserTemplates.size(), GetDeviceName(device)),
              GUI::MessageDialogC::MT_Information);
    return true;
}

}  // namespace PCC
