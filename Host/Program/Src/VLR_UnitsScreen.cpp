#include "VLR_UnitsScreen.h"

#include "CPI_SystemArchive.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "UTL_UtilitySettings.h"

#include <initializer_list>

namespace VLR {
namespace {

constexpr int ARCHIVE = 1402;

GUI::ComboBoxCtrlC* AddChoice(GUI::StandardDialogC& dialog, const StringC& label, int chosen,
                              std::initializer_list<std::pair<int, const wchar_t*>> choices)
{
    auto* line = new GUI::ComboLineCtrlC(-1, label, GUI::IC_ComboBox);
    GUI::ComboBoxCtrlC* box = line->GetComboBoxInputCtrl();
    for (const auto& [id, text] : choices) {
        box->AddItem(text, id);
    }
    box->SetSelectedId(chosen);
    dialog.AddCtrl(line);
    return box;
}

}  // namespace

void LoadUnits()
{
    auto& settings = UTL::UtilitySettingsC::Get();
    CPI::SystemArchiveC archive(0, ARCHIVE);
    int distances = 0, angles = 0, order = 0;
    if (archive.Load() && archive.Read(distances) && archive.Read(angles) && archive.Read(order)) {
        settings.SetDistanceUnit(distances);
        settings.SetAngleUnit(angles);
        settings.SetCoordinateOrder(order);
    }
}

UnitsControllerC::UnitsControllerC()
{
    SetTitle(L"Units");
    SetKey(0, L"OK");
    const auto& settings = UTL::UtilitySettingsC::Get();
    auto* dialog = new GUI::StandardDialogC;
    m_pDistances = AddChoice(*dialog, L"Distances", settings.GetDistanceUnit(),
                             {{0, L"Metres"}, {1, L"International feet"}, {3, L"US survey feet"}});
    m_pAngles = AddChoice(*dialog, L"Angles", settings.GetAngleUnit(),
                          {{0, L"Gon"}, {1, L"Degrees, minutes, seconds"}, {2, L"Decimal degrees"}, {3, L"Mil"}});
    m_pOrder = AddChoice(*dialog, L"Coordinates", settings.GetCoordinateOrder(),
                         {{0, L"Easting first"}, {1, L"Northing first"}});
    AddDialog(1, dialog, true);
}

void UnitsControllerC::OnF1Pressed()
{
    auto& settings = UTL::UtilitySettingsC::Get();
    settings.SetDistanceUnit(m_pDistances->GetSelectedId());
    settings.SetAngleUnit(m_pAngles->GetSelectedId());
    settings.SetCoordinateOrder(m_pOrder->GetSelectedId());
    CPI::SystemArchiveC archive(0, ARCHIVE);
    archive.Write(settings.GetDistanceUnit());
    archive.Write(settings.GetAngleUnit());
    archive.Write(settings.GetCoordinateOrder());
    if (!archive.Store()) {
        GUI::ShowInfoText(L"The units hold until the program ends: they could not be stored.");
    }
    Close(EC_KEY_CONT);
}

}  // namespace VLR
