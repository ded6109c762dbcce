/*
 * Writes the settings of an inventory model to an archive and checks what comes back. The values
 * are stored one after the other without names, so writer and reader have to agree on order and
 * types, and reading ends at the first value that doesn't fit. Each test has an archive number of
 * its own and calls Store before a second archive loads the data.
 */
#include "TLY_Settings.h"

#include "CPI_TemporaryArchive.h"
#include "TLY_InventoryTest.h"

namespace {

class InventorySettings : public InventoryTestC {};

TEST_F(InventorySettings, OutlastTheProgram)
{
    m_pModel->m_strLastCodeRulesFile = L"Rules";
    m_pModel->m_bUseItemId = true;
    m_pModel->m_eItemIdIncrement = TLY::II_Down;
    // The comma belongs to the name: two codes have to come back, not three.
    m_pModel->m_oFilterCodelist.AddCode(TLY::CodeC(L"Pipe, clay"));
    m_pModel->m_oFilterCodelist.AddCode(TLY::CodeC(L"Sign"));
    m_pModel->m_merge.m_lMergeFileChoice = 2;
    m_pModel->m_merge.m_bUpdateMasterInventoryFile = true;
    CPI::TemporaryArchiveC stored(TLY::TEXTS, 99);
    TLY::WriteSettings(stored, *m_pModel);
    stored.Store();

    // A fresh model shows that the values come from the archive and not from the model that was
    // written.
    TLY::InventoryModelC model;
    CPI::TemporaryArchiveC archive(TLY::TEXTS, 99);
    ASSERT_TRUE(archive.Load());
    EXPECT_TRUE(TLY::ReadSettings(archive, model));
    EXPECT_EQ(model.m_strLastCodeRulesFile, StringC(L"Rules"));
    EXPECT_TRUE(model.m_bUseItemId);
    EXPECT_EQ(model.m_eItemIdIncrement, TLY::II_Down);
    ASSERT_EQ(model.m_oFilterCodelist.GetCodes().size(), 2U);
    EXPECT_EQ(model.m_oFilterCodelist.GetCodes()[0].GetName(), StringC(L"Pipe, clay"));
    EXPECT_EQ(model.m_merge.m_lMergeFileChoice, 2);
    EXPECT_TRUE(model.m_merge.m_bUpdateMasterInventoryFile);
}

/// Whoever reads without them finds a flag where the merge begins.
TEST_F(InventorySettings, KeepAnApplicationsExportFlagsWithTheOthers)
{
    m_pModel->m_bExportOption1 = true;
    m_pModel->m_merge.m_lMergeFileChoice = 2;
    const bool isStored = true;
    CPI::TemporaryArchiveC stored(TLY::TEXTS, 97);
    // The application's own flag is written ahead of the merge settings.
    TLY::WriteSettings(stored, *m_pModel, {&isStored});
    stored.Store();

    for (const bool isAsked : {true, false}) {
        SCOPED_TRACE(isAsked);
        TLY::InventoryModelC model;
        bool isRead = false;
        CPI::TemporaryArchiveC archive(TLY::TEXTS, 97);
        ASSERT_TRUE(archive.Load());
        // A reader that doesn't ask for the flag meets it where the merge settings should begin.
        // It returns false and leaves them alone, but keeps m_bExportOption1, which it has read by
        // then.
        EXPECT_EQ(isAsked ? TLY::ReadSettings(archive, model, {&isRead}) : TLY::ReadSettings(archive, model), isAsked);
        EXPECT_EQ(isRead, isAsked);
        EXPECT_TRUE(model.m_bExportOption1);
        EXPECT_EQ(model.m_merge.m_lMergeFileChoice == 2, isAsked);
    }
}

TEST_F(InventorySettings, KeepTheFilterForItsJob)
{
    m_pModel->m_strFilterCode = L"Sign";
    // The same job has to come first: the other one clears the filter, and nothing sets it again.
    for (const bool isSameJob : {true, false}) {
        CPI::TemporaryArchiveC stored(TLY::TEXTS, 96);
        if (isSameJob) {
            TLY::WriteFilterJob(stored, *m_pModel);
        } else {
            stored.Write(StringC(L"Other site"));
        }
        stored.Store();
        CPI::TemporaryArchiveC archive(TLY::TEXTS, 96);
        ASSERT_TRUE(archive.Load());
        TLY::ReadFilterJob(archive, *m_pModel);
        EXPECT_EQ(m_pModel->m_strFilterCode.IsEmpty(), !isSameJob);
    }
}

TEST_F(InventorySettings, EndWhereTheArchiveDoesNotFit)
{
    CPI::TemporaryArchiveC stored(TLY::TEXTS, 98);
    stored.Write(StringC(L"Rules"));
    stored.Write(short{2});
    stored.Write(short{1});  // where a flag belongs
    stored.Write(StringC(L"Site"));
    stored.Store();

    CPI::TemporaryArchiveC archive(TLY::TEXTS, 98);
    ASSERT_TRUE(archive.Load());
    // The name ahead of the misfit stays read. Site behind it would be a fitting text but is no
    // longer reached.
    EXPECT_FALSE(TLY::ReadSettings(archive, *m_pModel));
    EXPECT_EQ(m_pModel->m_strLastCodeRulesFile, StringC(L"Rules"));
    EXPECT_EQ(m_pModel->m_eItemIdIncrement, TLY::II_None);
    EXPECT_EQ(m_pModel->m_strLastInventoryDataFile, StringC());
}

}  // namespace
