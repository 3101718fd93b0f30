/*
 * Reads colours and constraint mixes from skeleton documents, filling in defaults for what is
 * missing, and turns a failed lookup into an error.
 */
#include "skeleton/data/json_values.h"

#include "engine/base/error.h"

namespace ruxi {

Colour colourOf(const Json& object, const char* key) {
    const std::string text = strict::textOr(object, key, "");
    return text.empty() ? Colour() : Colour::fromHex(text);
}

ConstraintMix mixOf(const Json& object) {
    return {strict::numberOr(object, "rotateMix", 1), strict::numberOr(object, "translateMix", 1),
            strict::numberOr(object, "scaleMix", 1), strict::numberOr(object, "shearMix", 1)};
}

// Returns the position unchanged, so that a lookup can be wrapped where its result is used.
int found(int position, const char* message, const std::string& name) {
    if (position < 0) throw ProgramError(message + name);
    return position;
}

}  // namespace ruxi
