#include "app/WikiPage.h"

#include "app/AsciiText.h"
#include "app/CreaturesText.h"
#include "app/Preferences.h"

wxString WikiPageUrl(const std::string& name) {
    wxString page = DecodeCreaturesText(ToUpperCopy(name));
    page.Replace(" ", "_");
    page.Replace("#", "%23"); // would end the address
    page.Replace("+", "%2B"); // stands for a space there
    wxString url = CurrentPreferences().wikiUrlTemplate;
    url.Replace("%s", page);
    return url;
}
