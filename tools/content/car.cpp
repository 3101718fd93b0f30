/*
 * Turns the drawings of the car into jobs that write pictures, icons, masks and layout files.
 * Garage goes through the folders and reads each drawing at once, because its groups decide which
 * outputs the job names; rendering waits until the job runs. Wheels, components, courses and
 * sprites each have a method that lists the outputs and supplies the function that writes them,
 * and job() wraps that function with the checks. Lists of outputs and writers must agree, as a
 * build reports any listed file that is absent after the run.
 */
#include "car.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "pictures.h"
#include "sheets.h"

namespace fs = std::filesystem;
using nlohmann::ordered_json;

namespace content {

namespace {

constexpr const char* kPageImages = "assets/images/scene/draw";
constexpr double kIconHeight = 128;
constexpr double kMaskShare = 0.94;  // of a wheel: paint stays inside its outline
// The canvas on which the parts of a component are put together; its middle, (300, 150), is the
// origin of the exported places.
constexpr Size kComponent{600, 300};
constexpr double kViewScale = 0.227;  // at which the road show puts wheels on a course's car
constexpr uint32_t kWhite = 0xFFFFFF;

// Drops the first character and reads the rest as a hexadecimal number: "#ff8000" gives 0xFF8000.
// The style has to give all six digits.
uint32_t colourOf(const HouseStyle& style, const std::string& name) {
    return uint32_t(std::stoul(style.fill(name).substr(1), nullptr, 16));
}

// Draws a picture with its upper left corner at (x, y).
void paste(const Picture& onto, const Picture& picture, double x, double y) {
    const Pen pen(onto);
    cairo_set_source_surface(pen, picture.cairo(), x, y);
    cairo_paint(pen);
}

// A picture larger than the size gets a negative offset, and so loses the same amount on opposite
// sides.
Picture centredIn(Size size, const Picture& picture) {
    Picture result(size.width, size.height);
    paste(result, picture, (size.width - picture.width()) / 2, (size.height - picture.height()) / 2);
    return result;
}

// The shape of a picture in one colour.
Picture silhouette(const Picture& picture, uint32_t rgb) {
    Picture result(picture.width(), picture.height());
    const Pen pen(result);
    // The shifts bind tighter than &, so each term picks one byte. The picture then serves only as
    // a mask: its alpha decides how much of the colour lands, which keeps soft edges soft.
    cairo_set_source_rgb(pen, (rgb >> 16) / 255.0, (rgb >> 8 & 255) / 255.0, (rgb & 255) / 255.0);
    cairo_mask_surface(pen, picture.cairo(), 0, 0);
    return result;
}

// Only what is drawn in ink, which is darker than every other colour of the palette.
Picture inkLines(const Picture& picture, uint32_t ink) {
    constexpr int fullyInk = 80, noInk = 135;  // the brightest channel
    Picture lines(picture.width(), picture.height());
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x) {
            const uint32_t pixel = picture.row(y)[x];
            const int brightest = int(std::max({pixel >> 16 & 255, pixel >> 8 & 255, pixel & 255}));
            const int share = std::clamp(noInk - brightest, 0, noInk - fullyInk);
            // Only the alpha byte is set, which is all that silhouette reads.
            lines.row(y)[x] = uint32_t(picture.alpha(x, y) * share / (noInk - fullyInk)) << 24;
        }
    // The pixels were written directly, and cairo has to be told before it uses the surface again.
    cairo_surface_mark_dirty(lines.cairo());
    return silhouette(lines, ink);
}

// Lists the jobs of content/car/, one for each drawing.
class Garage {
  public:
    Garage(const fs::path& contentDir, fs::path resourceDir, std::shared_ptr<const HouseStyle> style)
        : contentDir(contentDir),
          wheelsFile(contentDir / "car/wheels.svg"),
          resourceDir(std::move(resourceDir)),
          style(std::move(style)) {}

