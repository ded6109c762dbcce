/*
 * Walks the tree of a small house file and checks that the walker hands out the elements with a
 * body in tree order, here 30 and then 50, and that the object count of a subtree agrees. The file
 * is global state, so it is set before GetIfcEngine and reset at the end.
 */
#include "IfcEngine.h"
#include "IfcObject.h"
#include "PCC_IfcTreeWalker.h"

#include <filesystem>
#include <gtest/gtest.h>

namespace {

TEST(IfcTreeWalker, StopsAtWhatHasABodyHoweverDeepItLies)
{
    const std::filesystem::path house = TEST_DATA "/../../../../../Host/Ifc/Tests/Data/house.ifc";
    SetIfcFile(StringC(house.lexically_normal().string()));
    IfcEngineI* engine = GetIfcEngine();
    ASSERT_NE(engine, nullptr);

    // A beam and a wall in the storey of a building of the project.
    PCC::IfcTreeWalker walker(engine->GetRoot());
    for (const int id : {30, 50}) {
        IfcObjectApi* object = engine->GetObject(id);
        ASSERT_EQ(walker.Next(), object->GetElement());
        EXPECT_EQ(walker.GetCurrent(), object);
    }
    // Asked twice, because a finished walker must keep answering null instead of starting again.
    EXPECT_EQ(walker.Next(), nullptr);
    EXPECT_EQ(walker.Next(), nullptr);

    IfcNodeI* storey = engine->GetRoot()->GetChildApi(0)->GetChildApi(0)->GetChildApi(0);
    EXPECT_EQ(PCC::CountIfcObjects(engine->GetRoot()), 2u);
    EXPECT_EQ(PCC::CountIfcObjects(storey->GetChildApi(1)), 1u);
    EXPECT_EQ(PCC::CountIfcObjects(nullptr), 0u);
    SetIfcFile(StringC());
}

}  // namespace
