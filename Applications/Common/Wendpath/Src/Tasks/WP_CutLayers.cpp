/*
 * Cuts road layers with a line square to the road at a given chainage and fills a collection with
 * the cross sections. FindSectionLine derives that line from the selected layer alone, and
 * CutLayers then applies the same line to this layer or to all layers, as the settings ask. The
 * place of a section in the collection tells its layer, so the loop adds one section per layer,
 * even for a layer it can't cut.
 */
#include "WP_CutLayers.h"

#include "API_Assert.h"
#include "GUI_BusyIndicator.h"
#include "WP_ConfigContainer.h"
#include "WP_CrossSection.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadLayer.h"
#include "WP_RoadStringline.h"

#include <numbers>

namespace WP {

namespace {

/// To the right of a point on a line, square to the line's direction there.
bool CreateSectionLine(const GMP::Point3DC& point, const RCL::DoubleC& direction, GMP::LineC& line)
{
    constexpr double length = 1000.0;
    // A direction of pi / 2 gives a line at angle 0.
    return line.Create(point, (direction - std::numbers::pi / 2.0).GetDbl(), length) == S_OK;
}

bool FindSectionLine(const RoadLayerC& layer, const RCL::ChainageC& chainage, GMP::LineC& line)
{
    const auto chainageLine = layer.GetChainageStringline();
    RCL::DoubleC distance;
    if (!chainage.IsValid() || chainageLine.IsNull() || !chainageLine->GetDistance(chainage, distance)) {
        return false;
    }
    const auto position = chainageLine->ComputePoint(distance);
    if (position.IsNull() || position->GetExtStatus(0, RCL::ALN_Horizontal) != RCL::EXT_None ||
        !CreateSectionLine(position->GetPoint(), position->GetDirection(RCL::ALN_Horizontal), line)) {
        return false;
    }
    // Where the centreline is another line than the chainage line, the first line is cut with it
    // and a new one is laid square to the centreline at that node. Without a node, or with one on
    // an extension, the first line stays.
    const auto centreline = layer.GetStringlineById(layer.GetCentrelineId()).Cast<RoadStringlineC>();
    if (layer.GetChainageStringlineId().GetUniqueId() != layer.GetCentrelineId() && !centreline.IsNull()) {
        GMP::RefCountPtrC<RCL::SectionNodeC> node;
        centreline->CutStringline(line, node, false, chainageLine.Get());
        if (!node.IsNull() && node->GetExtStatus(RCL::ALN_Horizontal) == RCL::EXT_None) {
            VERIFY(CreateSectionLine(node->GetBasePt(), node->GetDirection(RCL::ALN_Horizontal), line));
        }
    }
    return true;
}

}  // namespace

void CutLayers(const RCL::CollectionC<GMP::RefCountPtrC<RCL::LayerC>>& layers, unsigned selected,
               const RCL::ChainageC& chainage, bool invalidate,
               RCL::CollectionC<GMP::RefCountPtrC<CrossSectionC>>& sections)
{
    const GUI::BusyIndicatorC busy;
    const RoadConfigModelC* const settings = ConfigContainerC::Instance()->GetActiveRoadConfigModel();
    if (!VERIFY(settings != nullptr)) {
        return;
    }
    GMP::RefCountPtrC<RCL::LayerC> layer;
    layers.GetItem(selected, layer);
    const auto selectedLayer = layer.Cast<RoadLayerC>();
    GMP::LineC line;
    if (selectedLayer.IsNull() || !FindSectionLine(*selectedLayer, chainage, line)) {
        // Sections of an earlier chainage would otherwise stay in the collection.
        sections.Clear();
        return;
    }
    bool force = false;
    VERIFY(settings->GetItemVal(RoadConfigModelC::MI_bForceInitialIntersection, force));

    const bool all = settings->AreAllXSectionLayersVisible();
    // Several sections come from a cut of all layers, and the first is then that of layer 0, not
    // of the selected one.
    if (!all && sections.GetItemCount() > 1) {
        sections.Clear();
    }
    // Known sections are cut again in place, which spares the search along each line.
    RCL::CollectionC<GMP::RefCountPtrC<CrossSectionC>> cut;
    for (unsigned i = 0; i < (all ? layers.GetItemCount() : 1); ++i) {
        layers.GetItem(all ? i : selected, layer);
        GMP::RefCountPtrC<CrossSectionC> section;
        if (!sections.GetItem(i, section) || section.IsNull()) {
            section = new CrossSectionC;
        }
        if (const auto roadLayer = layer.Cast<RoadLayerC>(); !roadLayer.IsNull()) {
            if (invalidate || force) {
                roadLayer->InvalidatePolyline3DInfo();
            }
            roadLayer->CutLayer(line, chainage, *section);
        }
        cut.Add(section);
    }
    sections = cut;
}

}  // namespace WP
