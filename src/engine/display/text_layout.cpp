/*
 * Shapes a text with Pango, measures it, paints it into pixels with Cairo and answers the
 * questions of an editor about places and positions. The constructor makes all settings and takes
 * the measures last; the other methods only read the finished layout, so a text is never broken
 * into lines anew for another scale. Positions count bytes of the text that the layout holds,
 * which is the result of validText() and may be longer than the caller's.
 */
#include "engine/display/text_layout.h"

#include <fontconfig/fontconfig.h>
#include <pango/pangocairo.h>

#include <algorithm>
#include <array>
#include <cmath>

namespace ruxi {

namespace {

struct Face {
    const char* family;
    PangoWeight weight;
};

// A family named here belongs in the list of checkFonts() too; where it is not installed Pango
// quietly takes another font.
Face faceOf(Font font) {
    switch (font) {
        case Font::systemBold:
        case Font::rounded:
            return {"Quicksand", PANGO_WEIGHT_BOLD};
        case Font::digits:
            return {"DSEG7 Classic", PANGO_WEIGHT_BOLD};
        default:
            return {"Quicksand Medium", PANGO_WEIGHT_MEDIUM};
    }
}

// Starting the font system takes some ms, so it waits for the first text.
PangoContext* fontContext() {
    static PangoContext* const context = [] {
        PangoContext* made = pango_font_map_create_context(pango_cairo_font_map_get_default());
        // A text has the same shape at every size: nothing snaps to pixels.
        cairo_font_options_t* options = cairo_font_options_create();
        cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
        // Hinted letters would change their widths with the size in pixels, and the measures and
        // line breaks taken once would not fit the picture drawn later.
        cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
        cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
        pango_cairo_context_set_font_options(made, options);
        cairo_font_options_destroy(options);
        pango_context_set_round_glyph_positions(made, FALSE);
        return made;
    }();
    return context;
}

double units(int pangoUnits) {
    return static_cast<double>(pangoUnits) / PANGO_SCALE;
}

Bounds boundsOf(const PangoRectangle& box) {
    return {units(box.x), units(box.y), units(box.x + box.width), units(box.y + box.height)};
}

void setBold(PangoLayout* layout, const std::vector<TextRange>& ranges) {
    const Face face = faceOf(Font::systemBold);
    PangoAttrList* list = pango_attr_list_new();
    for (const TextRange& range : ranges)
        for (PangoAttribute* attribute :
             {pango_attr_family_new(face.family), pango_attr_weight_new(face.weight)}) {
            // Bytes, with the end left out. Without these two an attribute covers the whole text.
            // The list owns what is inserted, so nothing is freed here.
            attribute->start_index = static_cast<guint>(range.start);
            attribute->end_index = static_cast<guint>(range.end);
            pango_attr_list_insert(list, attribute);
        }
    pango_layout_set_attributes(layout, list);
    pango_attr_list_unref(list);
}

// Cairo keeps a pixel as one number, ARGB from the top bits down.
std::string toRgba(const unsigned char* rows, int stride, int width, int height) {
    std::string rgba(static_cast<std::size_t>(width) * height * 4, '\0');
    char* to = rgba.data();
    for (int row = 0; row < height; ++row) {
        // Cairo may pad its rows, so each one starts at a multiple of the stride, not of four
        // times the width.
        const auto* pixel =
            reinterpret_cast<const std::uint32_t*>(rows + static_cast<std::size_t>(row) * stride);
        for (int column = 0; column < width; ++column, ++pixel, to += 4) {
            // Shifting works for either byte order: 0x80402010 gives red 0x40, green 0x20, blue
            // 0x10 and alpha 0x80.
            to[0] = static_cast<char>(*pixel >> 16);
            to[1] = static_cast<char>(*pixel >> 8);
            to[2] = static_cast<char>(*pixel);
            to[3] = static_cast<char>(*pixel >> 24);
        }
    }
    return rgba;
}

// Drawn in white, only what has colours of its own is not grey.
bool hasColours(const std::string& rgba) {
    // Premultiplied white has all four bytes equal at any coverage, such as 128 four times on a
    // half covered edge. One pixel that differs is enough.
    for (std::size_t i = 0; i < rgba.size(); i += 4)
        if (rgba[i] != rgba[i + 3] || rgba[i + 1] != rgba[i + 3] || rgba[i + 2] != rgba[i + 3]) return true;
    return false;
}

}  // namespace

std::string validText(const std::string& text) {
    if (g_utf8_validate(text.data(), static_cast<gssize>(text.size()), nullptr)) return text;
    // Each bad byte grows into a sign of three bytes, so positions counted in the broken text no
    // longer fit the valid one.
    char* made = g_utf8_make_valid(text.data(), static_cast<gssize>(text.size()));
    std::string valid = made;
    g_free(made);
    return valid;
}

void TextLayout::Release::operator()(PangoLayout* layout) const {
    g_object_unref(layout);
}

TextLayout::TextLayout(const TextOptions& options, const std::vector<TextRange>& bold)
    : layout_(pango_layout_new(fontContext())) {
    PangoLayout* layout = layout_.get();
    const Face face = faceOf(options.font);
    PangoFontDescription* font = pango_font_description_new();
    // Pango keeps this pointer without a copy. The names in faceOf() are literals, which outlive
    // every description.
    pango_font_description_set_family_static(font, face.family);
    pango_font_description_set_weight(font, face.weight);
    pango_font_description_set_absolute_size(font, std::clamp(options.size, 0.1, 4000.0) * PANGO_SCALE);
    pango_layout_set_font_description(layout, font);
    pango_font_description_free(font);

    if (options.width > 0) {
        // The limit keeps the product within an int: 1e5 units are 102,400,000 in Pango's measure,
        // while 1e7 would overflow.
        pango_layout_set_width(layout, static_cast<int>(std::min(options.width, 1e5) * PANGO_SCALE));
        pango_layout_set_wrap(layout, PANGO_WRAP_WORD_CHAR);
    }
    constexpr std::array alignments{PANGO_ALIGN_LEFT, PANGO_ALIGN_CENTER, PANGO_ALIGN_RIGHT};
    // The array must stay in the order of TextAlign, whose value is the index.
    pango_layout_set_alignment(layout, alignments[static_cast<int>(options.align)]);
    const std::string text = validText(options.text);
    pango_layout_set_text(layout, text.data(), static_cast<int>(text.size()));

    if (!bold.empty()) setBold(layout, bold);
    PangoRectangle ink, lines;
    pango_layout_get_extents(layout, &ink, &lines);
    // A wrapped text is as wide as it was asked to be, however short its lines, since they are
    // aligned within that width.
    width_ = options.width > 0 ? options.width : units(lines.width);
    height_ = units(lines.height);
    ink_ = boundsOf(ink);
}

TextPixels TextLayout::draw(double scale, const Colour& colour) const {
    TextPixels pixels;
    // Whole pixels from the text's top left, and a free one all around.
    const double left = std::floor(ink_.xMin * scale) - 1, top = std::floor(ink_.yMin * scale) - 1;
    // Ink from -0.3 to 10.2 at scale 2 runs from pixel -2 to 22, so 24 pixels wide, and the area
    // from -1 to 11 units.
    pixels.width = static_cast<int>(std::ceil(ink_.xMax * scale) + 1 - left);
    pixels.height = static_cast<int>(std::ceil(ink_.yMax * scale) + 1 - top);
    pixels.area = {left / scale, top / scale, (left + pixels.width) / scale, (top + pixels.height) / scale};

    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, pixels.width, pixels.height);
    cairo_t* cairo = cairo_create(surface);
    // Shifted before scaling, since left and top are already in pixels.
    cairo_translate(cairo, -left, -top);
    cairo_scale(cairo, scale, scale);
    cairo_set_source_rgb(cairo, colour.r, colour.g, colour.b);
    pango_cairo_show_layout(cairo, layout_.get());
    cairo_destroy(cairo);
    cairo_surface_flush(surface);
    if (const unsigned char* rows = cairo_image_surface_get_data(surface))
        pixels.rgba = toRgba(rows, cairo_image_surface_get_stride(surface), pixels.width, pixels.height);
    cairo_surface_destroy(surface);
    // In any other colour plain letters would count as coloured too, so the answer is then false
    // even with emoji. A caller who draws again has to remember it.
    pixels.hasEmoji = colour == Colour() && hasColours(pixels.rgba);
    return pixels;
}

