/*
 * Holds the effects as shader bodies with named start values, and looks them up by name. Effect's
 * constructor calls findEffect(), which shortens the name and searches the table that allEffects()
 * builds at its first call; the pointer found then serves as the effect's identity, compared by
 * Effect and Look alike. The start values are copied into each Effect, so setting a value leaves
 * the table as it was. A framing shader with no place in the table comes from framedPicture().
 */
#include "engine/draw/effect_table.h"

namespace ruxi {

// An entry's start values together must fit the sixteen numbers of Effect, whose constructor
// copies them all; rounded_rect is the largest with 14. The colour must come out premultiplied,
// which is why rounded_rect multiplies fillColor.rgb and strokeColor.rgb by their own alpha. A
// divisor that can reach 0 is held up by a small minimum, as in circle, where a softness of 0
// gives a hard edge instead of a division by zero. At softness 0.1 a point 0.45 from the centre
// has d = 0.05 and so half the full colour.
const std::vector<EffectDefinition>& allEffects() {
    // Stretches the coordinates, so the picture shrinks: with scale_x at 1 the object's middle, u
    // = 0.5, already reads the picture's right edge, u = 1. At 0, the start value, the picture is
    // shown as it is. Two entries share this text and differ in name alone.
    constexpr std::string_view linearResize = "return S(vec2((1.0 + scale_x) * u, (1.0 + scale_y) * v));";
    // The order of an entry's values fixes where their numbers lie, and `repeats` counts numbers,
    // not names. In water it is 3, since amplitude, direction and cycle_time take places 0 to 2
    // and tiling takes 3 and 4; in rounded_rect it is 2, the z of wh_tiling. A value put in front
    // moves it. The lengths in rounded_rect are in half widths: for a wh_tiling of 100 by 50 and a
    // stroke of 3, border is 0.03 and edge 0.07, so the line is 3 wide with its middle 3.5 from
    // the side, which leaves room for its soft edge.
    static const std::vector<EffectDefinition> effects = {
        {"circle", {{"softness", {0.1}}}, R"(
            float d = 0.5 - distance(vec2(u, v), vec2(0.5));
            return vec4(clamp(d / max(softness, 1e-5), 0.0, 1.0));
        )"},
        {"erase", {}, R"(
            return vec4(clamp((0.5 - distance(vec2(u, v), vec2(0.5))) / 0.25, 0.0, 1.0));
        )"},
        // For lines whose texture coordinates are the offset from their middle, in half widths.
        {"smooth_line", {{"softness", {0.1}}}, R"(
            return vec4(clamp((1.0 - length(vec2(u, v))) / max(softness, 1e-5), 0.0, 1.0));
        )"},
        {"tiling",
         {{"tilingX", {1}}, {"tilingY", {1}}, {"rotation", {0}}},
         R"(
            return R(vec2(u * tilingX, v * tilingY));
        )",
         false,
         0},
        {"colored_outline",
         {},
         R"(
            int second = int(mod(floor(T), 3.0));
            vec4 outline = second == 0 ? vec4(0.5, 0.4, 0.4, 0.9)
                         : second == 1 ? vec4(0.2, 1.0, 0.2, 0.9)
                                       : vec4(0.157, 0.835, 0.835, 0.9);
            return outline * S(vec2(u, v)).a;
        )",
         true},
        {"rounded_rect",
         {{"wh_tiling", {1, 1, 1, 1}},
          {"fillColor", {1, 1, 1, 1}},
          {"strokeColor", {0.2, 0.2, 0.2, 1}},
          {"stroke_corner", {3, 0}}},
         R"(
            // In units of half the width.
            float width = max(wh_tiling.x, 1e-3);
            float h = wh_tiling.y / width;
            vec2 p = vec2(2.0 * u - 1.0, (2.0 * v - 1.0) * h);
            float border = stroke_corner.x / width;
            float soft = 2.0 / width;
            float edge = border + 4.0 / width;
            float corner = stroke_corner.y / width;
            vec2 q = abs(p) - vec2(1.0 - edge - corner, h - edge - corner);
            float d = min(max(q.x, q.y), 0.0) + length(max(q, 0.0)) - corner;
            float inside = 1.0 - smoothstep(-soft, soft, d);
            float onBorder = 1.0 - smoothstep(-soft, soft, abs(d) - border);
            vec4 fill = R(vec2(u, v) * wh_tiling.zw) * vec4(fillColor.rgb * fillColor.a, fillColor.a);
            return mix(fill * inside, vec4(strokeColor.rgb * strokeColor.a, strokeColor.a), onBorder);
        )",
         false,
         2},
        {"grayscale", {}, R"(
            vec4 c = S(vec2(u, v));
            return vec4(vec3(dot(c.rgb, vec3(0.299, 0.587, 0.114))), c.a);
        )"},
        {"composite.multiply", {}, R"(
            return S(vec2(u, v)) * S2(vec2(u, v));
        )"},
        // The second picture in the shape of the first, of which only the dark lines stay.
        {"composite.texture_ignore", {}, R"(
            vec4 c = S(vec2(u, v));
            float brightness = max(c.r, max(c.g, c.b)) / max(c.a, 0.001);
            return mix(c, S2(vec2(u, v)) * c.a, smoothstep(0.32, 0.52, brightness));
        )"},
        {"alpha_mask", {}, R"(
            float a = S2(vec2(u, v)).a;
            return a < 0.01 ? vec4(0.0) : vec4(S(vec2(u, v)).rgb, a);
        )"},
        {"hole", {{"radius", {0.1}}}, R"(
            return distance(vec2(u, v), vec2(0.5)) > radius ? S(vec2(u, v)) : vec4(0.0);
        )"},
        {"outline", {}, R"(
            vec4 c = S(vec2(u, v));
            vec4 around = vec4(S(vec2(u - texel.x, v)).a, S(vec2(u + texel.x, v)).a,
                               S(vec2(u, v - texel.y)).a, S(vec2(u, v + texel.y)).a);
            float most = max(max(max(around.x, around.y), max(around.z, around.w)), c.a);
            float least = min(min(min(around.x, around.y), min(around.z, around.w)), c.a);
            return mix(c, vec4(1.0, 0.0, 0.0, 0.0), most - least);
        )"},
        {"aura", {}, R"(
            vec4 c = S(vec2(u, v));
            float most = c.a, least = c.a;
            for (int i = 0; i < 4; ++i) {
                vec2 side = (i < 2 ? vec2(2.0, 0.0) : vec2(0.0, 2.0)) * (i % 2 == 0 ? texel : -texel);
                float a = S(vec2(u, v) + side).a;
                most = max(most, a);
                least = min(least, a);
            }
            return vec4(c.rgb * c.a + vec3(0.4, 0.7, 0.3) * (most - least), c.a);
        )"},
        {"shadow", {}, R"(
            vec4 c = S(vec2(u, v));
            float fallen = S(vec2(u, v) - 8.0 * texel).a;
            return mix(vec4(c.a, 0.0, 0.0, 0.5 * fallen), c, c.a);
        )"},
        {"crunchy_gradient",
         {{"color_r", {0.1}}, {"color_g", {0.1}}, {"color_b", {0.1}}, {"color_alpha", {1}}},
         R"(
            if (distance(vec2(u, v), vec2(0.5)) > 0.4) return vec4(0.0);
            float n = fract(sin(12.9898 * u + (78.233 + T / 10000.0) * v) * 43758.5453);
            return vec4(color_r, color_g, color_b, color_alpha) * (1.2 - v - 0.4 * n);
        )"},
        {"test", {}, R"(
            vec4 c = S(vec2(u, v));
            float n = fract(sin(12.9898 * u + 78.233 * v) * 438.5453);
            return vec4(c.rgb, c.a * n * n);
        )"},
        {"reflection",
         {{"waterLevel", {0.6}}},
         R"(
            // Water lies below the level, or above it where that is high up.
            bool isLow = waterLevel >= 0.5;
            vec2 ripple = 0.003 * vec2(cos(60.0 * v - 2.0 * T) + cos(5.0 * v - 2.3 * T),
                                       sin(30.0 * u - 3.0 * T) + sin(7.0 * u - 2.7 * T));
            vec4 below = S(vec2(u, v) + (isLow ? vec2(0.0) : ripple));
            float r = isLow ? v - waterLevel : waterLevel - v;
            vec4 c = below;
            if (r > 0.0) {
                vec2 wave = r * vec2(0.03 * cos(100.0 * r - 8.0 * T), 0.05 * sin(100.0 * r - 10.0 * T));
                vec4 mirrored = S(vec2(u + wave.x, waterLevel + (isLow ? -r : r) - wave.y));
                c.rg = mirrored.rg * (1.3 - 4.0 * r) + below.rg * (r + 0.01);
                c.b = mirrored.b * (1.5 - 5.0 * r) + below.b * (4.0 * r + 0.02);
            }
            if (!isLow) c.rg -= 0.2;
            return c;
        )",
         true},
        {"dynamic_neon_circle",
         {},
         R"(
            vec2 p = vec2(2.0 * u - 1.0, 2.0 * v - 1.0);
            float turn = atan(p.x, p.y) / 6.28318531;
            float x = mod(3.0 * (turn - T / 3.0), 3.0);
            vec3 colour = vec3(0.25);
            int channel = int(x);
            colour[channel % 3] += 1.0 - fract(x);
            colour[(channel + 1) % 3] += fract(x);
            float X = 2.0 * turn - 1.0;
            float Y = 1.5 * length(p) - 1.0;
            float m = clamp(floor(5.0 + 10.0 * cos(T)), 0.0, 10.0);
            float width = (0.7 + 0.5 * cos(X * 9.42477796 * m)) / max(abs(30.0 * Y), 1e-4);
            return vec4(width * colour, 1.0);
        )",
         true},
        {"loading1",
         {},
         R"(
            float k = u / max(v, 1e-4);
            vec3 c;
            for (int i = 0; i < 3; ++i) {
                float turn = T + 6.28318531 * float(i) / 3.0;
                vec2 centre = vec2(sin(turn) / 10.0 + 0.5 * k, cos(turn) / 10.0 + 0.5);
                float d = distance(vec2(u * k, v), centre) / 0.2;
                c[i] = clamp(1.0 - pow(max(5.0 * d, 1e-4), 60.0 * sin(T)), 0.0, 1.0);
            }
            return vec4(c, 1.0);
        )"},
        {"resize_bi_linear", {{"scale_x", {0}}, {"scale_y", {0}}}, linearResize},
        {"resize", {{"scale_x", {0}}, {"scale_y", {0}}}, linearResize},
        {"resize_bell", {{"scale_x", {0}}, {"scale_y", {0}}}, R"(
            vec4 sum = vec4(0.0);
            for (int i = 0; i < 3; ++i)
                for (int j = 0; j < 3; ++j)
                    sum += (i == 1 ? 1.0 : 0.5) * (j == 1 ? 1.0 : 0.5) *
                           S(vec2((float(i) + 0.5) * u, (float(j) + 0.5) * v));
            return sum / 4.0;
        )"},
        // A shadow of the picture: its opaque area in one shade of grey, with edges
        // that fade over some texels.
        {"fast_blur", {{"widthOffset", {0.4}}, {"heightOffset", {0.4}}, {"grey", {0.1}}}, R"(
            vec2 reach = vec2(widthOffset, heightOffset) * 12.0 * texel;
            float covered = 0.0, all = 0.0;
            for (int i = -2; i <= 2; ++i)
                for (int j = -2; j <= 2; ++j) {
                    vec2 side = vec2(float(i), float(j)) / 2.0;
                    float weight = exp(-2.0 * dot(side, side));
                    covered += weight * S(vec2(u, v) + side * reach).a;
                    all += weight;
                }
            float a = 0.3 * covered / all;
            return vec4(vec3(grey * a), a);
        )"},
        // A strip whose picture repeats lengthwise flows along itself, and a wave runs through it. The
        // amplitude is in texels. A wave takes ten times `cycle_time` seconds; at 0 it stands.
        {"water",
         {{"amplitude", {10}}, {"direction", {1}}, {"cycle_time", {0.25}}, {"tiling", {1, 1}}},
         R"(
            float phase = abs(cycle_time) > 1e-4 ? fract(T / (10.0 * cycle_time)) : 0.0;
            float wave = amplitude * texel.y * sin(6.28318531 * (u - sign(direction) * phase));
            return R(vec2(u - fract(0.25 * direction * T), clamp(v + wave, texel.y, 1.0 - texel.y)) * tiling);
        )",
         true,
         3},
        // Turns a heap of soft drops into one flat body of water with an outline, and foam along its top.
        // `foam` is its depth, as a share of the picture's height.
        {"liquid", {{"foam", {0.02}}}, R"(
            vec4 c = S(vec2(u, v));
            float isUnderFoam = smoothstep(0.45, 0.65, S(vec2(u, v - foam)).a);
            vec3 colour = c.rgb / max(c.a, 1e-3);
            vec3 inner = mix(mix(colour, vec3(1.0), 0.85), colour, isUnderFoam);
            return vec4(mix(0.6 * colour, inner, smoothstep(0.5, 0.66, c.a)), 1.0) * smoothstep(0.16, 0.28, c.a);
        )"},
    };
    // Effect and Look keep bare pointers into this vector, which lives until the program ends.
    // Adding to it later could move the entries and leave those pointers dangling, and a copied
    // entry would count as a different effect, since they are compared by address.
    return effects;
}

