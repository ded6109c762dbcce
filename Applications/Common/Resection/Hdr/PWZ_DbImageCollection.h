#pragma once

#include "ODM_DbImgImage.h"

#include <vector>

namespace PWZ {

/// Images of a job in the order in which they were added.
class DbImageCollection {
public:
    void Add(const ODM::DbImgImageRefC& image) { m_vec.push_back(image); }
    void AddAll(const DbImageCollection& other);
    void Clear() { m_vec.clear(); }
    /// The images themselves go too; those that could not be deleted stay in the job alone.
    void DeleteImages();

    const std::vector<ODM::DbImgImageRefC>& GetAll() const { return m_vec; }

private:
    std::vector<ODM::DbImgImageRefC> m_vec;
};

}  // namespace PWZ
