/*
 * Shows the files that wait for upload, each with its last error, and sends them on F3. The list
 * reads the uploader's index through a PropertyTreeIterator: each child is one file, with the name
 * as its key and the error as its data. After a run the list is refreshed, since the uploader may
 * have changed the index.
 */
#include "FWT_UploadQueueController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FWT_CloudUploader.h"
#include "FWT_CycleUpload.h"
#include "FWT_PropertyTreeIterator.h"
#include "FWT_ShowMessage.h"
#include "FWT_Texts.h"
#include "GUIEx_ProgressDialog.h"
#include "GUIEx_Text.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_ListDynCtrl.h"
#include "GUI_ListRow.h"
#include "GUI_MessageDialog.h"
#include "GUI_TableDialog.h"
#include "IO_File.h"
#include "IO_Path.h"

#include <cstdlib>
#include <fstream>

namespace FWT {
namespace {

// The index keeps the error as a number in text, so changing the values of the Internet errors
// would give files already queued a wrong reason. Text without a number reads as 0, and codes not
// listed here leave the column empty.
StringC GetErrorText(const StringC& stored)
{
    switch (std::atoi(stored.ToUtf8().c_str())) {
        case Internet::E_CanNotStartSession:
        case Internet::E_CanNotConnectToServer:
        case Internet::E_CanNotOpenSendRequest:
        case Internet::E_CertificateRefused:
            return StringC(AT_AppId, V_FWT_ERR_CONNECTION);
        case Internet::E_IncorrectUserOrPassword:
            return StringC(AT_AppId, V_FWT_ERR_LOGIN);
        case Internet::E_FileRefused:
            return StringC(AT_AppId, V_FWT_ERR_REFUSED);
        default:
            return StringC();
    }
}

}  // namespace

class UploadQueueListDynControl : public GUI::ListDynCtrlC {
public:
    explicit UploadQueueListDynControl(const StringC& indexPath) : m_strIndexPath(indexPath)
    {
        VERIFY(AddCol(StringC(0, MD_COL_FTP_CLIENT_FILE_NAME_TOK), C_Filename));
        VERIFY(AddCol(StringC(0, MD_DATE_TOK), C_Date));
        VERIFY(AddCol(StringC(0, MD_TIME_TOK), C_Time));
        VERIFY(AddCol(StringC(0, MD_COL_FTP_CLIENT_SIZE_TOK), C_Size));
        VERIFY(AddCol(StringC(AT_AppId, MD_FWT_ERROR), C_Error));
    }

    // InitIterator and FillRow cast to this type without a check, so it must not change alone.
    GUI::ListIteratorC* CreateIterator() override { return new PropertyTreeIterator; }

    void InitIterator(GUI::ListIteratorC* list) override
    {
        auto& files = static_cast<PropertyTreeIterator&>(*list);
        // If the index cannot be read, the tree stays empty and so does the list.
        std::ifstream index(IO::Path::ToFilesystemPath(m_strIndexPath));
        files.ReadInfo(index);
        // Has to follow ReadInfo, which puts the position back to the root, and precede the base
        // class, which then finds the iterator on the first file.
        files.SetKey("Services.Vigilux");
        ListDynCtrlC::InitIterator(list);
    }

    bool FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row) override
    {
        const StringC name = list->GetElementStr();
        // The index holds bare names of files in its own directory. Date, time and size come from
        // the disk, and only the name and the error from the index.
        const auto path =
            IO::Path::ToFilesystemPath(IO::Path::Combine(IO::Path::GetDirectoryName(m_strIndexPath), name));
        const double time = IO::File::GetLastWriteTime(path);
        row->SetItemText(C_Filename, name);
        row->SetItemText(C_Date, GUI::Date2String(time));
        row->SetItemText(C_Time, GUI::Time2String(time));
        row->SetItemText(C_Size, GUIEx::FileSizeToString_IEC(IO::File::GetSize(path)));
        row->SetItemText(C_Error, GetErrorText(static_cast<PropertyTreeIterator*>(list)->GetElementData()));
        return true;
    }

private:
    enum ColumnT { C_Filename, C_Date, C_Time, C_Size, C_Error };

    StringC m_strIndexPath;
};

void UploadQueueController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_FWT_UPLOAD_QUEUE));
    m_pList = new UploadQueueListDynControl(m_uploader.GetIndexPath());
    VERIFY(AddDialog(1, new GUI::TableDialogC(m_pList), true));
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(F3, StringC(AT_AppId, K_FWT_UPLOAD));
    ControllerC::OnInitController();
}

void UploadQueueController::OnF1Pressed()
{
    Close(EC_KEY_CONT);
}

void UploadQueueController::OnF3Pressed()
{
    constexpr unsigned number = 8026;
    bool isSent = false;
    bool isCanceled = false;
    {
        // The block ends the progress dialog before a message is shown, which is why both results
        // are copied out of it.
        GUIEx::ProgressDialog progress;
        progress.SetText(StringC(AT_AppId, I_FWT_UPLOADING_TO_CLOUD));
        progress.Show();
        // The uploader gets a function to ask whether the user has cancelled, instead of the
        // dialog itself.
        isSent = m_uploader.ProcessCacheFolder([&progress] { return progress.IsCanceled(); });
        isCanceled = progress.IsCanceled();
    }
    if (!isSent) {
        ShowUploadError(m_uploader.GetError());
    } else if (!isCanceled && m_uploader.HasPendingFiles()) {
        // Nothing failed and nobody cancelled, yet files remain, so the user is told why instead
        // of seeing an unchanged list.
        ShowMessage(GUI::MessageDialogC::MT_Information, number, StringC(AT_AppId, M_FWT_OTHER_JOB));
    }
    // Needed after a failure or a cancel too, as some files may have gone out before it.
    m_pList->Refresh(true);
}

}  // namespace FWT
