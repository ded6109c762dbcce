/*
 * Collects the images of the measurement job that are not older than a start time and walks
 * through them from the oldest to the newest. The list is filled newest first, as the query
 * delivers it, and walked with a reverse iterator. The position is shared state: the file name and
 * path refer to it, and CalculateSize moves it to the end.
 */
#include "PCC_ImageIterator.h"

#include "ABL_JobHelper.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "ODM_DbError.h"
#include "ODM_DbImgImage.h"

namespace PCC {

namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";

/// Names come with the job and become part of paths.
bool IsSafe(const SDI::ImgImageC& image)
{
    const StringC name = image.GetName() + L"." + image.GetExtension();
    // A name with a folder in it, such as "a/b.jpg", comes back as "b.jpg", differs and is
    // refused.
    if (IO::Path::GetFileName(name) == name) {
        return true;
    }
    API::Log(CHANNEL, 6, "Image '%S' left out: no file name", name);
    return false;
}

}  // namespace

void ImageIterator::Clear()
{
    m_images.clear();
    // Clearing the list invalidates the iterator, so it has to be set anew.
    m_itr = m_images.rend();
}

void ImageIterator::Collect()
{
    Clear();
    m_strFolder = IO::Path::Combine(IO::Utils::GetFolderPath(IO::F_MeasJob), L"Images");

    ABL::JobHelperC helper;
    ODM::DbDatabaseC* job = helper.Open(ABL::JobHelperC::JUT_MeasJob);
    if (job != nullptr) {
        try {
            for (auto place = ODM::DbImgImageExtentC(job).Query(nullptr, ODM::NEWEST_FIRST); !place.IsAtEnd();
                 place.Next()) {
                auto image = std::make_shared<SDI::ImgImageC>(place.Get()->GetImage());
                if (image->GetTimeStamp() < m_dStartTime) {
                    // All that follow are older still, because the query runs from the newest on.
                    break;
                }
                if (IsSafe(*image)) {
                    m_images.push_back(std::move(image));
                }
            }
        } catch (const ODM::DbErrorC& error) {
            ABL::ReportDbError(error);
        }
    }
    // Adding images may have moved the list in memory; this also holds after a database error,
    // when the images read so far stay.
    m_itr = m_images.rend();
}

unsigned long long ImageIterator::CalculateSize()
{
    unsigned long long size = 0;
    // The path is that of the position which First and Next have just set, hence no use of the
    // image itself in the loop.
    for (auto image = First(); !image->GetName().IsEmpty(); image = Next()) {
        size += IO::File::GetSize(IO::Path::ToFilesystemPath(GetFilePath()));
    }
    API::Log(CHANNEL, 3, "Calculate size for images: %ld KB\n", size / 1024);
    return size;
}

ImageIterator::ImagePtrT ImageIterator::First()
{
    m_itr = m_images.rbegin();
    return GetCurrent();
}

ImageIterator::ImagePtrT ImageIterator::Next()
{
    if (m_itr != m_images.rend()) {
        ++m_itr;
    }
    return GetCurrent();
}

ImageIterator::ImagePtrT ImageIterator::GetCurrent() const
{
    // An empty image stands for the end, so callers can ask for its name without a test for null.
    return m_itr != m_images.rend() ? *m_itr : std::make_shared<SDI::ImgImageC>();
}

StringC ImageIterator::GetFileName() const
{
    if (!VERIFY(m_itr != m_images.rend())) {
        return {};
    }
    return (*m_itr)->GetName() + L"." + (*m_itr)->GetExtension();
}

StringC ImageIterator::GetFilePath() const
{
    const StringC name = GetFileName();
    return name.IsEmpty() ? name : IO::Path::Combine(m_strFolder, name);
}

}  // namespace PCC