// Two prefixes are dropped, in this order: "ui.custom.filter.grayscale" becomes
// "filter.grayscale", then "grayscale". An entry whose own name began with "filter." could not be
// found. Other dots stay, as in "composite.multiply".
const EffectDefinition* findEffect(std::string_view name) {
    constexpr std::string_view custom = ".custom.";
    // The last occurrence counts, so whatever precedes it goes too, even another ".custom.". The
    // leading dot is needed: "custom.hole" stays whole and finds nothing.
    if (const auto place = name.rfind(custom); place != name.npos) name.remove_prefix(place + custom.size());
    if (name.starts_with("filter.")) name.remove_prefix(7);
    // An exact match, upper and lower case told apart; of two entries with one name the first
    // would win.
    for (const EffectDefinition& effect : allEffects())
        if (effect.name == name) return &effect;
    // An Effect built from this tests false, its name is empty and its values stay at 0.
    return nullptr;
}

// A definition like those in the table, but out of reach of findEffect(), so no name given to an
// Effect leads to it. It has no values, doesn't read the clock and doesn't repeat the picture.
const EffectDefinition& framedPicture() {
    // One object for the whole run, so looks that use it agree by address and can share a batch.
    static const EffectDefinition framed = {"", {}, "return S(vec2(u, v));"};
    return framed;
}

}  // namespace ruxi
