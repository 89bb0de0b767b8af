using System.Runtime.CompilerServices;

namespace Nightlore.Tests;

/// <summary>
/// Provides enough threads. Tests run their frames on the threads that files, connections and the world server need, too:
/// with one thread per core, all would wait for each other.
/// </summary>
internal static class TestThreads
{
    [ModuleInitializer]
    internal static void Provide() => ThreadPool.SetMinThreads(64, 64);
}
