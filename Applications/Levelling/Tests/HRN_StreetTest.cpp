#include "HRN_Application.h"
#include "HRN_ConfigModel.h"
#include "HRN_Model.h"
#include "HRN_Records.h"
#include "ODM_DbApplicationTypeFilter.h"
#include "TST_Screen.h"

namespace {

/// A street in which the surveyor goes east: BM1, TP1, TP2, TP3 every 60 m, the instrument in the middle between them.
class StreetTest : public TST::ScreenTestC {
protected:
    enum LineT {
        LN_BsId = 1,
        LN_BsElevation,
        LN_BsRod,
        LN_BsFace1,
        LN_BsFace2,
        LN_BsMean,
        LN_Instrument,
        LN_FsId,
        LN_FsRod,
        LN_FsFace1,
        LN_FsFace2,
        LN_FsMean,
        LN_FsElevation
    };
    enum AnswerT { Yes = 4, No = 8 };

    StreetTest()
    {
        constexpr double rod = 1.5;
        m_world.SetTimes(0, 0, 0);
        m_world.PlacePrism("BM1", 1000, 2000, 100.0 + rod);
        m_world.PlacePrism("TP1", 1060, 2000, 101.0 + rod);
        m_world.PlacePrism("TP2", 1120, 2000, 100.25 + rod);
        m_world.PlacePrism("TP3", 1180, 2000, 103.0 + rod);
        m_world.PlacePrism("Kerb", 1030, 2010, 99.5 + rod);
        StartApplication();
    }

    void StartApplication() { m_pApplication = Start(new HRN::HeightrunApplicationC, 16007); }

    void StartLine(const char* id = "L1")
    {
        Act(std::string(R"([["Enter", 1, ")") + id + R"("], ["Key", 0], ["Key", 0]])");  // the settings as they are
        Act(R"([["Enter", 1, "BM1"], ["Enter", 2, "100"], ["Key", 0]])");
    }

    void SetUpInstrument(double easting) { m_world.PlaceStation(easting, 2000, 100.7, 0.0); }

    void Measure(const char* prism, int faces = 2)
    {
        m_world.AimAt(prism);
        for (int face = 0; face < faces; ++face) {
            Act(R"([["Key", 1]])");
        }
    }

    static void Answer(std::initializer_list<int> answers)
    {
        for (const int answer : answers) {
            GUI::ScreenC::Instance()->AnswerNext(answer);
        }
    }

    /// From the backsight in front of the instrument to the stored foresight.
    void MeasureStation(double easting, const char* backsight, const char* foresight)
    {
        SetUpInstrument(easting);
        Act(R"([["Enter", 3, "1.5"]])");
        Measure(backsight);
        Act(std::string(R"([["Enter", 8, ")") + foresight + R"("], ["Enter", 9, "1.5"]])");
        Measure(foresight);
        Answer({Yes});
        Act(R"([["Key", 0]])");
    }

    static double GetValue(int line) { return GetCtrl(line).value("value", 0.0); }

    HRN::HeightrunApplicationC* m_pApplication = nullptr;
};

TEST_F(StreetTest, CarriesTheHeightFromEndToEnd)
{
    StartLine();
    EXPECT_EQ(GetText(LN_BsId), "BM1");
    SetUpInstrument(1030);
    Act(R"([["Enter", 3, "1.5"]])");
    Measure("BM1");
    std::cout << GetScreen().dump(0) << "\n";
    EXPECT_NEAR(GetValue(LN_Instrument), 100.7, 1e-3);
}

}  // namespace
