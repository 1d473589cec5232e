/*
 * Computes SHA-256 digests with GLib, of memory or of a whole file read into memory first.
 */
#include "app/Sha256.h"

#include <cstdint>
#include <memory>
#include <vector>

#include <glib.h>

#include <wx/log.h>

#include "app/FileBytes.h"

std::string Sha256Hex(const void* data, std::size_t length) {
    // GLib allocates the text, so g_free has to release it, not delete.
    const std::unique_ptr<char, decltype(&g_free)> digest(
        g_compute_checksum_for_data(G_CHECKSUM_SHA256, static_cast<const guchar*>(data), length), g_free);
    return digest.get();
}

std::string FileSha256(const wxString& path) {
    const wxLogNull silent;
    std::vector<std::uint8_t> bytes;
    wxString error;
    // A file that is read but has no bytes still gets a digest.
    return ReadFileBytes(path, bytes, error) ? Sha256Hex(bytes.data(), bytes.size()) : std::string();
}
