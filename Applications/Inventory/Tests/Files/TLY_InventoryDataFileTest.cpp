/*
 * Checks how inventory data files are read and how their text is formed. The fixture writes given
 * bytes to a temporary folder and opens them with one reader that is reused, so every Open has to
 * replace the state of the one before. Looking up an item and reading line by line work on that
 * same reader, and the DataText test covers the functions that prepare fields, keys and headers
 * for writing.
 */
#include "TLY_DataText.h"
#include "TLY_InventoryDataFile.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>
#include <fstream>

namespace {

using TLY::InventoryDataFileC;

class InventoryDataFile : public testing::Test {
protected:
    bool Open(const std::string& bytes)
    {
        const auto path = m_folder.GetPath() / "items.tly";
        // Binary mode keeps the line breaks as given on each platform. The temporary stream closes
        // at the end of the statement, so the bytes are on disk before the file is opened.
        std::ofstream(path, std::ios::binary) << bytes;
        return m_file.Open(StringC(path.string()));
    }

    TST::TempFolderC m_folder;
    InventoryDataFileC m_file;
};

TEST_F(InventoryDataFile, ChecksTheHeader)
{
    // The case of the mark is ignored, but the version is compared as text, so 1.00 isn't 1.0.
    // Further commas belong to the comment.
    const std::pair<const char*, InventoryDataFileC::StatusT> cases[] = {
        {"--TLY,1.0\n", InventoryDataFileC::IDF_Ok},
        {"--tly,1.0,,a comment, with a comma\r\n", InventoryDataFileC::IDF_Ok},
        {"--TLY,1.00\n", InventoryDataFileC::IDF_VersionNotCompatible},
        {"--TLYX,1.0\n", InventoryDataFileC::IDF_BadHeader},
        {"-TLY,1.0\n", InventoryDataFileC::IDF_BadHeader},
        {"--TLY\n", InventoryDataFileC::IDF_BadHeader},
        {"--TLY,1.0", InventoryDataFileC::IDF_Ok},  // without items, and without a line break
        {"", InventoryDataFileC::IDF_BadHeader},
    };
    for (const auto& [bytes, status] : cases) {
        EXPECT_EQ(Open(bytes), status == InventoryDataFileC::IDF_Ok) << bytes;
        EXPECT_EQ(m_file.GetStatus(), status) << bytes;
    }
    EXPECT_FALSE(m_file.Open(StringC(m_folder.GetPath().string())));
    EXPECT_EQ(m_file.GetStatus(), InventoryDataFileC::IDF_OpenFailed);
    EXPECT_FALSE(m_file.IsOpen());
}

TEST_F(InventoryDataFile, FindsItems)
{
    ASSERT_TRUE(
        Open("--TLY,1.0\r\n--Pipe,Material,Depth\r\nA1,steel\r\n\r\na2,,7\r\nA3\r\n"
             "--Sign\r\nS1,\r\n--Pipe,Depth\r\nA1,9\r\n x;y,\xe4\r\nl9,steel\r\nL9,wood\r\nA4,clay"));
    // The result is the code followed by the line as the file has it. Exact spelling goes first,
    // so l9 and L9 find their own lines; otherwise case and outer blanks are ignored. A comma in
    // the id matches the semicolon in the file, and of the two A1 lines the first wins.
    const std::pair<const char*, StringC> cases[] = {
        {"A1", L"Pipe,A1,steel"},  {"A2", L"Pipe,a2,,7"},   {"S1", L"Sign,S1,"},
        {" x,y", L"Pipe, x;y,ä"},  {"A3", L"Pipe,A3"},      {"A4", L"Pipe,A4,clay"},  // without a line break
        {"l9", L"Pipe,l9,steel"},  {"L9", L"Pipe,L9,wood"}, {"A", L""},
        {"a1 ", L"Pipe,A1,steel"}, {"X,Y", L"Pipe, x;y,ä"},
    };
    for (const auto& [id, line] : cases) {
        EXPECT_EQ(m_file.GetCodeAndItemLine(id), line) << id;
    }
    // The lookups above haven't moved the reading position: it still starts at the first Pipe
    // block. Fields leave out the code or the item id, which is the key.
    const auto description = m_file.GetItemDataDescription();
    ASSERT_TRUE(description);
    EXPECT_EQ(description->GetKey(), StringC(L"Pipe"));
    EXPECT_EQ(description->GetFields(), (std::vector<StringC>{L"Material", L"Depth"}));
    EXPECT_EQ(m_file.ReadNextLine()->GetFields(), std::vector<StringC>{L"steel"});
    EXPECT_EQ(m_file.ReadNextLine()->GetFields(), (std::vector<StringC>{L"", L"7"})) << "behind a blank line";
}

TEST(DataText, KeepsWhatTheFormatCanHold)
{
    EXPECT_EQ(TLY::MakeDataHeader(L"", L""), "--TLY,1.0");
    // A comma would end the company name and is dropped, while the comment comes last and may keep
    // its own.
    EXPECT_EQ(TLY::MakeDataHeader(L"Müller, Sons", L"a, b"), "--TLY,1.0,M\xfcller Sons,a, b");
    EXPECT_EQ(TLY::MakeDataHeader(L"", L"a"), "--TLY,1.0,,a");
    EXPECT_EQ(TLY::ToDataField(L"a,b\r\nc"), StringC(L"a;b  c"));
    // A line starting with two dashes would open a new code. The added blank prevents that and is
    // ignored when the id is looked up.
    EXPECT_EQ(TLY::ToDataKey(L"--1"), StringC(L" --1")) << "not a code";
    // Quotes are needed for a comma, a line break or a quote that starts the text, even behind
    // blanks. A quote further on, as in 5" pipe, does no harm.
    const std::pair<const wchar_t*, const wchar_t*> quoted[] = {{L"5\" pipe", L"5\" pipe"},
                                                                {L"a,b", L"\"a,b\""},
                                                                {L"\"a\"", L"\"\"\"a\"\"\""},
                                                                {L"a\nb", L"\"a\nb\""},
                                                                {L"  \"a\"", L"\"  \"\"a\"\"\""}};
    for (const auto& [text, field] : quoted) {
        EXPECT_EQ(TLY::ToQuotedField(text), StringC(field));
    }
    EXPECT_EQ(TLY::ToBytes(L"ÿ€"), "\xff?");
}

}  // namespace
