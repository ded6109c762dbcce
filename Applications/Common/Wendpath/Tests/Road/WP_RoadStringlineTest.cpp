/*
 * Cuts one line on it, beyond its end and in its gap from 100 to 150 m, and checks when the result
 * counts as a failure. Accepting the extension beyond the end makes that cut valid, whereas a gap
 * stays a failure whatever was accepted.
 */
#include "WP_SetoutTest.h"

namespace WP {
namespace {

TEST_F(SetoutTestC, CutsBeyondALineCountWhenTheUserAcceptsThem)
{
    const auto line = MakeRoadLine(1, {{{0, 0, 10}, {0, 100, 10}}, {{0, 150, 10}, {0, 250, 10}}});
    struct CaseT {
        const char* m_szName;
        double m_dNorth;
        RCL::ExtStatusT m_eAccepted;
        bool m_bFails;
    };
    const CaseT cases[] = {
        {"on the line", 50, RCL::EXT_None, false},
        {"beyond the end", 260, RCL::EXT_None, true},
        {"beyond the end, accepted", 260, RCL::EXT_BeyondEnd, false},
        {"in the gap", 125, RCL::EXT_None, true},
        {"in the gap, after its message", 125, RCL::EXT_InGap, true},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        // Has to come before the cut, whose result is judged by what the line has accepted.
        line->ExtendLine(c.m_eAccepted, c.m_eAccepted);
        GMP::RefCountPtrC<RCL::SectionNodeC> node;
        line->CutStringline(GMP::LineC({2, c.m_dNorth, 0}, {3, c.m_dNorth, 0}), node, false);
        EXPECT_EQ(HasStringlineCutFailedIncludingExtensions(node, line.Get(), true), c.m_bFails);
    }
}

}  // namespace
}  // namespace WP