std::vector<TextLine> TextLayout::lines() const {
    std::vector<TextLine> lines;
    PangoLayoutIter* iterator = pango_layout_get_iter(layout_.get());
    do {
        const PangoLayoutLine* line = pango_layout_iter_get_line_readonly(iterator);
        PangoRectangle box;
        pango_layout_iter_get_line_extents(iterator, nullptr, &box);
        // The line break belongs to no line: "ab", a break and "cd" give bytes 0 to 2 and 3 to 5.
        // An empty text still has one line, from 0 to 0.
        const auto start = static_cast<std::size_t>(line->start_index);
        lines.push_back({static_cast<int>(lines.size()), start, start + line->length, boundsOf(box)});
    } while (pango_layout_iter_next_line(iterator));
    pango_layout_iter_free(iterator);
    return lines;
}

std::size_t TextLayout::positionAt(Vec2 place) const {
    int index = 0, trailing = 0;
    pango_layout_xy_to_index(layout_.get(), pango_units_from_double(place.x),
                             pango_units_from_double(place.y), &index, &trailing);
    const char* text = pango_layout_get_text(layout_.get());
    // Trailing counts characters, not bytes. On the right half of the last letter of "né" the
    // index is 1 and trailing 1, which leads to byte 3.
    return g_utf8_offset_to_pointer(text + index, trailing) - text;
}

