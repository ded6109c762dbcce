/*
 * Compares the deviations that sections hold with those known for each point of a set of built
 * designs, for the delivered, inverted and shifted sign settings. Build sets up a new application
 * model, compares the cloud and prepares the section range; the tests then run the sections
 * command and look up its points in the compared cloud. Designs that cannot be cut are checked on
 * the map at most. The comparison has to come before the cut, and the sections model is taken off
 * the application model before the next design is built.
 */
#include "GUI_ModelHandler.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_BuiltDesignsTest.h"
#include "PCC_CalculationCommand.h"
#include "PCC_Reference.h"
#include "PCC_SectionsBuilderCmd.h"
#include "PCC_SectionsModel.h"
#include "PCC_ShiftedDesign.h"
#include "PCC_VectorPointCloud.h"
#include "RCL_Stringline.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <set>

namespace PCC {
namespace {

constexpr double TOLERANCE = 1e-4;

struct SettingsT {
    const char* m_szName;
    bool m_bInverted;
    double m_dShift;

    // Inverts first and shifts afterwards, so the shift itself never changes its sign: 0.02 with
    // the last of the SETTINGS gives -0.02 - 0.05 = -0.07.
    double Apply(double deviation) const { return (m_bInverted ? -deviation : deviation) - m_dShift; }
};

constexpr SettingsT SETTINGS[] = {{"as delivered", false, 0.0},
                                  {"inverted", true, 0.0},
                                  {"shifted", false, 0.05},
                                  {"inverted and shifted", true, 0.05}};

class SectionDeviationsTest : public BuiltDesignsTest {
protected:
    /// Compared, and cut at each row of points.
    void Build(const BuiltDesignT& design, const SettingsT& settings, bool isScan = true)
    {
        m_model = new AppModel;
        m_holder.SetModel(m_model);
        m_model->GetConfigModel()->SetItemVal(AppConfigModel::MI_InvertProjectionSign, settings.m_bInverted);
        m_model->SetReference(design.m_makeDesign().release(), "Design");
        m_model->SetItemVal(AppModel::MI_UseProjectionOffset, settings.m_dShift != 0.0);
        m_model->SetItemVal(AppModel::MI_ProjectionOffset, settings.m_dShift);
        auto* cloud = new VectorPointCloud;
        // Points are added in the order of m_points, so an index into the compared cloud is also
        // an index into the design. For single points, each gets its own index as its id, which
        // the last test uses to find it again.
        for (const auto& built : design.m_points) {
            cloud->AddPoint(built.m_point);
            if (!isScan) {
                cloud->AddId(cloud->GetPointCount() - 1);
            }
        }
        m_model->SetComparedCloud(cloud);
        CalculationCommand calculation;
        calculation.SetModel(m_model);
        ASSERT_TRUE(calculation.Execute());

        m_sections.SetModel(m_model->m_sectionsModel = new SectionsModel);
        SectionsModel& sections = *m_model->m_sectionsModel;
        sections.SetAxis(design.m_axisStart, design.m_axisEnd);
        // Stays 0 for a reference without a centreline. With one, distances count as chainages, so
        // the range has to begin at the chainage of the axis start.
        double start = 0.0;
        if (const auto centreline = GetSectionsCentreline(*m_model); !centreline.IsNull()) {
            const ProjectionData place = m_model->GetReference()->Project(design.m_axisStart);
            start = place.Chainage;
        }
        sections.SetItemVal(SectionsModel::MI_SecStartDist, start);
        sections.SetItemVal(SectionsModel::MI_SecEndDist, start + 4.0);
        sections.SetItemVal(SectionsModel::MI_SecInterval, 0.25);
        m_command.SetModel(m_model);
    }

    /// Away from the rows of points.
    void MoveFirstSection(double distance)
    {
        double start = 0.0;
        m_model->m_sectionsModel->GetItemVal(SectionsModel::MI_SecStartDist, start);
        m_model->m_sectionsModel->SetItemVal(SectionsModel::MI_SecStartDist, start + distance);
    }

