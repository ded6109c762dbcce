/*
 * Checks the shift that CalcShiftedLine finds for a chainage from the settings in the wizard. One
 * table of cases runs twice, first for the horizontal and then for the vertical shift. The
 * direction not under test is switched off and given amounts of 9, so that mixing up the two would
 * show.
 */
#include "WP_ShiftedLine.h"

#include "WP_SetoutTest.h"

namespace WP {
namespace {

class ShiftedLineTest : public SetoutTestC {};

// The cubic gives 0.1 + 0.2 (3 · 0.25² - 2 · 0.25³) = 0.13125 at a quarter. Two equal arcs over
// 100 m with a rise of 0.2 have the radius (100² + 0.2²) / (4 · 0.2) = 12500.05. For the steep
// ones it is 130, and 130 - √(130² - 25²) = 2.4265.
TEST_F(ShiftedLineTest, FollowsItsTransition)
{
    UseSampleRoad();

    struct CaseT {
        const char* m_szName;
        ShiftT m_eKind;
        BeforeAfterT m_eOutside;
        double m_dFirst, m_dLast;
        // The second number picks one of two equal chainages. From {2360, 0} to {2370, 1} it is 60
        // m, so {2380, 0} is 20 m in and gets 0.2, and {2360, 1} is 50 m in and gets 0.5.
        RCL::ChainageC m_place;
        double m_dShift;  ///< undefined where there is none
        RCL::ChainageC m_begin = 1100.0;
        RCL::ChainageC m_end = 1200.0;
    };
    const double none = GMP::UNDEFINED;
    // Arcs: radius 12500.05 m, from Python.
    const CaseT cases[] = {
        {"linear, begin", SHF_Linear, BA_None, 0.1, 0.3, 1100, 0.1},
        {"linear, middle", SHF_Linear, BA_None, 0.1, 0.3, 1150, 0.2},
        {"linear, end", SHF_Linear, BA_None, 0.1, 0.3, 1200, 0.3},
        {"constant", SHF_Constant, BA_None, 0.1, 0.3, 1150, 0.1},
        {"cubic, quarter", SHF_Cubic, BA_None, 0.1, 0.3, 1125, 0.13125},
        {"cubic, middle", SHF_Cubic, BA_None, 0.1, 0.3, 1150, 0.2},
        {"arcs, quarter", SHF_ReverseArcs, BA_None, 0.1, 0.3, 1125, 0.124999925},
        {"arcs, three quarters", SHF_ReverseArcs, BA_None, 0.1, 0.3, 1175, 0.275000075},
        {"arcs to the left", SHF_ReverseArcs, BA_None, 0.3, 0.1, 1125, 0.275000075},
        {"arcs without a rise", SHF_ReverseArcs, BA_None, 0.1, 0.1, 1125, 0.1},
        {"steep arcs", SHF_ReverseArcs, BA_None, 0, 20, 1125, 2.42649178},
        {"no length", SHF_Linear, BA_None, 0.1, 0.3, 1100, 0.1, 1100, 1100},
        {"before: nothing", SHF_Linear, BA_None, 0.1, 0.3, 1099, none},
        {"before: goes on", SHF_Linear, BA_Continue, 0.1, 0.3, 1099, 0.1},
        {"after: goes on", SHF_Cubic, BA_Continue, 0.1, 0.3, 1201, 0.3},
        {"after: goes on, constant", SHF_Constant, BA_Continue, 0.1, 0.3, 1201, 0.1},
        {"after: zero", SHF_Linear, BA_Zero, 0.1, 0.3, 1201, 0},
        // 50 m of chainages occur twice: at 1400 m along the line 2400 becomes 2350.
        {"first of two equal chainages", SHF_Linear, BA_None, 0, 0.6, {2380, 0}, 0.2, {2360, 0}, {2370, 1}},
        {"second of them", SHF_Linear, BA_None, 0, 0.6, {2360, 1}, 0.5, {2360, 0}, {2370, 1}},
    };
    RCL::DoubleC shift;
    // A shift that isn't applied counts as found and is 0, unlike a place outside the range with
    // BA_None, where nothing is found.
    EXPECT_TRUE(CalcShiftedLine(1150.0, 1100.0, 1200.0, shift, true));
    EXPECT_EQ(shift, 0.0) << "not applied";
    for (const bool horizontal : {true, false}) {
        for (const CaseT& c : cases) {
            SCOPED_TRACE(c.m_szName);
            m_pWizard->SetApplyShiftHoriz(horizontal);
            m_pWizard->SetShiftHoriz(c.m_eKind);
            m_pWizard->SetBeforeAfterHoriz(c.m_eOutside);
            m_pWizard->SetShiftBeginHoriz(horizontal ? c.m_dFirst : 9.0);
            m_pWizard->SetShiftEndHoriz(horizontal ? c.m_dLast : 9.0);
            m_pWizard->SetApplyShiftVert(!horizontal);
            m_pWizard->SetShiftVert(c.m_eKind);
            m_pWizard->SetBeforeAfterVert(c.m_eOutside);
            m_pWizard->SetShiftBeginVert(horizontal ? 9.0 : c.m_dFirst);
            m_pWizard->SetShiftEndVert(horizontal ? 9.0 : c.m_dLast);
            const bool found = CalcShiftedLine(c.m_place, c.m_begin, c.m_end, shift, horizontal);
            EXPECT_EQ(found, !GMP::IsNAN(c.m_dShift));
            // The variable keeps its value from case to case, so a place without a shift has to
            // clear it.
            EXPECT_EQ(shift.IsValid(), found);
            if (found) {
                // Fine enough to tell arcs from parabolas, which would give 0.125 instead of
                // 0.124999925.
                EXPECT_NEAR(shift.GetDbl(), c.m_dShift, 1e-8);
            }
        }
    }
}

}  // namespace
}  // namespace WP
