/*
 * Converts tag blocks between bytes and lists. A block is a count of number tags and those tags,
 * then a count of string tags and those; each text has its length in front. Reading goes through a
 * cursor that turns a short read into a message, while CountTags walks the same layout without
 * keeping any text. The order of the parts must be the same in reading, counting and writing.
 */
#include "formats/TagBlock.h"

#include "app/Fail.h"
#include "formats/AppendBytes.h"
#include "formats/ByteReader.h"

namespace {

// The name length and the value, or the lengths of name and value.
constexpr std::size_t smallestTag = 8;

// Each read gives false once the bytes run out, with a message that says what was being read and
// where. The bytes and the error must outlive the cursor.
class TagBlockCursor {
public:
    TagBlockCursor(const std::vector<std::uint8_t>& bytes, wxString& error) : reader(bytes), error(error) {}

    bool ReadNumber(const char* label, std::uint32_t& value) {
        return reader.ReadU32(value) || Truncated(label, sizeof value);
    }
    bool ReadText(const char* label, std::string& text) {
        std::uint32_t length = 0;
        if (!reader.ReadU32(length)) return Truncated(std::string(label) + " length", sizeof length);
        return reader.ReadText(length, text) || Truncated(label, length);
    }
    // A damaged count must not claim more memory than the rest of the block can fill.
    std::size_t Plausible(std::uint32_t count) const {
        // With 80 bytes left, a count of 4000000000 reserves room for 10 tags. This limits the
        // reservation alone; the loops still go by the count and stop at the first tag that is cut
        // short.
        return std::min<std::size_t>(count, reader.Remaining() / smallestTag);
    }

private:
    bool Truncated(const std::string& label, std::size_t need) {
        return Fail(error, wxString::Format("Tag block truncated reading %s (offset=%zu, need=%zu, size=%zu)",
                                            label, reader.Position(), need, reader.Size()));
    }

    ByteReader reader;
    wxString& error;
};

// Changes the first tag of that name in its place, so the order stays. Later tags with the same
// name are left alone, and a new name goes to the end.
template <typename Tag, typename Value>
void SetTag(std::vector<Tag>& tags, const std::string& name, Value value) {
    const auto found =
        std::find_if(tags.begin(), tags.end(), [&](const Tag& tag) { return tag.name == name; });
    if (found != tags.end())
        found->value = std::move(value);
    else
        tags.push_back({name, std::move(value)});
}

void AppendText(std::vector<std::uint8_t>& bytes, const std::string& text) {
    AppendU32LE(bytes, text.size());
    AppendPart(bytes, text);
}

// The first 8 bytes are the two counts. A number tag named Count adds 8 + 5 = 13. It serves only
// to reserve memory, but should follow any change to the layout in WriteTagBlock.
std::size_t WrittenSize(const TagBlock& block) {
    std::size_t size = 8;
    for (const IntTag& tag : block.intTags)
        size += smallestTag + tag.name.size();
    for (const StringTag& tag : block.stringTags)
        size += smallestTag + tag.name.size() + tag.value.size();
    return size;
}

} // namespace

void TagBlock::SetIntTag(const std::string& name, std::uint32_t value) {
    SetTag(intTags, name, value);
}

void TagBlock::SetStringTag(const std::string& name, std::string value) {
    SetTag(stringTags, name, std::move(value));
}

// Gives no error: a tag counts only when its name and its value are both there, and a list ends
// early at the first one that is cut short.
std::size_t CountTags(const std::vector<std::uint8_t>& bytes) {
    ByteReader reader(bytes);
    std::size_t tags = 0;
    const auto skipText = [&] {
        std::uint32_t length = 0;
        return reader.ReadU32(length) && reader.Skip(length);
    };
    const auto skipTags = [&](const auto& skipValue) {
        std::uint32_t count = 0;
        reader.ReadU32(count);
        for (; count > 0 && skipText() && skipValue(); --count)
            ++tags;
    };
    // Both calls share one reader, so the second starts where the first stopped. Number values
    // have a fixed size, string values bring their own length.
    skipTags([&] { return reader.Skip(sizeof(std::uint32_t)); });
    skipTags(skipText);
    return tags;
}

// After a failure the block holds the tags that were complete until then. Repeated names are kept
// as separate tags, and bytes behind the last string tag are ignored.
bool ReadTagBlock(const std::vector<std::uint8_t>& bytes, TagBlock& block, wxString& error) {
    block = {};
    TagBlockCursor cursor(bytes, error);
    std::uint32_t count = 0;
    if (!cursor.ReadNumber("int count", count)) return false;
    block.intTags.reserve(cursor.Plausible(count));
    for (; count > 0; --count) {
        IntTag tag;
        if (!cursor.ReadText("int tag name", tag.name) || !cursor.ReadNumber("int tag value", tag.value))
            return false;
        block.intTags.push_back(std::move(tag));
    }

    // The loop above has counted down to 0, so the variable is free for the second list.
    if (!cursor.ReadNumber("str count", count)) return false;
    block.stringTags.reserve(cursor.Plausible(count));
    for (; count > 0; --count) {
        StringTag tag;
        if (!cursor.ReadText("str tag name", tag.name) || !cursor.ReadText("str tag value", tag.value))
            return false;
        block.stringTags.push_back(std::move(tag));
    }
    return true;
}

// Writes the tags in list order, so a block that ReadTagBlock has read comes out with its tags in
// the same order. An empty block gives 8 bytes, the two counts of 0.
std::vector<std::uint8_t> WriteTagBlock(const TagBlock& block) {
    std::vector<std::uint8_t> bytes;
    bytes.reserve(WrittenSize(block));
    AppendU32LE(bytes, block.intTags.size());
    for (const IntTag& tag : block.intTags) {
        AppendText(bytes, tag.name);
        AppendU32LE(bytes, tag.value);
    }
    AppendU32LE(bytes, block.stringTags.size());
    for (const StringTag& tag : block.stringTags) {
        AppendText(bytes, tag.name);
        AppendText(bytes, tag.value);
    }
    return bytes;
}
