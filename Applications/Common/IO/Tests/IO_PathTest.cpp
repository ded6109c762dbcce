/*
 * Checks the path functions on plain texts, and the file functions on real files in a temporary
 * folder. The file test is one sequence: each step relies on the files that the steps before it
 * have left.
 */
#include "IO_File.h"
#include "IO_Path.h"
#include "TST_FullCard.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>

#include <fstream>

namespace {

TEST(Path, TakesTextsApart)
{
    using namespace IO::Path;
    EXPECT_EQ(Combine(L"A:\\DATA", L"\\x.xml"), StringC(L"A:\\DATA\\x.xml"));
    EXPECT_EQ(Combine(L"A:\\DATA\\", L"x.xml"), StringC(L"A:\\DATA\\x.xml"));
    EXPECT_EQ(Combine(L"", L"x.xml"), StringC(L"x.xml"));

    struct CaseT {
        const wchar_t *m_szPath, *m_szFolder, *m_szName, *m_szExtension;
    };
    // Only the last dot of the name counts, not one in a folder. A dot at the very end goes with
    // neither name nor extension.
    const CaseT cases[] = {
        {L"C:\\a\\b.c.txt", L"C:\\a", L"b.c", L".txt"},
        {L"dir.d\\file", L"dir.d", L"file", L""},
        {L"a/b\\name.", L"a/b", L"name", L""},
        {L"archive.tar.gz", L"", L"archive.tar", L".gz"},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(StringC(c.m_szPath));
        EXPECT_EQ(GetDirectoryName(c.m_szPath), StringC(c.m_szFolder));
        EXPECT_EQ(GetFileNameWithoutExtension(c.m_szPath), StringC(c.m_szName));
        EXPECT_EQ(GetExtension(c.m_szPath), StringC(c.m_szExtension));
    }
}

TEST(Path, KnowsWhatNoFileMayBeCalled)
{
    // Of a path only the last part is judged, so a folder with nothing behind it fails. Device
    // names are refused as whole words: COM1 is one, COMA is not.
    for (const wchar_t* name : {L"CON.txt", L"COMA", L"a\tb", L"C:\\x\\y.txt"}) {
        EXPECT_TRUE(IO::Path::IsValidFileName(name)) << StringC(name);
    }
    for (const wchar_t* name : {L"con", L"COM1", L"..", L"a:b", L"a|b", L"", L"C:\\x\\"}) {
        EXPECT_FALSE(IO::Path::IsValidFileName(name)) << StringC(name);
    }
    EXPECT_EQ(IO::Path::NormalizeFileName(L"../a:b"), StringC(L".._a_b"));
}

TEST(File, CopiesAndDeletesWithoutLosingAnything)
{
    const TST::TempFolderC folder;
    const auto path = [&folder](const char* name) { return StringC((folder.GetPath() / name).string()); };
    // Both texts have 6 bytes, so a size of 6 below tells that the target was neither removed nor
    // cut short.
    std::ofstream(folder.GetPath() / "a") << "source";
    std::ofstream(folder.GetPath() / "b") << "target";

    EXPECT_FALSE(IO::File::Copy(path("a"), path("b"), false));
    EXPECT_EQ(IO::File::GetSize(folder.GetPath() / "b"), 6U);
    EXPECT_FALSE(IO::File::Copy(path("a"), path("a"), true)) << "would delete the source first";
    EXPECT_TRUE(IO::File::Exists(path("a")));

    // The card lives only within the lambda, so the checks after the call run without it. Both
    // ways are tried: over an existing target and to a new name.
    const auto copyToFullCard = [&] {
        const TST::FullCardC card(3);
        return IO::File::Copy(path("a"), path("b"), true) || IO::File::Copy(path("a"), path("n"), false);
    };
    EXPECT_FALSE(copyToFullCard());
    EXPECT_EQ(IO::File::GetSize(folder.GetPath() / "b"), 6U);
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.GetPath()), {}), 2) << "half a file is left";

    EXPECT_TRUE(IO::File::Copy(path("a"), path("b"), true));
    EXPECT_FALSE(IO::File::Move(path("a"), path("b")));
    // Leaves nothing at "a", so the Delete below shows that a file that is already gone counts as
    // deleted.
    EXPECT_TRUE(IO::File::Move(path("a"), path("c")));
    EXPECT_TRUE(IO::File::Delete(path("a")));

    // Either slash separates folders, so the second call meets a folder that exists and answers
    // false. File::Exists doesn't count folders.
    EXPECT_TRUE(IO::Directory::CreateDirectory(path("d\\e")));
    EXPECT_FALSE(IO::Directory::CreateDirectory(path("d/e")));
    EXPECT_FALSE(IO::File::Exists(path("d")));
}

}  // namespace
