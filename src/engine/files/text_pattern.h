#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace ruxi {

struct PatternMatch {
    std::size_t start = 0;
    std::size_t end = 0;                // just after the match
    std::vector<std::string> captures;  // what the parentheses hold
};

// Looks for the first match of a text pattern, as used in level data:
//   .          any character
//   %a %d %s %w %p   letter, digit, blank, letter or digit, punctuation; capital: all others
//   %?         before anything else: that character itself
//   [ab-d%s] [^...]  one of a set, none of a set
//   * + - ?    the character before: longest, longest but at least one, shortest, optional
//   ^ $        at the pattern's ends: the text's ends
//   ( )        captures
// Characters are bytes, letters those of ASCII. A broken pattern throws a ProgramError.
std::optional<PatternMatch> findPattern(std::string_view text, std::string_view pattern);

}  // namespace ruxi
