/*
 * Tracks for the plan and the profile of a road line which extension is accepted, and uses that to
 * keep or invalidate projected points. ExtendLine sets the accepted status, HandleProjPtExtStatus
 * compares each projection with it and reports gaps, and UseExtensions drops all of this state
 * when the setting is applied. Cross sections take another path: CutStringline builds a node, and
 * the free functions at the end judge whether it is a usable cut, either strictly or with the
 * extensions the line has accepted.
 */
#include "WP_RoadStringline.h"

#include "API_Log.h"
#include "WP_CrossSectionNode.h"
#include "WP_Messages.h"
#include "WP_RoadModel.h"
#include "WP_Tokens.h"

#include <exception>
#include <utility>

namespace WP {
namespace {

// Both ends count alike here; a gap is not an end.
bool IsBeyondEnd(RCL::ExtStatusT status)
{
    return status == RCL::EXT_BeforeStart || status == RCL::EXT_BeyondEnd;
}

}  // namespace

RoadStringlineC::RoadStringlineC(const RoadStringlineC& other) : RoadStringlineC()
{
    *this = other;
    // Reset after the assignment, so that a copy starts unasked whatever its source had been
    // asked.
    m_horizontal.m_bAsked = false;
    m_vertical.m_bAsked = false;
}

// Changes the accepted status alone; what has been reported or asked stays as it was.
void RoadStringlineC::ExtendLine(RCL::ExtStatusT horizontal, RCL::ExtStatusT vertical)
{
    m_horizontal.m_eStatus = horizontal;
    m_vertical.m_eStatus = vertical;
}

void RoadStringlineC::DeactivateExtStatus()
{
    ExtendLine(RCL::EXT_None, RCL::EXT_None);
    // Forgetting the reported gap lets the next one be announced again in continuous measuring.
    m_horizontal.m_eReported = RCL::EXT_None;
    m_vertical.m_eReported = RCL::EXT_None;
}

void RoadStringlineC::UseExtensions(bool use)
{
    // What belongs to the former setting is dropped first: polyline info, accepted statuses,
    // reported gaps and asked questions.
    InvalidatePolyline3DInfo();
    DeactivateExtStatus();
    m_horizontal.m_bAsked = m_vertical.m_bAsked = false;
    StringlineC::UseExtensions(use);
}

bool RoadStringlineC::StoreChainageShift()
{
    try {
        return StringlineC::StoreChainageShift();
    } catch (const std::exception& error) {
        API::Log(nullptr, 6, "Chainage shift of line %u can't be stored: %s", GetUniqueId(), error.what());
    }
    return false;
}

// Returns true when there is nothing left to ask. EXT_None gives true and leaves the flag alone;
// for another status the first call gives false and sets the flag, and further calls give true
// until a copy or UseExtensions clears it.
bool RoadStringlineC::ExtensionT::TakeQuestion(RCL::ExtStatusT status)
{
    if (status == RCL::EXT_None) {
        return true;
    }
    return std::exchange(m_bAsked, true);
}

bool RoadStringlineC::ExtensionT::IsReportDue(RCL::ExtStatusT status, bool continuous) const
{
    // An extended line has the status of each point before the user is told of it.
    return status == RCL::EXT_InGap && (!continuous || m_eReported != RCL::EXT_InGap);
}

// The two ends are interchangeable: a line accepted as EXT_BeyondEnd also holds at
// EXT_BeforeStart. A gap never holds, not even when m_eStatus is itself EXT_InGap.
bool RoadStringlineC::ExtensionT::HoldsAt(RCL::ExtStatusT status) const
{
    return status == RCL::EXT_None || (IsBeyondEnd(status) && IsBeyondEnd(m_eStatus));
}

// Shows one message for both alignments. If the horizontal gap was already reported in continuous
// mode and a vertical one is new, just the vertical text appears.
void RoadStringlineC::ReportGap(RCL::ExtStatusT horizontal, RCL::ExtStatusT vertical)
{
    const bool continuous = IsContinuousMeasureModeActive();
    const bool isHorizontalDue = m_horizontal.IsReportDue(horizontal, continuous);
    const bool isVerticalDue = m_vertical.IsReportDue(vertical, continuous);
    if (!isHorizontalDue && !isVerticalDue) {
        return;
    }
    // Before the message: measuring goes on while it is shown.
    if (isHorizontalDue) {
        m_horizontal.m_eStatus = m_horizontal.m_eReported = horizontal;
    }
    if (isVerticalDue) {
        m_vertical.m_eStatus = m_vertical.m_eReported = vertical;
    }
    GenericMessageBox(6611,
                      isHorizontalDue && isVerticalDue ? M_WP_IN_HZ_AND_VT_GAP_TOK
                      : isHorizontalDue                ? M_WP_IN_HZ_GAP_TOK
                                                       : M_WP_IN_VT_GAP_TOK,
                      GUI::MessageDialogC::MBR_Ok, GUI::MessageDialogC::MT_Information);
}

void RoadStringlineC::HandleProjPtExtStatus(GMP::RefCountPtrC<RCL::Project3DResultC>& result, bool ignoreMessages)
{
    if (result.IsNull()) {
        return;
    }
    const RCL::ExtStatusT horizontal = result->GetExtStatus(0, RCL::ALN_Horizontal);
    const RCL::ExtStatusT vertical = result->GetExtStatus(0, RCL::ALN_Vertical);
    // Comes before the checks below because a reported gap replaces the accepted status. An
    // extension accepted earlier therefore no longer holds after the gap.
    if (!ignoreMessages) {
        ReportGap(horizontal, vertical);
    }
    // Where the plan has a gap there is no design, whatever the profile says.
    const bool isNowhere = horizontal != RCL::EXT_None && !IsBeyondEnd(horizontal);
    // With a horizontal gap and a vertical EXT_None both alignments become invalid. With an
    // unaccepted horizontal EXT_BeyondEnd and a vertical EXT_None the height stays valid and the
    // horizontal part alone is dropped.
    if (isNowhere || !m_vertical.HoldsAt(vertical)) {
        result->Invalidate(0, RCL::ALN_Vertical);
    }
    if (!m_horizontal.HoldsAt(horizontal)) {
        result->Invalidate(0, RCL::ALN_Horizontal);
    }
    for (const auto alignment : {RCL::ALN_Horizontal, RCL::ALN_Vertical}) {
        // Stricter than for entry 0: an accepted extension does not help entry 1.
        if (result->GetExtStatus(1, alignment) != RCL::EXT_None) {
            result->Invalidate(1, alignment);
        }
    }
}

void RoadStringlineC::CutStringline(const GMP::LineC& cuttingLine, GMP::RefCountPtrC<RCL::SectionNodeC>& node,
                                    bool useCache, const RCL::StringlineC* centreline)
{
    // An empty cutting line leaves the node null. Otherwise a node is created even without a
    // crossing, so callers need the HasStringlineCutFailed functions and not just a null test.
    node = {};
    if (cuttingLine.IsEmpty()) {
        return;
    }
    GMP::RefCountPtrC<RCL::Polyline3DInfoI> info;
    const auto crossing = Cut(cuttingLine, centreline != nullptr ? *centreline : *this, info);
    if (useCache) {
        // The cache holds the info of the latest cut and nothing older.
        m_infos.Clear();
        m_infos.Add(info);
    }
    // Extensions and gaps both lead to UT_None; the node's own status tells them apart later.
    const bool isOnLine = !crossing.IsNull() && crossing->GetExtStatus(0, RCL::ALN_Horizontal) == RCL::EXT_None &&
                          crossing->GetExtStatus(0, RCL::ALN_Vertical) == RCL::EXT_None;
    node = new CrossSectionNodeC(GMP::RefCountPtrC<RCL::StringlineC>(this), crossing,
                                 isOnLine ? CrossSectionNodeC::UT_Normal : CrossSectionNodeC::UT_None);
}

namespace {

/// @param accepted extensions that count as the line itself; EXT_None for none
bool IsCut(const RCL::SectionNodeC& node, RCL::ExtStatusT acceptedHz, RCL::ExtStatusT acceptedVt, bool checkVertical)
{
    // Compared exactly, unlike HoldsAt: if EXT_BeyondEnd is accepted, a cut at EXT_BeforeStart
    // does not count.
    const auto counts = [&node](RCL::AlignmentT alignment, RCL::ExtStatusT accepted) {
        const RCL::ExtStatusT status = node.GetExtStatus(alignment);
        return status == RCL::EXT_None || (status == accepted && status != RCL::EXT_InGap);  // nobody accepts a gap
    };
    // Without checkVertical neither a missing height nor the vertical status matters.
    return node.GetOffset().IsValid() && counts(RCL::ALN_Horizontal, acceptedHz) &&
           (!checkVertical || (node.GetHeight().IsValid() && counts(RCL::ALN_Vertical, acceptedVt)));
}

}  // namespace

bool HasStringlineCutFailed(const GMP::RefCountPtrC<RCL::SectionNodeC>& node, bool checkVertical)
{
    return node.IsNull() || !IsCut(*node, RCL::EXT_None, RCL::EXT_None, checkVertical);
}

// The answer depends on the statuses the line has at the time of the call, so the same node can
// fail before an extension is accepted and pass afterwards. A null line counts as failed.
bool HasStringlineCutFailedIncludingExtensions(const GMP::RefCountPtrC<RCL::SectionNodeC>& node,
                                               RoadStringlineC* stringline, bool checkVertical)
{
    return node.IsNull() || stringline == nullptr ||
           !IsCut(*node, stringline->GetHorizExtStatus(), stringline->GetVertExtStatus(), checkVertical);
}

}  // namespace WP
