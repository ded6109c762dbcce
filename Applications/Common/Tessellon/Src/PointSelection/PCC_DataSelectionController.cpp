/*
 * Lets the user choose data from the database of one job, building on the general data management
 * controller.
 */
#include "PCC_DataSelectionController.h"

#include "ABL_AppSystemInfo.h"

namespace PCC {

DataSelectionController::DataSelectionController(int jobKind, const ABL::DMSettingsC& settings)
    : DataManagementControllerC(
          ABL::AppSystemInfoC::Instance()->GetJobDatabase(static_cast<ABL::AppSystemInfoC::JobModeT>(jobKind)),
          settings),
      m_iJobKind(jobKind)
{
}

void DataSelectionController::OnInitController()
{
    // Read before the base class starts up and posted after it.
    m_setTitle.m_strTitle = GetTitle();
    DataManagementControllerC::OnInitController();
    if (!m_setTitle.m_strTitle.IsEmpty()) {
        m_setTitle.Post(0, 0);
    }
}

bool DataSelectionController::ConfirmClose(bool leaving)
{
    // The base is asked first. Leaving skips TakeSelection; otherwise its false keeps the
    // controller open.
    return DataManagementControllerC::ConfirmClose(leaving) && (leaving || TakeSelection());
}

}  // namespace PCC
