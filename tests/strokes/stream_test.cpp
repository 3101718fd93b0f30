#include "strokes/records/stream_painter.h"
#include "strokes_fixture.h"

namespace ruxi {

namespace {

using Kind = DrawRecord::Kind;

TEST_F(StrokesTest, StreamHoldsWhatAFingerDid) {
    const auto page = canvas();
    press(1, {768, 1024});
    move(1, {770, 1030});
    release(1, {770, 1030});
    page->record();
    const std::string bytes = stream();
    EXPECT_EQ(bytes, std::string("\x02\x81\x01\x04\xff\x00\x00\xff\x1a\x01\x03\x00\x04\x00\x01"
                                 "\x03\x02\x04\x06\x01\x8c\x01\x8e",
                                 23));

    DrawDataReader reader(bytes);
    std::vector<Kind> heard;
    reader.onRecord.add([&](const DrawRecord& record) { heard.push_back(record.kind); });
    const DrawRecord begin = reader.read();
    EXPECT_EQ(begin.kind, Kind::brush);
    EXPECT_EQ(begin.brush, (BrushLook{"brush_test04", 26, {1, 0, 0, 1}}));
    EXPECT_EQ(begin.place, (Vec2{768, 1024}));
    const DrawRecord point = reader.read();
    EXPECT_EQ(point.kind, Kind::point);
    EXPECT_EQ(point.place, (Vec2{770, 1030}));
    EXPECT_EQ(point.fingerId, 1);
    EXPECT_EQ(reader.read().kind, Kind::fingerEnd);
    EXPECT_EQ(reader.read().kind, Kind::end);  // a last single byte is not read
    EXPECT_EQ(reader.read().kind, Kind::end);
    EXPECT_EQ(heard, (std::vector{Kind::brush, Kind::point, Kind::fingerEnd}));
}

// Children's drawings hold these numbers for as long as they are kept.
TEST_F(StrokesTest, ANumberInAnOldDrawingMeansTheSameBrushForEver) {
    const std::pair<char, const char*> brushes[] = {{0, "brushEraser"},  {1, "brush_test04"},
                                                    {2, "brush_test02"}, {4, "brush_test04"},
                                                    {5, "brush_test05"}, {6, "brush_test06"}};
    for (const auto& [number, name] : brushes) {
        std::string bytes("\x02\x81\x01\x04\xff\x00\x00\xff\x1a\x01\x03\x00\x04\x00\x01\x8c\x01\x8e", 18);
        bytes[3] = number;
        EXPECT_EQ(DrawDataReader(bytes).read().brush.name, name);
    }
}

TEST_F(StrokesTest, NumbersAreHeldWithinTheStream) {
    struct Case {
        BrushLook written;
        Vec2 place;
        BrushLook read;
        Vec2 readPlace;
    };
    const Case cases[] = {
        {{"brush_stars1", 300, {2, -1, 0.5, 1}},
         {-30000, 40000},
         {"brush_test02", 255, {1, 0, 127 / 255.0, 1}},
         {-24576, 32767}},
        {{"brush_test01", 20, {}}, {-20, -20.5}, {"brush_test04", 120, {1, 1, 1, 1}}, {-20, -20}},
        {{"brushEraser", 0, {0, 0, 0, 0}},
         {32767, -32768},
         {"brushEraser", 1, {0, 0, 0, 0}},
         {32767, -32768}},
    };
    for (const Case& each : cases) {
        packer->packBrush(each.written, 2, 64);
        packer->packPointWithId(each.place, 64);
        packer->packFingerEnd(64);
    }
    DrawDataReader reader(stream());
    for (const Case& each : cases) {
        const DrawRecord record = reader.read();
        EXPECT_EQ(record.kind, Kind::brush);
        EXPECT_EQ(record.layer, 2);
        EXPECT_EQ(record.brush, each.read) << each.written.name;
        EXPECT_EQ(record.place, each.readPlace) << each.written.name;
        EXPECT_EQ(reader.read().fingerId, 64);
    }
}

TEST_F(StrokesTest, StreamGrowsAtItsEnd) {
    const auto page = canvas();
    draw(1, {300, 300}, {500, 300});
    const std::string first = stream();
    draw(1, {300, 400}, {500, 400});
    const std::string both = stream();
    EXPECT_TRUE(both.starts_with(first));

    const Ref<DrawDataPacker> other = packStream();
    other->load(both);
    EXPECT_EQ(other->stream(), both);
}

TEST(Unpack, GivesBackWhatWasPacked) {
    const StrokeStep a{{{1, -2}, {300, 4000}}, {"brush_test04", 26, {1, 0, 0, 1}}};
    const StrokeStep b{{{-5, 6}}, {"brushEraser", 60, {0, 0, 0, 1}}};
    const DrawingLayers layers = {RecordList{{a, b}, {b}}, RecordList{{a}}};
    EXPECT_EQ(unpack(pack(layers)), layers);

    const std::string undoLast = pack({RecordList{{a, b}, {b}}, {}}) + std::string("\x8d\x01\x00\x00\x01", 5);
    EXPECT_EQ(unpack(undoLast)->at(0), (RecordList{{a, b}}));
    EXPECT_FALSE(unpack("\x01"));
    EXPECT_FALSE(unpack("\x01\x90\x90\x90"));
    EXPECT_FALSE(unpack("\x01\x03\x03\x03\x03\x03"));  // a point without a stroke
}

TEST(Records, ReadWhatDocumentsHold) {
    struct Case {
        const char* text;
        RecordList records;
    };
    const BrushLook pen{"default", 12, {0.5, 0, 1, 1}};
    const Case cases[] = {
        {R"([[{"p":[1,2,3.5,-4.5],"dc":3,"s":12,"c":[0.5,-3,7,1],"n":"default"}]])",
         {{{{{1, 2}, {4, -4}}, pen, 3}}}},
        {R"([[{"stepData":[1,2],"brushSize":12,"color":[0.5,0,1,1]}]])", {{{{{1, 2}}, pen}}}},
        {R"([[{"p":[{"x":1,"y":2},[3,4]],"s":12,"c":[0.5,0,1,1]}]])", {{{{{1, 2}, {3, 4}}, pen}}}},
        {R"([[], [{"p":[]}], [{"p":[7]}], 5, [5, null], {"a":1}])", {}},
        {R"([[{"p":[1e300,-1e300],"s":1e300,"c":"red","n":7}]])",
         {{{{{32767, -32768}}, {"default", 2048, {0, 0, 0, 1}}}}}},
    };
    for (const Case& each : cases)
        EXPECT_EQ(readRecordList(*decodeJson(each.text).value), each.records) << each.text;
    EXPECT_EQ(readRecordList(toJson(cases[0].records)), cases[0].records);

    struct Update {
        const char* version;
        BrushLook before, after;
    };
    const Update updates[] = {
        {"1.3", {"brush_test02", 10}, {"brush_test06", 63}},
        {"1.10", {"brush_test02", 20}, {"brush_test06", 20}},
        {"2.0", {"brush_test02", 10}, {"brush_test02", 10}},
        {"1.3", {"brush_test04", 10}, {"brush_test04", 10}},
    };
    for (const Update& each : updates) {
        StrokeStep step{.brush = each.before};
        updateBrush(step, each.version);
        EXPECT_EQ(step.brush, each.after) << each.version;
    }
}

// The program was ended while a second finger was down. Its stroke is there when the
// drawing is opened again, and is the last one for whoever undoes.
TEST_F(StrokesTest, WhatIsUndoneAfterReopeningIsNoOtherStrokeLater) {
    const auto page = canvas();
    press(2, {300, 600});
    move(2, {340, 600});
    draw(1, {300, 300}, {500, 300});
    const std::string kept = stream();
    const auto opened = [this](const std::string& strokes) {
        const auto copy = create<MultitouchCanvas>({});
        DrawDataReader reader(strokes);
        copy->drawRecordDataLocally(reader);
        return copy;
    };
    const auto again = opened(kept);
    packer = packStream();
    packer->load(kept);
    again->setPacker(packer);
    again->undo();
    const auto later = opened(stream());
    for (const auto& each : {again, later}) each->record();
    EXPECT_EQ(again->getRecordData().at(0).size(), 1u);
    EXPECT_EQ(later->getRecordData(), again->getRecordData());
}

TEST_F(StrokesTest, ADrawingWithoutWhatWasUndoneIsTheSame) {
    const Ref<MultitouchCanvas> outline = canvas(1), colours = canvas(2);
    Random random(3);
    for (int i = 0; i < 200; ++i) {
        MultitouchCanvas& page = random.share() < 0.5 ? *outline : *colours;
        stage().bringToFront(&page);
        const long finger = random.whole(1, 3);  // some stay down meanwhile
        const Vec2 place{random.between(300, 900), random.between(300, 900)};
        const int what = random.whole(0, 9);
        if (what < 4) press(finger, place);
        if (what < 8) move(finger, place + Vec2{50, 50});
        if (what >= 4 && what < 8) release(finger, place);
        if (what == 8) page.record();
        if (what == 9) page.undo();
    }
    for (const auto& page : {outline, colours}) page->endAllFingers();
    const auto recordsOf = [](const std::string& strokes) {
        const std::vector<Ref<MultitouchCanvas>> pages{create<MultitouchCanvas>({}),
                                                       create<MultitouchCanvas>({.layerIndex = 2})};
        DrawDataReader reader(strokes);
        StreamPainter(pages).paintAll(reader);
        std::vector<StrokeSteps> all(2);
        for (int i = 0; i < 2; ++i) {
            pages[i]->record();
            for (const StrokeSteps& steps : pages[i]->getRecordData())
                all[i].insert(all[i].end(), steps.begin(), steps.end());
        }
        return all;
    };
    const std::string without = withoutUndone(stream());
    EXPECT_LT(without.size(), stream().size());
    EXPECT_GT(recordsOf(without)[0].size(), 5u);
    EXPECT_EQ(recordsOf(without), recordsOf(stream()));
    EXPECT_EQ(withoutUndone(without), without);
}

// Damaged streams come from other devices and from downloads.
TEST_F(StrokesTest, DamagedStreamsDoNoHarm) {
    const auto page = canvas();
    for (int i = 0; i < 4; ++i) draw(1 + i, {300, 300.0 + i * 50}, {500, 320.0 + i * 50});
    page->record();
    page->undo();
    const std::string whole = stream();
    const std::string old = pack({page->getRecordData(), page->getRecordData()});
    page->removeSelf();

    Random random(11);
    const auto damaged = [&random](std::string bytes) {
        for (int i = random.whole(1, 6); i > 0; --i) {
            const auto place = static_cast<std::size_t>(random.whole(0, static_cast<int>(bytes.size()) - 1));
            switch (random.whole(0, 3)) {
                case 0:
                    bytes[place] = static_cast<char>(random.whole(0, 255));
                    break;
                case 1:
                    bytes[place] = static_cast<char>(random.whole(0x80, 0x8f));
                    break;
                case 2:
                    bytes.erase(place, random.whole(1, 9));
                    break;
                default:
                    bytes.insert(place, bytes, place, 20);
                    break;
            }
            if (bytes.empty()) bytes = "\x02";
        }
        return bytes;
    };
    const auto first = create<MultitouchCanvas>({}), second = create<MultitouchCanvas>({.layerIndex = 2});
    for (int round = 0; round < 3000; ++round) {
        DrawDataReader reader(damaged(whole));
        StreamPainter({first, second}, round % 2 == 1).paintAll(reader);
        unpack(damaged(old));
        withoutUndone(damaged(whole));
        if (round % 50) continue;
        for (const auto& copy : {first, second}) {
            while (copy->undo() != Undone::nothing) {
            }
            EXPECT_EQ(copy->texture()->count(), 0);
            EXPECT_EQ(copy->packer()->takeFingerId(), 1);
            copy->packer()->freeFingerId(1);
        }
    }
}

}  // namespace

}  // namespace ruxi
