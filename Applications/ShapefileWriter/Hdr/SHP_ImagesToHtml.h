#pragma once

#include "API_String.h"
#include "EXP_BaseDataInfo.h"
#include "ODM_DbImgImageInstance.h"

#include <filesystem>
#include <map>
#include <set>
#include <utility>
#include <vector>

namespace SHP {

/// A small page for each exported object that has pictures, and copies of the pictures beside it.
class ImagesToHtmlC {
public:
    /// Reads whose pictures there are, and writes the style sheet.
    ImagesToHtmlC(ODM::DbDatabaseC* job, const std::filesystem::path& exportFolder);

    /// The page's path below the export folder; empty without a picture.
    StringC WritePage(ODM::DbImgImageInstanceC::OwnerTypeT ownerKind, const std::vector<unsigned>& owners,
                      const StringC& name);
    unsigned long long GetTotalSize() const { return m_uTotalSize; }
    /// How many, those included whose file the job has lost. False once one did not reach the medium or the user
    /// cancelled.
    bool CopyImages(EXP::BaseDataInfoC& info);
    /// False once a page could not be written.
    bool IsGood() const { return m_bGood; }

private:
    struct ImageT {
        StringC m_strFile;
        double m_dTimeStamp;
    };

    void ReadImages(ODM::DbDatabaseC* job);
    void WriteStyleSheet();

    std::filesystem::path m_exportFolder;
    std::filesystem::path m_jobFolder;
    std::map<std::pair<int, unsigned>, std::vector<ImageT>> m_images;  ///< by the kind and id of the owner
    std::set<StringC> m_shown;
    unsigned long long m_uTotalSize = 0;
    bool m_bGood = true;
};

}  // namespace SHP