Bounds TextLayout::caretAt(std::size_t position) const {
    PangoRectangle box;
    pango_layout_get_cursor_pos(layout_.get(), static_cast<int>(position), &box, nullptr);
    return boundsOf(box);
}

std::size_t TextLayout::neighbour(std::size_t position, int direction) const {
    int count = 0;  // one more than there are characters
    const PangoLogAttr* marks = pango_layout_get_log_attrs_readonly(layout_.get(), &count);
    const char* text = pango_layout_get_text(layout_.get());
    long offset = g_utf8_pointer_to_offset(text, text + position);
    // Steps over places where no caret may stand, as between a letter and its combining accent.
    // With "a", "e", a two-byte accent and "b", going forward from byte 1 ends at 4. At either end
    // of the text the position stays.
    while (offset + direction >= 0 && offset + direction < count) {
        offset += direction;
        if (marks[offset].is_cursor_position) break;
    }
    return g_utf8_offset_to_pointer(text, offset) - text;
}

std::vector<Bounds> TextLayout::boxesOf(const TextLine& line, TextRange range) const {
    // Cuts the range to the line: bytes 3 to 8 on a line from 5 to 12 leave 5 to 8. The line must
    // come from lines() of this same layout, as its number is looked up here.
    const std::size_t from = std::max(range.start, line.start), to = std::min(range.end, line.end);
    if (from >= to) return {};
    int* edges = nullptr;
    int count = 0;
    pango_layout_line_get_x_ranges(pango_layout_get_line_readonly(layout_.get(), line.number),
                                   static_cast<int>(from), static_cast<int>(to), &edges, &count);
    std::vector<Bounds> boxes;
    for (int i = 0; i < count; ++i)
        boxes.push_back({units(edges[2 * i]), line.box.yMin, units(edges[2 * i + 1]), line.box.yMax});
    g_free(edges);
    return boxes;
}

void checkFonts() {
    const struct {
        const char *family, *package;
    } fonts[] = {{"Quicksand", "fonts-quicksand"},       {"Quicksand Medium", "fonts-quicksand"},
                 {"DSEG7 Classic", "fonts-dseg"},        {"Noto Sans", "fonts-noto-core"},
                 {"Noto Sans CJK SC", "fonts-noto-cjk"}, {"Noto Color Emoji", "fonts-noto-color-emoji"}};
    FcObjectSet* wanted = FcObjectSetBuild(FC_FAMILY, nullptr);
    std::string missing;
    for (const auto& font : fonts) {
        FcPattern* pattern = FcPatternBuild(nullptr, FC_FAMILY, FcTypeString, font.family, nullptr);
        // Lists only fonts that have this family. Asking for the best match would nearly always
        // find some substitute and hide the gap.
        FcFontSet* found = FcFontList(nullptr, pattern, wanted);
        if (!found || found->nfont == 0)
            missing +=
                std::string(missing.empty() ? "" : ", ") + font.family + " (package " + font.package + ")";
        if (found) FcFontSetDestroy(found);
        FcPatternDestroy(pattern);
    }
    FcObjectSetDestroy(wanted);
    // Thrown only after the loop, so that one message names all missing fonts and fontconfig's
    // objects are already released.
    if (!missing.empty()) throw ProgramError("fonts are not installed: " + missing);
}

}  // namespace ruxi
