/*
 * Plays voices on numbered channels and sums them into slices. play() adds an entry, mix() lets
 * its voice sound, and takeEndings() reports it once and removes it when it has also fallen
 * silent. An entry can therefore outlast its play, and searches by play or channel skip voices
 * that are over.
 */
#include "engine/sound/mixer.h"

#include <algorithm>
#include <cmath>

namespace ruxi {

namespace {

// One sound alone stays below the knee. Several at once would clip: what they reach above it
// bends towards full scale.
float withoutClipping(float value) {
    // A value of 1.0 lies 0.1 above the knee, which is one whole room: 0.9 + 0.1 * tanh(1) gives
    // about 0.976. The curve leaves the knee with slope 1, so it has no kink there.
    constexpr float knee = 0.9f, room = 1 - knee;
    const float size = std::abs(value);
    return size <= knee ? value : std::copysign(knee + room * std::tanh((size - knee) / room), value);
}

}  // namespace

SoundPlay Mixer::play(const std::shared_ptr<const SoundData>& sound, const SoundOptions& options) {
    const int channel = options.channel.value_or(freeChannel());
    if (channel == 0) return {};
    for (Entry& entry : entries_) {
        if (entry.voice->isOver() || entry.play.channel() != channel) continue;
        // Its ending is then reported as not completed.
        entry.isTakenOver = true;
        entry.voice->fadeOut(0);
    }
    const SoundPlay play(++lastNumber_, channel);
    entries_.push_back({play, options.onComplete, std::make_unique<Voice>(sound, options)});
    return play;
}

// With 2 reserved channels the search begins at 3; reserved ones are had only by their number.
int Mixer::freeChannel() const {
    for (int channel = reservedChannels + 1; channel <= soundChannelCount; ++channel)
        if (!on(channel)) return channel;
    return 0;
}

Voice* Mixer::find(SoundPlay play) const {
    for (const Entry& entry : entries_)
        if (entry.play == play && !entry.voice->isOver()) return entry.voice.get();
    return nullptr;
}

SoundPlay Mixer::on(int channel) const {
    for (const Entry& entry : entries_)
        if (entry.play.channel() == channel && !entry.voice->isOver()) return entry.play;
    return {};
}

void Mixer::stopExcept(const std::vector<int>& channels) {
    for (const Entry& entry : entries_)
        if (std::ranges::find(channels, entry.play.channel()) == channels.end()) entry.voice->fadeOut(0);
}

void Mixer::stopSound(const SoundData* sound) {
    for (const Entry& entry : entries_)
        if (entry.voice->sound() == sound) entry.voice->fadeOut(0);
}

bool Mixer::mix(SoundSlice& slice) {
    slice.fill({});
    bool isAnyHeard = false;
    // Uses |= because || would skip the voices after the first one heard, and they would not move
    // on.
    for (const Entry& entry : entries_) isAnyHeard |= entry.voice->addTo(slice);
    // Spreads a change of volume over the slice in equal steps, as a sudden jump would click.
    const auto step = static_cast<float>((masterVolume - masterGain_) / static_cast<double>(slice.size()));
    auto gain = static_cast<float>(masterGain_);
    for (SoundFrame& frame : slice) {
        gain += step;
        frame = {withoutClipping(gain * frame.left), withoutClipping(gain * frame.right)};
    }
    masterGain_ = masterVolume;
    return isAnyHeard;
}

std::vector<Mixer::Ending> Mixer::takeEndings() {
    std::vector<Ending> endings;
    for (Entry& entry : entries_) {
        if (!entry.voice->isOver() || entry.isTold) continue;
        entry.isTold = true;
        const bool completed = entry.voice->playedFully() && !entry.isTakenOver;
        endings.push_back({{entry.play.channel(), entry.play, completed}, std::move(entry.onComplete)});
    }
    // A voice that is over may still be fading, so having been told is not enough.
    std::erase_if(entries_, [](const Entry& entry) { return entry.isTold && entry.voice->isSilent(); });
    return endings;
}

}  // namespace ruxi
