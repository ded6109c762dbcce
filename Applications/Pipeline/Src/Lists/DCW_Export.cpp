/*
 * Adds the pipeline's own data to the export of TLY. Rows can get columns with their results on
 * the reference line, and welds the attributes of the joint ahead. The dialog writes these two
 * choices into the model, and the controller reads them there when it is asked for the header and
 * for the texts of a row.
 */
#include "DCW_Export.h"

#include "DCW_KnownItem.h"
#include "DCW_Message.h"
#include "DCW_Model.h"
#include "GUI_CheckBoxCtrl.h"
#include "ODM_DbCodeDescriptor.h"
#include "TLY_DataText.h"
#include "TLY_PointList.h"

namespace DCW {
namespace {

class ExportDialogC : public TLY::ExportDialogC {
public:
    explicit ExportDialogC(PipelineModelC& model) : TLY::ExportDialogC(model), m_pipeline(model)
    {
        constexpr int helpId = 210;
        SetHelpId(helpId, APP_ID);
    }

    void OnInitDialog() override
    {
        // Both boxes must exist before the base class sets up the dialog, as OnCtrlChanged uses
        // one of them without a null check and could be called from there.
        m_pIncludeChainageAndOffsets = new GUI::CheckBoxCtrlC(StringC(APP_ID, TX_WithChainage));
        m_pIncludeChainageAndOffsets->SetValue(m_pipeline.m_bExportChainage);
        m_pAppendJointAheadAttributes = new GUI::CheckBoxCtrlC(StringC(APP_ID, TX_WithJointAhead));
        m_pAppendJointAheadAttributes->SetValue(m_pipeline.m_bExportJointAhead);
        TLY::ExportDialogC::OnInitDialog();
        AddCtrl(m_pIncludeChainageAndOffsets);
        AddCtrl(m_pAppendJointAheadAttributes);
    }

    void UpdateData() override
    {
        m_pipeline.m_bExportChainage = m_pIncludeChainageAndOffsets->IsChecked();
        m_pipeline.m_bExportJointAhead = m_pAppendJointAheadAttributes->IsChecked();
        TLY::ExportDialogC::UpdateData();
    }

    void OnCtrlChanged() override
    {
        TLY::ExportDialogC::OnCtrlChanged();
        const bool canAppend = !IsInventoryData() && m_pipeline.m_bUseItemId;
        m_pAppendJointAheadAttributes->SetCtrlState(canAppend ? GUI::CS_ReadWrite : GUI::CS_Disabled);
    }

private:
    PipelineModelC& m_pipeline;
    GUI::CheckBoxCtrlC* m_pIncludeChainageAndOffsets = nullptr;  ///< the dialog's, as the next one
    GUI::CheckBoxCtrlC* m_pAppendJointAheadAttributes = nullptr;
};

}  // namespace

ExportControllerC::ExportControllerC(PipelineModelC* model) : TLY::ExportControllerC(model) {}

PipelineModelC& ExportControllerC::GetPipelineModel() const
{
    return static_cast<PipelineModelC&>(*GetModel());
}

TLY::ExportDialogC* ExportControllerC::CreateExportDialog()
{
    return new ExportDialogC(GetPipelineModel());
}

StringC ExportControllerC::GetAdditionalHeader()
{
    StringC header;
    if (GetPipelineModel().m_bExportChainage) {
        for (const StringC& title : GetPipelineModel().GetOwnColumns()) {
            header += L"," + title;
        }
    }
    return header;
}

StringC ExportControllerC::GetAdditionalItemData(const TLY::PointRowDataC& row)
{
    StringC text;
    if (GetPipelineModel().m_bExportChainage) {
        const LineResultsT results = ReadLineResults(row.m_refTP);
        for (const std::optional<double>& value : {results.m_chainage, results.m_offset, results.m_heightDifference}) {
            // A missing value still gets its comma, so the fields after it stay in their columns:
            // without an offset, two commas follow each other there.
            text += L"," + (value ? GetPipelineModel().FormatExportLength(*value) : StringC());
        }
    }
    return text;
}

StringC ExportControllerC::GetAdditionalAttributeData(const TLY::PointRowDataC& row)
{
    const PipelineModelC& model = GetPipelineModel();
    // The box in the dialog keeps its tick while it is disabled, so the use of item ids is tested
    // here again.
    if (!model.m_bExportJointAhead || !model.m_bUseItemId || !model.IsRole(row.m_strCode, CMI_WELD)) {
        return {};
    }
    const StringC jointId = ReadItemOfPoint(row.m_refTP).GetValue(model.GetRoleName(CMI_WELD_JOINT_AHEAD));
    const auto joint = jointId.IsEmpty() ? std::nullopt : FindKnownItem(model, jointId);
    const auto code =
        joint ? ODM::DbCodeDescriptorC::Find(model.GetJob(), joint->m_strCode) : ODM::DbCodeDescriptorRefC();
    // Also the way out when the weld names no joint or an unknown one, as the code is null then.
    if (code.IsNull()) {
        return {};
    }
    StringC fields;
    // The first field gets no comma and each further one has it in front, so two attributes give
    // "a","b". The text of GetAdditionalItemData, in contrast, starts with a comma.
    for (const char* separator = ""; const auto& attribute : code->GetAttributeDescriptors()) {
        fields += StringC(std::exchange(separator, ",")) + TLY::ToQuotedField(joint->GetValue(attribute->GetName()));
    }
    return fields;
}

}  // namespace DCW
