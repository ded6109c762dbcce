/*
 * Supplies the values of one point to a layout. AppendPoint works out the coordinates once, then
 * the layout calls back for each of its places and GetValue answers with the text. Lengths and
 * their unit both come from the file length functions of GUI, so that numbers and {Unit} go
 * together.
 */
#include "FMT_PointText.h"

#include "CVT_Converter.h"
#include "FMT_Layout.h"
#include "GUI_FileLength.h"
#include "GUI_Format.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbTechnicalPoint.h"

namespace FMT {
namespace {

SDI::CoordinatePointC GetCoordinates(const ODM::DbTechnicalPointC& point, const CVT::ConverterC* converter)
{
    SDI::PositionC position = point.GetPosition();
    try {
        // Convert changes the local position in place. Its false and its exception end alike, in a
        // point without coordinates, so one bad point does not stop the whole export.
        if (converter != nullptr && !converter->Convert(position)) {
            return {};
        }
    } catch (const CVT::ErrorC&) {
        return {};  // coordinates of two systems in one column would be taken for one
    }
    return position.GetCoordinates();
}

StringC GetCode(const ODM::DbTechnicalPointC& point)
{
    // Takes the first code the query gives; a point without one gets an empty text, which a width
    // still pads.
    const ODM::DbCodeInstanceRefC code = point.GetCodeInstances().Query().Get();
    return code.IsNull() ? StringC() : code.GetCode().GetName();
}

StringC GetValue(const ODM::DbTechnicalPointC& point, const SDI::CoordinatePointC& coordinates, LayoutC::ValueT value)
{
    switch (value) {
        case LayoutC::VA_Id:
            return point.GetName();
        case LayoutC::VA_Easting:
            return GUI::FormatFileLength(coordinates.GetEasting());
        case LayoutC::VA_Northing:
            return GUI::FormatFileLength(coordinates.GetNorthing());
        case LayoutC::VA_Height:
            return GUI::FormatFileLength(coordinates.GetHeight());
        case LayoutC::VA_Code:
            return GetCode(point);
        case LayoutC::VA_Date:
            return GUI::Date2String(point.GetTimeStamp());
        case LayoutC::VA_Time:
            return GUI::Time2String(point.GetTimeStamp());
        case LayoutC::VA_Unit:
            return GUI::GetFileLengthUnit();
    }
    return StringC();
}

}  // namespace

void AppendPoint(std::string& output, const LayoutC& layout, const ODM::DbTechnicalPointC& point,
                 const CVT::ConverterC* converter)
{
    const SDI::CoordinatePointC coordinates = GetCoordinates(point, converter);
    // The references captured here are good for this call alone, so the layout must not keep the
    // function.
    layout.AppendPoint(output, [&](LayoutC::ValueT value) { return GetValue(point, coordinates, value); });
}

}  // namespace FMT
