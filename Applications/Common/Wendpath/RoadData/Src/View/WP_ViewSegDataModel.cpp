/*
 * Finds the elements of plan and profile at the selected line's current place and walks from there
 * to their neighbours. The constructor fills one entry of m_elements per alignment; Step probes a
 * point just past an entry's end and refills that entry through Show or ShowGap. Both describe the
 * ends with MakeEnd, which gets the chainage from GetChainage. An entry that was not filled stays
 * at EXT_Invalid, and Step then refuses before it touches the null info.
 */
#include "WP_ViewSegDataModel.h"

#include "WP_RoadLayer.h"
#include "WP_ViewDataModel.h"

namespace WP {

namespace {

/// Inside an element, not at a joint with the next one.
constexpr double INSIDE = 1e-6;

/// The end at which a transition is as straight as the line before or after it.
bool IsStraightEnd(int type, bool start)
{
    // A clothoid into an arc of radius 300 has no radius at its start and 300 at its end. Types
    // not listed are asked for a radius at both ends.
    switch (type) {
        case RCL::ET_ClothoidIn:
        case RCL::ET_CubicIn:
        case RCL::ET_BlossIn:
            return start;
        case RCL::ET_ClothoidOut:
        case RCL::ET_CubicOut:
        case RCL::ET_BlossOut:
            return !start;
        default:
            return false;
    }
}

/// Without what only elements have.
ViewSegDataModelC::EndT GetPlace(const ViewSegDataModelC::EndT& end)
{
    // Type, direction and radius keep their defaults, so the type stays ET_Gap.
    ViewSegDataModelC::EndT place;
    place.m_point = end.m_point;
    place.m_chainage = end.m_chainage;
    return place;
}

}  // namespace

ViewSegDataModelC::ViewSegDataModelC(const ViewDataModelC& data)
{
    const auto layer = data.GetSelectedRoadLayer();
    const auto node = data.GetNode(data.GetSelectedLineId());
    if (layer.IsNull() || node.IsNull()) {
        return;
    }
    m_line = layer->GetStringlineById(data.GetSelectedLineId());
    m_centreline = layer->GetCentreline();
    m_chainageLine = layer->GetChainageStringline();
    InfoT info;
    if (m_line.IsNull() || m_line->ComputePoint(node->GetDistance(RCL::ALN_Horizontal), 0.0, 0.0, &info).IsNull()) {
        return;
    }
    Show(RCL::ALN_Horizontal, info);
    // Heights that stand in the vertices have no elements.
    if (m_line->HasVerticalAlignment()) {
        if (info->GetExtStatus(RCL::ALN_Vertical) == RCL::EXT_InGap) {
            ShowGap(RCL::ALN_Vertical, info);
        } else {
            Show(RCL::ALN_Vertical, info);
        }
    }
}

StringC ViewSegDataModelC::GetStringlineName() const
{
    return m_line.IsNull() ? StringC() : m_line->GetName();
}

RCL::DoubleC ViewSegDataModelC::GetLength(RCL::AlignmentT alignment) const
{
    const ElementT& element = m_elements[alignment];
    // Before the line's start or beyond its end only one limit is a real place, so a difference
    // would mean nothing. A gap from 100 to 130 gives 30.
    const bool hasEnds = element.m_status == RCL::EXT_None || element.m_status == RCL::EXT_InGap;
    return hasEnds ? RCL::DoubleC(element.m_dTo - element.m_dFrom) : RCL::DoubleC();
}

RCL::ChainageC ViewSegDataModelC::GetChainage(const GMP::Point3DC& point, double distance) const
{
    RCL::ChainageC chainage;
    if (m_chainageLine.IsNull() || m_centreline.IsNull()) {
        return chainage;
    }
    // On the chainage line itself the distance is enough, and no foot is needed.
    if (m_line->GetUniqueId() == m_chainageLine->GetUniqueId()) {
        m_chainageLine->GetChainage(chainage, distance);
        return chainage;
    }
    // Square to the centreline, and from there to the line that chainages count on.
    GMP::Point3DC foot = point;
    if (m_centreline->GetUniqueId() != m_chainageLine->GetUniqueId()) {
        RCL::CollectionC<InfoT> infos;
        RCL::CollectionC<GMP::RefCountPtrC<RCL::Project3DResultC>> feet;
        GMP::RefCountPtrC<RCL::Project3DResultC> nearest;
        m_centreline->Project(point, infos, feet);
        // Only the first foot counts, and only if it lies on the centreline proper; otherwise the
        // chainage stays empty.
        if (!feet.GetItem(0, nearest) || nearest->GetExtStatus(0, RCL::ALN_Horizontal) != RCL::EXT_None) {
            return chainage;
        }
        foot = nearest->GetPoint();
    }
    return m_chainageLine->FindFoot(foot).m_chainage;
}

ViewSegDataModelC::EndT ViewSegDataModelC::MakeEnd(RCL::AlignmentT alignment, const InfoT& info, double distance,
                                                   bool start) const
{
    EndT end;
    InfoT standing = info;
    // Two elements meet at a joint, so type, direction and radius are read a little within: for
    // 300 to 380 at 300.000001 and 379.999999. Plan position and chainage belong to the exact
    // distance.
    const auto inside = m_line->ComputePoint(start ? distance + INSIDE : distance - INSIDE, 0.0, 0.0, &standing);
    const auto place = m_line->ComputePoint(distance, 0.0, 0.0, &standing);
    if (inside.IsNull() || place.IsNull()) {
        return end;
    }
    const bool hasHeight = inside->GetExtStatus(0, RCL::ALN_Vertical) == RCL::EXT_None;
    end.m_point = place->GetPoint();
    end.m_point.SetZ(hasHeight ? inside->GetPoint().GetZ() : GMP::UNDEFINED);
    end.m_chainage = GetChainage(end.m_point, distance);
    end.m_iType = inside->GetElementType(alignment);
    end.m_direction = inside->GetDirection(alignment);
    if (!IsStraightEnd(end.m_iType, start)) {
        end.m_radius = inside->GetRadius(alignment);
    }
    return end;
}

void ViewSegDataModelC::Show(RCL::AlignmentT alignment, const InfoT& info)
{
    ElementT& element = m_elements[alignment];
    element.m_info = info;
    element.m_status = info->GetExtStatus(alignment);
    element.m_dFrom = info->GetElementStart(alignment).GetDbl();
    element.m_dTo = element.m_dFrom + info->GetElementLength(alignment).GetDbl();
    // Cleared first, since outside the line only one end is filled below and the other must not
    // keep values of the previous element.
    element.m_start = element.m_end = EndT();
    if (element.m_status == RCL::EXT_None) {
        element.m_start = MakeEnd(alignment, info, element.m_dFrom, true);
        element.m_end = MakeEnd(alignment, info, element.m_dTo, false);
    } else if (element.m_status == RCL::EXT_BeforeStart) {
        // The flag names the side on which the line lies, not the end of this stretch: the line
        // begins at m_dTo, and its first element lies after it.
        element.m_end = GetPlace(MakeEnd(alignment, info, element.m_dTo, true));
    } else if (element.m_status == RCL::EXT_BeyondEnd) {
        element.m_start = GetPlace(MakeEnd(alignment, info, element.m_dFrom, false));
    }
}

void ViewSegDataModelC::ShowGap(RCL::AlignmentT alignment, const InfoT& behind)
{
    ElementT& element = m_elements[alignment];
    element.m_info = behind;
    element.m_status = RCL::EXT_InGap;
    element.m_dTo = behind->GetElementStart(alignment).GetDbl();
    element.m_end = GetPlace(MakeEnd(alignment, behind, element.m_dTo, true));
    // Seen from the far side, what lies just before that is the element in front of the gap.
    InfoT front = behind;
    m_line->ComputePoint(element.m_dTo - INSIDE, 0.0, 0.0, &front);
    // With parts from 0 to 100 and 130 to 300 the probe at 129.999999 yields the element of the
    // first part, and 0 + 100 is where the gap begins.
    element.m_dFrom = (front->GetElementStart(alignment) + front->GetElementLength(alignment)).GetDbl();
    element.m_start = GetPlace(MakeEnd(alignment, front, element.m_dFrom, false));
}

bool ViewSegDataModelC::Step(RCL::AlignmentT alignment, bool forward)
{
    const ElementT& element = m_elements[alignment];
    const bool isGap = element.m_status == RCL::EXT_InGap;
    // The info of a gap belongs to the element behind it. Even if that is the last one, the step
    // forward into it must be allowed, so gaps skip this check.
    if (element.m_status == RCL::EXT_Invalid ||
        (!isGap && (forward ? element.m_info->IsLast(alignment) : element.m_info->IsFirst(alignment)))) {
        return false;
    }
    const InfoT before = element.m_info;
    InfoT info = before;
    if (m_line->ComputePoint(forward ? element.m_dTo + INSIDE : element.m_dFrom - INSIDE, 0.0, 0.0, &info).IsNull()) {
        return false;
    }
    // Another part means that a gap was jumped. Without !isGap a step back out of the gap would
    // find another part as well and show the same gap again.
    if (!isGap && info->GetPartNumber(alignment) != before->GetPartNumber(alignment)) {
        // The element behind the gap is the new one on the way forward and the old one on the way
        // back.
        ShowGap(alignment, forward ? info : before);
    } else {
        Show(alignment, info);
    }
    return true;
}

}  // namespace WP
