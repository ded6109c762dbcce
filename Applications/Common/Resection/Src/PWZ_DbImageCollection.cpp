/*
 * Gathers references to database images, lends them to a list through an iterator, and deletes the
 * images together with their files. All of it works on one vector of references.
 */
#include "PWZ_DbImageCollection.h"

#include "API_Assert.h"
#include "ODM_DbError.h"
#include "ODM_DbTransaction.h"

namespace PWZ {

void DbImageCollection::AddAll(const DbImageCollection& other)
{
    const std::vector<ODM::DbImgImageRefC> images = other.m_vec;  // it may be this one
    m_vec.insert(m_vec.end(), images.begin(), images.end());
}

std::unique_ptr<DbImageCollection::IteratorT> DbImageCollection::CreateIterator()
{
    VERIFY(!m_vec.empty());
    return std::make_unique<IteratorT>(&m_vec);
}

void DbImageCollection::DeleteImages()
{
    std::vector<std::filesystem::path> files;
    ODM::DbTransactionC transaction;
    try {
        transaction.Begin();
        for (const ODM::DbImgImageRefC& image : m_vec) {
            if (!image.IsNull()) {
                files.push_back(image->GetFile());
                image->Delete();
            }
        }
        transaction.Commit();
        // Files go only after the commit: if it throws, the records stay and still need them. The
        // error_code form keeps a file that is already gone from stopping the rest.
        for (const std::filesystem::path& file : files) {
            std::error_code ignored;
            std::filesystem::remove(file, ignored);
        }
    } catch (const ODM::DbErrorC& error) {
        transaction.HandleError(error, 0, "DeleteImages");
    }
    Clear();
}

}  // namespace PWZ
