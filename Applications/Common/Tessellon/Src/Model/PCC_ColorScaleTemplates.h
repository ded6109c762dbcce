#pragma once

#include "PCC_ColorScale.h"

#include <array>
#include <functional>

namespace CPI {
class ArchiveC;
}

namespace PCC {

inline constexpr int MAX_STOPS = 32;
inline constexpr int MAX_USER_TEMPLATES = 50;

inline constexpr int COLOR_SCALE_SYSTEM_TEMPLATES_COUNT = 6;
enum ColorTemplateT {
    CT_BlueGreenYelloRed = 1,  ///< the default
    CT_RedWhite = 4,           ///< in no list
    CT_FirstUserTemplate = 7,  ///< behind the system's own; user templates are numbered anew with every change
};

/// The colours that a stop can be given; ids begin with 1.
extern const std::array<Color, 49> STOP_COLORS;
/// Id of the nearest one.
int FindStopColor(const Color& color);

/// New, calculated; its name is the internal one, which no text shows. Null for another id than 1 to 6.
std::shared_ptr<ColorScale> CreateSystemColorScale(int templateId);
/// By the internal name, 0 when it is none of the system's.
int FindSystemTemplateId(const StringC& name);
/// Text token for lists.
int GetSystemTemplateToken(int templateId);

void WriteColorScale(CPI::ArchiveC* archive, const std::shared_ptr<ColorScale>& scale);
/// Replaces the stops. A damaged record leaves none, and the name as it was.
void ReadColorScale(CPI::ArchiveC* archive, const std::shared_ptr<ColorScale>& scale);

using ColorScaleListT = std::vector<std::shared_ptr<ColorScale>>;

/// The user's templates, kept on the controller.
ColorScaleListT LoadUserTemplates(int applicationId);
bool StoreUserTemplates(int applicationId, const ColorScaleListT& scales);

// The file by which user templates travel between controllers.

inline constexpr char ColorScaleTemplatesFile[] = "TessellonColorScales.xml";

/// False when the file can't be written; the old one is whole then.
bool WriteColorScaleFile(const StringC& path, const ColorScaleListT& scales);
/// Hands over one after the other, as many as come before a fault in the file. Throws boost::property_tree's error or
/// IO::IOException for one.
void ReadColorScaleFile(const StringC& path, const std::function<void(const std::shared_ptr<ColorScale>&)>& take);

}  // namespace PCC
