#include "GUI_Resource.h"

#include "API_File.h"

namespace GUI {

namespace {

/// Separators of the page, and the one size in which pictures come: the page scales them.
std::string GetFileName(const StringC& name)
{
    static const std::string placeholder = "$SCALEFACTOR$";
    StringC slashed = name;
    slashed.Replace(L'\\', L'/');
    std::string text = slashed.ToUtf8();
    for (size_t place = text.find(placeholder); place != std::string::npos; place = text.find(placeholder, place)) {
        text.replace(place, placeholder.size(), "100");
    }
    return text;
}

}  // namespace

StringC GetAppResourceUrl(int applicationId, const StringC& name)
{
    return StringC("/resources/" + std::to_string(applicationId) + "/" + GetFileName(name));
}

StringC GetAppResourcePath(int applicationId, const StringC& name)
{
    const auto folder = API::GetResourceFolder() / "resources" / std::to_string(applicationId);
    return StringC((folder / GetFileName(name)).string());
}

}  // namespace GUI
