#include "EXP_Progress.h"

#include "API_HostTexts.h"

namespace EXP {

ExportProgress::ExportProgress()
{
    constexpr int writing = 7358;

    m_dialog.SetTitle(StringC(0, writing));
    m_dialog.Show();
}

void ExportProgress::ShowProgress(int percent, StageT stage)
{
    if (stage != m_stage) {
        m_stage = stage;
        m_dialog.SetTitle(StringC(0, HT_CopyingImages));
    }
    m_dialog.SetProgress(percent);
}

}  // namespace EXP
