#pragma once

#include <wx/filename.h>
#include <wx/image.h>
#include <wx/utils.h>

// The display as a user sees it. (wxScreenDC shows overlapping windows in the wrong order.)
inline wxImage ScreenPicture() {
    const wxString path = wxFileName::CreateTempFileName("screen") + ".png";
    wxExecute("import -window root " + path, wxEXEC_SYNC);
    const wxImage picture(path);
    wxRemoveFile(path);
    wxRemoveFile(path.BeforeLast('.'));
    return picture;
}

inline wxColour ColourAt(const wxImage& picture, const wxPoint& point) {
    return {picture.GetRed(point.x, point.y), picture.GetGreen(point.x, point.y),
            picture.GetBlue(point.x, point.y)};
}
