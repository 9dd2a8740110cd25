// Packs music into an eighth of its size.

#include <algorithm>
#include <stdexcept>
#include <utility>
#include <vorbis/vorbisenc.h>

#include "authoring/Instrument.h"
#include "authoring/SoundMaster.h"

namespace zandrel::sound_master {

namespace {

constexpr int ONE_CHANNEL = 1;

/// A stream of packets that is written page by page.
class OggStream {
public:
    OggStream() { ogg_stream_init(&stream, 1); }  // always the same number, so that the same music is the same file
    ~OggStream() { ogg_stream_clear(&stream); }
    OggStream(const OggStream&) = delete;
    OggStream& operator=(const OggStream&) = delete;

    void Add(ogg_packet& packet) { ogg_stream_packetin(&stream, &packet); }
    // Leaves packets that do not fill a page yet in the stream, where later ones join them.
    void WriteFullPages() { Write(ogg_stream_pageout); }
    void WriteAll() { Write(ogg_stream_flush); }

    std::string bytes;

private:
    // The page points into memory of the library that the next call may change, so header and body
    // are copied at once, in this order.
    void Write(int (*take)(ogg_stream_state*, ogg_page*)) {
        ogg_page page{};
        while (take(&stream, &page) != 0) {
            bytes.append(reinterpret_cast<const char*>(page.header), static_cast<std::size_t>(page.header_len));
            bytes.append(reinterpret_cast<const char*>(page.body), static_cast<std::size_t>(page.body_len));
        }
    }

    ogg_stream_state stream{};
};

// Turns samples into Ogg pages that gather in `output`. Call Begin once, then Add for each piece,
// then Add with a count of 0, and at last output.WriteAll. The block refers to the state and the
// state to the info, so an encoder must not be copied.
class Encoder {
public:
    Encoder() {
        constexpr float QUALITY = 0.35F;
        vorbis_info_init(&info);
        if (vorbis_encode_init_vbr(&info, ONE_CHANNEL, Instrument::SAMPLES_PER_SECOND, QUALITY) != 0) {
            // A constructor that throws gets no destructor call, so the info is released here.
            vorbis_info_clear(&info);
            throw std::runtime_error("The library for music cannot pack such sounds");
        }
        vorbis_comment_init(&comment);
        vorbis_analysis_init(&state, &info);
        vorbis_block_init(&state, &block);
    }
    ~Encoder() {
        // Taken down in the reverse order of setting up, since each part uses those set up before
        // it.
        vorbis_block_clear(&block);
        vorbis_dsp_clear(&state);
        vorbis_comment_clear(&comment);
        vorbis_info_clear(&info);
    }
    Encoder(const Encoder&) = delete;
    Encoder& operator=(const Encoder&) = delete;

    void Begin() {
        ogg_packet format{};
        ogg_packet comments{};
        ogg_packet codebooks{};
        // A decoder needs these three packets first, in this order, before it can read any sound.
        vorbis_analysis_headerout(&state, &comment, &format, &comments, &codebooks);
        for (ogg_packet* header : {&format, &comments, &codebooks})
            output.Add(*header);
        output.WriteAll();  // the sound itself begins on a page of its own
    }
    /// None at all ends the sound.
    void Add(const double* first, std::size_t count) {
        // With a count of 0 nothing is read from `first`, so it may be null.
        float** channels = vorbis_analysis_buffer(&state, static_cast<int>(count));
        for (std::size_t place = 0; place < count; ++place)
            channels[0][place] = static_cast<float>(first[place]);
        // A count of 0 tells the library that the sound is over, so that it hands out what it has
        // held back.
        vorbis_analysis_wrote(&state, static_cast<int>(count));
        // Blocks overlap and need later samples, so one call may yield no block or several.
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            // No packet is asked for here, because the bitrate management takes the block and
            // gives out the packets below.
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            ogg_packet packet{};
            while (vorbis_bitrate_flushpacket(&state, &packet) != 0)
                output.Add(packet);
            output.WriteFullPages();
        }
    }

    OggStream output;

private:
    vorbis_info info{};
    vorbis_comment comment{};
    vorbis_dsp_state state{};
    vorbis_block block{};
};

}  // namespace

std::string ToOgg(const std::vector<double>& samples) {
    constexpr std::size_t AT_ONCE = 4096;
    Encoder encoder;
    encoder.Begin();
    // 10000 samples go in as 4096, 4096 and 1808; an empty sound skips the loop and is still ended
    // properly.
    for (std::size_t place = 0; place < samples.size(); place += AT_ONCE)
        encoder.Add(samples.data() + place, std::min(AT_ONCE, samples.size() - place));
    encoder.Add(nullptr, 0);
    encoder.output.WriteAll();
    // A member is not moved by itself on return; without std::move the whole file would be copied.
    return std::move(encoder.output.bytes);
}

}  // namespace zandrel::sound_master
