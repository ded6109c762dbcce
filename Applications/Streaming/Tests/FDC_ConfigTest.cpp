/*
 * Checks that streaming settings written under an older or unknown archive version load as the
 * right values or as defaults. They go from one FDCConfigC through a temporary archive into a
 * second, fresh one, so what is read back comes from the archive or the defaults.
 */
#include "CPI_TemporaryArchive.h"
#include "FDC_ConfigModel.h"

#include <gtest/gtest.h>

namespace {

TEST(Config, SettingsOfOlderVersions)
{
    struct CaseT {
        unsigned m_uVersion, m_uStoredInterface;
        unsigned m_uInterface;
        StringC m_strAddress;
        unsigned m_uDirectory;
    };
    // The stored 6 shows how the numbering moved: version 3 reads it as SI_File, versions 4 and 5
    // as SI_Udp, and versions 1 and 9 fall back to SI_HostOutput. The address survives in versions
    // 3 to 5, the directory in version 5 alone.
    const CaseT cases[] = {
        {1, 6, FDC::SI_HostOutput, "127.0.0.1", 0}, {2, 2, FDC::SI_RemoteByName, "127.0.0.1", 0},
        {2, 3, FDC::SI_Tcp, "127.0.0.1", 0},        {3, 6, FDC::SI_File, "10.0.0.7", 0},
        {4, 6, FDC::SI_Udp, "10.0.0.7", 0},         {5, 6, FDC::SI_Udp, "10.0.0.7", 1},
        {9, 6, FDC::SI_HostOutput, "127.0.0.1", 0},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE("version " + std::to_string(c.m_uVersion) + ", interface " + std::to_string(c.m_uStoredInterface));
        FDC::FDCConfigC stored(FDC::AT_Feedcast);
        stored.SetStreamingHeightDiff(0.25);
        stored.SetStreamingInterface(c.m_uStoredInterface);
        stored.SetIpAddress("10.0.0.7");
        stored.SetStreamDirectory(1);
        CPI::TemporaryArchiveC archive(FDC::AT_Feedcast, static_cast<int>(c.m_uVersion));
        archive.SetVersionNumber(c.m_uVersion);
        stored.StoreToArchive(0, &archive);
        ASSERT_TRUE(archive.Store());
        ASSERT_TRUE(archive.Load());

        FDC::FDCConfigC loaded(FDC::AT_Feedcast);
        loaded.LoadFromArchive(0, &archive);
        EXPECT_EQ(loaded.GetStreamingHeightDiff(), 0.25);
        EXPECT_EQ(loaded.GetStreamingInterface(), c.m_uInterface);
        EXPECT_EQ(loaded.GetIpAddress(), c.m_strAddress);
        EXPECT_EQ(loaded.GetStreamDirectory(), c.m_uDirectory);
    }
}

/// A value of another type in front: none of those behind it is where it is looked for.
TEST(Config, SettingsThatDontFitLeaveTheDefaults)
{
    // The stray value is itself SI_File, so taking it for the interface would show.
    constexpr unsigned short strange = FDC::SI_File;
    CPI::TemporaryArchiveC archive(FDC::AT_Feedcast, 1);
    FDC::FDCConfigC settings(FDC::AT_Feedcast);
    archive.SetVersionNumber(5);
    archive.Write(strange);
    settings.StoreToArchive(0, &archive);
    settings.LoadFromArchive(0, &archive);
    EXPECT_EQ(settings.GetStreamingInterface(), FDC::SI_HostOutput);
}

}  // namespace
