#include "GUIEx_FileTableDialog.h"

#include "API_Assert.h"
#include "GUIEx_FileComboModel.h"
#include "GUIEx_FileListCtrl.h"
#include "GUIEx_FileListIterator.h"
#include "GUIEx_FileManagementController.h"
#include "GUI_Screen.h"

namespace GUIEx {

FileTableDialogC::FileTableDialogC(FileComboModelC* model)
    : m_listObserver([this](int event, int) { OnListEvent(event); })
{
    VERIFY(SetModel(model));
}

void FileTableDialogC::OnInitDialog()
{
    const auto* model = dynamic_cast<FileComboModelC*>(GetModel());
    VERIFY(model != nullptr && model->GetListIterator() != nullptr);
    if (model == nullptr || model->GetListIterator() == nullptr) {
        return;
    }
    m_pFileListCtrl = new FileListCtrlC(model->GetListIterator());
    m_pFileListCtrl->OfferNone(model->m_Options[FileComboModelC::FO_NoFile]);
    AddCtrl(m_pFileListCtrl);
    m_listObserver.Attach(m_pFileListCtrl->GetSubject());
    TableDialogC::OnInitDialog();
}

void FileTableDialogC::RefreshList(bool rescan)
{
    VERIFY(m_pFileListCtrl != nullptr);
    if (m_pFileListCtrl != nullptr) {
        static_cast<FileListIteratorC*>(m_pFileListCtrl->GetListIterator())->Refresh(rescan);
        m_pFileListCtrl->Refresh(true);
    }
}

void FileTableDialogC::OnListEvent(int event)
{
    if (event == GUI::EV_RowConfirmed) {
        auto* controller = dynamic_cast<FileManagementControllerC*>(GUI::ScreenC::Instance()->GetActiveController());
        if (controller != nullptr) {
            controller->OnF1Pressed();
        }
    }
}

}  // namespace GUIEx
