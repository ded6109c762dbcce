/*
 * Asks the user whether lines go on beyond their ends, applies the answer to the lines, and
 * projects points on the second line. CheckLineExtensionResults collects how the point lies to up
 * to three lines, puts one question for all that are due, and keeps the answer as bits in
 * m_iExtensions. UpdateExtendStatus turns these bits into a call on each line, and
 * ProjectPointToSecondLine uses the same bits. One answer thus holds for all these lines and for
 * later points too.
 */
#include "API_Assert.h"
#include "GUI_Format.h"
#include "GUI_MessageDialog.h"
#include "WP_ConfigContainer.h"
#include "WP_SelectedDesign.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutModel.h"
#include "WP_Tokens.h"

namespace WP {
namespace {

// Bits, so that answers given at different times can be joined; EX_Both is 1 | 2.
enum ExtensionsT { EX_Horizontal = 1, EX_Vertical = 2, EX_Both = 3 };

/// A line of which the user may be asked whether it goes on beyond its ends.
struct ExtendedLineT {
    RoadStringlineC* m_pLine = nullptr;
    int m_iRoleToken = NO_TOKEN;
    RCL::ExtStatusT m_horizontal = RCL::EXT_None;
    RCL::ExtStatusT m_vertical = RCL::EXT_None;
};

bool IsBeyondEnd(RCL::ExtStatusT status)
{
    return status == RCL::EXT_BeforeStart || status == RCL::EXT_BeyondEnd;
}

/// Where the present section meets the line.
ExtendedLineT GetLineInSection(RoadStringlineC* line, int roleToken, const SetoutModelC& model)
{
    ExtendedLineT result{line, roleToken};
    const auto section = line == nullptr ? GMP::RefCountPtrC<CrossSectionC>() : model.GetSection();
    if (section.IsNull()) {
        return result;
    }
    const ElementIdentityC id(line->GetUniqueId(), line->GetSourceData(), line->GetSourceDatabase());
    RCL::CollectionC<GMP::RefCountPtrC<RCL::SectionNodeC>> nodes;
    GMP::RefCountPtrC<RCL::SectionNodeC> node;
    // The status is taken from a single node. When the section does not meet the line, or meets it
    // more than once, both statuses stay EXT_None and the line raises no question.
    if (section->GetNodeCollect(id, nodes) == 1 && nodes.GetItem(0, node)) {
        result.m_horizontal = node->GetExtStatus(RCL::ALN_Horizontal);
        result.m_vertical = node->GetExtStatus(RCL::ALN_Vertical);
    }
    return result;
}

/// @param roles the lines in question, for the text's three places
int AskForExtensions(const std::array<StringC, 3>& roles, bool isHorizontal, bool isVertical, int extensions)
{
    const int token = isHorizontal && isVertical ? M_WP_ERR_OUTSIDE_LINES_TOK
                      : isHorizontal             ? M_WP_ERR_OUTSIDE_LINES_HORIZ_ONLY_TOK
                                                 : M_WP_ERR_OUTSIDE_LINES_VERT_ONLY_TOK;
    const StringC text = GUI::FormatText(TEXTS, token, roles[0], roles[1], roles[2]);

    enum KeyT { KEY_Horizontal, KEY_Both, KEY_Vertical, KEY_No };
    auto* const question = new GUI::MessageDialogC(GUI::MessageDialogC::MT_Question, 6601, text);
    if (isHorizontal) {
        question->SetKey(KEY_Horizontal, StringC(TEXTS, K_WP_6601_HZ_TOK));
    }
    if (isHorizontal && isVertical) {
        question->SetKey(KEY_Both, StringC(TEXTS, K_WP_6601_HZ_AND_V_TOK));
    }
    if (isVertical) {
        question->SetKey(KEY_Vertical, StringC(TEXTS, K_WP_6601_VT_TOK));
    }
    question->SetKey(KEY_No, StringC(TEXTS, K_WP_6601_NO_TOK));
    question->Show();
    switch (question->GetKey()) {
        case KEY_Horizontal:
            // Added to what was agreed before: with EX_Vertical (2) already set, this answer gives
            // 3. A no likewise leaves earlier answers standing.
            return extensions | EX_Horizontal;
        case KEY_Both:
            return EX_Both;
        case KEY_Vertical:
            return extensions | EX_Vertical;
        default:
            return extensions;
    }
}

}  // namespace

// The cross-section must already be cut for this point, because the statuses of the second and the
// working line are read from its nodes; that of the centreline comes from the projection. With
// messages ignored, neither the question nor the update of the lines takes place.
void SetoutMethodI::CheckLineExtensionResults(RoadStringlineC* centreline,
                                              GMP::RefCountPtrC<RCL::Project3DResultC>& result,
                                              RoadStringlineC* secondLine, RoadStringlineC* workingLine)
{
    if (result.IsNull() || m_bIgnoreMessages) {
        return;
    }
    const SetoutModelC& model = *GetSetoutModel();
    // CutBesidePoint passes no working line when it is the centreline itself. In the stringline
    // types the centreline is then the line that the user selected, and the text has to call it
    // so.
    const bool isSelected = workingLine == nullptr && IsCheckLineExtensions();  // else the user has chosen no line
    // In the order in which the text names them.
    const ExtendedLineT lines[] = {
        {centreline, isSelected ? P_WP_SELECTED_LINE_TOK : P_WP_CENTERLINE_TOK,
         result->GetExtStatus(0, RCL::ALN_Horizontal), result->GetExtStatus(0, RCL::ALN_Vertical)},
        GetLineInSection(workingLine, P_WP_SELECTED_LINE_TOK, model),
        GetLineInSection(secondLine, P_WP_2ND_LINE_TOK, model),
    };

    // Filled from the front, so a line that is not due leaves no hole: if the second line alone is
    // due, its name is in the first place and the other two stay empty. Three lines cannot overrun
    // it.
    std::array<StringC, 3> roles;
    std::size_t roleCount = 0;
    bool isHorizontal = false;
    bool isVertical = false;
    for (const ExtendedLineT& line : lines) {
        // Asking a line marks it as asked, so both are always asked.
        const bool horizontalDue = line.m_pLine != nullptr && IsBeyondEnd(line.m_horizontal) &&
                                   !line.m_pLine->HasHorizExtensionQuestionBeenAsked(line.m_horizontal);
        const bool verticalDue = line.m_pLine != nullptr && IsBeyondEnd(line.m_vertical) &&
                                 !line.m_pLine->HasVertExtensionQuestionBeenAsked(line.m_vertical);
        if (horizontalDue || verticalDue) {
            roles[roleCount++] = StringC(" - ") + StringC(TEXTS, line.m_iRoleToken);
        }
        isHorizontal |= horizontalDue;
        isVertical |= verticalDue;
    }
    if (isHorizontal || isVertical) {
        m_iExtensions = AskForExtensions(roles, isHorizontal, isVertical, m_iExtensions);
    }
    // Done without a new question as well, since an earlier answer has to be combined with the
    // statuses of the present point.
    for (const ExtendedLineT& line : lines) {
        UpdateExtendStatus(line.m_pLine, line.m_horizontal, line.m_vertical);
    }
}

// A direction that was not agreed to is passed as EXT_None, whatever its status. With
// EX_Horizontal alone, a point beyond both ends extends the line horizontally and not vertically.
void SetoutMethodI::UpdateExtendStatus(RoadStringlineC* line, RCL::ExtStatusT horizontal,
                                       RCL::ExtStatusT vertical) const
{
    if (line != nullptr) {
        line->ExtendLine((m_iExtensions & EX_Horizontal) != 0 ? horizontal : RCL::EXT_None,
                         (m_iExtensions & EX_Vertical) != 0 ? vertical : RCL::EXT_None);
    }
}

GMP::RefCountPtrC<RCL::Project3DResultC> SetoutMethodI::ProjectPointToSecondLine(const GMP::Point3DC& point)
{
    const ObjectWizardModelC* const wizard = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    SetoutModelC* const model = GetSetoutModel();
    if (!VERIFY(wizard != nullptr) || !VERIFY(model != nullptr)) {
        return {};
    }
    const auto line = wizard->GetSelectedLine(ObjectWizardModelC::LINE_2nd).Cast<RoadStringlineC>();
    // Results of the point before must not remain when there is no line or no point. The caller
    // then gets a null pointer, whereas a projection that finds nothing comes back as an empty
    // result.
    if (line.IsNull() || point.IsEmpty()) {
        for (const int id : {MVI_ActSta2ndLine, MVI_ActHosPnt2ndLine, MVI_ActVosPnt2ndLine, MVI_ActPrjPnt2ndLine}) {
            model->InitValue(id);
        }
        return {};
    }
    auto projection = ProjectOnLine(*line, point, m_secondLineInfos);
    // First, else the point before would decide whether this one has values beyond an end.
    UpdateExtendStatus(line.Get(), projection->GetExtStatus(0, RCL::ALN_Horizontal),
                       projection->GetExtStatus(0, RCL::ALN_Vertical));
    line->HandleProjPtExtStatus(projection, m_bIgnoreMessages);

    // Read after HandleProjPtExtStatus, which decides whether a point beyond an end keeps its
    // foot.
    const GMP::Point3DC foot = projection->GetPoint(0);
    RCL::ChainageC chainage;
    line->GetChainage(chainage, projection->GetDistance2D());
    model->SetStr(MVI_Nam2ndLine, line->GetName());
    model->SetChainage(MVI_ActSta2ndLine, chainage);
    // What is left to the defined position beside the line. An offset of 3.50 with 3.00 defined
    // gives 0.50; a point at 101.50 over a foot at 101.20 with 0.10 defined gives 0.20.
    model->SetDouble(MVI_ActHosPnt2ndLine, projection->GetOffset(0) - model->GetDouble(MVI_DefOff2ndLine));
    model->SetDouble(MVI_ActVosPnt2ndLine,
                     RCL::DoubleC(point.GetZ() - foot.GetZ()) - model->GetDouble(MVI_DefHgtDif2ndLine));
    model->SetPt3D(MVI_ActPrjPnt2ndLine, foot);
    return projection;
}

}  // namespace WP
