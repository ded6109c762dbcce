#pragma once

#include "GUIEx_VectorListIterator.h"

namespace GUIEx {

/// A file as choosers list it.
struct FileInfo {
    operator const StringC&() const { return Filename; }

    StringC Filename;               ///< with extension, without folder
    double CreationDateTime = 0.0;  ///< date-time of the last change
    unsigned Size = 0;              ///< bytes; the low 32 bits
    unsigned Attributes = 0;        ///< IO::File::AttributeT
};

/// "*" and "?" stay within a name; a dot also matches the end of the name, so that "*.*" means every file.
StringC WildcardToRegex(const StringC& pattern);

/// The files of one folder that match a filter such as "*.xsl", sorted by name. A snapshot: others' changes show after
/// the next Refresh(true).
class FileListIteratorC : public VectorListIterator<FileInfo, FileInfo> {
public:
    FileListIteratorC(const StringC& folder, const StringC& filter);

    /// Full paths, in no order. Case does not count.
    static std::vector<StringC> ScanDirectory(const StringC& folder, const StringC& pattern, bool recursive);

    /// The file that was current stays it when it is still there.
    virtual void Refresh(bool rescan);

    bool IsDeletable() override;  ///< not a write-protected file
    bool Delete() override;       ///< the file, and its row when that succeeds

    StringC m_sFolder;
    StringC m_sFilter;

private:
    std::vector<FileInfo> m_files;
};

}  // namespace GUIEx
