/*
 * Recognises a picture file by its first bytes and decodes it with a gdk-pixbuf loader. Decode
 * feeds the whole file to the loader, while the handlers in Progress refuse sizes that are too
 * large and count the rows that arrive. Afterwards IsWhole decides whether enough was read, and
 * CopyPixels takes the pixels out before the loader is released. GIFs get a check of their own
 * before the loader exists, and BMPs get their transparency added at the end. `out` changes only
 * when the result is Whole.
 */
#include "formats/PictureDecoder.h"

#include <limits>

#include <gdk-pixbuf/gdk-pixbuf.h>

#include "formats/ImagePixels.h"

namespace {

using Bytes = std::span<const std::uint8_t>;

struct Format {
    std::string_view start; // of its files
    const char* name;       // in gdk-pixbuf
};
// Formats are told apart by address, as in `&format == &gif`, so pass on these objects themselves
// and not copies.
constexpr Format png{"\x89PNG", "png"}, jpeg{"\xFF\xD8", "jpeg"}, gif{"GIF8", "gif"}, bmp{"BM", "bmp"};

std::string_view TextOf(Bytes file) {
    return {reinterpret_cast<const char*>(file.data()), file.size()};
}

struct Unref {
    void operator()(void* object) const { g_object_unref(object); }
};

// 33,554,432 pixels: 8192 by 4096 still passes. The signed 64-bit type lets it be compared with
// products of signed sizes.
constexpr std::int64_t mostPixels = CobImageCodec::largestDecodedPicture;

// The first frame of a GIF has a size of its own, for which gdk-pixbuf takes memory without a word.
bool HasHugeFrame(Bytes file) {
    constexpr std::size_t flagsPlace = 10, coloursPlace = 13, placeOfFrame = 4;
    constexpr std::uint8_t extension = '!', frame = ',', hasColours = 0x80;
    ByteReader reader(file, flagsPlace);
    std::uint8_t flags = 0, kind = 0, length = 0;
    reader.ReadU8(flags);
    // Blocks begin after the colours, if there are any. Flags of 0x81 mean 3 * 4 bytes of colours,
    // so the first block stands at 13 + 12 = 25.
    reader.Seek(coloursPlace + (flags & hasColours ? 3 * (std::size_t{2} << (flags & 7)) : 0));
    while (reader.ReadU8(kind) && kind != frame) {
        if (kind != extension) continue; // gdk-pixbuf passes over it, too
        reader.Skip(1);                  // what it extends
        // An extension's data comes in pieces that begin with their length. They must be passed as
        // a whole, since a comma within them would look like the start of a frame.
        while (reader.ReadU8(length) && length != 0 && reader.Skip(length)) {
        }
    }
    // In 64 bits the product of two short numbers cannot overflow. If the file ends before the
    // size, the answer is no, and the loader gets to judge the file.
    std::int64_t width = 0, height = 0;
    return reader.Skip(placeOfFrame) && reader.ReadU16(width) && reader.ReadU16(height) &&
           width * height > mostPixels;
}

// What gdk-pixbuf tells while it reads.
struct Progress {
    FrameSize largest;
    bool isTooLarge = false;
    std::int64_t rows = 0;

    // Comes before the memory for the picture is taken.
    static void OnSize(GdkPixbufLoader* loader, int width, int height, Progress* progress) {
        const FrameSize& largest = progress->largest;
        progress->isTooLarge =
            width > largest.width || height > largest.height || std::int64_t{width} * height > mostPixels;
        if (progress->isTooLarge) gdk_pixbuf_loader_set_size(loader, 0, 0); // ends the reading
    }

