#include "API_File.h"
#include "TST_FullCard.h"
#include "TST_Medium.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>

#include <unistd.h>
#include <fstream>
#include <iterator>

namespace fs = std::filesystem;

namespace {

class FileTest : public testing::Test {
protected:
    StringC At(const char* name) const { return StringC(m_folder.GetPath().string()) + "/" + name; }
    static std::string ReadAll(const StringC& path)
    {
        std::ifstream stream(API::ToSystemPath(path), std::ios::binary);
        return {std::istreambuf_iterator<char>(stream), {}};
    }
    int CountEntries() const
    {
        return static_cast<int>(std::distance(fs::directory_iterator(m_folder.GetPath()), fs::directory_iterator()));
    }

    TST::TempFolderC m_folder;
};

}  // namespace

TEST_F(FileTest, FindsEntriesWhateverSeparatorAndCase)
{
    const fs::path root = m_folder.GetPath();
    fs::create_directories(root / "Data/Inventory");
    std::ofstream(root / "Data/Inventory/Größe.CSV") << "x";
    std::ofstream(root / "Data/two.txt") << "x";
    std::ofstream(root / "Data/TWO.txt") << "x";

    const std::pair<const char*, const char*> cases[] = {
        {"DATA\\inventory\\GRÖSSE.csv", "Data/Inventory/GRÖSSE.csv"},  // another name
        {"DATA\\inventory/GRÖßE.csv", "Data/Inventory/Größe.CSV"},
        {"data/TWO.txt", "Data/TWO.txt"},
        {"data/Two.txt", "Data/Two.txt"},  // two differ in case alone: neither is meant
        {"data\\New\\Deep.txt", "Data/New/Deep.txt"},
        {"data\\..\\DATA\\two.txt", "Data/../Data/two.txt"},
        {"DATA\\", "Data/"},
    };
    for (const auto& [text, expected] : cases) {
        EXPECT_EQ(API::ToSystemPath(At(text)), root / expected) << text;
    }
}

TEST_F(FileTest, WrittenTextHasWindowsLineEndsAndReadingChangesNothing)
{
    FILE* file = API::OpenFile(At("a.txt"), "w");
    ASSERT_NE(file, nullptr);
    std::fputs("one\ntwo\n", file);
    std::fflush(file);
    EXPECT_EQ(std::ftell(file), 10);
    std::fclose(file);
    file = API::OpenFile(At("A.TXT"), "at");
    EXPECT_EQ(std::ftell(file), 10);
    std::fputs("three\n", file);
    std::fclose(file);
    EXPECT_EQ(ReadAll(At("a.txt")), "one\r\ntwo\r\nthree\r\n");

    file = API::OpenFile(At("a.txt"), "r");
    char line[10];
    EXPECT_STREQ(std::fgets(line, sizeof line, file), "one\r\n");
    EXPECT_EQ(std::ftell(file), 5);
    std::fclose(file);

    file = API::OpenFile(At("b.bin"), "wb");
    std::fputs("a\n", file);
    std::fclose(file);
    EXPECT_EQ(ReadAll(At("b.bin")), "a\n");

    EXPECT_EQ(API::OpenFile(At("missing.txt"), "r"), nullptr);
    EXPECT_EQ(API::OpenFile(At("missing/new.txt"), "w"), nullptr);
}

TEST_F(FileTest, AFullMediumShowsWhenTheFileIsClosed)
{
    FILE* file = API::OpenFile("/dev/full", "w");
    ASSERT_NE(file, nullptr);
    std::fputs("lost\n", file);
    EXPECT_NE(std::fclose(file), 0);
}

TEST_F(FileTest, WholeFilesAreWrittenOrLeftAlone)
{
    EXPECT_TRUE(API::WriteWholeFile(At("x.cfg"), "old"));
    fs::create_symlink("x.cfg", m_folder.GetPath() / "link.cfg");
    EXPECT_TRUE(API::WriteWholeFile(At("LINK.cfg"), std::string("n\0w\n", 4)));
    EXPECT_EQ(ReadAll(At("x.cfg")), std::string("n\0w\n", 4));
    EXPECT_EQ(CountEntries(), 2);

    // A folder stands where the file should go, so the last step fails.
    fs::create_directories(m_folder.GetPath() / "taken/inside");
    EXPECT_FALSE(API::WriteWholeFile(At("taken"), "new"));
    EXPECT_FALSE(API::WriteWholeFile("Alone.cfg", "new")) << "not wherever the program was started";
    EXPECT_EQ(CountEntries(), 3);
    EXPECT_FALSE(API::WriteWholeFile(At("missing/x.cfg"), "new"));
}

TEST_F(FileTest, LinesAreAddedWholeOrNotAtAll)
{
    const StringC log = At("Pegs.csv");
    const auto addWithRoomFor = [&log](int bytes) {
        const TST::FullCardC card(bytes);
        return API::AppendToFile(log, "12345678\n", "Pegs\n");
    };
    EXPECT_FALSE(addWithRoomFor(3));
    EXPECT_TRUE(addWithRoomFor(14));
    EXPECT_FALSE(addWithRoomFor(20));
    EXPECT_TRUE(addWithRoomFor(23));
    EXPECT_EQ(ReadAll(log), "Pegs\n12345678\n12345678\n");
    EXPECT_TRUE(TST::IsOnMedium(m_folder.GetPath() / "Pegs.csv"));
    EXPECT_FALSE(API::AppendToFile("Alone.csv", "1")) << "not wherever the program was started";
}

TEST_F(FileTest, WhatAKilledProgramLeftIsInNobodysWay)
{
    // After a restart, a controller gives its programs the same process numbers again.
    for (int number = 1; number < 1000; ++number) {
        std::ofstream(m_folder.GetPath() / (".new-" + std::to_string(getpid()) + "-" + std::to_string(number)))
            << "longer than what follows";
    }
    EXPECT_TRUE(API::WriteWholeFile(At("x.cfg"), "new"));
    EXPECT_EQ(ReadAll(At("x.cfg")), "new");
}

TEST(File, NumbersOfForeignFiles)
{
    const std::pair<const char*, double> cases[] = {
        {" \t12.5 m", 12.5}, {"-0.25;", -0.25}, {"+7", 7},  {"+-7", 0},  {"1.5E+03", 1500},
        {".5", .5},          {"1,5", 1},        {"", 0},    {"nan", 0},  {"inf", 0},
        {"0x1F", 0},         {"1e999", 0},      {"- 5", 0}, {"12e", 12},
    };
    for (const auto& [text, expected] : cases) {
        EXPECT_EQ(API::ParseNumber(text), expected) << text;
    }
    EXPECT_EQ(API::ParseNumber(nullptr), 0);
}

TEST(File, CharactersOfFileNames)
{
    for (const wchar_t character : std::wstring_view(L"\"*/:<>?\\|\n\x1F")) {
        EXPECT_FALSE(API::IsFileNameCharacter(character)) << static_cast<int>(character);
    }
    for (const wchar_t character : std::wstring_view(L" .ä測'")) {
        EXPECT_TRUE(API::IsFileNameCharacter(character)) << static_cast<int>(character);
    }
}
