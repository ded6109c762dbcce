/*
 * Names are placed one after another on a grid of small squares that are free or taken. Names,
 * marks and areas to keep clear are collected first; WriteSvg then finds the mark around each
 * name, sorts by its size and gives each name the first free one of up to four positions. What is
 * written stays taken, so an object serves one drawing, and everything has to be added before
 * WriteSvg.
 */
#include "GSV_Labels.h"

#include "GSV_Drawing.h"

namespace GSV {
namespace {

constexpr int SQUARE = 2;    ///< pixels; a name has room between two rows of points
constexpr double DOT = 4.0;  ///< half the size of a place without a mark

int CountSquares(double pixels)
{
    // The grid reaches BEYOND pixels past both borders; the extra square holds a place exactly on
    // the far edge.
    return static_cast<int>((pixels + 2.0 * BEYOND) / SQUARE) + 1;
}

int FindSquare(double pixels, int count)
{
    // Places outside the grid fall into its outermost squares, so an index is always within range.
    return static_cast<int>(std::clamp((pixels + BEYOND) / SQUARE, 0.0, count - 1.0));
}

// Rounded to whole tenths of a pixel: 12.34 becomes 123.
std::string ToTenths(double pixels)
{
    return std::to_string(std::lround(pixels * 10.0));
}

}  // namespace

LabelsC::LabelsC(const MapWindowC& window)
    : m_dWidth(window.GetWidth()),
      m_iColumns(CountSquares(window.GetWidth())),
      m_iRows(CountSquares(window.GetHeight())),
      m_taken(std::size_t(m_iColumns) * m_iRows),
      m_marks(m_taken.size())
{
}

void LabelsC::Add(const PlaneT& place, std::string text)
{
    // DOT is provisional; WriteSvg looks for the mark once all are known.
    m_labels.push_back({place, std::move(text), DOT});
}

void LabelsC::AddMark(const PlaneT& place, double half)
{
    KeepClear(place.h - half, place.v - half, 2.0 * half, 2.0 * half);
    std::uint8_t& mark =
        m_marks[std::size_t(FindSquare(place.v, m_iRows)) * m_iColumns + FindSquare(place.h, m_iColumns)];
    // The largest mark in a square counts, in whole pixels; half has to fit into a byte.
    mark = std::max(mark, static_cast<std::uint8_t>(half));
}

void LabelsC::KeepClear(double left, double top, double width, double height)
{
    Take(FindSquares(left, top, width, height));
}

LabelsC::SquaresT LabelsC::FindSquares(double left, double top, double width, double height) const
{
    // First and last squares both belong to the area, so a height of 13 pixels takes 7 or 8 rows.
    return {FindSquare(left, m_iColumns), FindSquare(left + width, m_iColumns), FindSquare(top, m_iRows),
            FindSquare(top + height, m_iRows)};
}

bool LabelsC::IsFree(const SquaresT& squares) const
{
    for (int row = squares.m_iFirstRow; row <= squares.m_iLastRow; ++row) {
        for (int column = squares.m_iFirstColumn; column <= squares.m_iLastColumn; ++column) {
            if (m_taken[std::size_t(row) * m_iColumns + column]) {
                return false;
            }
        }
    }
    return true;
}

void LabelsC::Take(const SquaresT& squares)
{
    for (int row = squares.m_iFirstRow; row <= squares.m_iLastRow; ++row) {
        const auto start = m_taken.begin() + std::ptrdiff_t(row) * m_iColumns;
        std::fill(start + squares.m_iFirstColumn, start + squares.m_iLastColumn + 1, true);
    }
}

/// What the application marks may lie a hair beside the place that has the name.
double LabelsC::FindMark(const PlaneT& place) const
{
    // The window of 2 pixels usually meets two by two squares. The result is never below DOT, on
    // which the split in WriteSvg relies.
    const auto [firstColumn, lastColumn, firstRow, lastRow] = FindSquares(place.h - 1.0, place.v - 1.0, 2.0, 2.0);
    double half = DOT;
    for (int row = firstRow; row <= lastRow; ++row) {
        for (int column = firstColumn; column <= lastColumn; ++column) {
            half = std::max(half, double(m_marks[std::size_t(row) * m_iColumns + column]));
        }
    }
    return half;
}

/// A control point has a record for each station that was set up with it, a design one for its peg.
bool LabelsC::IsNewHere(const LabelT& label)
{
    std::vector<PlaneT>& places = m_written[label.m_strText];
    // The same name less than 4 pixels away in both directions counts as the same place.
    const bool isNew = std::ranges::none_of(places, [&](const PlaneT& place) {
        return std::abs(place.h - label.m_place.h) < DOT && std::abs(place.v - label.m_place.v) < DOT;
    });
    if (isNew) {
        places.push_back(label.m_place);
    }
    return isNew;
}

void LabelsC::Write(const LabelT& label, std::string& svg)
{
    constexpr double letter = 10.2;  // width of a digit
    constexpr double gap = 4.0;
    constexpr double ascent = 12.0;
    constexpr double height = 13.0;
    // Bytes that continue a UTF-8 character are not counted: "Ü1" has 3 bytes but 2 letters, which
    // gives a width of 24.4.
    const auto letters = std::ranges::count_if(label.m_strText, [](char c) { return (c & 0xC0) != 0x80; });
    const double width = letter * static_cast<double>(letters) + gap;
    const double beside = label.m_dHalf + 4.0;

    // The end of a name alone would be read as another one.
    const double starts[] = {label.m_place.h + beside, label.m_place.h - beside - width};
    const auto isWhole = [&](double start) { return start >= 0.0 && start + width <= m_dWidth; };
    // If one side has room for the whole name, only such sides are tried. On a map 800 wide, "12"
    // at 790 without a mark would end at 822.4 on the right, so it goes left, from 757.6. If
    // neither side fits, both are allowed.
    const bool canBeWhole = std::ranges::any_of(starts, isWhole);
    for (const double start : starts) {
        // Above comes before below. The text then takes 18 to 5 pixels above the place or 6 to 19
        // below it, clear of the place itself.
        for (const double baseline : {label.m_place.v - 6.0, label.m_place.v + 18.0}) {
            const SquaresT room = FindSquares(start, baseline - ascent, width, height);
            if (isWhole(start) == canBeWhole && IsFree(room)) {
                // Asked only once there is room, because it also records the name as written.
                if (!IsNewHere(label)) {
                    return;
                }
                Take(room);
                // On the left the text is anchored at its end, so an error in the estimated width
                // shows on the far side, not at the place.
                const bool isLeft = start < label.m_place.h;
                svg += isLeft ? "<text text-anchor=\"end\" x=\"" : "<text x=\"";
                svg += ToTenths(isLeft ? start + width : start) + "\" y=\"" + ToTenths(baseline) + "\">" +
                       ToSvgText(label.m_strText) + "</text>";
                return;
            }
        }
    }
}

std::string LabelsC::WriteSvg()
{
    for (LabelT& label : m_labels) {
        label.m_dHalf = FindMark(label.m_place);
    }
    // Larger marks go first; equal ones keep the order in which they were added.
    std::ranges::stable_sort(m_labels, std::greater(), &LabelT::m_dHalf);
    // Sorted downwards with DOT as the least value, all names from here on have no mark.
    const auto plain = std::ranges::find(m_labels, DOT, &LabelT::m_dHalf);

    std::string svg;
    std::for_each(m_labels.begin(), plain, [&](const LabelT& label) { Write(label, svg); });
    // Only now: in a crowd, the name of what is marked may cover others.
    std::for_each(plain, m_labels.end(), [&](const LabelT& label) {
        KeepClear(label.m_place.h - DOT, label.m_place.v - DOT, 2.0 * DOT, 2.0 * DOT);
    });
    std::for_each(plain, m_labels.end(), [&](const LabelT& label) { Write(label, svg); });
    return svg;
}

}  // namespace GSV