    // An ASSERT that fails leaves a test before its own reset, so the sections model is detached
    // here too, before the handlers are destroyed. The model is null if no design was built.
    void TearDown() override
    {
        if (m_model != nullptr) {
            m_model->m_sectionsModel = nullptr;
        }
    }

    /// A point on the line drawn as design has to read 0.
    void CheckShiftedDesign(bool isShifted)
    {
        std::size_t lines = 0, wrong = 0;
        const SectionListT& sections = m_model->m_sectionsModel->m_Sections;
        for (const auto& section : sections) {
            if (section == sections.front() || section == sections.back()) {
                continue;  // where bodies end
            }
            for (const std::vector<Point>& line : GetShiftedDesign(*m_model, *section)) {
                for (std::size_t i = 1; i < line.size(); ++i) {
                    // The middle of each piece is tested rather than its ends, so that a line
                    // which cuts a corner between two good ends is noticed.
                    const Point middle = line[i - 1].MoveAlong(line[i].Subtract(line[i - 1]), 0.5);
                    const double deviation = m_command.GetDeviation(middle);
                    ++lines;
                    wrong += std::abs(deviation) > 5.0 * TOLERANCE ? 1 : 0;
                }
            }
        }
        // Without a shift no line at all may be drawn; with one there has to be at least one, or
        // the next check would pass on nothing.
        EXPECT_EQ(lines > 0, isShifted);
        EXPECT_LE(wrong, lines / 10) << "a section along a face, as at a window, has no side to shift it to";
    }

