#pragma once

#include <map>
#include <string>
#include <vector>

#include "short_form.h"

// Turns the short words of a level's source into the dictionaries of a document, with every key written.
// A function that is given a record by reference takes out the words it knows; one that is given a copy
// must know them all.

namespace content {

constexpr const char* kAuthor = "Temis Arkenor";
constexpr double kFrameTime = 0.16;  // seconds of one frame of an animation

// A short word, its key in a document, and its default, which also gives its type. A list of numbers is
// a point, a colour or a rectangle.
struct Word {
    const char *word, *key;
    Json otherwise;
};
Json translate(Json& record, const std::vector<Word>& words);
// The number that a table has for a word.
int numberOf(const Json& word, const std::map<std::string, int>& numbers);
// Throws for the first word that is left.
void expectNothingLeft(const Json& record);
// Throws for a number anywhere in a document that is so large that the loader would read it as 0.
void expectLoadableNumbers(const Json& document);

// "{x, y}" from two numbers, "{{x, y}, {width, height}}" from four, and from the three of a colour.
std::string formText(const Json& numbers);
// The corners of a shape's "outline", which is path data or a list of points.
std::vector<ruxi::Vec2> outlineCorners(const Json& outline);

Json textureProperties(Json& sprite);
// `body` is null, a type, or a record. Without shapes of its own it gets `drawnShapes`.
Json spriteBody(Json body, const Json& drawnShapes);
Json pathProperties(Json path);
Json customClassInfo(const Json& orders);
Json trackPoints(const Json& track);  // [[x, y, in x, in y, out x, out y] …]
Json trackNode(Json track);
Json boundariesInfo(Json boundaries);

// What a joint must know of a sprite.
struct JointEnd {
    std::string name;
    ruxi::Vec2 place, scale, size;
    bool hasBody = false;
};
Json jointInfo(Json joint, const JointEnd& a, const JointEnd& b);

}  // namespace content
