/*
 * Offers shapefiles, zone files and jobs as zone sources, shows the input line of the selected
 * type and tells what the chosen source holds. A change of type swaps the lines and scans; a
 * change of file or job only scans. ScanSource has the model's zones file look into the source,
 * fills the count and description lines and decides whether F4 is shown. The controller runs the
 * same scan again before loading and fetches name, device and job through the getters, which go by
 * the selected type and ignore the hidden lines.
 */
#include "QKP_SelectZoneFileDialog.h"

#include "ABL_JobComboBox.h"
#include "GTK_FileComboLine.h"
#include "GUI_BusyIndicator.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_Format.h"
#include "ODM_DbDatabaseInfo.h"
#include "QKP_Model.h"

namespace QKP {

SelectZoneFileDialogC::SelectZoneFileDialogC(QuakepinModelC* model, GUI::FunctionKeyEventI& keys)
    : StandardDialogC(Text(T_QKP_ZONE_SOURCE)), m_model(*model), m_keys(keys)
{
    SetHelpId(691);
    m_pZoneFileType = new GUI::ComboLineCtrlC(CT_Type, Text(P_QKP_ZONES_FROM), GUI::IC_ComboBox);
    AddCtrl(m_pZoneFileType);
    GUI::ComboBoxCtrlC& types = *m_pZoneFileType->GetComboBoxInputCtrl();
    // They don't tell their unit, and zones that were read in another one lie far away without a word.
    const StringC unit = GUI::UnitText(GUI::IC_Distance);
    // The ids of the items are the ZoneSourceT values, which GetZoneFileType casts back. Without a
    // unit text the brackets are dropped too.
    types.AddItem(Text(V_QKP_SHAPEFILES) + (unit.IsEmpty() ? StringC() : " (" + unit + ")"), ZoneSourceT::ZK_Shapefile);
    types.AddItem(Text(V_QKP_ZONE_FILE), ZoneSourceT::ZK_ZoneFile);
    types.AddItem(Text(V_QKP_JOB), ZoneSourceT::ZK_Job);

    m_pShapefileCombo = AddFiles(CT_Shapefile, T_QKP_SHAPEFILES, L"shp", L"shp shx dbf");
    m_pZoneFileCombo = AddFiles(CT_ZoneFile, T_QKP_ZONE_FILES, L"qwm", L"qwm");
    m_pJobCombo = new ABL::JobComboLineC(0);
    m_pJobCombo->SetLabel(Text(P_QKP_JOB));
    m_pJobCombo->SetEmptyAllowed(true);
    AddCtrl(m_pJobCombo, CT_Job);

    m_pZoneCountCtrl = new GUI::ComboLineCtrlC(CT_Count, Text(P_QKP_ZONE_COUNT), GUI::IC_Int);
    m_pDescriptionCtrl = new GUI::ComboLineCtrlC(CT_Description, Text(P_QKP_DESCRIPTION), GUI::IC_String);
    // These two only show what ScanSource finds, so they can't take the focus.
    for (GUI::ComboLineCtrlC* const line : {m_pZoneCountCtrl, m_pDescriptionCtrl}) {
        line->SetCtrlState(GUI::CS_FocusUnable);
        AddCtrl(line);
    }
}

GTK::GtkFileComboLineC* SelectZoneFileDialogC::AddFiles(int id, TextT title, const wchar_t* extension,
                                                        const wchar_t* set)
{
    auto* const files = new GTK::GtkFileComboLineC(m_model.m_eZoneFileDevice, L"Data/Zone", extension);
    files->SetLabel(Text(P_QKP_ZONE_FILE));
    files->SetShowExtension(false);
    files->SetAllowDelete(true);
    files->SetOfferNone(true);
    files->SetNameMode(true);
    // A shapefile is several files of one name, so its line passes shp, shx and dbf here, while a
    // zone file is a single qwm.
    files->SetFixedExtension(set);
    files->SetTitle(Text(title));
    files->SetEmptyAllowed(true);
    AddCtrl(files, id);
    return files;
}

void SelectZoneFileDialogC::OnInitDialog()
{
    StandardDialogC::OnInitDialog();
    m_pZoneFileType->GetComboBoxInputCtrl()->SetSelectedId(m_model.m_eZoneFileType);
    // Only the line of the remembered type gets the remembered name, as that name means nothing to
    // the other two.
    switch (m_model.m_eZoneFileType) {
        case ZoneSourceT::ZK_Shapefile:
            m_pShapefileCombo->SetSelectedFileName(m_model.m_strZoneFileName);
            break;
        case ZoneSourceT::ZK_ZoneFile:
            m_pZoneFileCombo->SetSelectedFileName(m_model.m_strZoneFileName);
            break;
        case ZoneSourceT::ZK_Job:
            m_pJobCombo->GetJobComboBox()->Select(
                m_model.m_strZoneFileName, static_cast<ABL::AppSystemInfoC::eDevicesT>(m_model.m_eZoneFileDevice));
            break;
    }
    // Attached after the selections are restored, so that restoring them doesn't set off a scan
    // each time. The first switch of lines and the first scan are therefore called by hand.
    m_oTypeChangedCmd.Attach(m_pZoneFileType->GetSubject());
    m_oSourceChangedCmd.Attach(m_pShapefileCombo->GetSubject());
    m_oSourceChangedCmd.Attach(m_pZoneFileCombo->GetSubject());
    m_oSourceChangedCmd.Attach(m_pJobCombo->GetSubject());
    ShowSourceCtrl();
    ScanSource();
}

void SelectZoneFileDialogC::ShowSourceCtrl()
{
    const ZoneSourceT::KindT type = GetZoneFileType();
    m_pShapefileCombo->Show(type == ZoneSourceT::ZK_Shapefile);
    m_pZoneFileCombo->Show(type == ZoneSourceT::ZK_ZoneFile);
    m_pJobCombo->Show(type == ZoneSourceT::ZK_Job);
    m_pZoneCountCtrl->SetLabel(Text(type == ZoneSourceT::ZK_Shapefile ? P_QKP_AREA_COUNT : P_QKP_ZONE_COUNT));
    Explain();
}

void SelectZoneFileDialogC::Explain()
{
    const StringC job = m_model.m_oControlJob.Ptr()->GetJobName();
    // The part about the control job is left out while none has a name, and the part about own
    // files when the source is a job. With neither, the text is empty.
    StringC text = job.IsEmpty() ? StringC() : GUI::FormatText(APP_ID, L_QKP_STAKED_JOB, job) + L" ";
    if (GetZoneFileType() != ZoneSourceT::ZK_Job) {
        text += Text(L_QKP_OWN_FILES);
    }
    SetText(text);
}

ZoneSourceT::KindT SelectZoneFileDialogC::GetZoneFileType() const
{
    return static_cast<ZoneSourceT::KindT>(m_pZoneFileType->GetComboBoxInputCtrl()->GetSelectedId());
}

StringC SelectZoneFileDialogC::GetFileName() const
{
    switch (GetZoneFileType()) {
        case ZoneSourceT::ZK_Shapefile:
            return m_pShapefileCombo->GetSelectedFilePath();
        case ZoneSourceT::ZK_ZoneFile:
            return m_pZoneFileCombo->GetSelectedFilePath();
        default:
            // No selected job gives an empty name, which ScanSource and the controller take as
            // nothing chosen.
            const ODM::DbDatabaseInfoC* const job = m_pJobCombo->GetJobComboBox()->GetSelectedDbInfo();
            return job != nullptr ? job->GetJobName() : StringC();
    }
}

bool SelectZoneFileDialogC::IsFileMissing() const
{
    const ZoneSourceT::KindT type = GetZoneFileType();
    // Only the visible file line counts, and a job is not reported as missing. While this is true,
    // OnControllerClosed leaves the remembered source in the model untouched.
    return (type == ZoneSourceT::ZK_Shapefile && m_pShapefileCombo->IsFileMissing()) ||
           (type == ZoneSourceT::ZK_ZoneFile && m_pZoneFileCombo->IsFileMissing());
}

int SelectZoneFileDialogC::GetDevice() const
{
    switch (GetZoneFileType()) {
        case ZoneSourceT::ZK_Shapefile:
            return m_pShapefileCombo->GetDevice();
        case ZoneSourceT::ZK_ZoneFile:
            return m_pZoneFileCombo->GetDevice();
        default:
            return m_pJobCombo->GetJobComboBox()->GetSelectedDevice();
    }
}

ODM::DbDatabaseC* SelectZoneFileDialogC::OpenJob()
{
    const ABL::JobComboBoxC& jobs = *m_pJobCombo->GetJobComboBox();
    // The selection is tested before it is passed to Open. The database belongs to m_job, so the
    // pointer outlives this call; as a scan opens the job too, LoadZoneFile fetches its pointer
    // after scanning.
    const bool isOpen = GetZoneFileType() == ZoneSourceT::ZK_Job && jobs.GetSelectedDbInfo() != nullptr &&
                        m_job.Open(jobs.GetSelectedDbInfo(), jobs.GetSelectedDevice());
    return isOpen ? m_job.GetDatabase() : nullptr;
}

std::optional<ZoneSourceT> SelectZoneFileDialogC::ScanSource()
{
    const GUI::BusyIndicatorC busy;
    const StringC name = GetFileName();
    ZonesDataFileC& zones = m_model.m_zonesFile;
    // Stays empty without a name, which then clears both result lines and hides F4 just as a
    // failed scan does.
    std::optional<ZoneSourceT> source;
    if (!name.IsEmpty()) {
        const ZoneSourceT::KindT type = GetZoneFileType();
        // For a job that can't be opened, ScanJobZones gets null.
        source = type == ZoneSourceT::ZK_Shapefile  ? zones.ScanShapefile(name)
                 : type == ZoneSourceT::ZK_ZoneFile ? zones.ScanZoneFile(name)
                                                    : zones.ScanJobZones(OpenJob());
    }
    if (source) {
        m_pZoneCountCtrl->SetValue(source->m_iZoneCount);
        m_pDescriptionCtrl->SetText(source->m_strDescription);
    } else {
        m_pZoneCountCtrl->SetEmpty();
        m_pDescriptionCtrl->SetEmpty();
    }
    // Must follow each scan, or F4 would offer to view a source that is no longer chosen or can't
    // be read.
    m_keys.ShowKey(F4, source.has_value());
    m_keys.RefreshKeys();
    return source;
}

}  // namespace QKP
