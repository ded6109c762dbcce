/*
 * Writes two small CAD files as text. Both functions take corners as easting, northing and height,
 * print through a stream from MakeStream and return the whole content, which the caller stores.
 */
#include "VLR_SampleFiles.h"

#include <cmath>
#include <iomanip>
#include <sstream>

namespace VLR {
namespace {

std::ostringstream MakeStream()
{
    std::ostringstream out;
    // A global locale with decimal commas or grouped digits would spoil the numbers in both
    // formats.
    out.imbue(std::locale::classic());
    out << std::fixed << std::setprecision(4);
    return out;
}

}  // namespace

std::string MakeBuildingModel(const std::array<CornerT, 4>& corners, double height)
{
    constexpr double thickness = 0.3;
    std::ostringstream out = MakeStream();
    // The walls below refer to #10, #11, #13 and #20 of this head, and #25 names the walls before
    // they are written, so its numbers must agree with those of the loop.
    out << R"(ISO-10303-21;
HEADER;
FILE_DESCRIPTION(('ViewDefinition [CoordinationView]'),'2;1');
FILE_NAME('Building.ifc','2026-01-01T00:00:00',(''),(''),'','','');
FILE_SCHEMA(('IFC4'));
ENDSEC;
DATA;
#1=IFCPROJECT('0YvctVUKr0kugbFTf53O9L',$,'Site',$,$,$,$,(#10),#5);
#5=IFCUNITASSIGNMENT((#6,#7));
#6=IFCSIUNIT(*,.LENGTHUNIT.,$,.METRE.);
#7=IFCSIUNIT(*,.PLANEANGLEUNIT.,$,.RADIAN.);
#10=IFCGEOMETRICREPRESENTATIONCONTEXT($,'Model',3,1.E-05,#11,$);
#11=IFCAXIS2PLACEMENT3D(#12,$,$);
#12=IFCCARTESIANPOINT((0.,0.,0.));
#13=IFCDIRECTION((0.,0.,1.));
#20=IFCLOCALPLACEMENT($,#11);
#21=IFCBUILDING('1YvctVUKr0kugbFTf53O9L',$,'Building',$,$,#20,$,$,.ELEMENT.,$,$,$);
#22=IFCBUILDINGSTOREY('2YvctVUKr0kugbFTf53O9L',$,'Ground floor',$,$,#20,$,$,.ELEMENT.,0.);
#23=IFCRELAGGREGATES('3YvctVUKr0kugbFTf53O9L',$,$,$,#1,(#21));
#24=IFCRELAGGREGATES('4YvctVUKr0kugbFTf53O9L',$,$,$,#21,(#22));
#25=IFCRELCONTAINEDINSPATIALSTRUCTURE('5YvctVUKr0kugbFTf53O9L',$,$,$,(#100,#110,#120,#130),#22);
)";
    const char* const names[] = {"South wall", "East wall", "North wall", "West wall"};
    for (int i = 0; i < 4; ++i) {
        const CornerT& from = corners[i];
        const CornerT& to = corners[(i + 1) % 4];
        // Neighbouring corners must differ in plan, for the direction is divided by this length.
        const double length = std::hypot(to[0] - from[0], to[1] - from[1]);
        const double east = (to[0] - from[0]) / length;
        const double north = (to[1] - from[1]) / length;
        // A wall uses the numbers from id to id + 8, so steps of ten keep the walls apart.
        const int id = 100 + 10 * i;
        // The profile is centred on its placement, so the wall is placed at the middle of its
        // line, moved by half the thickness to the left, which is inwards when the corners go
        // round anticlockwise. From 0 / 0 to 10 / 0 the centre is 5 / 0.15, and the outer face
        // stays on the line.
        out << "#" << id << "=IFCWALL('" << 6 + i << "YvctVUKr0kugbFTf53O9L',$,'" << names[i] << "',$,$,#" << id + 1
            << ",#" << id + 5 << ",$,$);\n#" << id + 1 << "=IFCLOCALPLACEMENT(#20,#" << id + 2 << ");\n#" << id + 2
            << "=IFCAXIS2PLACEMENT3D(#" << id + 3 << ",#13,#" << id + 4 << ");\n#" << id + 3 << "=IFCCARTESIANPOINT(("
            << (from[0] + to[0] - north * thickness) / 2 << "," << (from[1] + to[1] + east * thickness) / 2 << ","
            << from[2] << "));\n#" << id + 4 << "=IFCDIRECTION((" << east << "," << north << ",0.));\n#" << id + 5
            << "=IFCPRODUCTDEFINITIONSHAPE($,$,(#" << id + 6 << "));\n#" << id + 6
            << "=IFCSHAPEREPRESENTATION(#10,'Body','SweptSolid',(#" << id + 7 << "));\n#" << id + 7
            << "=IFCEXTRUDEDAREASOLID(#" << id + 8 << ",#11,#13," << height << ");\n#" << id + 8
            << "=IFCRECTANGLEPROFILEDEF(.AREA.,$,$," << length << "," << thickness << ");\n";
    }
    out << "ENDSEC;\nEND-ISO-10303-21;\n";
    return out.str();
}

std::string MakeWallDrawing(const CornerT& from, const CornerT& to, double height)
{
    std::ostringstream out = MakeStream();
    out << "0\nSECTION\n2\nENTITIES\n0\n3DFACE\n8\nWalls\n";
    // The corners go round the face; in another order its edges would cross.
    const CornerT outline[] = {from, to, {to[0], to[1], to[2] + height}, {from[0], from[1], from[2] + height}};
    for (int corner = 0; corner < 4; ++corner) {
        for (int axis = 0; axis < 3; ++axis) {
            // In the DXF group code the tens give the axis and the ones the corner: the northing
            // of the third corner is 10 * 2 + 2 = 22.
            out << 10 * (axis + 1) + corner << "\n" << outline[corner][axis] << "\n";
        }
    }
    out << "0\nENDSEC\n0\nEOF\n";
    return out.str();
}

}  // namespace VLR
