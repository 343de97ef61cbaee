/*
 * Passes camera images to a callback until it is asked to stop. Opening the device and waiting for
 * a frame happen on a worker, because the calls of VideoDevice block.
 */
#include "base/OneAtATime.h"
#include "platform/Camera.h"
#include "platform/linux/camera/VideoDevice.h"

namespace {

class LinuxCamera : public Camera
{
public:
    Task<> streamFrames(std::function<void(const QImage&)> onFrame, std::stop_token stop) override
    {
        const auto turn = co_await m_turns.turn(); // an earlier call may still be using the device
        const std::shared_ptr<VideoDevice> device = co_await onWorker(VideoDevice::openFirst);
        while (!stop.stop_requested()) {
            const QImage frame = co_await onWorker([device = device.get()] { return device->nextFrame(); });
            // The stop may have been requested while the worker was waiting for this frame.
            if (!frame.isNull() && !stop.stop_requested())
                onFrame(frame);
        }
    }

private:
    OneAtATime m_turns;
};

} // namespace

std::unique_ptr<Camera> Camera::forThisDesktop()
{
    return std::make_unique<LinuxCamera>();
}
