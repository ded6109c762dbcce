#pragma once

#include "GSV_MapWindow.h"

#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

namespace GSV {

/// Finds room for the names on a map: beside their places, covering neither each other, nor a place with a name, nor a
/// mark, and each once at a place. One without room appears once the user has zoomed in. All places are pixels.
class LabelsC {
public:
    explicit LabelsC(const MapWindowC& window);

    void Add(const PlaneT& place, std::string text);
    /// A symbol or frame around this place. The larger it is, the sooner the name in its middle finds room.
    void AddMark(const PlaneT& place, double half);
    /// For what stands on the map like a name.
    void KeepClear(double left, double top, double width, double height);

    std::string WriteSvg();

private:
    struct LabelT {
        PlaneT m_place;
        std::string m_strText;
        double m_dHalf;  ///< of the mark around it
    };
    struct SquaresT {
        int m_iFirstColumn, m_iLastColumn, m_iFirstRow, m_iLastRow;
    };
    SquaresT FindSquares(double left, double top, double width, double height) const;
    bool IsFree(const SquaresT& squares) const;
    void Take(const SquaresT& squares);
    double FindMark(const PlaneT& place) const;
    bool IsNewHere(const LabelT& label);
    void Write(const LabelT& label, std::string& svg);

    double m_dWidth;
    int m_iColumns, m_iRows;
    std::vector<bool> m_taken;          ///< small squares of the map
    std::vector<std::uint8_t> m_marks;  ///< half the size of the mark with its middle in this square
    std::vector<LabelT> m_labels;
    std::unordered_map<std::string, std::vector<PlaneT>> m_written;  ///< where each name stands
};

}  // namespace GSV
