#include "engine/app/message_box.h"

#include <SDL2/SDL.h>
#include <pango/pangocairo.h>

#include <memory>

#include "engine/app/window.h"
#include "engine/dialogs/house_look.h"

// SDL's own message box needs old X fonts or a helper program, and shows nothing where
// both are missing.

namespace ruxi {

namespace {

constexpr int width = 640, margin = 32;

template <class T>
using Owned = std::unique_ptr<T, void (*)(T*)>;

PangoLayout* layOut(const std::string& heading, const std::string& reason) {
    PangoContext* context = pango_font_map_create_context(pango_cairo_font_map_get_default());
    PangoLayout* layout = pango_layout_new(context);
    g_object_unref(context);
    gchar* text = g_utf8_make_valid(reason.c_str(), -1);  // a path may hold any bytes
    gchar* markup = g_markup_printf_escaped(
        "<span font='Sans 12'><big><b>%s</b></big>%s%s\n\n<small>Click to close.</small></span>",
        heading.c_str(), reason.empty() ? "" : "\n\n", text);
    pango_layout_set_markup(layout, markup, -1);
    g_free(markup);
    g_free(text);
    pango_layout_set_width(layout, (width - 2 * margin) * PANGO_SCALE);
    pango_layout_set_wrap(layout, PANGO_WRAP_WORD_CHAR);
    return layout;
}

void paint(SDL_Surface& picture, PangoLayout& layout) {
    cairo_surface_t* surface = cairo_image_surface_create_for_data(
        static_cast<unsigned char*>(picture.pixels), CAIRO_FORMAT_RGB24, picture.w, picture.h, picture.pitch);
    cairo_t* pen = cairo_create(surface);
    cairo_set_source_rgb(pen, house::paper.r, house::paper.g, house::paper.b);
    cairo_paint(pen);
    cairo_set_source_rgb(pen, house::ink.r, house::ink.g, house::ink.b);
    cairo_move_to(pen, margin, margin);
    pango_cairo_show_layout(pen, &layout);
    cairo_destroy(pen);
    cairo_surface_destroy(surface);
}

bool closesBox(const SDL_Event& event) {
    return event.type == SDL_QUIT || event.type == SDL_MOUSEBUTTONUP || event.type == SDL_FINGERUP ||
           (event.type == SDL_KEYDOWN && !event.key.repeat) ||
           (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_CLOSE);
}

void showUntilClosed(const std::string& heading, const std::string& reason) {
    // Through OpenGL it would open, close and open again. Wayland has no other way.
    if (!isWayland()) SDL_SetHintWithPriority(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0", SDL_HINT_OVERRIDE);
    const Owned<PangoLayout> layout(layOut(heading, reason), [](PangoLayout* done) { g_object_unref(done); });
    int textHeight = 0;
    pango_layout_get_pixel_size(layout.get(), nullptr, &textHeight);
    const int height = textHeight + 2 * margin;
    const Owned<SDL_Surface> picture(
        SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGB888), SDL_FreeSurface);
    const Owned<SDL_Window> window(
        SDL_CreateWindow(heading.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, 0),
        SDL_DestroyWindow);
    if (!picture || !window) return;
    paint(*picture, *layout);
    SDL_Event event;
    do {
        SDL_Surface* shown = SDL_GetWindowSurface(window.get());
        if (!shown) return;
        SDL_BlitSurface(picture.get(), nullptr, shown, nullptr);
        SDL_UpdateWindowSurface(window.get());
    } while (SDL_WaitEvent(&event) && !closesBox(event));
}

}  // namespace

void showMessageBox(const std::string& heading, const std::string& reason) {
    if (const DisplayConnection display; display.isOpen()) showUntilClosed(heading, reason);
}

}  // namespace ruxi
