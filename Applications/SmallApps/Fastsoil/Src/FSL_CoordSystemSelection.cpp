/*
 * Lets the user pick a coordinate system and copies the parts that a ground system can be built on
 * into the model's base. The list starts with the last choice or else the job's own system.
 * Continuing checks the chosen system, asks before leaving out a part that cannot be carried over,
 * and closes the screen only when the base is complete. A geoid model is taken over only if its
 * file is found on a device.
 */
#include "FSL_CoordSystemSelection.h"
#include "FSL_Texts.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_CreateCtrl.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_File.h"
#include "API_HostTexts.h"
#include "CPI_Sensor.h"
#include "FSL_Model.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "ODM_DbCscsModel.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbTransformationSet.h"

#include <filesystem>

namespace FSL {
namespace {

using M = FastsoilModelC;
constexpr int JOB_DATA_ERROR = 9997;

}  // namespace

CoordSystemSelectionControllerC::CoordSystemSelectionControllerC(FastsoilModelC* model) : m_model(*model)
{
    VERIFY(SetModel(model));
    SetTitle(StringC(APP_ID, T_FSL_CHOOSE_SYSTEM));
    SetKey(F1, StringC(0, HT_Continue));
    auto* dialog = new GUI::StandardDialogC;
    dialog->SetText(StringC(APP_ID, L_FSL_CHOOSE_SYSTEM));
    if (auto* line = dynamic_cast<GUI::ComboLineCtrlC*>(ABL::CreateCtrl(ABL::SMC_TYP_CoordinateSystem))) {
        m_pSystems = line->GetComboBoxInputCtrl();
        dialog->AddCtrl(line, M::MI_COORD_SYSTEM);
    }
    VERIFY(m_pSystems != nullptr);
    AddDialog(1, dialog, true);
}

void CoordSystemSelectionControllerC::OnInitController()
{
    GControllerC::OnInitController();
    const StringC last = m_model.GetItemWStr(M::MI_COORD_SYSTEM);
    // The last choice wins if the list still has it; otherwise the measurement job's system is
    // preselected, or the entry for none.
    if (m_pSystems == nullptr || (!last.IsEmpty() && m_pSystems->SetSelectedStr(last))) {
        return;
    }
    ODM::DbDatabaseC* job = ABL::GetMeasurementJob();
    const auto system = job != nullptr ? job->GetJob()->GetCoordinateSystem() : ODM::DbTransformationSetRefC();
    m_pSystems->SetSelectedStr(system.IsNull() ? StringC(0, HT_None) : system->GetName());
}

void CoordSystemSelectionControllerC::OnF1Pressed()
{
    const StringC name = m_pSystems != nullptr ? m_pSystems->GetSelectedStr() : StringC();
    if (name.IsEmpty() || name == StringC(0, HT_None)) {
        GUI::ShowInfoText(StringC(APP_ID, I_FSL_NO_SYSTEM));
        return;
    }
    try {
        // Loading comes first, so ChooseSystem is not reached for a system that was refused or
        // could not be read.
        if (LoadCoordinateSystem(name)) {
            m_model.ChooseSystem(name);
            Close(EC_KEY_CONT);
        }
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error, 1, JOB_DATA_ERROR);
    }
}

bool CoordSystemSelectionControllerC::LoadCoordinateSystem(const StringC& name)
{
    // Emptied first so that no part of an earlier choice survives; after a refusal below it may be
    // partly filled, and the next attempt starts from empty again.
    M::BaseSystemT& base = m_model.m_base = {};
    ODM::DbDatabaseC* job = ABL::GetMeasurementJob();
    const auto system = ODM::DbTransformationSetC::Find(job, name);
    if (!VERIFY(!system.IsNull())) {
        return false;
    }
    if (system->GetProjection().IsNull()) {
        GUI::Tell(9000, StringC(APP_ID, M_FSL_NO_PROJECTION));
        return false;
    }
    base.m_projection = system->GetProjection();
    // The base has no place for this correction or for a local transformation, and
    // WriteGroundSystem sets a local one of its own, so both are dropped with the user's consent.
    const auto correction = system->GetCscsModel();
    if (!correction.IsNull() &&
        !GUI::Ask(9001, GUI::FormatText(APP_ID, M_FSL_WITHOUT_CORRECTION, correction->GetName()))) {
        return false;
    }
    if (!system->GetLocalTransformation().IsNull() &&
        !GUI::Ask(9001, GUI::FormatText(APP_ID, M_FSL_WITHOUT_LOCAL, name))) {
        return false;
    }
    // Another type, a missing file or a declined offer leaves m_geoidModel null. GroundScaleC then
    // takes the entered height as ellipsoidal instead of orthometric.
    if (const auto geoid = system->GetGeoidModel(); !geoid.IsNull()) {
        constexpr int fileThatCanBeTakenOver = 2;
        if (geoid->GetType() != fileThatCanBeTakenOver) {
            if (!GUI::Ask(9002, GUI::FormatText(APP_ID, M_FSL_WITHOUT_GEOID, geoid->GetName()))) {
                return false;
            }
        } else if (!FindGeoidFile(geoid->GetFileName(), base.m_strGeoidPath)) {
            if (!GUI::Ask(9003,
                          GUI::FormatText(APP_ID, M_FSL_GEOID_FILE_MISSING, geoid->GetFileName(), geoid->GetName()))) {
                return false;
            }
        } else if (GUI::Ask(9004, GUI::FormatText(APP_ID, M_FSL_USE_GEOID, geoid->GetName()))) {
            base.m_geoidModel = geoid;
        }
    }
    base.m_ellipsoid = system->GetEllipsoid();
    base.m_datumTransformation = system->GetDatumTransformation();
    return VERIFY(!base.m_ellipsoid.IsNull());
}

bool FindGeoidFile(const StringC& fileName, StringC& path)
{
    for (const unsigned device : CPI::SensorC::Devices) {
        StringC folder;
        // The first device in the list wins; an empty name is skipped because the folder itself
        // would exist and pass for a file.
        if (!fileName.IsEmpty() && CPI::Sensor()->GetPath(device, CPI::SensorC::ftGeoid, folder) == CPI::RC_OK &&
            std::filesystem::exists(API::ToSystemPath(folder + fileName))) {
            path = folder + fileName;
            return true;
        }
    }
    return false;
}

}  // namespace FSL
