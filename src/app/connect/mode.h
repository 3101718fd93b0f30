#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace ruxi::connect {

// What one device can ask another to join.
enum class Mode { drawTogether, tutorial, pingpong, cooperation, vs, monitor };

// "dual_draw", "tutorial_draw", "pingpong_draw" …: the beginning of the mode's signals, and
// its section of the connection texts.
std::string prefixOf(Mode mode);
std::optional<Mode> modeOfPrefix(std::string_view prefix);

// Mind the crossing: the prefix "dual_draw" opens the screen "tutorial_draw", and the prefix
// "tutorial_draw" the screen "dual_draw".
std::string screenOf(Mode mode);

// "pingpong_draw_remote_undo" for the event "remote_undo", and back. Nothing for a signal of
// another mode.
std::string signalOf(Mode mode, std::string_view event);
std::optional<std::string> eventOf(Mode mode, std::string_view signal);

// What a page tells its TV: "monitor_pingpong_draw_undo" for the event "undo".
inline std::string tvSignalOf(Mode mode, std::string_view event) {
    return signalOf(Mode::monitor, signalOf(mode, event));
}

// Whether a TV shows each child's drawing on a canvas of its own.
inline bool hasTwoCanvases(Mode mode) {
    return mode == Mode::tutorial || mode == Mode::cooperation || mode == Mode::vs;
}

}  // namespace ruxi::connect
