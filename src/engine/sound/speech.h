#pragma once

#include <string>

namespace ruxi {

// Says a Chinese or English text through the mixer, in place of the one that is being
// said. The voice is set up by the first call. Returns false when there is no voice.
bool speak(const std::string& text);
void stopSpeaking();
bool isSpeaking();

}  // namespace ruxi
