/*
 * Round-trips pose samples through a MotionBatch writer and reader, then feeds the reader random
 * bytes. A batch is written against one clock value and read with a slightly later one, and
 * samples must come back in the order they were added. The error allowed in time, position and
 * rotation grows with the distance that was passed along with each sample.
 */
#include "engine/net/internal/MotionBatch.h"
#include "engine/core/Random.h"

#include <gtest/gtest.h>

namespace Zolvan {
namespace {

constexpr double Now = 65.536; // Where the milliseconds that travel wrap round.

TEST(MotionBatchTest, EverySampleComesBackWithinHalfAPixelForItsDistance)
{
    const struct {
        int id;
        float distance;
        PoseSample sample;
    } sent[] = {
        {0, 0, {{{-1.62f, 0.01f, -130.5f}, Quat::Euler(0.4f, 180, -0.2f)}, Now}},
        {1, 3, {{{-1.6f, 0, -128}, Quat::FromYaw(359.99f)}, Now - 0.047}},
        {7, 30, {{{18'000, -4, -17'000}, Quat::Euler(-89, 33, 170)}, Now + 0.02}},
        {8, 9000, {{{-999'999, 999'999, 0}, Quat::Euler(10, 270, 180)}, Now - 5}},
        {9, 10, {{{999'999, -999'999, 3}, Quat::Euler(90, 45, 0)}, Now}},
        {60'000, 100, {{{5, 5, 5}, {}}, Now - 0.3}},
    };
    MotionBatch::Writer writer;
    writer.Begin(Now);
    for (const auto& [id, distance, sample] : sent)
        writer.Add(id, sample, distance);

    // The reader's clock runs 0.1 s ahead of the writer's, and the samples lie on both sides of
    // the wrap.
    MotionBatch::Reader reader(writer.Bytes(), Now + 0.1);
    for (const auto& [id, distance, sample] : sent) {
        const auto got = reader.Next();
        ASSERT_TRUE(got) << id;
        EXPECT_EQ(got->objectId, id);
        EXPECT_LT(got->sample.time, sample.time + 0.0006) << id;
        EXPECT_GT(got->sample.time, sample.time - (distance < 16 ? 0.0006 : 0.008)) << id;
        // Distance 0 allows 0.002, distance 30 allows 0.03, and 9000 is capped at 0.064. The
        // rotation below may then be off by 0.1 + 0.064 * 40 = 2.66 at most.
        const float allowed = std::clamp(distance, 2.0f, 64.0f) / 1000;
        EXPECT_LE(Distance(got->sample.pose.position, sample.pose.position), allowed) << id;
        EXPECT_LE(Angle(got->sample.pose.rotation, sample.pose.rotation), 0.1f + allowed * 40)
            << id;
    }
    EXPECT_FALSE(reader.Next());
}

TEST(MotionBatchTest, NoiseYieldsOnlyUsablePoses)
{
    Random random(1);
    for (int round = 0; round < 5000; ++round) {
        // Lengths run from 0 to 63, so empty input is covered too.
        std::vector<uint8_t> noise(round % 64);
        for (uint8_t& byte : noise) // Runs of zeros make the largest numbers.
            byte = random.Next() % 3 ? static_cast<uint8_t>(random.Next()) : 0;
        MotionBatch::Reader reader(noise, Now);
        while (const auto got = reader.Next()) {
            ASSERT_TRUE(got->sample.pose.IsFinite());
            ASSERT_LT(got->sample.pose.position.Length(), 2e6f);
            ASSERT_LT(got->sample.time, Now + 1);
        }
    }
}

} // namespace
} // namespace Zolvan
