/*
 * Calls MendFences(), then destroys a mutex that another thread still holds, and expects the
 * destroy to return 0 only after that thread has reached its unlock.
 */
#include "engine/render/gl/SoftwareRasteriser.h"

#include <atomic>
#include <chrono>
#include <gtest/gtest.h>
#include <pthread.h>
#include <thread>

namespace Zolvan {
namespace {

TEST(SoftwareRasteriserTest, AMutexIsDestroyedOnlyAfterItsHolderHasLeft)
{
    SoftwareRasteriser::MendFences();
    pthread_mutex_t mutex = PTHREAD_MUTEX_INITIALIZER;
    std::atomic<bool> held = false;
    std::atomic<bool> leaving = false;
    std::jthread holder([&] {
        pthread_mutex_lock(&mutex);
        held = true;
        held.notify_one();
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        // Set before the unlock, so a destroy that waits for the unlock is sure to find it true.
        leaving = true;
        pthread_mutex_unlock(&mutex);
    });
    held.wait(false);

    EXPECT_EQ(pthread_mutex_destroy(&mutex), 0);
    EXPECT_TRUE(leaving);
}

} // namespace
} // namespace Zolvan