    std::vector<Job> jobs() const {
        std::vector<Job> all;
        // `make` may throw as well, for a course without a body or a sprite without frames. Such a
        // drawing becomes a job of its own that carries the message, so one bad file doesn't keep
        // the others from being listed.
        const auto add = [&](const fs::path& svg, Job (Garage::*make)(const Source&) const) {
            try {
                all.push_back((this->*make)(std::make_shared<const Drawing>(svg)));
            } catch (const std::exception& error) {
                all.push_back(unreadable(svg.lexically_relative(contentDir), error.what()));
            }
        };
        // A missing folder is fine and adds no jobs. Subfolders are not searched.
        const auto addFolder = [&](const char* name, auto make) {
            const fs::path folder = contentDir / "car" / name;
            if (!fs::exists(folder)) return;
            for (const fs::path& file : fs::directory_iterator(folder))
                if (file.extension() == ".svg") add(file, make);
        };
        if (fs::exists(wheelsFile)) add(wheelsFile, &Garage::wheels);
        addFolder("components", &Garage::component);
        addFolder("courses", &Garage::course);
        addFolder("sprites", &Garage::sprite);
        return all;
    }

  private:
    using Source = std::shared_ptr<const Drawing>;

    // Runs `write`, and then reports what is wrong with the drawing.
    Job job(const Source& drawing, std::vector<fs::path> outputs, std::function<void()> write) const {
        // The style sheet is a source of every drawing, so a change to it redoes them all. The
        // function holds the drawing and the style by shared pointers, as jobs outlive the Garage.
        // Faults are thrown only after writing: the files are there to look at, yet the job counts
        // as failed and reports again next time.
        return {.name = drawing->path().lexically_relative(contentDir),
                .sources = {drawing->path(), contentDir / "house.css"},
                .outputs = std::move(outputs),
                .run = [drawing, style = style, write = std::move(write)] {
                    write();
                    std::vector<std::string> faults = drawing->faults(*style);
                    for (const Group& group : drawing->groups())
                        if (group.drawn)
                            std::ranges::move(edgeFaults(*drawing, group, *style),
                                              std::back_inserter(faults));
                    if (!faults.empty()) throw Faults(std::move(faults));
                }};
    }

    struct WheelFiles {
        fs::path picture, icon, mask;

        std::vector<fs::path> all() const { return {picture, icon, mask}; }
        // The icon is scaled to a height of 128, so a wheel 256 high is halved. The mask keeps the
        // size of the wheel but holds a smaller white shape: of a width of 200 it covers 188, with
        // 6 free on either side.
        void write(const Picture& wheel) const {
            writePicture(wheel, picture);
            writePicture(wheel.scaled(kIconHeight / wheel.height()), icon);
            writePicture(
                silhouette(centredIn({wheel.width(), wheel.height()}, wheel.scaled(kMaskShare)), kWhite),
                mask);
        }
    };
    WheelFiles wheelFiles(const std::string& name) const {
        const fs::path folder = resourceDir / kPageImages;
        return {folder / "wheels" / (name + ".png"), folder / "wheel_icons" / (name + ".png"),
                folder / "wheels" / (name + "_mask.png")};
    }

    // One job covers all wheels of the drawing, so a change to one of them writes them all again.
    Job wheels(const Source& drawing) const {
        std::vector<fs::path> outputs;
        for (const Group& group : drawing->groups())
            std::ranges::copy(wheelFiles(group.id).all(), std::back_inserter(outputs));
        // Copies the whole Garage, since the one that made the job is gone by the time it runs.
        return job(drawing, outputs, [*this, drawing] {
            for (const Group& group : drawing->groups())
                wheelFiles(group.id).write(drawing->render(group, *style));
        });
    }

