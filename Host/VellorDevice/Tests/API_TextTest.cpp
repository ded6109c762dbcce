/*
 * Checks how a text is found from an application id and a number: host texts under id 0, and an
 * application's own texts from its numbered file in the resource folder. The second test writes
 * that file, registers names for it, looks texts up, and withdraws the names to see the lookup
 * change.
 */
#include "API_File.h"
#include "API_HostTexts.h"
#include "API_Text.h"

#include <gtest/gtest.h>

#include <fstream>

namespace {

constexpr int applicationId = 64001;  // no application has it

void WriteTexts(int id, const char* lines)
{
    const auto folder = API::GetResourceFolder() / "texts";
    std::ofstream(folder / (std::to_string(id) + ".txt")) << lines;
}

}  // namespace

TEST(Text, HostTexts)
{
    EXPECT_EQ(StringC(0, 5056), StringC("-----"));
    EXPECT_EQ(StringC(0, TT_MAP_TOK), StringC("Map"));
    EXPECT_EQ(StringC(0, V_1_TO_DISTANCE_SQ_TOK), StringC("1/distance²"));
    EXPECT_EQ(StringC(0, 65535), StringC());
    EXPECT_EQ(StringC(0, 3), StringC("(0/3)"));
}

TEST(Text, TokensOfAnApplication)
{
    // Number 3 will be registered but is not in the file, and 9 is in the file but will not be
    // registered.
    WriteTexts(applicationId,
               "0 T_XYZ_TITLE = Title\r\n1 M_XYZ_TWO_LINES = One\\nTwo\n2 L_XYZ_EMPTY = \n9 K_XYZ_OLD = Old\n");
    {
        // The array is gone before the first lookup, so the registration has to outlast it.
        const StringC names[] = {"T_XYZ_TITLE", "M_XYZ_TWO_LINES", "L_XYZ_EMPTY", "K_XYZ_ADD_ALL"};
        API::RegisterTexts(applicationId, 0, 3, names);
    }
    EXPECT_EQ(StringC(applicationId, 0), StringC("Title"));
    EXPECT_EQ(StringC(applicationId, 1), StringC("One\nTwo"));
    // The file has no line with this name, so the text is made from the name: K_ goes and
    // underscores become spaces.
    EXPECT_EQ(StringC(applicationId, 3), StringC("Xyz add all"));
    EXPECT_EQ(StringC(applicationId, 4978), StringC("OK"));
    EXPECT_EQ(StringC(applicationId, 9), StringC("(64001/9)"));

    StringC text = "old";
    EXPECT_TRUE(text.LoadTxt(applicationId, 2));
    EXPECT_TRUE(text.IsEmpty());
    text = "old";
    EXPECT_FALSE(text.LoadTxt(applicationId, 65535));
    EXPECT_TRUE(text.IsEmpty());

    API::WithdrawTexts(applicationId);
    EXPECT_EQ(StringC(applicationId, 9), StringC("Old"));  // without registered names, the file's numbers hold
    std::filesystem::remove(API::GetResourceFolder() / "texts/64001.txt");
}
