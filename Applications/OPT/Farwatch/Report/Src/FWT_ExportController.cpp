/*
 * Lets the user choose a format file and a target, then has Exporter write the job's points there.
 * Opening puts the format files in place, builds the dialog and loads the settings, in that order,
 * because the later steps use the earlier ones. F1 exports and closes on success; the filter opens
 * as a child controller that works on m_filter, which the export reads. Device, folder and filter
 * are stored one after the other without names, so reading and writing have to follow the same
 * order.
 */
#include "FWT_ExportController.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_CreateController.h"
#include "ABL_CreateCtrl.h"
#include "ABL_DataManagementController.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CPI_ConfigSetArchive.h"
#include "FWT_Exporter.h"
#include "FWT_ShowMessage.h"
#include "FWT_Texts.h"
#include "GUIEx_FileComboLineCtrl.h"
#include "GUIEx_FileComboModel.h"
#include "GUIEx_FileNewComboLineCtrl.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_MessageDialog.h"
#include "GUI_StandardDialog.h"
#include "IO_Path.h"
#include "IO_Utils.h"

namespace FWT {
namespace {

constexpr int DLG_Main = 1;
constexpr int SETTINGS_ARCHIVE = 50;
// Raise it when the order or the type of the stored values changes: LoadSettings takes no other
// version and falls back to its defaults.
constexpr unsigned SETTINGS_VERSION = 2;

/// Calls `visit` with the getter and the setter of each setting, in the order in which they are stored.
template <class VisitT>
void VisitFilter(VisitT visit)
{
    using FilterT = ABL::DMPointFilterSettingC;
    visit(&FilterT::GetFilter, &FilterT::SetFilter);
    visit(&FilterT::GetOrder, &FilterT::SetOrder);
    visit(&FilterT::GetIdFrom, &FilterT::SetIdFrom);
    visit(&FilterT::GetIdTo, &FilterT::SetIdTo);
    visit(&FilterT::GetCode, &FilterT::SetCode);
    visit(&FilterT::GetTimeFrom, &FilterT::SetTimeFrom);
    visit(&FilterT::GetTimeTo, &FilterT::SetTimeTo);
    // The archive holds the classes as an int while the filter takes them unsigned, so two lambdas
    // convert. std::invoke calls them just as it does the member pointers.
    visit([](const FilterT& filter) { return static_cast<int>(filter.GetClasses()); },
          [](FilterT& filter, int classes) { filter.SetClasses(static_cast<unsigned>(classes)); });
    visit(&FilterT::GetValue9, &FilterT::SetValue9);
    visit(&FilterT::GetValue10, &FilterT::SetValue10);
    visit(&FilterT::GetValue11, &FilterT::SetValue11);
    visit(&FilterT::GetValue12, &FilterT::SetValue12);
    visit(&FilterT::GetValue13, &FilterT::SetValue13);
    visit(&FilterT::GetValue14, &FilterT::SetValue14);
    visit(&FilterT::GetValue15, &FilterT::SetValue15);
}

void WriteFilterSettings(const ABL::DMPointFilterSettingC& filter, CPI::ArchiveC& archive)
{
    VisitFilter([&](auto get, auto) { archive.Write(std::invoke(get, filter)); });
}

void ReadFilterSettings(ABL::DMPointFilterSettingC& filter, CPI::ArchiveC& archive)
{
    VisitFilter([&](auto get, auto set) {
        // The getter supplies a variable of the setting's own type, which Read fills before the
        // setter takes it; so one list serves both directions.
        auto value = std::invoke(get, std::as_const(filter));
        archive.Read(value);
        std::invoke(set, filter, value);
    });
}

}  // namespace

void ExportController::OnInitController()
{
    SetTitle(StringC(0, HT_ExportTitle));
    // Has to come before LoadSettings, because the format selected there by default is one of the
    // files copied here.
    VERIFY(Exporter::CopyFormatFile());
    BuildDialog();
    LoadSettings();
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(SHIFT_F4, StringC(0, HT_FilterKey));
    SetKey(SHIFT_F6, StringC(0, HT_CoordinateSystem));
    ControllerC::OnInitController();
}

void ExportController::BuildDialog()
{
    enum CtrlIdT { CTL_Job = 1, CTL_ToDevice = 2, CTL_ToFolder = 3, CTL_Path = 4, CTL_Format = 5 };
    auto* const dialog = new GUI::StandardDialogC;
    if (GUI::BaseCtrlC* const job = ABL::CreateCtrl(ABL::SMC_TYP_MeasurementJob); VERIFY(job != nullptr)) {
        job->SetCtrlState(GUI::CS_FocusUnable);
        dialog->AddCtrl(job, CTL_Job);
    }
    m_uxFormat = new GUIEx::FileComboLineCtrlC;
    m_uxFormat->SetLabel(StringC(0, HT_FormatFile));
    m_uxFormat->GetModel()->SetText(StringC(0, HT_FormatFiles));
    m_uxFormat->GetModel()->SetFilter("*.frt");
    m_uxFormat->GetModel()->SetFolder(IO::F_Formats);
    m_uxFormat->SetEmptyAllowed(true);  // told by another message
    dialog->AddCtrl(m_uxFormat, CTL_Format);

    m_uxPath = GUIEx::FileNewComboLineCtrlC::AddLines(*dialog, "*.txt", {CTL_ToDevice, CTL_ToFolder, CTL_Path});
    m_uxPath->GetFileModel()->SetText(StringC(0, HT_ExportTitle));
    // The name is made once, so its time is that of opening the dialog, not that of the export.
    m_uxPath->SetNewFileName(Exporter::MakeFileName());
    VERIFY(AddDialog(DLG_Main, dialog, true));
}

void ExportController::LoadSettings()
{
    GUI::ComboBoxDynCtrlC& formats = *m_uxFormat->GetComboBoxDynInputCtrl();
    formats.GetListIterator();  // makes the list
    formats.SetSelectedStr("OPT_Monitoring.frt");

    // These defaults, the job's device and the data folder, stand unless the archive loads in the
    // expected version.
    int device = ABL::AppSystemInfoC::Instance()->GetJobDevice(ABL::AppSystemInfoC::JM_MeasJob);
    int folder = IO::F_Data;
    CPI::ConfigSetArchiveC archive(AT_AppId, SETTINGS_ARCHIVE);
    unsigned version = 0;
    if (archive.Load() && archive.GetVersionNumber(&version) && version == SETTINGS_VERSION) {
        archive.Read(device);
        archive.Read(folder);
        ReadFilterSettings(m_filter, archive);
    } else {
        // 0 is what OnF1Pressed takes as unfiltered when it chooses its message.
        m_filter.SetFilter(0);
    }
    m_uxPath->ShowPlace(device, folder);
}

void ExportController::SaveSettings()
{
    CPI::ConfigSetArchiveC archive(AT_AppId, SETTINGS_ARCHIVE);
    archive.SetVersionNumber(SETTINGS_VERSION);
    archive.Write(m_uxPath->GetDevice());
    archive.Write(m_uxPath->GetFolder());
    WriteFilterSettings(m_filter, archive);
    VERIFY(archive.Store());
}

std::optional<int> ExportController::Export()
{
    constexpr unsigned number = 1085;
    if (!GUI::CheckInputs(*GetDialog(DLG_Main))) {
        return std::nullopt;
    }
    // BuildDialog has allowed an empty format, so CheckInputs lets it pass and it has to be caught
    // here, before a path is asked for.
    if (m_uxFormat->GetModel()->IsEmpty()) {
        ShowMessage(GUI::MessageDialogC::MT_Warning, number, StringC(0, HT_ChooseFormatFile));
        return std::nullopt;
    }
    return Exporter::Export(m_uxFormat->GetModel()->GetSelectedFilePath(), m_uxPath->GetNewFilePath(), m_filter);
}

void ExportController::OnF1Pressed()
{
    constexpr unsigned number = 11001;
    // This tests whether there is a value, not the number itself, so an export of 0 points also
    // counts as done. After a failure the dialog stays open with its inputs.
    if (const std::optional<int> points = Export()) {
        const StringC name = IO::Path::GetFileName(m_uxPath->GetNewFilePath());
        // The filter stays from one export to the next, and the office would miss what it leaves out.
        ShowMessage(GUI::MessageDialogC::MT_Information, number,
                    m_filter.GetFilter() == 0 ? GUI::FormatText(AT_AppId, M_FWT_EXPORT_COMPLETE, name)
                                              : GUI::FormatText(AT_AppId, M_FWT_EXPORT_FILTERED, name, *points));
        // Device and folder are stored here, after a successful export; a changed filter was
        // already stored when its controller closed.
        SaveSettings();
        Close(EC_KEY_CONT);
    }
}

void ExportController::OnSHF4Pressed()
{
    // The controller gets the address of m_filter, so OnActiveControllerClosed finds the choice in
    // the member and just has to store it.
    Open(CTL_Filter, std::make_unique<ABL::DMFilterControllerC>(&m_filter, ABL::GetMeasurementJob()));
}

void ExportController::OnSHF6Pressed()
{
    Open(CTL_CoorSys, std::unique_ptr<GUI::ControllerC>(ABL::CreateController(ABL::HS_CoordinateSystem)));
}

void ExportController::OnActiveControllerClosed(int id, int exitCode)
{
    // Quitting a child quits this controller as well, without the base class handling the child's
    // end.
    if (exitCode == EC_KEY_QUIT) {
        VERIFY(Close(EC_KEY_QUIT));
        return;
    }
    // Stored at once, so the chosen filter is kept even if no export follows.
    if (id == CTL_Filter && exitCode == EC_KEY_CONT) {
        SaveSettings();
    }
    ControllerC::OnActiveControllerClosed(id, exitCode);
}

}  // namespace FWT
