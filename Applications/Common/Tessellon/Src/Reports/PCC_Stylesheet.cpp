/*
 * Runs stylesheets over reports and finds out beforehand what a stylesheet is for. Two of the
 * functions use a transformer of their own per call and pass on its error text, while the last one
 * only scans the opening tag as text.
 */
#include "PCC_Stylesheet.h"

#include "IO_StreamReader.h"
#include "IO_XslTransformer.h"

namespace PCC {

void TransformReportWithXsl(StringC& error, const StringC& xmlPath, const StringC& stylesheetPath,
                            const StringC& outputPath, const std::function<bool()>& isCancelled)
{
    IO::XslTransformer transformer;
    transformer.Transform(xmlPath, stylesheetPath, outputPath, isCancelled);
    error = transformer.GetError();
}

XslVariables ReadStylesheetVariables(StringC& error, const StringC& path)
{
    IO::XslTransformer transformer;
    const auto info = transformer.ReadStylesheetInfo(path);
    error = transformer.GetError();
    // Filled by position, so the order here must follow the members of XslVariables; all are
    // strings, and the compiler wouldn't notice a swap.
    return {info.fileDesc, info.fileExt, info.xmlVersion, info.points};
}

bool IsReportStylesheet(const StringC& path)
{
    IO::StreamReaderC reader(path);
    constexpr unsigned longestLine = 1 << 16;
    reader.SetBufferSize(longestLine);
    reader.Open(IO::StreamReaderC::SR_Text);
    bool isInside = false;
    while (const char* line = reader.ReadLine()) {
        const std::string_view text(line);
        // Stays true for the following lines, because the attributes of the tag may be spread over
        // several.
        isInside = isInside || text.find(":stylesheet") != std::string_view::npos;
        // Tested before the closing bracket, since the namespace may stand on the same line as the
        // end of the tag.
        if (isInside && text.find(REPORT_NAMESPACE) != std::string_view::npos) {
            return true;
        }
        if (isInside && text.find('>') != std::string_view::npos) {
            return false;
        }
    }
    return false;
}

}  // namespace PCC
