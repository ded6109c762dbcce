#pragma once

#include "API_String.h"

#include <functional>
#include <string>
#include <vector>

namespace FMT {

/// What a format file says: a beginning, and for each point texts with places between them.
class LayoutC {
public:
    enum ValueT { VA_Id, VA_Easting, VA_Northing, VA_Height, VA_Code, VA_Date, VA_Time, VA_Unit };

    /// False, with a sentence for the user, for a file that is none.
    bool Load(const StringC& path, StringC& error);
    /// The same for what stands in such a file.
    bool Read(const std::string& text, const StringC& path, StringC& error);

    const std::string& GetBeginning() const { return m_strBeginning; }
    void AppendPoint(std::string& output, const std::function<StringC(ValueT)>& getValue) const;

private:
    struct PieceT {
        std::string m_strText;  ///< as it stands, before the place
        bool m_bHasPlace = false;
        ValueT m_eValue = VA_Id;
        int m_iWidth = 0;  ///< negative: padded on the right
    };
    bool ReadPoint(const std::string& text, StringC& error);
    static bool ReadPlace(const std::string& place, PieceT& piece);

    std::string m_strBeginning;
    std::vector<PieceT> m_pieces;
};

}  // namespace FMT
