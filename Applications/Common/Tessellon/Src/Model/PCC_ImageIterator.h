#pragma once

#include "API_String.h"
#include "SDI_ImgImage.h"

#include <memory>
#include <vector>

namespace PCC {

/// The pictures that were taken into the measurement job since a time, the oldest first. After First or Next an image
/// without a name tells that there is none any more.
class ImageIterator {
public:
    using ImagePtrT = std::shared_ptr<SDI::ImgImageC>;

    void SetStartTime(double dateTime) { m_dStartTime = dateTime; }
    double GetStartTime() const { return m_dStartTime; }

    void Collect();
    void Clear();
    std::size_t GetCount() const { return m_images.size(); }
    /// Bytes of all files. Moves the place.
    unsigned long long CalculateSize();

    ImagePtrT First();
    ImagePtrT Next();

    // Of the present image.
    StringC GetFileName() const;
    StringC GetFilePath() const;

private:
    ImagePtrT GetCurrent() const;

    double m_dStartTime = 0.0;
    StringC m_strFolder;
    std::vector<ImagePtrT> m_images;  // newest first
    std::vector<ImagePtrT>::const_reverse_iterator m_itr = m_images.rend();
};

}  // namespace PCC
