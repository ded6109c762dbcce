#pragma once

#include "SHP_Attributes.h"

#include <filesystem>
#include <map>
#include <memory>

namespace SHP {

/// Types of the shapefile format, all with heights.
enum ShapeTypeT { ST_Point = 11, ST_Line = 13, ST_Area = 15 };

/// One point, line or area on its way into a file, in the units of the file.
struct ShpEntityC : AttributesC {
    ShapeTypeT m_eType = ST_Point;
    StringC m_strCodeName = {};
    std::vector<int> m_parts = {};  ///< index of the first vertex of each; none for a single part
    std::vector<double> m_x = {};
    std::vector<double> m_y = {};
    std::vector<double> m_z = {};
};

/// Writes shapes as they come: a set of files for each kind of object and code, all below one folder.
class ShpContainerC {
public:
    ShpContainerC(const std::filesystem::path& folder, const StringC& prefix);
    ~ShpContainerC();
    ShpContainerC(const ShpContainerC&) = delete;
    ShpContainerC& operator=(const ShpContainerC&) = delete;

    /// False when the set cannot be made.
    bool Write(const ShpEntityC& shape);
    /// False once anything did not reach a file, as on a full card.
    bool IsGood() const;
    /// Completes all files. False when one of them is not whole.
    bool CloseFiles();

private:
    class ShpFileSetC;

    ShpFileSetC* GetSet(const ShpEntityC& shape);

    std::filesystem::path m_folder;
    StringC m_strPrefix;
    std::map<StringC, std::unique_ptr<ShpFileSetC>> m_sets;
};

}  // namespace SHP
