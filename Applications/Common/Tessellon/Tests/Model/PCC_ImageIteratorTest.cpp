/*
 * Checks which images of the job an ImageIterator collects, in what order, and how many bytes they
 * take. Collect comes first, then First and Next, and the name and path are those of the image
 * reached last.
 */
#include "ODM_DbImgImage.h"
#include "PCC_ImageIterator.h"
#include "TST_ExpectedReport.h"
#include "TST_Job.h"

#include <fstream>

namespace {

class ImageIteratorTest : public TST::JobTestC {
protected:
    // Makes the database record and also a file of the given size in the job's image folder,
    // because CalculateSize needs its bytes.
    static void Store(const char* name, double time, std::size_t size)
    {
        SDI::ImgImageC image;
        image.SetName(name);
        image.SetExtension("jpg");
        image.SetTimeStamp(time);
        ODM::DbImgImageC::Create(GetJob(), image);
        const std::filesystem::path folder = (GetJob()->GetFolder() + GetJob()->GetJobName() + L"/Images").ToUtf8();
        std::filesystem::create_directories(folder);
        std::ofstream(folder / (std::string(name) + ".jpg")) << std::string(size, 'x');
    }

    static std::vector<std::string> ReadNames(PCC::ImageIterator& images)
    {
        std::vector<std::string> names;
        // The end shows as an image without a name, not as null.
        for (auto image = images.First(); !image->GetName().IsEmpty(); image = images.Next()) {
            names.push_back(images.GetFileName().ToUtf8());
        }
        return names;
    }
};

TEST_F(ImageIteratorTest, GivesTheOldestFirstAndNoneFromBefore)
{
    const double start = 60000.5;
    // Times are in days, so this is one second too early, while an image at exactly the start time
    // counts. The other two make 3000 + 2500 = 5500 bytes.
    Store("before", start - 1.0 / 86400, 100);
    Store("first", start, 3000);
    Store("second", start + 1, 2500);

    PCC::ImageIterator images;
    images.SetStartTime(start);
    images.Collect();
    EXPECT_EQ(ReadNames(images), (std::vector<std::string>{"first.jpg", "second.jpg"}));
    EXPECT_EQ(images.CalculateSize(), 5500U);

    // ReadNames has run to the end, so there is no current image.
    const TST::ExpectedReportC report("m_itr != m_images.rend()");
    EXPECT_TRUE(images.GetFilePath().IsEmpty());
}

TEST_F(ImageIteratorTest, IsEmptyWithoutImages)
{
    PCC::ImageIterator images;
    images.Collect();
    EXPECT_TRUE(ReadNames(images).empty());
}

}  // namespace
