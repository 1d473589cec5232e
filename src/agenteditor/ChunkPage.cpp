/*
 * Shows one preserved chunk without letting the user edit it. The constructor stacks three labels
 * above a preview field, and ShowItem fills all four from the document. No event is bound here and
 * no key is kept, so the page shows the chunk as it was at the last ShowItem.
 */
#include "agenteditor/ChunkPage.h"

#include <wx/sizer.h>
#include <wx/stattext.h>
#include <wx/textctrl.h>

#include "agenteditor/PreviewText.h"
#include "app/CreaturesText.h"
#include "app/FileBytes.h"
#include "window/DocumentNode.h"
#include "window/PreviewField.h"

ChunkPage::ChunkPage(wxWindow* book, IAgentEditor& editor) : AgentEditorPage(book, editor) {
    type = new wxStaticText(this, wxID_ANY, "Type: ----");
    name = new wxStaticText(this, wxID_ANY, "Name:");
    size = new wxStaticText(this, wxID_ANY, "Size:");
    dump = NewPreviewField(this, 9);
    GetSizer()->Add(type, 0, wxALL, 8);
    GetSizer()->Add(name, 0, wxLEFT | wxRIGHT, 8);
    GetSizer()->Add(size, 0, wxALL, 8);
    GetSizer()->Add(new wxStaticText(this, wxID_ANY, "Preview (preserved verbatim on save):"), 0,
                    wxLEFT | wxRIGHT, 8);
    GetSizer()->Add(dump, 1, wxEXPAND | wxALL, 8);
}

void ChunkPage::ShowItem(const NodeKey& key) {
    // Only the item part of the key matters here. When it leads to no chunk, the controls keep
    // what they showed before.
    const PrayChunk* chunk = ItemAt(editor.GetDocument().preservedChunks, key.item);
    if (!chunk) return;
    type->SetLabelText("Type: " + DecodeCreaturesText(UnpackChunkType(chunk->type)));
    name->SetLabelText("Name: " + DecodeCreaturesText(chunk->name));
    // The format already ends in "compressed", so only "un" has to be added.
    size->SetLabelText(wxString::Format("Size: %s (%scompressed on disk)", FormatByteSize(chunk->data.size()),
                                        chunk->compressed ? "" : "un"));
    ShowInField(*dump, FormatHexDump(chunk->data));
}
