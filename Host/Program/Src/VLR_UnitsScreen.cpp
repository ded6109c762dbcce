/*
 * Lets the user choose units and formats, and keeps them in a system archive. The table SETTINGS
 * drives all of it: a row's index is the id of its line in the dialog and its place in the
 * archive, so loading, building the screen and storing walk the rows in the same order. A choice
 * in a box changes only the screen; OnF1Pressed passes the values to the utility settings and
 * stores them.
 */
#include "VLR_UnitsScreen.h"

#include "CPI_SystemArchive.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Event.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "UTL_UtilitySettings.h"

#include <span>
#include <utility>

namespace VLR {
namespace {

// LoadUnits and OnF1Pressed must open the same archive.
constexpr int ARCHIVE = 1402;

using SettingsT = UTL::UtilitySettingsC;
using ChoiceT = std::pair<int, const wchar_t*>;

// Pointers to getter and setter let one loop serve settings that have nothing else in common. The
// choices are a view of a static array, not a copy.
struct SettingT {
    int (SettingsT::*m_get)() const;
    void (SettingsT::*m_set)(int);
    const wchar_t* m_szLabel;
    std::span<const ChoiceT> m_choices;
};

constexpr ChoiceT DISTANCES[] = {{0, L"Metres"},
                                 {1, L"International feet"},
                                 {2, L"International feet and inches"},
                                 {3, L"US survey feet"},
                                 {4, L"US survey feet and inches"}};
constexpr ChoiceT ANGLES[] = {{0, L"Gon"}, {1, L"Degrees, minutes, seconds"}, {2, L"Decimal degrees"}, {3, L"Mil"}};
constexpr ChoiceT ORDERS[] = {{0, L"Easting first"}, {1, L"Northing first"}};
constexpr ChoiceT DECIMALS[] = {{1, L"0.0"}, {2, L"0.00"}, {3, L"0.000"}, {4, L"0.0000"}};
constexpr ChoiceT FRACTIONS[] = {{0, L"Decimals"}, {2, L"1/2"},   {4, L"1/4"},  {8, L"1/8"},
                                 {16, L"1/16"},    {32, L"1/32"}, {64, L"1/64"}};
constexpr ChoiceT ANGLE_DECIMALS[] = {{2, L"0.00"}, {3, L"0.000"}, {4, L"0.0000"}, {5, L"0.00000"}, {6, L"0.000000"}};
// Takes the place of ANGLE_DECIMALS while angle unit 1 is chosen. The ids 4 to 6 are in both
// lists, so such a choice outlasts a change of the unit.
constexpr ChoiceT SECONDS[] = {{4, L"1\""}, {5, L"0.1\""}, {6, L"0.01\""}};
constexpr ChoiceT DATES[] = {{0, L"Day.month.year"}, {1, L"Month/day/year"}, {2, L"Year/month/day"}};
constexpr ChoiceT TIMES[] = {{0, L"24 hours"}, {1, L"12 hours, am and pm"}};

// Indices into SETTINGS, and so ids of the lines; a row and its name here must have the same
// position.
enum LineT { LN_Distance, LN_Angle, LN_Order, LN_Decimals, LN_Fraction, LN_AngleDecimals, LN_Date, LN_Time };

/// In the order in which they are kept; new ones come last.
constexpr SettingT SETTINGS[] = {
    {&SettingsT::GetDistanceUnit, &SettingsT::SetDistanceUnit, L"Distances", DISTANCES},
    {&SettingsT::GetAngleUnit, &SettingsT::SetAngleUnit, L"Angles", ANGLES},
    {&SettingsT::GetCoordinateOrder, &SettingsT::SetCoordinateOrder, L"Coordinates", ORDERS},
    {&SettingsT::GetDistanceDecimals, &SettingsT::SetDistanceDecimals, L"Decimals of distances", DECIMALS},
    {&SettingsT::GetFootInchFraction, &SettingsT::SetFootInchFraction, L"Parts of an inch", FRACTIONS},
    {&SettingsT::GetAngleDecimals, &SettingsT::SetAngleDecimals, L"Decimals of angles", ANGLE_DECIMALS},
    {&SettingsT::GetDateFormat, &SettingsT::SetDateFormat, L"Date", DATES},
    {&SettingsT::GetTimeFormat, &SettingsT::SetTimeFormat, L"Time", TIMES},
};

GUI::ComboBoxCtrlC& GetBox(GUI::StandardDialogC& dialog, int setting)
{
    // The cast is unchecked. It holds because the constructor adds a ComboLineCtrlC of the kind
    // IC_ComboBox for each row.
    return *static_cast<GUI::ComboLineCtrlC*>(dialog.GetCtrl(setting))->GetComboBoxInputCtrl();
}

/// What is chosen stays, where it is offered.
void Offer(GUI::ComboBoxCtrlC& box, std::span<const ChoiceT> choices, int chosen)
{
    box.Clear();
    for (const auto& [id, text] : choices) {
        box.AddItem(text, id);
    }
    box.SetSelectedId(chosen);
}

}  // namespace

void LoadUnits()
{
    auto& settings = SettingsT::Get();
    CPI::SystemArchiveC archive(0, ARCHIVE);
    if (!archive.Load()) {
        return;
    }
    for (const SettingT& setting : SETTINGS) {
        // A value that cannot be read leaves its setting as it was. Values have no names in the
        // archive, only their order, so a row put in between would shift all that follow.
        if (int value = 0; archive.Read(value)) {
            (settings.*setting.m_set)(value);
        }
    }
}

UnitsControllerC::UnitsControllerC() : m_pDialog(new GUI::StandardDialogC)
{
    SetTitle(L"Units");
    SetKey(F1, L"OK");
    for (int id = 0; const SettingT& setting : SETTINGS) {
        m_pDialog->AddCtrl(new GUI::ComboLineCtrlC(id, setting.m_szLabel, GUI::IC_ComboBox));
        Offer(GetBox(*m_pDialog, id++), setting.m_choices, (SettingsT::Get().*setting.m_get)());
    }
    // Needs the boxes for distance, angle and angle decimals, so it comes after the loop.
    ShowFitting();
    AddDialog(1, m_pDialog, true);
}

/// Only what the chosen units have.
void UnitsControllerC::ShowFitting()
{
    const int distance = GetBox(*m_pDialog, LN_Distance).GetSelectedId();
    // Units 2 and 4 are those with inches. A hidden line keeps its selection, and OnF1Pressed
    // still stores it.
    m_pDialog->GetCtrl(LN_Fraction)->Show(distance == 2 || distance == 4);

    const bool hasSeconds = GetBox(*m_pDialog, LN_Angle).GetSelectedId() == 1;
    GUI::ComboBoxCtrlC& decimals = GetBox(*m_pDialog, LN_AngleDecimals);
    // The selected id is read before Offer clears the box: 5 goes from 0.00000 to 0.1" when the
    // unit becomes degrees, minutes, seconds. The two arrays differ in length, so the conditional
    // needs the span as their common type.
    Offer(decimals, hasSeconds ? std::span<const ChoiceT>(SECONDS) : ANGLE_DECIMALS, decimals.GetSelectedId());
}

void UnitsControllerC::OnUserEvent(int event, int ctrlId)
{
    if (event == EV_Chosen) {
        ShowFitting();
    }
    ControllerC::OnUserEvent(event, ctrlId);
}

void UnitsControllerC::OnF1Pressed()
{
    auto& settings = SettingsT::Get();
    CPI::SystemArchiveC archive(0, ARCHIVE);
    for (int id = 0; const SettingT& setting : SETTINGS) {
        (settings.*setting.m_set)(GetBox(*m_pDialog, id++).GetSelectedId());
        // Written from the getter, so the archive gets what the setting holds after the setter
        // ran.
        archive.Write((settings.*setting.m_get)());
    }
    // The settings are already in force here, so a failed store costs only their return at the
    // next start.
    if (!archive.Store()) {
        GUI::ShowInfoText(L"The units hold until the program ends: they could not be stored.");
    }
    Close(EC_KEY_CONT);
}

}  // namespace VLR
