/*
 * Tests a file list iterator against real files in a temporary folder, and a nearest-name search
 * over lists in memory. FoldersT creates the files before an iterator is built on its path, and
 * List walks that iterator into one string, so that content and order are compared together.
 */
#include "GUIEx_FileListIterator.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>
#include <filesystem>
#include <fstream>

namespace {

struct FoldersT {
    explicit FoldersT(std::initializer_list<const char*> names)
    {
        for (const char* name : names) {
            // The stream is a temporary, so the file is closed at the end of the statement and is
            // complete before an iterator reads the folder.
            std::ofstream(m_folder.GetPath() / name) << name;
        }
    }
    StringC GetPath() const { return StringC(m_folder.GetPath().string()); }

    TST::TempFolderC m_folder;
};

std::string List(GUIEx::FileListIteratorC& files)
{
    std::string names;
    files.Reset();
    for (bool more = !files.IsEmpty(); more; more = files.Advance()) {
        names += StringC(files.GetElementStr()).ToUtf8() + " ";
    }
    return names;
}

TEST(FileListIterator, ListsWhatTheFilterNames)
{
    const FoldersT folder{"A.XSL",     "b.xsl",      "c.xslt",     "d.txt",    "plain",
                          "data1.csv", "data12.csv", "a+b(1).txt", "Größe.txt"};
    // This directory fits "*.xsl" and "*.*" but is expected in neither list, as only files count.
    std::filesystem::create_directory(folder.m_folder.GetPath() / "sub.xsl");
    // Case is ignored, so "*.xsl" finds A.XSL but not c.xslt. "*.*" also takes "plain", which has
    // no dot, "?" stands for exactly one character, and a semicolon does not separate two filters.
    const std::pair<const char*, const char*> cases[] = {
        {"*.xsl", "A.XSL b.xsl "},
        {"*.*", "A.XSL Größe.txt a+b(1).txt b.xsl c.xslt d.txt data1.csv data12.csv plain "},
        {"data?.csv", "data1.csv "},
        {"a+b(1).txt", "a+b(1).txt "},
        {"Gr??e.txt", "Größe.txt "},
        {"*.xsl;*.txt", ""},
        {"", ""},
    };
    for (const auto& [filter, expected] : cases) {
        GUIEx::FileListIteratorC files(folder.GetPath(), filter);
        EXPECT_EQ(List(files), expected) << filter;
    }
    GUIEx::FileListIteratorC missing(folder.GetPath() + L"/none", L"*.*");
    EXPECT_TRUE(missing.IsEmpty());
    EXPECT_FALSE(missing.Advance());
}

TEST(FileListIterator, KeepsTheChosenFileAndDeletesOnlyWhatItMay)
{
    const FoldersT folder{"a.txt", "b.txt", "c.txt"};
    GUIEx::FileListIteratorC files(folder.GetPath(), L"*.txt");
    ASSERT_TRUE(files.Search(L"c.txt"));
    // This moves c.txt from index 2 to 1, so the refresh has to find the chosen file by its name.
    std::filesystem::remove(folder.m_folder.GetPath() / "a.txt");
    files.Refresh(true);
    EXPECT_EQ(StringC(files.GetElementStr()), StringC(L"c.txt"));

    std::filesystem::permissions(folder.m_folder.GetPath() / "c.txt", std::filesystem::perms::owner_read);
    files.Refresh(true);
    EXPECT_FALSE(files.Delete());
    EXPECT_TRUE(std::filesystem::exists(folder.m_folder.GetPath() / "c.txt"));

    ASSERT_TRUE(files.Search(L"b.txt"));
    EXPECT_TRUE(files.Delete());
    EXPECT_FALSE(std::filesystem::exists(folder.m_folder.GetPath() / "b.txt"));
    EXPECT_EQ(List(files), "c.txt ");
    files.SelectNone();
    EXPECT_FALSE(files.IsDeletable());
}

TEST(FileListIterator, FindsTheNearestName)
{
    // The last number is the expected index. Searching "b" in a, c, d gives 1, the next name after
    // it; of equal names the first wins, the list need not be sorted, and with nothing after the
    // text the last name is taken.
    const std::tuple<std::vector<StringC>, const wchar_t*, int> cases[] = {
        {{L"a", L"c", L"d"}, L"b", 1}, {{L"a", L"b", L"b"}, L"b", 1}, {{L"d", L"b", L"c"}, L"a", 1}, {{L"a"}, L"b", 0}};
    for (auto [rows, text, expected] : cases) {
        GUIEx::VectorListIterator<StringC, StringC> list(&rows);
        EXPECT_TRUE(list.Search(text, true));
        int index = 0;
        while (list.StepBack()) {
            ++index;
        }
        EXPECT_EQ(index, expected) << StringC(text);
    }
}

}  // namespace
