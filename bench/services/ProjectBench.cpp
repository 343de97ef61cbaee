/*
 * Compares the processor time of `analyzeProject` with that of `find` on the same temporary
 * project. The tree has 60,000 TypeScript files under `src` and 80,000 under `node_modules`, which
 * both are meant to leave out. Each of eleven rounds measures one after the other, and the medians
 * are printed.
 */
#include "quickactions/readme/ProjectInfo.h"
#include "Timing.h"

#include <cstdio>
#include <QDir>
#include <QProcess>
#include <QTemporaryDir>
#include <sys/resource.h>

using namespace Qt::StringLiterals;

namespace {
void fill(const QString& folder, int files)
{
    for (int i = 0; i < files; ++i) {
        // Puts 20 files in each part and 20 parts in each package. File 8,421 lands in
        // package21/part1, since 8421 / 400 is 21 and 421 % 20 is 1.
        const QString place = u"%1/package%2/part%3"_s.arg(folder).arg(i / 400).arg(i / 20 % 20);
        // The first file of a part has to create the directory for the other 19.
        if (i % 20 == 0)
            QDir().mkpath(place);
        QFile(place + (i % 20 ? u"/Module%1.ts"_s.arg(i) : u"/index.ts"_s)).open(QIODevice::WriteOnly);
    }
}

/// In milliseconds.
double processorTime(int who)
{
    rusage usage{};
    getrusage(who, &usage);
    return double(usage.ru_utime.tv_sec + usage.ru_stime.tv_sec) * 1e3 +
           double(usage.ru_utime.tv_usec + usage.ru_stime.tv_usec) / 1e3;
}
} // namespace

// ProjectBench: reading a large project for its README, compared with `find`.
int main()
{
    const QTemporaryDir project;
    fill(project.filePath(u"src"_s), 60'000);
    fill(project.filePath(u"node_modules"_s), 80'000);
    std::vector<double> ours, finds;
    for (int round = 0; round < 11; ++round) {
        double before = processorTime(RUSAGE_SELF);
        // Also proves that `node_modules` was skipped, as its files would raise the count to
        // 140,000.
        if (analyzeProject(project.path()).fileExtensions.value(u"ts"_s) != 60'000)
            return 1;
        ours.push_back(processorTime(RUSAGE_SELF) - before);

        before = processorTime(RUSAGE_CHILDREN);
        QProcess find;
        find.setStandardOutputFile(QProcess::nullDevice());
        find.start(u"find"_s, {project.path(), u"-name"_s, u"node_modules"_s, u"-prune"_s, u"-o"_s, u"-print"_s});
        // The system adds a child's time to `RUSAGE_CHILDREN` only once the child has ended and
        // been waited for.
        find.waitForFinished();
        finds.push_back(processorTime(RUSAGE_CHILDREN) - before);
    }
    printf("processor time: %.0f ms, find %.0f ms, %.2f times\n", median(ours), median(finds),
           median(ours) / median(finds));
}
