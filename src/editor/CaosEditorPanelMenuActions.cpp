/*
 * Acts on what the context menu was opened over, which contextTarget has to hold by then: shows a
 * value's decoded meaning, or looks its word up in the reference window or wiki.
 */
#include "editor/CaosEditorPanel.h"

#include <wx/utils.h>

#include "app/WikiPage.h"
#include "frame/IAppFrame.h"
#include "platform/FileManager.h"
#include "reference/ValueDecodeInfo.h"

void CaosEditorPanel::ShowDecodedContextValue() {
    const auto& [value, command, argument] = contextTarget.value;
    const std::string meaning =
        frame->GetDecodeInfo().FormatValue(command, argument, value, frame->GetGameVersion());
    // An empty text means that there is nothing to tell, so no popup opens.
    if (meaning.empty()) return;
    ShowTextPopup(wxString::FromUTF8(meaning), wxGetMousePosition() + wxPoint(0, FromDIP(10)), false);
}

void CaosEditorPanel::LookUpContextWord() {
    frame->ShowReferenceWindow(contextTarget.word);
}

void CaosEditorPanel::OpenContextWordInWiki() {
    OpenWebPage(WikiPageUrl(contextTarget.word));
}

void CaosEditorPanel::OpenDirectiveWiki() {
    OpenWebPage(WikiPageUrl(DirectiveLanguage()));
}

const char* CaosEditorPanel::DirectiveLanguage() {
    const GameVersion game = frame->GetGameVersion();
    // Every version but C1 and C2 gets "CAOS2PRAY", GameVersion::None included.
    return game == GameVersion::C1 || game == GameVersion::C2 ? "CAOS2COB" : "CAOS2PRAY";
}
