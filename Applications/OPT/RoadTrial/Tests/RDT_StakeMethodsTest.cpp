// Points on roads whose places are known from the way that they were made.

#include "RDT_LineMethod.h"
#include "RDT_RandomRoad.h"
#include "RDT_SlopeMethod.h"

namespace RDT {
namespace {

using namespace WP;

constexpr double TENTH_OF_MM = 1e-4;

/// The chainages begin at 1000 and go back by 50 m once.
struct ChainagesT {
    double m_dEquation;

    // The equation itself already belongs to the second stretch. With m_dEquation = 400, 399 m is
    // 1399 and 400 m is 1350, so 1350 to 1400 occur twice.
    double Get(double distance) const { return 1000.0 + distance - (distance >= m_dEquation ? 50.0 : 0.0); }
    RCL::ChainageC GetChainage(double distance) const
    {
        // The scope tells equal chainages apart: 0 before the equation, 1 from it on.
        const unsigned short scope = distance >= m_dEquation ? 1 : 0;
        return {Get(distance), scope};
    }
    std::vector<RCL::StringlineSourceC::EquationC> GetEquations() const
    {
        // Ahead first, then back: for 400 m that is 1350 and 1400, matching the jump in Get.
        return {{1000.0 + m_dEquation - 50.0, 1000.0 + m_dEquation}};
    }
};

class StakeMethodsTest : public SetoutTestC {
protected:
    // Has to run before CheckAnywhere, which works on the model that is fetched here from the new
    // method.
    template <class MethodT>
    MethodT& Stake(int setoutType)
    {
        auto* const method = new MethodT;
        EXPECT_TRUE(m_pConfig->m_methods.AddSetoutMethod(method));
        EXPECT_TRUE(m_pConfig->m_methods.SetActiveSetoutMethod(setoutType));
        m_pModel = method->GetSetoutModel();
        return *method;
    }

    double Pick(double from, double to) { return std::uniform_real_distribution(from, to)(m_random); }

    void Expect(int item, double expected, const char* what)
    {
        EXPECT_NEAR(m_pModel->GetDouble(item).GetDbl(), expected, TENTH_OF_MM) << what;
    }

    /// A random point is staked from another one.
    void CheckAnywhere(LineMethodC& method, const KnownRoadC& road, const ChainagesT& chainages)
    {
        // One metre from either end leaves room for a foot on the axis. The offsets of up to 15 m
        // stay well inside the smallest radius, 150 m.
        const double length = road.GetLength();
        const double staked = Pick(1.0, length - 1.0), offset = Pick(-15.0, 15.0), up = Pick(-2.0, 2.0);
        const double walked = Pick(1.0, length - 1.0), side = Pick(-15.0, 15.0), above = Pick(-5.0, 5.0);
        const double step = m_random() % 2 == 0 ? 10.0 : -10.0;
        SCOPED_TRACE(std::to_string(staked) + " " + std::to_string(offset) + " from " + std::to_string(walked) + " " +
                     std::to_string(side));
        m_pModel->SetBool(MVI_ApplyDefOff, true);
        m_pModel->SetDouble(MVI_DefOff, offset);
        m_pModel->SetDouble(MVI_DefHgtDif, up);
        m_pModel->SetDouble(MVI_DefStaInc, step);
        m_pModel->SetChainage(MVI_DefSta, chainages.GetChainage(staked));
        // Without a defined point the comparisons below would mean nothing, so a failure ends the
        // check here.
        ASSERT_EQ(method.CalculateDefinedPoint(true), 0);
        const GMP::Point3DC point = road.GetPoint(staked, offset, up);
        Expect(MVI_DefEst, point.GetX(), "easting");
        Expect(MVI_DefNor, point.GetY(), "northing");
        Expect(MVI_DefHgt, point.GetZ(), "height");

        m_pModel->SetPt3D(MVI_ActPnt, road.GetPoint(walked, side, above));
        method.CalculateAll();
        EXPECT_NEAR(m_pModel->GetChainage(MVI_ActSta).GetDbl(), chainages.Get(walked), TENTH_OF_MM);
        Expect(MVI_ActHosPntCtl, side, "offset");
        Expect(MVI_ActVosPntCtl, above, "above the axis");
        // The way along the road, not the difference of chainages. With the equation at 400 m,
        // from 390 m (1390) to 410 m (1360) it is 20 m, though the chainages differ by -30.
        Expect(MVI_DelSta, staked - walked, "along");
        Expect(MVI_DelHosPntStk, offset - side, "to the right");
        // Both heights count from the axis at their own chainage, so the grade between the two
        // places doesn't enter. Positive means that the rod is too low.
        Expect(MVI_DelVosPntStk, up - above, "fill");
        Expect(MVI_BulVt, up - above, "fill");
        const double sign = step < 0.0 ? -1.0 : 1.0;  // who walks back has the right side on his left
        Expect(MVI_Bul10, sign * (staked - walked), "ahead");
        Expect(MVI_Bul9, sign * (offset - side), "to the user's right");
    }

    SetoutModelC* m_pModel = nullptr;
    // A fixed seed, and a new fixture for each test: a failing place turns up again in the next
    // run.
    std::mt19937 m_random{20261224};
};

/// ROADS=1000 checks 10,000 places.
int GetRoadCount()
{
    // Text that is not a number counts as 0, and then no road is checked.
    const char* const count = std::getenv("ROADS");
    return count == nullptr ? 20 : std::atoi(count);
}

TEST_F(StakeMethodsTest, AnyPointOfAnyRoad)
{
    LineMethodC& method = Stake<LineMethodC>(SO_StakeStringline);
    // Ends with the first road that fails, so its trace isn't buried under others.
    for (int road = 0; road < GetRoadCount() && !HasFailure(); ++road) {
        SCOPED_TRACE(road);
        const KnownRoadC known = MakeRandomRoad(m_random);
        // The shortest random road has 320 m, so at least 200 m are left to choose from.
        const ChainagesT chainages{Pick(60.0, known.GetLength() - 60.0)};
        UseRoad(MakeDesign(known, chainages.GetEquations()));
        method.Init();
        for (int i = 0; i < 10; ++i) {
            CheckAnywhere(method, known, chainages);
        }
    }
}

TEST_F(StakeMethodsTest, AnyPointOfTheSampleRoad)
{
    LineMethodC& method = Stake<LineMethodC>(SO_StakeStringline);
    UseSampleRoad();
    const KnownRoadC known = MakeSampleRoad();
    for (int i = 0; i < 10 * GetRoadCount() && !HasFailure(); ++i) {
        // This road goes back by 50 m at 1400 m from its start, where 2400 becomes 2350.
        CheckAnywhere(method, known, {1400.0});
    }
}

}  // namespace
}  // namespace RDT
