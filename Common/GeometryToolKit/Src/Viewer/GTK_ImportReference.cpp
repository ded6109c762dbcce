/*
 * Brings a reference line into the model, either from a job or from KVT files, and stores it in a
 * target database if the model has one. The dialog keeps its choices in the model: a new source
 * rebuilds the lines below it, a new job is opened in m_importJob and refills the references, a
 * new device reopens the file folders. On F1 the controller calls UpdateData first, so that the
 * model holds what the screen shows, then checks the selection, builds the geometry, remembers the
 * choices in m_lastImport and stores last.
 */
#include "GTK_ImportReference.h"

#include "ABL_CoordinateSystem.h"
#include "ABL_DatabaseListIterator.h"
#include "ABL_JobComboBox.h"
#include "ABL_MemoryDeviceCtrl.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CPI_Sensor.h"
#include "GTK_Model.h"
#include "GTK_References.h"
#include "GTK_ReferencesList.h"
#include "GTK_Texts.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_TextCtrl.h"
#include "IO_Path.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbTransformationSet.h"

#include <filesystem>

namespace GTK {
namespace {

enum CoordSysKindT { CSK_None = 0, CSK_Wgs84 = 8 };

// A source that is neither road nor rail falls through to survey, which is right for DSC_Job.
// DSC_RoadKvt does not come here, because ShowSource sends it to the file lines.
int GetSubKind(int dataSource)
{
    return dataSource == DSC_RoadJob   ? ODM::DbJobC::SK_Road
           : dataSource == DSC_RailJob ? ODM::DbJobC::SK_Rail
                                       : ODM::DbJobC::SK_Survey;
}

}  // namespace

GtkImportReferenceDialogC::GtkImportReferenceDialogC(GtkModelC* model)
    : m_pModel(model),
      m_sourceObserver([this](int event, int) {
          if (event == GUI::EV_Chosen) {
              OnImportDataSourceChange();
          }
      }),
      m_jobObserver([this](int event, int) {
          if (event == GUI::EV_Chosen) {
              OnImportJobChange(false);
          }
      }),
      m_deviceObserver([this](int event, int) {
          if (event == GUI::EV_Chosen) {
              InitKvtFileBrowserPath();
          }
      })
{
    constexpr int helpId = 386;
    SetHelpId(helpId);
    SetTitle(StringC(0, TX_Import));
    // Starts with the source of the last completed import, so ShowSource below builds the lines
    // that belong to it.
    model->m_nImportDataSource = model->m_lastImport.m_nDataSource;
    auto* source = new GUI::ComboLineCtrlC(CID_DataSource, StringC(0, TX_Source), GUI::IC_ComboBox);
    GUI::ComboBoxCtrlC& box = *source->GetComboBoxInputCtrl();
    box.AddItem(StringC(0, TX_SourceJob), DSC_Job);
    box.AddItem(StringC(0, TX_SourceRoadJob), DSC_RoadJob);
    box.AddItem(StringC(0, TX_SourceRailJob), DSC_RailJob);
    box.AddItem(StringC(0, TX_SourceRoadFiles), DSC_RoadKvt);
    box.SetSelectedId(model->m_nImportDataSource);
    AddCtrl(source);
    // Attached after the stored source has been selected, so that this selection cannot reach
    // OnImportDataSourceChange before the lines exist.
    m_sourceObserver.Attach(source->GetSubject());
    ShowSource(true);
}

// Replaces the lines below the source by walking over their ids. The ids of both layouts must
// therefore lie from CID_Job to CID_WhereFilesLie, and CID_DataSource outside that range, or the
// source line would be deleted during its own event. Ids that the present layout does not use are
// skipped.
void GtkImportReferenceDialogC::ShowSource(bool isFirst)
{
    for (int id = CID_Job; id <= CID_WhereFilesLie; ++id) {
        if (GUI::CtrlC* line = GetCtrl(id)) {
            RemoveCtrl(line);
            delete line;
        }
    }
    // These pointed into the lines just deleted. Null also tells which layout stands:
    // IsReferenceSelected tests m_pReferenceLine and UpdateData tests m_pAlignmentFile.
    m_pJobBox = nullptr;
    m_pReferenceLine = nullptr;
    m_pDevice = nullptr;
    m_pAlignmentFile = nullptr;
    m_pProfileFile = nullptr;
    if (m_pModel->m_nImportDataSource == DSC_RoadKvt) {
        CreateKvtRoadFileCombolines();
    } else {
        ShowJobLines(isFirst);
    }
}

// Builds the layout for the three kinds of job. The job box, the coordinate system line and the
// reference line must all exist before OnImportJobChange runs at the end, as it reads the first
// and writes to the other two.
void GtkImportReferenceDialogC::ShowJobLines(bool isFirst)
{
    const int source = m_pModel->m_nImportDataSource;
    m_pJobBox = new ABL::JobComboBoxC(GetSubKind(source));
    auto* job = new GUI::ComboLineCtrlC(CID_Job, StringC(0, TX_Job), GUI::IC_ComboBoxDyn);
    job->SetInputCtrl(m_pJobBox, GUI::IC_ComboBoxDyn);
    AddCtrl(job);
    m_jobObserver.Attach(job->GetSubject());

    auto* system = new GUI::ComboLineCtrlC(CID_CoordinateSystem, StringC(0, TX_CoordinateSystem), GUI::IC_String);
    system->SetCtrlState(GUI::CS_ReadOnly);
    AddCtrl(system);

    m_pReferenceLine = new GtkReferenceComboLineC(m_pModel, true);
    m_pReferenceLine->SetLabel(StringC(0, source == DSC_Job ? TX_Reference : TX_Alignment));
    AddCtrl(m_pReferenceLine, CID_Reference);
    if (source != DSC_Job) {
        // There is seldom more than one, behind the entry for none.
        GUI::ListIteratorC& jobs = *m_pJobBox->GetListIterator();
        // Steps past the entry for none to the first road or rail job, so the user need not open
        // the box. If Advance finds no job, the shown text is left as it is.
        jobs.Reset();
        if (jobs.Advance()) {
            jobs.EndNone();
            m_pJobBox->UpdateShownText();
        }
    }
    // Called directly, whether or not a job was chosen by hand, so that the references and the
    // coordinate system match what the new box has selected.
    OnImportJobChange(isFirst);
}

void GtkImportReferenceDialogC::CreateKvtRoadFileCombolines()
{
    m_pDevice = new ABL::MemoryDeviceCtrlC;
    // The remembered folders belong to the remembered device. If that device cannot be selected,
    // they are emptied together with the change to the default device; otherwise
    // InitKvtFileBrowserPath would take them for folders of the default one.
    if (!m_pDevice->SetSelectedMemDevice(m_pModel->m_lastImport.m_eKvtDevice)) {
        m_pModel->m_lastImport.m_eKvtDevice = ABL::AppSystemInfoC::GetDefaultDevice();
        m_pModel->m_lastImport.m_strKvtAlignmentFolder = StringC();
        m_pModel->m_lastImport.m_strKvtProfileFolder = StringC();
        m_pDevice->SetSelectedMemDevice(m_pModel->m_lastImport.m_eKvtDevice);
    }
    m_pAlignmentFile =
        new ABL::FileComboLineCtrlC(StringC(0, TX_AlignmentFile), StringC(0, TX_AlignmentFiles), "ALN*.KVT");
    m_pProfileFile = new ABL::FileComboLineCtrlC(StringC(0, TX_ProfileFile), StringC(0, TX_ProfileFiles), "PRF*.KVT");
    AddCtrl(m_pDevice, CID_Device);
    AddCtrl(m_pAlignmentFile, CID_AlignmentFile);
    AddCtrl(m_pProfileFile, CID_ProfileFile);
    AddCtrl(new GUI::TextCtrlC(StringC(0, TX_WhereRoadFilesLie)), CID_WhereFilesLie);
    // The observer and the first call come last, because InitKvtFileBrowserPath dereferences the
    // device control and both file lines.
    m_deviceObserver.Attach(m_pDevice->GetSubject());
    InitKvtFileBrowserPath();
}

// Points both file lines at a folder on the selected device. Each line gets its last folder if the
// device is still the last one used and the folder opens, otherwise the KVT folder next to the
// jobs: jobs in /data/Jobs give /data/KVT.
void GtkImportReferenceDialogC::InitKvtFileBrowserPath()
{
    const auto findJobs = [](ABL::AppSystemInfoC::eDevicesT on, StringC& jobs) {
        return CPI::Sensor()->GetPath(static_cast<unsigned>(on), CPI::SensorC::ftAddJobs, jobs) == CPI::RC_OK;
    };
    auto device = m_pDevice->GetSelectedDevice();
    StringC jobs;
    const bool isThere = findJobs(device, jobs);
    // Without a path for the jobs the default device is taken instead. If that has none either,
    // the file lines stay untouched.
    if (!isThere) {
        device = ABL::AppSystemInfoC::GetDefaultDevice();
        m_pDevice->SetSelectedMemDevice(device);
        if (!VERIFY(findJobs(device, jobs))) {
            return;
        }
    }
    // Beside the jobs.
    const auto folder = std::filesystem::weakly_canonical(IO::Path::ToFilesystemPath(jobs)).parent_path() / "KVT";
    // With an error code the call does not throw for a folder that cannot be made.
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    // Compared after the possible change to the default device, so it speaks of the device really
    // in use.
    const bool isLastDevice = device == m_pModel->m_lastImport.m_eKvtDevice;
    const auto open = [&](ABL::FileComboLineCtrlC& files, const StringC& lastFolder, const StringC& chosen,
                          const StringC& last) {
        // A file of this name on another device is another file.
        if (isLastDevice && !lastFolder.IsEmpty() && files.OpenFolder(lastFolder)) {
            // A name chosen since the dialog opened goes before the one from the last import.
            // UpdateData puts the former into the model, SaveLastImportParameters the latter into
            // m_lastImport.
            files.SelectFile(chosen.IsEmpty() ? last : chosen);
        } else {
            files.OpenFolder(StringC(folder.string()));
        }
    };
    const GtkModelC::LastImportT& lastImport = m_pModel->m_lastImport;
    open(*m_pAlignmentFile, lastImport.m_strKvtAlignmentFolder, m_pModel->m_strKvtAlignmentFile,
         lastImport.m_strKvtAlignmentFile);
    open(*m_pProfileFile, lastImport.m_strKvtProfileFolder, m_pModel->m_strKvtProfileFile,
         lastImport.m_strKvtProfileFile);
    // Told at the end, when the screen already shows the default device and its folders.
    if (!isThere) {
        GUI::ShowHostMessage(HT_DeviceMissing);
    }
}

void GtkImportReferenceDialogC::OnImportDataSourceChange()
{
    const auto* source = static_cast<GUI::ComboLineCtrlC*>(GetCtrl(CID_DataSource));
    const int chosen = source->GetComboBoxInputCtrl()->GetSelectedId();
    if (chosen != m_pModel->m_nImportDataSource) {
        // Who comes back to it finds what he had chosen there.
        UpdateData();
        // Only the plain job is remembered on the way out, as OnImportJobChange selects a
        // remembered job for DSC_Job alone. This must come before the new source is set, because
        // SaveLastImportParameters branches on it, and before ShowSource deletes the job box it
        // reads.
        if (m_pModel->m_nImportDataSource == DSC_Job) {
            SaveLastImportParameters();
        }
        m_pModel->m_nImportDataSource = chosen;
        // Going back to DSC_Job counts as a first showing, so the job and reference saved above
        // are looked up again.
        ShowSource(chosen == DSC_Job);
    }
}

// Moves the model from the job before to the one now selected, then fills the references and the
// coordinate system from it. With isFirst the remembered job and reference are preselected; after
// a choice by hand the old reference name is not searched for, since it came from another job.
void GtkImportReferenceDialogC::OnImportJobChange(bool isFirst)
{
    GtkModelC& model = *m_pModel;
    if (isFirst && model.m_nImportDataSource == DSC_Job && !model.m_lastImport.m_strJob.IsEmpty()) {
        m_pJobBox->Select(model.m_lastImport.m_strJob, model.m_lastImport.m_eJobDevice);
    }
    // Nothing may look into the job before any more.
    GtkReferenceComboBoxC& box = *m_pReferenceLine->GetReferenceComboBox();
    auto& references = static_cast<GtkReferencesListIteratorC&>(*box.GetListIterator());
    // Geometry, database and list rows are let go in this order before Open puts another job into
    // m_importJob, so none of them still refers to the old one.
    model.DeleteReferenceGeometry();
    model.SetDatabase(nullptr);
    references.Refresh(true);

    const ODM::DbDatabaseInfoC* info = m_pJobBox->GetSelectedDbInfo();
    // With no job selected the model gets no database and the import job is closed, so both agree
    // that there is nothing to read.
    model.SetDatabase(info != nullptr ? model.m_importJob.Open(info, m_pJobBox->GetSelectedDevice()) : nullptr);
    if (info == nullptr) {
        model.m_importJob.Close();
    }
    references.Refresh(true);
    if (isFirst && !model.m_lastImport.m_strReference.IsEmpty()) {
        references.Search(model.m_lastImport.m_strReference);
    }
    box.UpdateShownText();
    if (references.IsEmpty()) {
        box.SetSelectedStr(StringC(0, HT_None));
        references.EndNone();  // the next job offers its first line
    }
    // Set in both directions, because the line may have been locked by an empty job before.
    m_pReferenceLine->SetCtrlState(references.IsEmpty() ? GUI::CS_FocusUnable : GUI::CS_ReadWrite);
    ShowCoordinateSystem();
}

// Keeps kind and text in the model. A missing job, a missing system and a system of kind CSK_None
// all show the text for none. BuildReference needs the kind later, to leave out the grid
// comparison for CSK_Wgs84.
void GtkImportReferenceDialogC::ShowCoordinateSystem()
{
    const ODM::DbDatabaseC* job = m_pModel->m_importJob.GetDatabase();
    const auto system = job != nullptr ? job->GetJob()->GetCoordinateSystem() : ODM::DbTransformationSetRefC();
    m_pModel->m_nImportJobCoordSysKind = system.IsNull() ? int{CSK_None} : system->GetKind();
    // The null system has been mapped to CSK_None above, so GetName is reached only with a system
    // present.
    m_pModel->m_strControlJobCoordSys = m_pModel->m_nImportJobCoordSysKind == CSK_None ? StringC(0, TX_NoneInBrackets)
                                        : m_pModel->m_nImportJobCoordSysKind == CSK_Wgs84 ? StringC(0, TX_Wgs84)
                                                                                          : system->GetName();
    static_cast<GUI::ComboLineCtrlC*>(GetCtrl(CID_CoordinateSystem))->SetText(m_pModel->m_strControlJobCoordSys);
}

// A null reference line means the file layout. There the alignment file alone decides; a missing
// profile file does not stop the import.
bool GtkImportReferenceDialogC::IsReferenceSelected() const
{
    return m_pReferenceLine != nullptr ? !m_pModel->GetCurrentFeatureRef().IsNull()
                                       : !m_pModel->IsKvtAlignmentFileNameEmpty();
}

// Device and folders go straight into m_lastImport, but the file names only into the model's own
// fields. They reach m_lastImport through SaveLastImportParameters, once a reference has been
// built.
void GtkImportReferenceDialogC::UpdateData()
{
    StandardDialogC::UpdateData();
    if (m_pAlignmentFile != nullptr) {
        m_pModel->m_lastImport.m_eKvtDevice = m_pDevice->GetSelectedDevice();
        m_pModel->m_strKvtAlignmentFile = m_pAlignmentFile->GetFileName();
        m_pModel->m_lastImport.m_strKvtAlignmentFolder = m_pAlignmentFile->GetFolder();
        m_pModel->m_strKvtProfileFile = m_pProfileFile->GetFileName();
        m_pModel->m_lastImport.m_strKvtProfileFolder = m_pProfileFile->GetFolder();
    }
}

// The branch for jobs reads the controls, so this may only be called while the lines of
// m_nImportDataSource still stand.
void GtkImportReferenceDialogC::SaveLastImportParameters()
{
    GtkModelC& model = *m_pModel;
    if (model.m_nImportDataSource == DSC_RoadKvt) {
        model.m_lastImport.m_strKvtAlignmentFile = model.m_strKvtAlignmentFile;
        model.m_lastImport.m_strKvtProfileFile = model.m_strKvtProfileFile;
    } else {
        model.m_lastImport.m_strJob = model.m_importJob.GetJobName();
        model.m_lastImport.m_eJobDevice = m_pJobBox->GetSelectedDevice();
        model.m_lastImport.m_strReference = m_pReferenceLine->GetReferenceComboBox()->GetSelectedStr();
    }
}

GtkImportReferenceControllerC::GtkImportReferenceControllerC(GtkModelC* model)
{
    SetModel(model);
    // The target job becomes the viewing job, which GtkMapViewDialogC takes as the base of its
    // map. Both may be null.
    model->SetViewingVolumeJob(model->GetImportToDatabase());
    m_pDialog = new GtkImportReferenceDialogC(model);
    AddDialog(1, m_pDialog, true);
    SetKey(F1, StringC(0, HT_Continue));
}

GtkModelC& GtkImportReferenceControllerC::GetGtkModel() const
{
    return static_cast<GtkModelC&>(*GetModel());
}

// Returns true when the model holds a geometry that can be kept or stored. On false the user stays
// in the dialog with his choices.
bool GtkImportReferenceControllerC::BuildReference()
{
    GtkModelC& model = GetGtkModel();
    if (model.m_nImportDataSource == DSC_RoadKvt) {
        return model.CreateReferenceFromKvtRoadFiles();
    }
    const ODM::DbDatabaseC* source = model.m_importJob.GetDatabase();
    const ODM::DbDatabaseC* here = ABL::GetMeasurementJob();
    // Coordinates are taken over as they are only between jobs of the same grid. The comparison
    // needs both jobs, and a source in WGS84 is let through without it.
    if (source != nullptr && here != nullptr && model.m_nImportJobCoordSysKind != CSK_Wgs84 &&
        !ABL::IsSameGrid(*source, *here)) {
        GUI::Tell(MSG_OtherCoordinateSystem, StringC(0, TX_OtherCoordinateSystem));
        return false;
    }
    if (!model.CreateReferenceGeometry(true)) {
        return false;
    }
    // Only a notice, given once the geometry has been built; the import goes on without the
    // equations.
    if (const auto line = model.GetCurrentFeatureRef(); !line.IsNull() && !line->GetStationEquations().empty()) {
        GUI::Tell(MSG_WithoutEquations, GUI::FormatText(0, TX_WithoutEquations, line->GetName()));
    }
    const GtkReferenceGeometryC& reference = *model.GetReferenceGeometry();
    const bool isPlan = reference.GetGeometryType() == RT_Line2D || reference.GetGeometryType() == RT_Area2D;
    // Only a plan geometry whose points have heights leads to the question. An RT_Line3D, or an
    // RT_Line2D without heights, is finished here.
    if (!isPlan || !reference.Is3DPoints()) {
        return true;
    }
    const bool isTied = reference.IsBuiltFromTechPoints();
    const bool makeProfile = GUI::Ask(isTied ? MSG_MakeProfileFromPoints : MSG_MakeProfile,
                                      StringC(0, isTied ? TX_MakeProfileFromPoints : TX_MakeProfile));
    // Declining keeps the plan and counts as success; after a yes the result depends on the
    // transformation.
    return !makeProfile || model.TransformToReference3D();
}

void GtkImportReferenceControllerC::OnF1Pressed()
{
    GtkModelC& model = GetGtkModel();
    m_pDialog->UpdateData();
    if (!m_pDialog->IsReferenceSelected()) {
        GUI::Tell(MSG_ChooseLine, StringC(0, TX_ChooseLine));
        return;
    }
    if (!BuildReference()) {
        return;
    }
    // Remembered as soon as the reference is built, even if there is no target or storing fails
    // below.
    m_pDialog->SaveLastImportParameters();
    model.m_lastImport.m_nDataSource = model.m_nImportDataSource;
    // Without a target database the geometry stays in the model for whoever opened this
    // controller.
    if (model.GetImportToDatabase() == nullptr) {
        Close(EC_KEY_CONT);
        return;
    }
    const ODM::DbFeatureRefC stored = model.StoreReferenceGeometry(model.GetImportToDatabase(), true, false);
    if (stored.IsNull()) {
        return;
    }
    const StringC name = model.GetReferenceGeometry()->GetName();
    m_strStoredName = stored->GetName();
    // The stored line can have another name than the imported one. Then the question gives both,
    // so the user can find it.
    const StringC question = m_strStoredName == name ? GUI::FormatText(0, TX_Imported, name)
                                                     : GUI::FormatText(0, TX_ImportedAs, name, m_strStoredName);
    // A yes leaves the dialog open for the next import, a no closes it.
    if (!GUI::Ask(MSG_Imported, question)) {
        Close(EC_KEY_CONT);
    }
}

}  // namespace GTK
