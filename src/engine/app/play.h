#pragma once

#include <functional>
#include <iosfwd>
#include <stdexcept>
#include <string>
#include <string_view>

namespace ruxi {

class Engine;

// What went wrong in a played line, in words for the person who wrote it.
class PlayError : public std::runtime_error {
  public:
    using std::runtime_error::runtime_error;
};

// Plays the program as a person would, on the engine's own clock: finds things by
// name, presses and drags them, waits, takes pictures.
//
//     tap TARGET                          TARGET: "name" of a display object, "parent/child", or x,y
//     press TARGET [finger N]             move x,y [finger N]             release [finger N]
//     drag TARGET x,y [x,y …] over 400ms [finger N]
//     wait 500ms
//     wait for "name"                     also: wait for no "name", scene NAME, text "…"
//     shot FILE.png                       what a person would see now
//     tree [FILE]
//     expect scene NAME     expect "name"     expect no "name"     expect text "…"
//     key back                            with ctrl+, command+ or shift+ before the name
//     type "…"                            into the text box that has the keyboard
//     wheel TARGET NOTCHES
//     seed N                              what is left to chance repeats from here
//     quit
//     try LINE                            its failure does not end the run
//
// A press, move, release or key takes one tick, a tap four. Empty lines and
// those that begin with # are skipped. "wait for" is for answers from outside, which the
// hand-turned clock would outrun: it ticks in real time, for 10 s at most.
class Play {
  public:
    explicit Play(Engine& engine) : engine_(engine) {}

    // Does one line. Throws PlayError when it can't.
    void line(std::string_view text);

    // Does line after line as they arrive, until the end or "quit". Returns the
    // exit status: 1, and a message with the line's number, for the first that
    // fails.
    //
    // Each line from standard input is answered on standard output with "=", the ticks
    // that it took, and what went wrong, if anything: tools/together lives on that.
    int run(std::istream& lines);

  private:
    Engine& engine_;
};

// Ticks in real time until the condition holds, for 10 s at most. Returns whether it does.
bool tickUntil(Engine& engine, const std::function<bool()>& condition);

}  // namespace ruxi