    // The parts of a component as a layered export: places count from the middle, and y points up.
    static std::string componentExport(const Drawing& drawing) {
        ordered_json slots = ordered_json::array(), skin = ordered_json::object();
        for (const Group& part : drawing.groups()) {
            slots.push_back({{"name", part.id}, {"bone", "root"}, {"attachment", part.id}});
            // Gives the middle of the part, measured from the middle of the canvas. A part of 200
            // x 100 at (100, 50) has x = 100 + (200 - 600) / 2 = -100 and y = (300 - 100) / 2 - 50
            // = 50, which is above the middle.
            skin[part.id][part.id] = {{"x", part.x + (part.width - kComponent.width) / 2.0},
                                      {"y", (kComponent.height - part.height) / 2.0 - part.y},
                                      {"width", part.width},
                                      {"height", part.height}};
        }
        ordered_json document;
        document["skeleton"]["config"] = "";
        document["bones"].push_back({{"name", "root"}});
        // The slots keep the order of the groups, which is also the order in which component()
        // paints them, later ones on top.
        document["slots"] = slots;
        document["skins"]["default"] = skin;
        return document.dump(1) + "\n";
    }

    Job component(const Source& drawing) const {
        const std::string name = drawing->path().stem();
        const fs::path folder = resourceDir / "assets/images/components" / name;
        // The assembled component gets the same three files as a wheel. The prefix keeps its name
        // apart from the wheels in the same folders.
        const WheelFiles whole = wheelFiles("component-" + name);
        std::vector<fs::path> outputs = whole.all();
        outputs.push_back(folder / "export/psd.json");
        for (const Group& part : drawing->groups()) outputs.push_back(folder / "images" / pictureName(part));
        return job(drawing, outputs, [=, style = style] {
            // Parts are pasted at their places in the drawing, so whatever reaches beyond 600 x
            // 300 is cut off here, though not in the part's own picture.
            const Picture assembled(kComponent.width, kComponent.height);
            for (const Group& part : drawing->groups()) {
                const Picture picture = drawing->render(part, *style);
                writePicture(picture, folder / "images" / pictureName(part));
                paste(assembled, picture, part.x, part.y);
            }
            whole.write(assembled);
            writeFile(folder / "export/psd.json", componentExport(*drawing));
        });
    }

    // A frame "wheel-front@07" is a place for the wheel 07.
    struct WheelPlace {
        std::string key, wheel;
        // Points into the drawing, which has to live at least as long.
        const Group* frame;
    };
    // "wheel-front@07" is split into the key "wheel-front" and the wheel "07". Groups without an @
    // are no places and are passed over.
    static std::vector<WheelPlace> wheelPlaces(const Drawing& drawing) {
        std::vector<WheelPlace> places;
        for (const Group& group : drawing.groups())
            if (const size_t at = group.id.find('@');
                group.id.starts_with("wheel") && at != std::string::npos)
                places.push_back({group.id.substr(0, at), group.id.substr(at + 1), &group});
        return places;
    }

    static std::string courseLayout(const Drawing& drawing, const Group& body) {
        ordered_json layout;
        // The layout names the middle of a frame, not its corner: x = 40 with a width of 100 gives
        // 90. A key that comes twice keeps the last frame.
        const auto add = [&](const std::string& key, const std::string& name, const Group& frame) {
            layout[key] = {{"name", name},
                           {"type", key},
                           {"x", frame.x + frame.width / 2.0},
                           {"y", frame.y + frame.height / 2.0},
                           {"width", frame.width},
                           {"height", frame.height}};
        };
        add("grey", "grey", body);
        add("sketch", "sketch", body);
        for (const WheelPlace& place : wheelPlaces(drawing))
            add(place.key, "n=" + place.wheel + ";visible=1", *place.frame);
        return ordered_json{{"layout", layout}}.dump(1) + "\n";
    }

