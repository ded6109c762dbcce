/*
 * Re-cuts part of a layer's cross-section for a measured point, so that one point costs a limited
 * number of cuts. RecutInTurn takes a node when it lies near the point, when its line is selected
 * in the wizard, or when its line is next in a rotation over the layer's line ids. m_uNextTurn
 * carries the rotation from one call to the next, so the outcome of a call depends on the calls
 * before it.
 */
#include "WP_ConfigContainer.h"
#include "WP_CrossSection.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadLayer.h"
#include "WP_SetoutModel.h"

#include <algorithm>
#include <optional>

// Large layers on a slow instrument: the lines that the user works on are cut for each point, the others in turn.

namespace WP {
namespace {

constexpr unsigned WINDOW = 8;

/// Around the measured point: the first of nine nodes.
std::optional<unsigned> FindWindow(const SetoutModelC* model, const CrossSectionC& section)
{
    unsigned nearest = 0;
    if (model == nullptr ||
        !section.FindNode(model->GetDouble(MVI_ActHosPntCtl), model->GetDouble(MVI_ActHgt), nearest)) {
        return std::nullopt;
    }
    // Starts four nodes before the nearest one, held back at both ends. With 60 nodes, nearest 50
    // gives min(46, 51) = 46, nearest 2 gives 0, and nearest 58 gives min(54, 51) = 51, so that
    // the window ends on node 59.
    return std::min(nearest - std::min(nearest, WINDOW / 2), section.GetNodeCount() - 1 - WINDOW);
}

std::vector<unsigned> GetTaskLines(const ObjectWizardModelC* wizard)
{
    std::vector<unsigned> lines;
    if (wizard != nullptr) {
        for (const LineRoleT role : {LINE_Mid, LINE_LftSlope, LINE_RgtSlope, LINE_LftXSlope, LINE_RgtXSlope,
                                     LINE_LftCrown, LINE_MidCrown, LINE_RgtCrown}) {
            if (const ElementIdentityC id = wizard->GetSelectedLineId(role); id.IsValid()) {
                lines.push_back(id.GetUniqueId());
            }
        }
    }
    return lines;
}

}  // namespace

void RoadLayerC::RecutInTurn(const GMP::LineC& cuttingLine, unsigned budget, CrossSectionC& section)
{
    const unsigned count = GetStringlineCount();
    if (m_turns.size() != count) {
        m_turns.clear();
        for (unsigned i = 0; i < count; ++i) {
            m_turns.push_back(GetStringline(i)->GetUniqueId());
        }
        // The binary search in isItsTurn needs ascending ids.
        std::ranges::sort(m_turns);
        m_uNextTurn = 0;
    }
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const auto window = FindWindow(configs.GetActiveSetoutModel(), section);
    const std::vector<unsigned> always = GetTaskLines(configs.GetActiveObjectWizardModel());
    const unsigned last = m_uNextTurn + budget - (window ? WINDOW : 0) - static_cast<unsigned>(always.size());
    const auto isItsTurn = [&](unsigned id) {
        const auto place = static_cast<unsigned>(std::ranges::lower_bound(m_turns, id) - m_turns.begin());
        // The second test covers turns that run past the end. With 100 lines, m_uNextTurn 90 and
        // last 110, places 90 to 99 pass the first test and 0 to 10 the second; the next call
        // starts at 111 % 100 = 11.
        return (place >= m_uNextTurn && place <= last) || place + count <= last;
    };
    GMP::RefCountPtrC<RCL::SectionNodeC> node;
    for (unsigned i = 0; section.GetNode(i, node); ++i) {
        const unsigned id = node->GetStringlineId();
        if ((window && i >= *window && i <= *window + WINDOW) || std::ranges::find(always, id) != always.end() ||
            isItsTurn(id)) {
            RecutNode(i, cuttingLine, section);
        }
    }
    m_uNextTurn = (last + 1) % count;
}

}  // namespace WP
