#pragma once

#include "skeleton/view/spine_animation.h"

// Plays the animations of a game's role: unless told otherwise once, at normal speed, on track 0.
namespace ruxi::spare::animation_player {

inline Ref<TrackEntry> play(SpineAnimation& view, const std::string& name, const PlayOptions& options = {},
                            int trackIndex = 0) {
    return view.play(trackIndex, name, options);
}

// Clears one track and returns to the setup pose; other tracks play on.
inline void reset(SpineAnimation& view, int trackIndex = 0) {
    view.state.clearTrack(trackIndex);
    view.skeleton.setToSetupPose();
}

}  // namespace ruxi::spare::animation_player