    // The car on its wheels, shrunk to the size of its body's frame.
    Picture finishedCar(const Drawing& drawing, const Group& body) const {
        const std::vector<WheelPlace> places = wheelPlaces(drawing);
        int height = body.height;
        for (const WheelPlace& place : places)
            height = std::max(height, place.frame->y + place.frame->height - body.y);
        const Picture car(body.width, height);
        paste(car, drawing.render(body, *style), 0, 0);
        const Drawing stock(wheelsFile);
        for (const auto& [key, name, frame] : places) {
            const Group* wheel = stock.find(name);
            // Thrown while the job runs, so it appears among the faults of this course, with the
            // place of the frame.
            if (!wheel) throw std::runtime_error(drawing.where(*frame) + "there is no such wheel");
            // Only the height of the frame sets the scale. The width follows from the shape of the
            // wheel.
            paste(car, stock.render(*wheel, *style, {.scale = double(frame->height) / wheel->height}),
                  frame->x - body.x, frame->y - body.y);
        }
        return centredIn({body.width, body.height}, car.scaled(double(body.height) / height));
    }

    Job course(const Source& drawing) const {
        // Looked up while listing, so that a course without a body never becomes a normal job. The
        // pointer stays good in the function below, which holds the drawing too.
        const Group* body = drawing->find("body");
        if (!body) throw std::runtime_error(drawing->path().string() + ": \"body\" has no frame");
        const fs::path folder = resourceDir / "assets/course" / drawing->path().stem();
        std::vector<fs::path> outputs;
        for (const char* name :
             {"template.png", "body.png", "view.png", "grey.png", "mask.png", "sketch.png", "layout.json"})
            outputs.push_back(folder / name);
        Job result = job(drawing, outputs, [*this, drawing, body, folder] {
            // The body alone, without wheels. All files but the template and the layout show just
            // this.
            const Picture car = drawing->render(*body, *style);
            writePicture(finishedCar(*drawing, *body), folder / "template.png");
            writePicture(car, folder / "body.png");
            // Rendered anew at the small scale instead of shrinking the finished picture.
            writePicture(drawing->render(*body, *style, {.scale = kViewScale}), folder / "view.png");
            writePicture(silhouette(car, colourOf(*style, "stone")), folder / "grey.png");
            writePicture(silhouette(car, kWhite), folder / "mask.png");
            writePicture(inkLines(car, colourOf(*style, "ink")), folder / "sketch.png");
            writeFile(folder / "layout.json", courseLayout(*drawing, *body));
        });
        // The template shows wheels from that file, so a change there has to redo the course.
        result.sources.push_back(wheelsFile);
        return result;
    }

    // The groups are the frames of an animated sticker. The first is also its picture on the shelf.
    Job sprite(const Source& drawing) const {
        // Checked while listing, because the job takes the first frame without asking whether
        // there is one.
        if (drawing->groups().empty())
            throw std::runtime_error(drawing->path().string() + ": no group has a frame");
        const std::string name = drawing->path().stem();
        const fs::path folder = resourceDir / kPageImages / "attachments";
        // For "cat.svg" these are cat.png, animations/cat_sprite.png and
        // animations/cat_sprite.json.
        const fs::path still = folder / (name + ".png"),
                       picture = folder / "animations" / (name + "_sprite.png"),
                       list = fs::path(picture).replace_extension(".json");
        return job(drawing, {still, picture, list}, [=, style = style] {
            // Sizes and frames are filled side by side: the sheet is laid out from the sizes and
            // painted with the frames in the same order.
            std::vector<Size> sizes;
            std::vector<Picture> frames;
            for (const Group& group : drawing->groups()) {
                sizes.push_back({group.width, group.height});
                frames.push_back(drawing->render(group, *style));
            }
            const Sheet sheet(sizes);
            writePicture(frames.front(), still);
            writePicture(sheet.paint(frames), picture);
            writeFile(list, sheet.text());
        });
    }

    fs::path contentDir, wheelsFile, resourceDir;
    std::shared_ptr<const HouseStyle> style;
};

}  // namespace

std::vector<Job> carJobs(const fs::path& contentDir, const fs::path& resourceDir,
                         const std::shared_ptr<const HouseStyle>& style) {
    // The Garage lives only for this line; each job holds copies or shared pointers of what it
    // needs later.
    return Garage(contentDir, resourceDir, style).jobs();
}

}  // namespace content
