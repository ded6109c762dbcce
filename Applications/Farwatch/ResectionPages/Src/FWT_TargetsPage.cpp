#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FWT_ResectionResultsPages.h"
#include "GMP_Undefined.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "GUI_ListMultiColCtrl.h"
#include "GUI_Message.h"
#include "GUI_TableDialog.h"
#include "PWZ_Resection.h"
#include "PWZ_ResectionResultsModel.h"

#include <algorithm>

namespace FWT {
namespace {

using ModelT = PWZ::ResectionResultsModel;
using TargetT = PWZ::ResectionTarget;

enum TargetColumnT {
    CH_ErrorFlag,
    CH_PointId,
    CH_Use,
    CH_DeltaHz,
    CH_DeltaDist,
    CH_DeltaHeight,
    CH_DeltaEast,
    CH_DeltaNorth,
};

StringC MakeColumnHeader(int token, int kind)
{
    const StringC unit = GUI::UnitText(kind);
    return unit.IsEmpty() ? StringC(0, token) : StringC(0, token) + " " + unit;
}

StringC ReflectorUsageToString(int usage)
{
    switch (usage) {
        case TargetT::TU_None:
            return {0, HT_UsageNone};
        case TargetT::TU_Position:
            return "2D";
        case TargetT::TU_Height:
            return "1D";
        case TargetT::TU_PositionAndHeight:
            return "3D";
        default:
            VERIFY(!"usage");
            return {};
    }
}

int GetNextUsage(int usage)
{
    switch (usage) {
        case TargetT::TU_PositionAndHeight:
            return TargetT::TU_Position;
        case TargetT::TU_Position:
            return TargetT::TU_Height;
        case TargetT::TU_Height:
            return TargetT::TU_None;
        default:
            return TargetT::TU_PositionAndHeight;
    }
}

StringC FormatResidual(double value, int kind)
{
    return GMP::IsNAN(value) ? StringC(0, HT_NoneShort) : GUI::FormatValue(value, kind, 0);
}

}  // namespace

TargetsPage::TargetsPage(ModelT& results) : ResectionPage(results), m_pTargetList(new GUI::ListMultiColCtrlC)
{
    VERIFY(AddDialog(1, new GUI::TableDialogC(m_pTargetList), true));
}

void TargetsPage::OnInitController()
{
    AddColumns();
    FillTargetList();
    SetKey(F3, StringC(0, HT_KeyOnOff));
    SetKey(F4, StringC(0, HT_KeyRemove));
    m_resultsObserver.Attach(GetResults().GetItemSubject(ModelT::MI_Easting));  // set by each computation
    ResectionPage::OnInitController();
}

void TargetsPage::AddColumns()
{
    m_pTargetList->AddCol(StringC(0, MD_POINT_ID_TOK), CH_PointId);
    m_pTargetList->AddCol(StringC(0, MD_OUT_OF_LIMIT_TOK), CH_ErrorFlag);
    m_pTargetList->AddCol(StringC(0, MD_STP_USE_TOK), CH_Use);
    m_pTargetList->AddCol(MakeColumnHeader(MD_STP_DELTA_HZ_ANGLE_TOK, GUI::IC_Angle), CH_DeltaHz);
    m_pTargetList->AddCol(MakeColumnHeader(MD_STP_DELTA_DIST_TOK, GUI::IC_Distance), CH_DeltaDist);
    m_pTargetList->AddCol(MakeColumnHeader(MD_STP_DELTA_HEIGHT_TOK, GUI::IC_Distance), CH_DeltaHeight);
    m_pTargetList->AddCol(MakeColumnHeader(MD_STP_DELTA_EAST_TOK, GUI::IC_Distance), CH_DeltaEast);
    m_pTargetList->AddCol(MakeColumnHeader(MD_STP_DELTA_NORTH_TOK, GUI::IC_Distance), CH_DeltaNorth);
    m_pTargetList->AddColumnView({CH_PointId, CH_Use, CH_ErrorFlag, CH_DeltaHz, CH_DeltaDist});
    m_pTargetList->AddColumnView({CH_PointId, CH_Use, CH_ErrorFlag, CH_DeltaEast, CH_DeltaNorth});
    m_pTargetList->AddColumnView({CH_PointId, CH_Use, CH_ErrorFlag, CH_DeltaHeight});
}

void TargetsPage::FillTargetList()
{
    const short selected = m_pTargetList->GetSelectedId();
    const PWZ::Resection& resection = *GetResults().GetResection();
    m_pTargetList->Clear();
    short row = 0;
    for (const auto& target : resection.Targets()->GetAll()) {
        const PWZ::TargetResidualsT fit = resection.Results()->GetResiduals(*target);
        const bool isOutlier = fit.m_direction.outlier != 0 || fit.m_distance.outlier != 0;
        m_pTargetList->AddRow(row);
        m_pTargetList->SetCellText(CH_PointId, row, target->GetPointId());
        m_pTargetList->SetCellText(CH_ErrorFlag, row, isOutlier ? "!" : "---");
        m_pTargetList->SetCellText(CH_Use, row, ReflectorUsageToString(target->GetUsage()));
        m_pTargetList->SetCellText(CH_DeltaHz, row, FormatResidual(fit.m_direction.value, GUI::IC_Angle));
        m_pTargetList->SetCellText(CH_DeltaDist, row, FormatResidual(fit.m_distance.value, GUI::IC_Distance));
        m_pTargetList->SetCellText(CH_DeltaHeight, row, FormatResidual(fit.m_height.value, GUI::IC_Distance));
        m_pTargetList->SetCellText(CH_DeltaEast, row, FormatResidual(fit.m_dEasting, GUI::IC_Distance));
        m_pTargetList->SetCellText(CH_DeltaNorth, row, FormatResidual(fit.m_dNorthing, GUI::IC_Distance));
        ++row;
    }
    // The one below takes the place of a removed one, behind the last the one above.
    m_pTargetList->SetSelectedId(std::min<short>(selected, static_cast<short>(row - 1)));
}

std::shared_ptr<TargetT> TargetsPage::GetSelectedTarget() const
{
    const auto& targets = GetResults().GetResection()->Targets()->GetAll();
    const short row = m_pTargetList->GetSelectedId();
    return row >= 0 && row < static_cast<short>(targets.size()) ? targets[static_cast<std::size_t>(row)] : nullptr;
}

void TargetsPage::OnF3Pressed()
{
    if (const auto target = GetSelectedTarget()) {
        target->SetUsage(GetNextUsage(target->GetUsage()));
        GetResults().CalculateResults();
    }
}

void TargetsPage::OnF4Pressed()
{
    const auto target = GetSelectedTarget();
    if (target != nullptr && GUI::ShowHostMessage(HT_ConfirmDeleteTarget) == GUI::MessageDialogC::MBR_Yes) {
        GetResults().GetResection()->Targets()->Remove(target);
        GetResults().CalculateResults();
    }
}

}  // namespace FWT
