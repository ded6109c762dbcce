/*
 * Tests the copying of pictures and scans through a whole run of the converter. Export() converts
 * the test job into a folder and keeps the counts, and Read() turns a folder into a map from file
 * name to content that can be compared at once. Records and files are made separately, so a case
 * can have a record without its file or a file without a record.
 */
#include "EXP_BaseConverter.h"
#include "ODM_DbImgImageInstance.h"
#include "ODM_DbScan.h"
#include "SDI_ImgImage.h"
#include "SDI_Scan.h"
#include "TST_FullCard.h"
#include "TST_Job.h"

#include <fstream>
#include <map>

namespace {

namespace fs = std::filesystem;

// Claims each element as written without making a file, so the folders hold nothing but the
// copies.
class NoFormatC : public EXP::BaseConverterC {
public:
    using BaseConverterC::BaseConverterC;

protected:
    bool WritePoint(const SDI::PositionC&, const RecordsT&) override { return true; }
    bool WriteLine(const ODM::DbFeatureRefC&) override { return true; }
    bool WriteArea(const ODM::DbFeatureRefC&) override { return true; }
};

class FileCopier : public TST::JobTestC {
protected:
    FileCopier() { fs::create_directories(m_target); }

    static void Write(const fs::path& file, const std::string& text)
    {
        fs::create_directories(file.parent_path());
        // The temporary stream closes at the end of the statement, so the text is in the file
        // before the next step. An existing file is replaced.
        std::ofstream(file) << text;
    }

    static ODM::DbImgImageRefC AddImage(const StringC& name)
    {
        SDI::ImgImageC image;
        image.SetName(name);
        image.SetExtension(L"jpg");
        return ODM::DbImgImageC::Create(GetJob(), image);
    }

    EXP::ResultT Export(const fs::path& target)
    {
        NoFormatC converter({.m_pJob = GetJob(),
                             .m_outputPath = target,
                             .m_strOutputName = L"Survey.2024.shp",
                             .m_bCopyImages = true,
                             .m_bCopyScans = true});
        const EXP::ResultT result = converter.Convert();
        m_info = converter.GetDataInfo();
        return result;
    }

    // The iterator throws for a missing folder, so an empty map also proves that the folder was
    // made.
    static std::map<std::string, std::string> Read(const fs::path& folder)
    {
        std::map<std::string, std::string> files;
        for (const auto& entry : fs::directory_iterator(folder)) {
            std::ifstream file(entry.path());
            files[entry.path().filename().string()] = {std::istreambuf_iterator<char>(file), {}};
        }
        return files;
    }

    const fs::path m_jobFolder = fs::path(GetJob()->GetPath().ToUtf8()).parent_path();
    const fs::path m_target = m_folder.GetPath() / "Card";
    // Has to stand after m_target, as members are initialised in the order of their declaration.
    const fs::path m_copies = m_target / "Survey_shp";
    EXP::BaseDataInfoC m_info;
};

TEST_F(FileCopier, PutsPicturesAndScansBesideTheExport)
{
    ODM::DbImgImageInstanceC::Create(AddImage(L"Well"), StorePoint(L"1"));
    AddImage(L"Lost");
    AddImage(L"Gate");
    SDI::ScanC scan;
    scan.SetName(L"Hall");
    scan.SetScanDataFileName(L"Hall");
    ODM::DbScanC::Create(GetJob(), scan);
    Write(m_jobFolder / "Images/Well.jpg", "water");
    Write(m_jobFolder / "Images/Gate.jpg", "new gate");
    Write(m_jobFolder / "Images/Nobodys.jpg", "in no record");
    Write(m_jobFolder / "Scans/Hall.sdb", "points");
    Write(m_copies / "Gate.jpg", "old gate");

    EXPECT_EQ(Export(m_target), EXP::RC_Ok);
    const std::map<std::string, std::string> expected{
        {"Gate.jpg", "old gate"}, {"Hall.sdb", "points"}, {"Well.jpg", "water"}};
    EXPECT_EQ(Read(m_copies), expected);
    // Lost has no file and Gate was there before, yet both count, though only Well is copied.
    EXPECT_EQ(m_info.m_iImages, 3);
    EXPECT_EQ(m_info.m_iScans, 1);

    EXPECT_EQ(Export(m_jobFolder), EXP::RC_Ok);
    EXPECT_FALSE(fs::exists(m_jobFolder / "Survey_shp/Hall.sdb")) << "the job's own folder has it";
}

TEST_F(FileCopier, AFullCardHasNoHalfPicture)
{
    AddImage(L"Long");
    const fs::path picture = m_jobFolder / "Images/Long.jpg";
    Write(picture, std::string(5000, 'x'));
    const auto exportWithLimit = [this] {
        // The picture has 5000 bytes and the limit is 1000. The result RC_NotWritten shows that
        // the check of the space passed and the copying itself failed.
        const TST::FullCardC card(1000);
        return Export(m_target);
    };
    EXPECT_EQ(exportWithLimit(), EXP::RC_NotWritten);
    EXPECT_TRUE(Read(m_copies).empty());

    // One million bytes more than the medium has free, so CheckSpace() refuses before anything is
    // copied.
    fs::resize_file(picture, fs::space(m_target).available + 1000000);  // takes no room itself
    EXPECT_EQ(exportWithLimit(), EXP::RC_NoSpace);
    // The needed space is the file's size plus a reserve of 500 * 1024 bytes, so it has to be
    // greater.
    EXPECT_GT(m_info.m_uNeededSpace, fs::file_size(picture)) << "who makes so much room can export";
    EXPECT_TRUE(Read(m_copies).empty());
}

}  // namespace