    AppModel* m_model = nullptr;
    GUI::ModelHandlerC m_holder;
    GUI::ModelHandlerC m_sections;
    SectionsBuilderCmd m_command;
};

using KeyT = std::array<long, 3>;

// Rounds to whole millimetres so that a point is found again although its coordinates differ in
// the last digits: 1.2344 m becomes 1234 and 1.2346 m becomes 1235. Points with the same key share
// one entry, and the last one written stays.
KeyT ToKey(const Point& point)
{
    constexpr double millimetre = 0.001;
    return {std::lround(point.x / millimetre), std::lround(point.y / millimetre), std::lround(point.z / millimetre)};
}

/// The same number on the map, in the section, after a tap in the section and in what reports read.
TEST_F(SectionDeviationsTest, AreThoseOfTheMap)
{
    for (const BuiltDesignT& design : m_designs) {
        for (const SettingsT& settings : SETTINGS) {
            SCOPED_TRACE(std::string(design.m_szName) + ", " + settings.m_szName);
            Build(design, settings);
            std::map<KeyT, double> expected;
            const PointCloudI& map = *m_model->GetComparedCloud();
            for (unsigned i = 0; i < map.GetPointCount(); ++i) {
                const double deviation = settings.Apply(design.m_points[i].m_dDeviation);
                ASSERT_NEAR(map.GetScalar(ProjectionData::S_Distance, i), deviation, TOLERANCE) << "on the map, " << i;
                expected[ToKey(map.GetPoint(i))] = deviation;
            }
            // The map has been checked by now; a reference that cannot be cut has no more to
            // compare.
            if (m_model->GetReference()->CanBeCut()) {
                ASSERT_TRUE(m_command.Execute());
                std::size_t found = 0;
                for (const auto& section : m_model->m_sectionsModel->m_Sections) {
                    const VectorPointCloud& cloud = section->m_Points;
                    for (unsigned i = 0; i < cloud.GetPointCount(); ++i) {
                        const auto measured = expected.find(ToKey(cloud.GetPoint(i)));
                        if (measured == expected.end()) {
                            continue;  // between two measured points
                        }
                        ++found;
                        const double deviation = measured->second;
                        ASSERT_NEAR(cloud.GetScalar(ProjectionData::S_Distance, i), deviation, TOLERANCE);
                        ASSERT_NEAR(section->m_Profile->GetProjection(cloud, i).Distance, deviation, TOLERANCE);
                        ASSERT_NEAR(m_command.ProjectOnSection(*section, i).Distance, deviation, TOLERANCE);
                    }
                }
                CheckShiftedDesign(settings.m_dShift != 0.0);
                // Points without a partner are skipped above, so this makes sure that enough were
                // compared: of 100 expected, at least 91 have to be found.
                EXPECT_GT(found, expected.size() * 9 / 10) << "of " << expected.size();
            }
            m_model->m_sectionsModel = nullptr;
        }
    }
}

/// Sections between the rows of points, where triangles cut corners and bends of the design.
TEST_F(SectionDeviationsTest, StayBetweenThoseMeasured)
{
    // Half of the 0.25 interval set in Build, which puts the sections midway between rows.
    constexpr double halfRow = 0.125;

    for (const BuiltDesignT& design : m_designs) {
        SCOPED_TRACE(design.m_szName);
        Build(design, SETTINGS[0]);
        if (m_model->GetReference()->CanBeCut()) {
            MoveFirstSection(halfRow);
            ASSERT_TRUE(m_command.Execute());
            // The first of the SETTINGS neither inverts nor shifts, so the designed deviations
            // serve as limits as they are. A value interpolated between measured points cannot
            // leave their range.
            const auto [lowest, highest] =
                std::ranges::minmax(design.m_points, {}, &BuiltDesignT::PointT::m_dDeviation);
            // Counts over all sections, because the loops would also pass if every section were
            // empty.
            std::size_t count = 0;
            for (const auto& section : m_model->m_sectionsModel->m_Sections) {
                for (unsigned i = 0; i < section->m_Points.GetPointCount(); ++i, ++count) {
                    const double deviation = section->m_Points.GetScalar(ProjectionData::S_Distance, i);
                    ASSERT_GE(deviation, lowest.m_dDeviation - TOLERANCE) << section->m_Chainage;
                    ASSERT_LE(deviation, highest.m_dDeviation + TOLERANCE) << section->m_Chainage;
                }
            }
            EXPECT_GT(count, 0U);
        }
        m_model->m_sectionsModel = nullptr;
    }
}

/// Measured one by one, each a little before or behind its section.
TEST_F(SectionDeviationsTest, OfSinglePointsAreTheirOwn)
{
    for (const BuiltDesignT& design : m_designs) {
        SCOPED_TRACE(design.m_szName);
        Build(design, SETTINGS[3], false);
        if (m_model->GetReference()->CanBeCut()) {
            // With rows 0.25 apart, each row lies 0.1 before one section and 0.15 behind the
            // previous one, so the nearest section is never in doubt.
            MoveFirstSection(0.1);
            ASSERT_TRUE(m_command.Execute());
            const PointCloudI& map = *m_model->GetComparedCloud();
            std::set<unsigned> shown;
            for (const auto& section : m_model->m_sectionsModel->m_Sections) {
                const VectorPointCloud& cloud = section->m_Points;
                for (unsigned i = 0; i < cloud.GetPointCount(); ++i) {
                    const unsigned id = cloud.GetId(i);
                    ASSERT_TRUE(shown.insert(id).second) << "in two sections";
                    // Compared exactly, with no tolerance: a single point has to keep its measured
                    // place and its own result, not values interpolated or projected into the
                    // section.
                    ASSERT_EQ(cloud.GetPoint(i).DistanceTo(map.GetPoint(id)), 0.0);
                    ASSERT_EQ(m_command.ProjectOnSection(*section, i).Distance,
                              map.GetScalar(ProjectionData::S_Distance, id));
                }
            }
            // Together with the check for duplicates above, this means that each measured point is
            // in exactly one section.
            EXPECT_EQ(shown.size(), design.m_points.size());
        }
        m_model->m_sectionsModel = nullptr;
    }
}

}  // namespace
}  // namespace PCC
