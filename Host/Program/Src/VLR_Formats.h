#pragma once

namespace VLR {

/// Stylesheets and format files that come with an application, into the user's folder. A new version takes the place of
/// the old one, unless the user has changed it.
void InstallFormats(int applicationId);

}  // namespace VLR
