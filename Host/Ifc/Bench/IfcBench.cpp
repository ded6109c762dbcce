// How long building models take, what they leave in memory, and what is missing: IfcBench FILE...
// Without a file it writes two of its own: 2,000 walls with a window each, and a floor with 600 round sleeves.

#include "IfcEngine.h"

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>

namespace {

// The lines look like "VmRSS: 20480 kB": the number after the colon is read up to the unit and
// divided by 1024, here giving 20. Without such a line, or on a system without this file, the
// result is 0.
long GetMegabytes(const char* what)
{
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);) {
        if (line.starts_with(what)) {
            return std::stol(line.substr(line.find(':') + 1)) / 1024;
        }
    }
    return 0;
}

// This part uses the entity numbers 1 to 8 and 11, and Write adds 9. The other numbers up to 99
// are left for shared shapes, and those from 100 for repeated objects. Entity #3 is the placement
// at the origin, #11 the upward direction, and lengths are in metres.
constexpr const char* BEGIN =
    "ISO-10303-21;\nHEADER;\nFILE_DESCRIPTION((''),'2;1');\nFILE_NAME('','',(''),(''),'','','');\n"
    "FILE_SCHEMA(('IFC4'));\nENDSEC;\nDATA;\n"
    "#1=IFCPROJECT('p',$,'Bench',$,$,$,$,(#2),#5);\n"
    "#2=IFCGEOMETRICREPRESENTATIONCONTEXT($,'Model',3,1.E-5,#3,$);\n"
    "#3=IFCAXIS2PLACEMENT3D(#4,$,$);\n#4=IFCCARTESIANPOINT((0.,0.,0.));\n"
    "#5=IFCUNITASSIGNMENT((#6));\n#6=IFCSIUNIT(*,.LENGTHUNIT.,$,.METRE.);\n"
    "#7=IFCBUILDING('b',$,'House',$,$,$,$,$,.ELEMENT.,$,$,$);\n#8=IFCRELAGGREGATES('r',$,$,$,#1,(#7));\n"
    "#11=IFCDIRECTION((0.,0.,1.));\n";

// The elements are a list of references such as #103,#113, which #9 places in the building #7. The
// stream closes with the statement, so the file can be read right after the call.
void Write(const std::string& path, const std::string& entities, const std::string& elements)
{
    std::ofstream(path) << BEGIN << entities << "#9=IFCRELCONTAINEDINSPATIALSTRUCTURE('c',$,$,$,(" << elements
                        << "),#7);\nENDSEC;\nEND-ISO-10303-21;\n";
}

/// An opening at a place of its own; needs the shape #20.
void AddOpening(std::ostream& entities, int id, int element, double x, double y)
{
    entities << '#' << id << "=IFCCARTESIANPOINT((" << x << ',' << y << ",0.));\n#" << id + 1
             << "=IFCAXIS2PLACEMENT3D(#" << id << ",$,$);\n#" << id + 2 << "=IFCLOCALPLACEMENT($,#" << id + 1 << ");\n#"
             << id + 4 << "=IFCOPENINGELEMENT('o" << id << "',$,$,$,$,#" << id + 2 << ",#20,$,$);\n#" << id + 5
             << "=IFCRELVOIDSELEMENT('v" << id << "',$,$,$,#" << element << ",#" << id + 4 << ");\n";
}

void WriteWalls(const std::string& path, int count)
{
    std::ostringstream entities;
    entities
        << std::showpoint
        << "#10=IFCRECTANGLEPROFILEDEF(.AREA.,$,$,4.,0.3);\n#12=IFCEXTRUDEDAREASOLID(#10,#3,#11,3.);\n"
           "#13=IFCRECTANGLEPROFILEDEF(.AREA.,$,$,1.,1.);\n#14=IFCEXTRUDEDAREASOLID(#13,#15,#11,1.);\n"
           "#15=IFCAXIS2PLACEMENT3D(#16,$,$);\n#16=IFCCARTESIANPOINT((0.,0.,1.));\n"
           "#17=IFCSHAPEREPRESENTATION(#2,'Body','SweptSolid',(#12));\n#18=IFCPRODUCTDEFINITIONSHAPE($,$,(#17));\n"
           "#19=IFCSHAPEREPRESENTATION(#2,'Body','SweptSolid',(#14));\n#20=IFCPRODUCTDEFINITIONSHAPE($,$,(#19));\n";
    std::string walls;
    for (int i = 0; i < count; ++i) {
        // Ten numbers are reserved for each wall. Wall 51 gets the id 610 and the place 5/5, as
        // rows hold 50 walls. They are 4 m long and stand 5 m apart, so they do not touch. The
        // window reaches from 1 m to 2 m in height and is deeper than the wall, so it cuts right
        // through.
        const int id = 100 + 10 * i;
        AddOpening(entities, id, id + 3, 5.0 * (i % 50), 5.0 * (i / 50));
        entities << '#' << id + 3 << "=IFCWALL('w" << i << "',$,'Wall " << i << "',$,$,#" << id + 2 << ",#18,$,$);\n";
        walls += (i > 0 ? ",#" : "#") + std::to_string(id + 3);
    }
    Write(path, entities.str(), walls);
}

