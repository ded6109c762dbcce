// How long building models take, what they leave in memory, and what is missing: IfcBench FILE...
// Without a file it writes one of its own, 2,000 walls with a window each.

#include "IfcEngine.h"
#include "IfcObject.h"

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>

namespace {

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

std::string WriteWalls(int count)
{
    const std::string path = std::filesystem::temp_directory_path() / "IfcBench.ifc";
    std::ofstream file(path);
    file << "ISO-10303-21;\nHEADER;\nFILE_DESCRIPTION((''),'2;1');\nFILE_NAME('','',(''),(''),'','','');\n"
            "FILE_SCHEMA(('IFC4'));\nENDSEC;\nDATA;\n"
            "#1=IFCPROJECT('p',$,'Walls',$,$,$,$,(#2),#5);\n"
            "#2=IFCGEOMETRICREPRESENTATIONCONTEXT($,'Model',3,1.E-5,#3,$);\n"
            "#3=IFCAXIS2PLACEMENT3D(#4,$,$);\n#4=IFCCARTESIANPOINT((0.,0.,0.));\n"
            "#5=IFCUNITASSIGNMENT((#6));\n#6=IFCSIUNIT(*,.LENGTHUNIT.,$,.METRE.);\n"
            "#7=IFCBUILDING('b',$,'House',$,$,$,$,$,.ELEMENT.,$,$,$);\n#8=IFCRELAGGREGATES('r',$,$,$,#1,(#7));\n"
            "#10=IFCRECTANGLEPROFILEDEF(.AREA.,$,$,4.,0.3);\n#11=IFCDIRECTION((0.,0.,1.));\n"
            "#12=IFCEXTRUDEDAREASOLID(#10,#3,#11,3.);\n#13=IFCRECTANGLEPROFILEDEF(.AREA.,$,$,1.,1.);\n"
            "#14=IFCEXTRUDEDAREASOLID(#13,#15,#11,1.);\n#15=IFCAXIS2PLACEMENT3D(#16,$,$);\n"
            "#16=IFCCARTESIANPOINT((0.,0.,1.));\n"
            "#17=IFCSHAPEREPRESENTATION(#2,'Body','SweptSolid',(#12));\n#18=IFCPRODUCTDEFINITIONSHAPE($,$,(#17));\n"
            "#19=IFCSHAPEREPRESENTATION(#2,'Body','SweptSolid',(#14));\n#20=IFCPRODUCTDEFINITIONSHAPE($,$,(#19));\n";
    std::ostringstream walls;
    for (int i = 0; i < count; ++i) {
        const int id = 100 + 10 * i;
        file << '#' << id << "=IFCCARTESIANPOINT((" << 5 * (i % 50) << ".," << 5 * (i / 50) << ".,0.));\n#" << id + 1
             << "=IFCAXIS2PLACEMENT3D(#" << id << ",$,$);\n#" << id + 2 << "=IFCLOCALPLACEMENT($,#" << id + 1 << ");\n#"
             << id + 3 << "=IFCWALL('w" << i << "',$,'Wall " << i << "',$,$,#" << id + 2 << ",#18,$,$);\n#" << id + 4
             << "=IFCOPENINGELEMENT('o" << i << "',$,$,$,$,#" << id + 2 << ",#20,$,$);\n#" << id + 5
             << "=IFCRELVOIDSELEMENT('v" << i << "',$,$,$,#" << id + 3 << ",#" << id + 4 << ");\n";
        walls << (i > 0 ? "," : "") << '#' << id + 3;
    }
    file << "#9=IFCRELCONTAINEDINSPATIALSTRUCTURE('c',$,$,$,(" << walls.str() << "),#7);\nENDSEC;\nEND-ISO-10303-21;\n";
    return path;
}

void Read(const std::string& path)
{
    SetIfcFile(StringC(path));
    const auto start = std::chrono::steady_clock::now();
    IfcEngineI* const engine = GetIfcEngine();
    const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - start;
    std::printf("%s: %.2f s, %ld MB now, %ld MB at most. %s\n", path.c_str(), seconds.count(), GetMegabytes("VmRSS"),
                GetMegabytes("VmHWM"), engine != nullptr ? "read" : "NOT read");
    if (const std::string problem = GetIfcProblem().ToUtf8(); !problem.empty()) {
        std::printf("    %s\n", problem.c_str());
    }
}

}  // namespace

int main(int count, char** arguments)
{
    if (count < 2) {
        Read(WriteWalls(2000));
    }
    for (int i = 1; i < count; ++i) {
        Read(arguments[i]);
    }
}
