#pragma once

#include "GUIEx_VectorListIterator.h"
#include "ODM_DbImgImage.h"

#include <memory>
#include <vector>

namespace PWZ {

/// Images have no text: whoever asks for it is reported.
class DbImageName {
public:
    explicit DbImageName(const ODM::DbImgImageRefC&) { VERIFY(!"an image has a text"); }
    operator StringC() const { return {}; }
};

/// Images of a job in the order in which they were added.
class DbImageCollection {
public:
    using IteratorT = GUIEx::VectorListIterator<ODM::DbImgImageRefC, DbImageName>;

    void Add(const ODM::DbImgImageRefC& image) { m_vec.push_back(image); }
    void AddAll(const DbImageCollection& other);
    void Clear() { m_vec.clear(); }
    /// The images themselves go too; those that could not be deleted stay in the job alone.
    void DeleteImages();

    const std::vector<ODM::DbImgImageRefC>& GetAll() const { return m_vec; }
    /// To step through them as through a list. Only with images; the collection must outlive it.
    std::unique_ptr<IteratorT> CreateIterator();

private:
    std::vector<ODM::DbImgImageRefC> m_vec;
};

}  // namespace PWZ