/// 0.3 m thick.
void WriteFloor(const std::string& path, int count)
{
    // With 30 sleeves in a row, 600 fill 20 rows. Their centres run from 0/0 to 14.5/19, and the
    // slab from -0.25/-0.25 to 14.75/19.75, so each sleeve of radius 0.1 lies inside. A larger
    // count would begin a row at y = 20, beyond the edge.
    constexpr int columns = 30;
    std::ostringstream entities;
    entities << std::showpoint
             << "#10=IFCRECTANGLEPROFILEDEF(.AREA.,$,#15,15.,20.);\n#12=IFCEXTRUDEDAREASOLID(#10,#3,#11,0.3);\n"
                "#13=IFCCIRCLEPROFILEDEF(.AREA.,$,$,0.1);\n#14=IFCEXTRUDEDAREASOLID(#13,#3,#11,0.3);\n"
                "#15=IFCAXIS2PLACEMENT2D(#16,$);\n#16=IFCCARTESIANPOINT((7.25,9.75));\n"
                "#17=IFCSHAPEREPRESENTATION(#2,'Body','SweptSolid',(#12));\n#18=IFCPRODUCTDEFINITIONSHAPE($,$,(#17));\n"
                "#19=IFCSHAPEREPRESENTATION(#2,'Body','SweptSolid',(#14));\n#20=IFCPRODUCTDEFINITIONSHAPE($,$,(#19));\n"
                "#21=IFCSLAB('s',$,'Floor',$,$,#22,#18,$,$);\n#22=IFCLOCALPLACEMENT($,#3);\n";
    for (int i = 0; i < count; ++i) {
        // All openings cut the one slab #21, unlike the walls with one opening each.
        AddOpening(entities, 100 + 10 * i, 21, 0.5 * (i % columns), 1.0 * (i / columns));
    }
    Write(path, entities.str(), "#21");
}

void Read(const std::string& path)
{
    // Setting the file stays outside the measured time; only the call for the engine is timed.
    SetIfcFile(StringC(path));
    const auto start = std::chrono::steady_clock::now();
    IfcEngineI* const engine = GetIfcEngine();
    const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - start;
    const std::string result =
        engine != nullptr ? std::to_string(engine->GetMissingCount()) + " objects are missing" : "NOT read";
    // Both memory figures belong to the whole process. The peak does not fall again, so for a
    // second file it still includes the first.
    std::printf("%s: %.2f s, %ld MB now, %ld MB at most. %s\n", path.c_str(), seconds.count(), GetMegabytes("VmRSS"),
                GetMegabytes("VmHWM"), result.c_str());
    if (const std::string problem = GetIfcProblem().ToUtf8(); !problem.empty()) {
        std::printf("    %s\n", problem.c_str());
    }
}

}  // namespace

int main(int count, char** arguments)
{
    if (count < 2) {
        const std::filesystem::path folder = std::filesystem::temp_directory_path();
        const std::string walls = folder / "IfcBench walls.ifc";
        const std::string floor = folder / "IfcBench floor.ifc";
        // The numbers 2000 and 600 match the description at the top. The files stay in the
        // temporary folder, where they can be passed as arguments later.
        WriteWalls(walls, 2000);
        Read(walls);
        WriteFloor(floor, 600);
        Read(floor);
    }
    // Without arguments this loop does nothing. A file that cannot be read shows only in the
    // printed text, because the exit code is 0 either way.
    for (int i = 1; i < count; ++i) {
        Read(arguments[i]);
    }
}
