#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <map>
#include <string>

namespace XML {

/// Writes elements into a file: UTF-8, one element a line, indented. Nothing reaches the path before Finish.
class VELLOR_EXPORT WriterC {
public:
    explicit WriterC(const StringC& path);

    // An element without children needs no end.
    void BeginElement(const StringC& name, const std::map<std::string, StringC>& attributes, const StringC& text,
                      bool hasChildren);
    void EndElement(const StringC& name);

    void Finish();  ///< the whole file or, with a std::runtime_error, none of it

private:
    void BeginLine();

    StringC m_strPath;
    std::string m_strDocument;
    int m_iDepth = 0;
};

}  // namespace XML
