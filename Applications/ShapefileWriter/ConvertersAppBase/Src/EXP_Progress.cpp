/*
 * Shows how far an export has come, in a dialog titled after the current stage.
 */
#include "EXP_Progress.h"

#include "API_HostTexts.h"

namespace EXP {
namespace {

StringC GetTitle(ProgressI::StageT stage)
{
    constexpr int copyingScans = 8612;

    switch (stage) {
        case ProgressI::PS_CopyingScans:
            return StringC(0, copyingScans);
        case ProgressI::PS_CopyingImages:
            return StringC(0, HT_CopyingImages);
        default:
            return StringC(0, HT_WritingFile);
    }
}

}  // namespace

ExportProgress::ExportProgress()
{
    // m_stage already has its initial value from the class, so the first title fits it.
    m_dialog.SetTitle(GetTitle(m_stage));
    m_dialog.Show();
}

void ExportProgress::ShowProgress(int percent, StageT stage)
{
    // Progress within the same stage leaves the title alone.
    if (stage != m_stage) {
        m_stage = stage;
        m_dialog.SetTitle(GetTitle(stage));
    }
    m_dialog.SetProgress(percent);
}

}  // namespace EXP