    static void OnRows(GdkPixbufLoader*, int, int, int, int height, Progress* progress) {
        // A row that is reported twice counts twice, so the sum may exceed the height. That is why
        // IsWhole asks for at least the height and not for exactly that.
        progress->rows += height;
    }
};

bool Feed(GdkPixbufLoader* loader, Bytes file, const Format& format) {
    constexpr std::uint8_t end = ';'; // which some GIFs lack
    // A write that fails closes the loader, too.
    return gdk_pixbuf_loader_write(loader, file.data(), file.size(), nullptr) &&
           (&format != &gif || gdk_pixbuf_loader_write(loader, &end, 1, nullptr)) &&
           gdk_pixbuf_loader_close(loader, nullptr);
}

// Only a GIF that ends early is an error. The others count as read, with whatever was in memory.
bool IsWhole(const GdkPixbuf* picture, Bytes file, const Format& format, const Progress& progress) {
    if (&format == &gif) return true;
    // Looks for the name of a PNG's closing chunk, which is missing when the end was cut off.
    if (&format == &png && TextOf(file).find("IEND") == std::string_view::npos) return false;
    return progress.rows >= gdk_pixbuf_get_height(picture);
}

RgbaImage CopyPixels(const GdkPixbuf* picture) {
    const int channels = gdk_pixbuf_get_n_channels(picture);
    const std::uint8_t* row = gdk_pixbuf_read_pixels(picture);
    RgbaImage out{gdk_pixbuf_get_width(picture), gdk_pixbuf_get_height(picture), {}};
    out.pixels.reserve(std::size_t(out.width) * std::size_t(out.height));
    // Rows may be padded, so the step from one to the next is the row stride: 5 pixels of 3 bytes
    // take 15 bytes but can occupy 16.
    for (int y = 0; y < out.height; ++y, row += gdk_pixbuf_get_rowstride(picture))
        for (int x = 0; x < out.width; ++x) {
            const std::uint8_t* pixel = row + x * channels;
            const std::uint32_t colour = CobImageCodec::PackPixel(pixel[0], pixel[1], pixel[2]);
            out.pixels.push_back(channels == 4 ? CobImageCodec::WithAlpha(colour, pixel[3]) : colour);
        }
    return out;
}

std::uint32_t NumberAt(Bytes file, std::size_t place) {
    std::uint32_t number = 0;
    ByteReader(file, place).ReadU32(number);
    return number;
}

// In a BMP of 32 bits without masks, the fourth byte of each pixel is its transparency, unless all are zero.
// gdk-pixbuf passes over it.
void ReadBmpTransparency(Bytes file, RgbaImage& picture) {
    constexpr std::size_t start = 10, headerSize = 14, storedHeight = 22, depthAndMasks = 28;
    const bool isFromTop = static_cast<std::int32_t>(NumberAt(file, storedHeight)) < 0;
    const std::size_t width = picture.width, height = picture.height;
    Bytes stored;
    // Headers shorter than 40 bytes lack these fields. The number at 28 holds the depth in its
    // lower half and the start of the compression in its upper half, so it equals 32 only for 32
    // bits with that upper half zero. If the file is too short for the pixels, the picture stays
    // opaque.
    if (NumberAt(file, headerSize) < 40 || NumberAt(file, depthAndMasks) != 32 ||
        !ByteReader(file, NumberAt(file, start)).ReadBytes(4 * width * height, stored))
        return;
    // Works on a copy, because only after the last pixel is it known whether the fourth bytes mean
    // anything. If all are zero, the copy is dropped and the opaque picture stays.
    RgbaImage out = picture;
    std::uint32_t used = 0;
    for (std::size_t y = 0; y < height; ++y) {
        // Rows usually stand from the bottom up: in a picture of height 3, row 0 is then the third
        // one stored.
        const Bytes row = stored.subspan(4 * width * (isFromTop ? y : height - 1 - y), 4 * width);
        for (std::size_t x = 0; x < width; ++x) {
            std::uint32_t& pixel = out.pixels[y * width + x];
            pixel = CobImageCodec::WithAlpha(pixel, row[4 * x + 3]);
            used |= row[4 * x + 3];
        }
    }
    if (used != 0) picture = std::move(out);
}

DecodedPicture Decode(Bytes file, const Format& format, const FrameSize& largest, RgbaImage& out) {
    if (&format == &gif && HasHugeFrame(file)) return DecodedPicture::TooLarge;
    const std::unique_ptr<GdkPixbufLoader, Unref> loader(
        gdk_pixbuf_loader_new_with_type(format.name, nullptr));
    if (!loader) return DecodedPicture::Unreadable;
    // The handlers get the address of this object, so it must stay in place while Feed runs.
    Progress progress{largest};
    g_signal_connect(loader.get(), "size-prepared", G_CALLBACK(Progress::OnSize), &progress);
    g_signal_connect(loader.get(), "area-updated", G_CALLBACK(Progress::OnRows), &progress);
    const bool isRead = Feed(loader.get(), file, format);
    // Must be asked before `isRead`: refusing a size breaks off the reading, which would otherwise
    // be reported as Unreadable.
    if (progress.isTooLarge) return DecodedPicture::TooLarge;
    // Belongs to the loader, so its pixels are copied before this function returns.
    const GdkPixbuf* picture = gdk_pixbuf_loader_get_pixbuf(loader.get());
    if (!isRead || !picture || !IsWhole(picture, file, format, progress)) return DecodedPicture::Unreadable;
    out = CopyPixels(picture);
    if (&format == &bmp) ReadBmpTransparency(file, out);
    return DecodedPicture::Whole;
}

} // namespace

DecodedPicture DecodePictureFile(Bytes file, RgbaImage& out) {
    // Sets no limit for a single side. The limit on the number of pixels still holds.
    constexpr std::int32_t any = std::numeric_limits<std::int32_t>::max();
    for (const Format* format : {&png, &jpeg, &gif, &bmp})
        if (TextOf(file).starts_with(format->start)) return Decode(file, *format, {any, any}, out);
    return DecodedPicture::Unreadable;
}

bool DecodePng(Bytes file, const FrameSize& largest, RgbaImage& out) {
    return TextOf(file).starts_with(png.start) && Decode(file, png, largest, out) == DecodedPicture::Whole;
}
