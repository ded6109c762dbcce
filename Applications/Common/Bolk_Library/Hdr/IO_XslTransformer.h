#pragma once

#include "API_String.h"

#include <functional>

namespace IO {

/// Stylesheets, which make files of any kind out of XML. After each operation GetError is empty or tells the user what
/// failed.
class XslTransformer {
public:
    /// What a stylesheet says of itself.
    struct StylesheetInfo {
        StringC fileDesc;
        StringC fileExt;     ///< of the files that it makes
        StringC xmlVersion;  ///< of the files that it reads
        StringC points;      ///< "named": those of scans are not listed one by one
        StringC readings;    ///< "none": it shows nothing of the instrument's own readings
        /// A number: no more of each point are shown. "one by one": what it makes of a part of them is a part of the
        /// file.
        StringC measurements;
    };

    /// An error: it is damaged, or doesn't say what it reads. One for files of another version is none.
    StylesheetInfo ReadStylesheetInfo(const StringC& path);
    /// The output is complete, or what was there before stays. Meanwhile it asks whether the user has cancelled.
    void Transform(const StringC& xmlPath, const StringC& stylesheetPath, const StringC& outputPath,
                   const std::function<bool()>& isCancelled = {});
    StringC GetError() const { return m_strError; }

private:
    StringC m_strError;
};

}  // namespace IO
