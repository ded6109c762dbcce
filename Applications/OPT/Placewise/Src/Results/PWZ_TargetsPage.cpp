#include "PWZ_TargetsPage.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "GUI_ListMultiColCtrl.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_TableDialog.h"
#include "PWZ_AppModel.h"
#include "PWZ_ResectionResultsController.h"

#include <algorithm>
#include <vector>

namespace PWZ {
namespace {

StringC MakeColumnHeader(int token, int kind)
{
    const StringC unit = GUI::UnitText(kind);
    return unit.IsEmpty() ? StringC(0, token) : StringC(0, token) + " " + unit;
}

StringC ReflectorUsageToString(int usage)
{
    switch (usage) {
        case ResectionTarget::TU_PositionAndHeight:
            return "3D";
        case ResectionTarget::TU_Position:
            return "2D";
        case ResectionTarget::TU_Height:
            return "1D";
        default:
            VERIFY(usage == ResectionTarget::TU_None);
            return StringC(0, HT_No);
    }
}

}  // namespace

TargetsPage::TargetsPage(ResectionResultsController& results, AppModel* model)
    : m_results(results), m_pTargetList(new GUI::ListMultiColCtrlC), m_modelObserver([this](int item, int) {
          if (item == ResectionResultsModel::MI_Easting) {  // written at each result
              FillTargetList();
          }
      })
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
    m_pTargetList->SetId(1);
    VERIFY(AddDialog(1, new GUI::TableDialogC(m_pTargetList), true));
    VERIFY(SetModel(model));
    m_modelObserver.Attach(model->GetItemsSubject());
}

AppModel* TargetsPage::GetAppModel() const
{
    return static_cast<AppModel*>(GetModel());
}

void TargetsPage::OnInitController()
{
    FillTargetList();
    SetKey(F3, StringC(0, HT_KeyOnOff));
    SetKey(F4, StringC(0, HT_KeyRemove));
    ControllerC::OnInitController();
}

void TargetsPage::FillTargetList()
{
    const short selected = m_pTargetList->GetSelectedId();
    m_pTargetList->Clear();
    short row = 0;
    for (const auto& target : GetAppModel()->GetResection()->Targets()->GetAll()) {
        m_pTargetList->AddRow(row);
        FillRow(row++, *target);
    }
    if (row > 0) {
        m_pTargetList->SetSelectedId(std::clamp<short>(selected, 0, static_cast<short>(row - 1)));
    }
}

void TargetsPage::FillRow(short row, const ResectionTarget& target)
{
    const TargetResidualsT residuals = GetAppModel()->GetResection()->Results()->GetResiduals(target);
    const bool isOutlier =
        residuals.m_direction.outlier != 0 || residuals.m_distance.outlier != 0 || residuals.m_height.outlier != 0;
    const auto write = [&](int column, double value, int kind) {
        constexpr int withoutUnit = 0;
        m_pTargetList->SetCellText(
            column, row,
            IsValueDefined(&value) ? GUI::FormatValue(value, kind, withoutUnit) : StringC(0, HT_NoneShort));
    };
    m_pTargetList->SetCellText(CH_PointId, row, target.GetPointId());
    m_pTargetList->SetCellText(CH_Use, row, ReflectorUsageToString(target.GetUsage()));
    m_pTargetList->SetCellText(CH_ErrorFlag, row, isOutlier ? StringC("!") : StringC(0, HT_NoneShort));
    write(CH_DeltaHz, residuals.m_direction.value, GUI::IC_Angle);
    write(CH_DeltaDist, residuals.m_distance.value, GUI::IC_Distance);
    write(CH_DeltaHeight, residuals.m_height.value, GUI::IC_Distance);
    write(CH_DeltaEast, residuals.m_dEasting, GUI::IC_Distance);
    write(CH_DeltaNorth, residuals.m_dNorthing, GUI::IC_Distance);
}

std::shared_ptr<ResectionTarget> TargetsPage::GetSelectedTarget() const
{
    const auto& targets = GetAppModel()->GetResection()->Targets()->GetAll();
    const auto row = static_cast<std::size_t>(m_pTargetList->GetSelectedId());
    return row < targets.size() ? targets[row] : nullptr;
}

void TargetsPage::Recalculate()
{
    GetAppModel()->GetResection()->Calculate();
    GetAppModel()->UpdateResults();
    m_results.UpdateKeys();
}

void TargetsPage::OnF3Pressed()
{
    const auto target = GetSelectedTarget();
    if (target == nullptr) {
        return;
    }
    using Target = ResectionTarget;
    const bool hasHeight = target->GetSourcePosition().GetNumOfDimensions() == 3;
    const std::vector<int> usages = hasHeight ? std::vector<int>{Target::TU_PositionAndHeight, Target::TU_Position,
                                                                 Target::TU_Height, Target::TU_None}
                                              : std::vector<int>{Target::TU_Position, Target::TU_None};
    const auto present = std::ranges::find(usages, target->GetUsage());
    const bool isLast = present == usages.end() || present + 1 == usages.end();
    target->SetUsage(isLast ? usages.front() : *(present + 1));
    Recalculate();
}

void TargetsPage::OnF4Pressed()
{
    const auto target = GetSelectedTarget();
    if (target != nullptr && GUI::ShowHostMessage(HT_ConfirmDeleteTarget) == GUI::MessageDialogC::MBR_Yes) {
        GetAppModel()->GetResection()->Targets()->Remove(target);
        Recalculate();
    }
}

}  // namespace PWZ
