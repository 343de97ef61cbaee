#include "platform/ImageClassifier.h"

namespace {
/// Doesn't recognize anything, because Debian has no package with an image classifier and its model.
class LinuxImageClassifier : public ImageClassifier
{
public:
    bool isAvailable() const override { return false; }
    Task<QList<ImageLabel>> classify(QImage, std::stop_token) override { co_return {}; }
};
} // namespace

std::unique_ptr<ImageClassifier> ImageClassifier::forThisDesktop()
{
    return std::make_unique<LinuxImageClassifier>();
}
