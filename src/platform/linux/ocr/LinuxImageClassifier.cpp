#include "platform/ImageClassifier.h"

namespace {
/// No Debian package brings a classifier together with its model.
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
